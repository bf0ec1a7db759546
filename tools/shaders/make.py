#!/usr/bin/env python3
"""make.py OUT.cpp SHADER...: checks that all effects compile, and writes them down for the game.

An effect is a file, NAME.frag, with a function `vec4 Effect()`; surface.frag tells what it can use. Its uniforms are
the values of a material, with what they are at first:

    uniform vec4 _Color = vec4(1.0);          a colour or four numbers
    uniform float _Count = 16.0;              a number
    uniform sampler2DArray _Patterns;         a stack of pictures; at most two
    uniform sampler2D _Other;                 a picture, read by Other(at); at most one
    uniform vec2 _Other_Offset;               moves it: Material::SetOffset
    #pragma moves(_Speed, _Offset.z)          it moves by itself, unless these are 0
    #pragma part                              it shows a part of its picture, larger than the whole would be
"""
import pathlib
import re
import subprocess
import sys
import tempfile

ROWS = 8  # of four numbers, for each material; the last tells where its own picture lies


class Broken(Exception):
    pass


class Effect:
    def __init__(self, path):
        self.path, self.name = path, path.stem
        self.values, self.textures, self.speeds, self.is_part = [], [], [], False
        self.names = {}  # by which the code reads what lies in the rows
        self.rows, self.floats = 0, 0
        lines = [self.take(line, number) for number, line in enumerate(path.read_text().splitlines(), 1)]
        self.code = '\n'.join(lines) + '\n'
        if self.rows + (self.floats + 3) // 4 + any(slot == 'Own' for _, slot, _ in self.textures) > ROWS:
            raise Broken(f'{path}:1: more than {ROWS} rows of values')
        self.place_floats()
        if 'uTime' in self.code and not self.speeds:
            raise Broken(f'{path}:1: reads uTime, but no #pragma tells what makes it move')

    def take(self, line, number):
        """A line of the file, empty if it only tells of the effect."""
        if found := re.match(r'uniform (\w+) (\w+)(?: = (?:vec4)?\(?([^;)]*)\)?)?;', line):
            kind, name, start = found.groups()
            numbers = [float(part) for part in start.split(',')] if start else [0.0]
            if kind in ('vec4', 'vec2'):
                self.values.append([name, self.rows, 4, numbers * 4 if len(numbers) == 1 else numbers])
                self.names[name] = f'm[{self.rows}]' + ('.xy' if kind == 'vec2' else '')
                self.rows += 1
            elif kind == 'float':
                self.values.append([name, None, self.floats, numbers])
                self.floats += 1
            elif kind == 'sampler2D':
                self.textures.append((name, 'Own', f'{name}_Offset'))
                self.names[name] = 'uOwn'
            elif kind == 'sampler2DArray':
                slot = 'StackB' if any(slot == 'StackA' for _, slot, _ in self.textures) else 'StackA'
                self.textures.append((name, slot, None))
                self.names[name] = f'u{slot}'
            else:
                raise Broken(f'{self.path}:{number}: no material has a {kind}')
        elif found := re.match(r'#pragma moves\((.*)\)', line):
            self.speeds = [speed.strip() for speed in found[1].split(',')]
        elif line.startswith('#pragma part'):
            self.is_part = True
        else:
            return line
        return ''

    def place_floats(self):
        """They share rows, behind those that take one each."""
        for value in self.values:
            if value[1] is None:
                value[1], value[2] = self.rows + value[2] // 4, value[2] % 4
                self.names[value[0]] = f'm[{value[1]}].{"xyzw"[value[2]]}'

    def shader(self, surface):
        """The whole of it, as drivers get it. Lines of the effect's own file keep their numbers."""
        names = ''.join(f'#define {name} {place}\n' for name, place in self.names.items())
        surface = with_values(surface) if names else surface
        return surface + names + '#line 1 1\n' + self.code + 'void main() { oColor = Effect(); }\n'

    def row(self, surface):
        """What the game knows of it: EffectInfo in gl.h."""
        place = {name: (row, column) for name, row, column, _ in self.values}
        values = ', '.join(f'{{"{name}", {row}, {column}, Vec4({", ".join(f"{n!r}f" for n in start)})}}'
                           for name, row, column, start in self.values)
        textures = ', '.join(f'{{"{name}", EffectInfo::{slot}, {place.get(offset, (-1,))[0]}}}'
                             for name, slot, offset in self.textures)
        speeds = []
        for speed in self.speeds:
            name, _, part = speed.partition('.')
            if name not in place:
                raise Broken(f'{self.path}:1: it can\'t move by {name}, which is no value')
            speeds.append(f'{{{place[name][0]}, {"xyzw".index(part) if part else place[name][1]}}}')
        corners = 'CornersWithValues' if self.names else 'Corners'
        return (f'        {{"{self.name}", {corners}, {text(self.shader(surface))},\n         {{{values}}}, '
                f'{{{textures}}}, {{{", ".join(speeds)}}}, {str(self.is_part).lower()}}},\n')


def with_values(surface):
    return surface.replace('\n', '\n#define VALUES\n#line 2\n', 1)


def text(code):
    return f'R"glsl({code})glsl"'


def check(kind, code, files):
    """`files` are those that the code was made of, by the numbers that it calls them."""
    with tempfile.NamedTemporaryFile('w', suffix='.' + kind) as file:
        file.write(code)
        file.flush()
        said = subprocess.run(['glslangValidator', file.name], capture_output=True, text=True)
    if said.returncode == 0:
        return
    wrong = re.findall(r'^ERROR: (\d+):(\d+): (.*\w.*)', said.stdout, re.M)
    raise Broken('\n'.join(f'{files[int(n)]}:{line}: {what}' for n, line, what in wrong) or said.stdout + said.stderr)


def main():
    out, *paths = map(pathlib.Path, sys.argv[1:])
    vertex, = (path for path in paths if path.name == 'surface.vert')
    fragment, = (path for path in paths if path.name == 'surface.frag')
    corners, surface = vertex.read_text(), fragment.read_text()
    for code in corners, with_values(corners):
        check('vert', code, [vertex])
    rows = ''
    for path in sorted(set(paths) - {vertex, fragment}):
        effect = Effect(path)
        check('frag', effect.shader(surface), [fragment, path])
        rows += effect.row(surface)
    out.write_text(f'''// Made from {vertex.parent.name}/ by {pathlib.Path(__file__).name}.
#include "engine/render/gl.h"

namespace engine {{

const std::vector<EffectInfo>& EffectInfo::All() {{
    constexpr const char* Corners = {text(corners)};
    constexpr const char* CornersWithValues = {text(with_values(corners))};
    static const std::vector<EffectInfo> all = {{
{rows}    }};
    return all;
}}

}}  // namespace engine
''')


try:
    main()
except Broken as broken:
    sys.exit(str(broken))

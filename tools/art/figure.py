#!/usr/bin/env python3
"""figure.py RIG PICTURE.png [clip CLIP] [build BUILD] [library LIBRARY] [PART LABEL]...
Draws a cut-out figure from its drawings, without building the game: its clip (if one is named) at ten moments.
    python3 tools/art/figure.py alpaca /tmp/walk.png clip Walk build tall BigHat BigHat_Cowboy"""
import functools
import math
import pathlib
import sys
from xml.etree import ElementTree

import canvas
from bake import SVG, sprites
from library import PALETTE

ASSETS = pathlib.Path(__file__).resolve().parents[2] / "assets"
FLAT = (1, 0, 0, 1, 0, 0)
SHEETS = {"alpaca": ("alpaca", "heroes", "life"), "person": ("people", "guests", "life"), "pet": ("pets", "life")}   # the folders of a rig's drawings


@functools.cache
def drawings(rig):
    """All sprites that belong to a rig, by name."""
    return {sprite.name: sprite for folder in SHEETS[rig] for path in sorted((ASSETS / "art" / folder).glob("*.svg"))
            for sprite in sprites(path)}


def pair(text):
    values = [float(value) for value in text.split(",")]
    return values * 2 if len(values) == 1 else values


def times(a, b):
    return (a[0] * b[0] + a[2] * b[1], a[1] * b[0] + a[3] * b[1], a[0] * b[2] + a[2] * b[3], a[1] * b[2] + a[3] * b[3],
            a[0] * b[4] + a[2] * b[5] + a[4], a[1] * b[4] + a[3] * b[5] + a[5])


def place(at=(0, 0), turn=0, scale=(1, 1)):
    c, s = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    return c * scale[0], s * scale[0], -s * scale[1], c * scale[1], at[0], at[1]


def at_time(track, time):
    """The value of a clip's track, eased between its keys."""
    keys = [key.split(":", 1) for key in track.get("keys").split()]
    keys = [(float(moment), value) for moment, value in keys]
    before = max((key for key in keys if key[0] <= time), key=lambda key: key[0], default=keys[0])
    after = min((key for key in keys if key[0] > time), key=lambda key: key[0], default=before)
    if track.tag == "show":
        return before[1]
    share = (time - before[0]) / (after[0] - before[0]) if after[0] > before[0] else 0
    ease = track.get("ease", "smooth")
    share = 0 if ease == "step" else share if ease == "linear" else share * share * (3 - 2 * share)
    start, end = pair(before[1]), pair(after[1])
    return [a + (b - a) * share for a, b in zip(start, end)]


class Figure:
    def __init__(self, rig):
        self.root = ElementTree.parse(ASSETS / f"rigs/{rig}.xml").getroot()
        self.name = rig
        self.libraries = {}
        for library in self.root.iter("library"):
            own = self.libraries[library.get("name")] = {}
            for label in library:
                sprite = label.get("sprite") or label.get("name")
                if sprite != "-":
                    sprite = sprite[1:] if sprite[0] == "/" else library.get("sprites", "") + sprite
                own[label.get("category"), label.get("name")] = sprite
        self.first = next(iter(self.libraries.values()))

    def labels(self, category):
        return [name for kind, name in self.first if kind == category]

    def clips(self):
        return [clip.get("name") for clip in self.root.iter("clip")]

    def pose(self, build="", clip=None, time=0):
        """Place and stretch of every bone, and what the clip shows."""
        changes = {bone.get("name"): bone for one in self.root.iter("build") if one.get("name") == build for bone in one}
        moves, shown = {}, {}
        for one in self.root.iter("clip"):
            if one.get("name") == clip:
                for track in one:
                    if track.tag == "show":
                        shown[track.get("part")] = at_time(track, time)
                    elif track.tag != "call":
                        moves[track.get("bone"), track.tag] = at_time(track, time)
        places = {}

        def walk(element, parent, stretch):
            for bone in element.findall("bone"):
                name, built = bone.get("name"), changes.get(bone.get("name"), {})
                at, move = pair(bone.get("at", "0,0")), moves.get((name, "move"), (0, 0))
                grow, scale = moves.get((name, "scale"), (1, 1)), pair(built.get("scale", "1,1"))
                turn = float(bone.get("turn", 0)) + moves.get((name, "turn"), [0])[0]
                own = pair(built.get("stretch", "1,1"))
                here = times(parent, place([at[k] * stretch[k] + move[k] for k in (0, 1)], turn,
                                           [grow[k] * scale[k] for k in (0, 1)]))
                places[name] = here, own
                walk(bone, here, own)
        walk(self.root, FLAT, (1, 1))
        return places, shown

    def svg(self, coat=("#FFF9EE", "#DD7F2B", "#FAE4C3"), wear=None, build="", library=None, clip=None, time=0, tints=None):
        """The figure as SVG text with its defs, feet at 0,0.
        wear: part -> label, or None to hide it. tints: part -> colour for what is drawn in white."""
        wear, (places, shown) = dict(wear or {}), self.pose(build, clip, time)
        pieces, defs = [], {}
        for part in self.root.findall("part"):
            name = part.get("name")
            leader = part.get("follow")
            label = wear.get(name, part.get("label"))
            known = self.first | self.libraries.get(library, {})
            if leader in wear and name not in wear and (part.get("category"), wear[leader]) in known:
                label = wear[leader]
            visible = part.get("visible") != "false" or wear.get(name)
            if name in shown:
                visible = shown[name] != "-"
                label = label if shown[name] == "+" else shown[name]
            if not visible or not label:
                continue
            key = part.get("category"), label
            sprite = self.libraries.get(library, {}).get(key) or self.first.get(key)
            if sprite is None:
                raise SystemExit(f"{self.name}: {name} has no label {label} in {key[0]}")
            if sprite == "-":
                continue
            if sprite not in drawings(self.name):
                raise SystemExit(f"{self.name}: no sprite is called {sprite}, which {label} shows")
            drawing = drawings(self.name)[sprite]
            defs[drawing.defs] = None
            here, stretch = places[part.get("bone")]
            here = times(here, place(scale=stretch))
            here = times(here, place(pair(part.get("at", "0,0")), float(part.get("turn", 0)), pair(part.get("scale", "1,1"))))
            body = drawing.drawing.replace("#FFFFFF", (tints or {}).get(name, "#FFFFFF"))
            body = f'<g transform="matrix({" ".join(f"{value:.4f}" for value in here)})">{body}</g>'
            if part.get("tint"):   # as near as flat paint comes to multiplying
                body += body.replace("<g ", f'<g filter="url(#tint)" ', 1)
            pieces.append(body)
        text = "".join(unique(defs))
        return (f'<defs>{text}{TINT}</defs><g fill="{coat[0]}" color="{coat[1]}" stroke="{coat[2]}" stroke-width="0">'
                f'{"".join(pieces)}</g>')

    def bitmap(self, scale=.4, line=2.1, flip=False, **look):
        """The figure with its outline and the shadow on the wall; `line` pixels wide."""
        body, size = self.svg(**look), -scale if flip else scale
        effect = outline(line)
        return canvas.render(f'{effect}<g filter="url(#figure)"><g transform="scale({size} {scale})">{body}</g></g>',
                             (-420 * scale, -980 * scale, 420 * scale, 60 * scale))


TINT = ('<filter id="tint" color-interpolation-filters="sRGB"><feColorMatrix values="0 0 0 0 .357  0 0 0 0 .192  0 0 0 0 .161  0 0 0 .16 0"/></filter>')


def unique(texts):
    """Every element once, though several drawings need it."""
    seen = set()
    for text in texts:
        for element in ElementTree.fromstring(f'<svg xmlns="{SVG}">{text}</svg>'):
            if element.get("id") not in seen:
                seen.add(element.get("id"))
                yield ElementTree.tostring(element, encoding="unicode")


def outline(width):
    """A Cocoa line round the whole figure, and its shadow on the wall. Measured in pixels: lies outside the scaling."""
    return ('<filter id="figure" filterUnits="userSpaceOnUse" x="-2000" y="-2000" width="4000" height="4000" color-interpolation-filters="sRGB">'
            '<feColorMatrix values="1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 2.2 -1.2" result="core"/>'
            f'<feGaussianBlur stdDeviation="{width / 1.13:.2f}"/>'
            '<feColorMatrix values="0 0 0 0 .357  0 0 0 0 .192  0 0 0 0 .161  0 0 0 11 -1" result="line"/>'
            f'<feGaussianBlur stdDeviation="{width * .9:.2f}"/><feOffset dx="{width * .9:.2f}" dy="{width * 1.4:.2f}" result="o"/>'
            '<feFlood flood-color="#5B3129" flood-opacity=".34"/><feComposite in2="o" operator="in"/>'
            '<feMerge><feMergeNode/><feMergeNode in="line"/><feMergeNode in="core"/></feMerge></filter>')


def page(width, height, colour="Sage"):
    return canvas.render(f'<rect width="{width}" height="{height}" fill="{PALETTE.get(colour, colour)}"/>', (0, 0, width, height))


def put(sheet, bitmap, x, y):
    """The figure's feet on x,y."""
    sheet.place(bitmap, x - bitmap.pivot[0], y - bitmap.pivot[1])


if __name__ == "__main__":
    if len(sys.argv) < 3 or len(sys.argv) % 2 == 0:
        sys.exit(__doc__)
    words = dict(zip(sys.argv[3::2], sys.argv[4::2]))
    options = {name: words.pop(name) for name in ("clip", "build", "library") if name in words}
    rigs = sorted(file.stem for file in (ASSETS / "rigs").glob("*.xml"))
    if sys.argv[1] not in rigs:
        sys.exit(f"there is no figure {sys.argv[1]}, only {', '.join(rigs)}")
    figure = Figure(sys.argv[1])
    if "clip" in options and options["clip"] not in figure.clips():
        sys.exit(f"{sys.argv[1]} has no clip {options['clip']}, only {', '.join(figure.clips())}")
    long = [float(clip.get("length")) for clip in figure.root.iter("clip") if clip.get("name") == options.get("clip")]
    moments = [long[0] * i / 10 for i in range(10)] if long else [0]
    sheet = page(300 * min(len(moments), 5), 420 * -(-len(moments) // 5))
    for i, moment in enumerate(moments):
        put(sheet, figure.bitmap(wear=words, time=moment, **options), 150 + i % 5 * 300, 400 + i // 5 * 420)
    sheet.save(sys.argv[2])

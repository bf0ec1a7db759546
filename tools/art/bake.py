#!/usr/bin/env python3
"""bake.py SHEET.svg OUTDIR: turns the sprites of a sheet into bitmaps. assets/art/README.md tells how a sheet is drawn."""
import json
import math
import os
import pathlib
import re
import sys
from concurrent.futures import ThreadPoolExecutor
from xml.etree import ElementTree

import canvas
from library import PALETTE, ArtError, Element, elements, index, needs, written_out

SVG = "http://www.w3.org/2000/svg"
AIR = 2              # empty pixels round every bitmap
BEYOND = 32          # as far as a shadow reaches, in drawn units
OUTLINE = 7          # width of the outline round a figure, in drawn units
PAINTS = ("fill", "color", "stroke", "stroke-width")
WHITE_COAT = 'fill="#FFFFFF" color="#FFFFFF" stroke="#FFFFFF" stroke-width="0"'
MASK_COATS = {wool: f'fill="{colour}" color="#00FF00" stroke="#0000FF" stroke-width="0"'
              for wool, colour in (("yes", "#FF0000"), ("ornament", "#FFFF00"))}
# Spreads the colours of a mask under the soft edge and the shadow of its part.
SPREAD = ('<filter id="_spread" filterUnits="userSpaceOnUse" x="-4096" y="-4096" width="8192" height="8192" '
          'color-interpolation-filters="sRGB"><feGaussianBlur stdDeviation="12"/>'
          '<feColorMatrix values="1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 255 0"/>'
          '<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>')


def outline(width):
    """Only what is solid, grown by the outline, in Cocoa."""
    return ('<filter id="_line" filterUnits="userSpaceOnUse" x="-4096" y="-4096" width="8192" height="8192" '
            'color-interpolation-filters="sRGB"><feColorMatrix values="1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 2.2 -1.2"/>'
            f'<feGaussianBlur stdDeviation="{width / 1.13:.2f}"/>'
            '<feColorMatrix values="0 0 0 0 .357  0 0 0 0 .192  0 0 0 0 .161  0 0 0 11 -1"/></filter>')


def mask(body):
    """The drawing in flat mask colours: no shadows, no shade, and white where it has colours of its own."""
    ElementTree.register_namespace("", SVG)
    root = ElementTree.fromstring(f'<svg xmlns="{SVG}">{body}</svg>')
    for parent in root.iter():
        for child in list(parent):
            if "opacity" in child.attrib:
                parent.remove(child)
    for element in root.iter():
        element.attrib.pop("filter", None)
        for paint in ("fill", "stroke"):
            if element.get(paint, "").startswith("#"):
                element.set(paint, "#FFFFFF")
    return "".join(ElementTree.tostring(child, encoding="unicode") for child in root)


class Sprite:
    """One drawing of the sheet and the bitmaps it becomes."""

    def __init__(self, element, own, root):
        self.element, self.name, attributes = element, element.id, element.attributes
        self.coat = attributes.get("data-coat", "")
        if self.coat and self.coat not in MASK_COATS:
            element.fail(f'data-coat="{self.coat}" should be yes or ornament')
        self.scale = self.numbers("data-scale", 1, "1")[0]
        self.slice = self.numbers("data-slice", 4)
        self.size = self.numbers("data-size", 2)
        line = attributes.get("data-line", "yes" if self.coat else "")
        self.line = OUTLINE if line == "yes" else 0 if line in ("", "no") else self.numbers("data-line", 1)[0]
        if self.scale <= 0:
            element.fail("data-scale must be above 0")
        # the sprite's place on the sheet is no part of it
        dropped = ("transform", "id", *PAINTS) if self.coat else ("transform", "id")
        head, rest = re.match(r"<[^>]*>", element.text)[0], element.text
        for name in dropped:
            head = re.sub(rf'\s{name}="[^"]*"', "", head)
        self.drawing = head + rest[rest.index(">") + 1:]
        self.defs = "".join(part.text for part in needs(element, own))
        self.root = root

    def numbers(self, name, count, default=None):
        text = self.element.attributes.get(name, default)
        if text is None:
            return None
        try:
            values = [float(value) for value in text.split()]
        except ValueError:
            values = []
        if len(values) != count:
            self.element.fail(f'{name}="{text}" should be {count} number{"s" * (count > 1)}')
        return values

    def body(self, paints="", effect=""):
        """The drawing with all it needs, in these paints, under an effect (a filter)."""
        defs, drawing = self.defs, self.drawing
        if paints in MASK_COATS.values():
            defs, drawing = mask(defs), mask(drawing)
        use = 'filter="url(#{})"'.format(re.search('id="([^"]+)', effect)[1]) if effect else ""
        return f"<defs>{defs}{effect}</defs><g {use}><g {paints}>{drawing}</g></g>"

    def render(self, body, box):
        return canvas.render(body, box, self.scale, self.root)

    def bake(self, folder):
        """Writes the bitmaps and returns their entries for sprites.json."""
        paints = WHITE_COAT if self.coat else ""
        body = self.body(paints)
        if self.size:
            # filters see only what is rendered: shadows fall in from the neighbours, too
            width, height = (math.ceil(length * self.scale) for length in self.size)
            wide = self.render(body, (-BEYOND, -BEYOND, self.size[0] + BEYOND, self.size[1] + BEYOND))
            left, top = wide.pivot
            return [self.save(folder, "", wide.crop(left, top, left + width, top + height))]
        room = canvas.reach(body, self.root)
        if not room:
            self.element.fail(f"{self.name} is empty")
        art = self.render(body, room)
        left, top, right, bottom = art.ink()
        box = (left - AIR, top - AIR, right + AIR, bottom + AIR)
        result = [self.save(folder, "", art.crop(*box))]
        if self.coat:
            flat = self.render(self.body(MASK_COATS[self.coat], SPREAD), room)
            result.append(self.save(folder, ".mask", flat.crop(*box)))
        if self.line:
            wide = tuple(room[i] + (-1, -1, 1, 1)[i] * 2 * self.line for i in range(4))
            line = self.render(self.body(paints, outline(self.line)), wide)
            left, top, right, bottom = line.ink()
            result.append(self.save(folder, ".line", line.crop(left - AIR, top - AIR, right + AIR, bottom + AIR)))
        return result

    def save(self, folder, kind, bitmap):
        name = self.name + kind
        bitmap.save(folder / f"{name}.png")
        edges = [round(value * self.scale + AIR) for value in self.slice] if self.slice and not kind else None
        return {"name": name, "file": f"{name}.png", "pivot": list(bitmap.pivot), "scale": self.scale, "slice": edges}


def check_colours(path, text):
    if 'data-colours="any"' in text[:text.find(">", text.find("<svg"))]:
        return
    allowed = {*PALETTE.values(), "#FFFFFF"}
    for line, words in enumerate(text.split("\n"), 1):
        for colour in re.findall(r'(?:fill|stroke|color)="(#[^"]*)"', words):
            if colour.upper() not in allowed:
                nearest = min(PALETTE, key=lambda name: distance(PALETTE[name], colour))
                raise ArtError(path, line, f"{colour} is not in the palette; {nearest} {PALETTE[nearest]} is near")


def distance(a, b):
    b = b if len(b) == 7 else "#" + "".join(digit * 2 for digit in b[1:4])
    return sum((int(a[i:i + 2], 16) - int(b[i:i + 2], 16)) ** 2 for i in (1, 3, 5))


def again(path, root):
    """The sprites of another sheet once more, in a size and under names of their own."""
    for sprite in sprites(path.parent / root.attributes["data-again"]):
        sprite.name = root.attributes["data-name"].replace("*", sprite.name)
        sprite.scale = float(root.attributes["data-scale"])
        if sprite.line:
            sprite.line = float(root.attributes.get("data-line", sprite.line))
        yield sprite


def sprites(path):
    """All sprites of a sheet."""
    text = path.read_text()
    check_colours(path, text)
    root = elements(text, path, depth=0)[0]
    kept = " ".join(f'{name}="{value}"' for name, value in root.attributes.items()
                    if name not in ("width", "height", "viewBox", "id") and not name.startswith(("xmlns", "data-")))
    if "data-again" in root.attributes:
        yield from again(path, root)
    children = [written_out(element) for element in elements(text, path)]
    defs = [Element(path, one.line, one.tag, one.attributes, one.text)
            for element in children if element.tag == "defs"
            for one in elements(element.text, path, first_line=element.line)]
    drawings = [element for element in children if element.tag not in ("defs", "title", "desc", "metadata", "style")]
    own, names = index(defs + drawings), set()
    for element in drawings:
        if not element.id or element.id.startswith("_"):
            continue
        if element.id in names:
            element.fail(f"a second sprite is called {element.id}")
        names.add(element.id)
        yield Sprite(element, own, kept)


def bake(path, folder):
    folder.mkdir(parents=True, exist_ok=True)
    with ThreadPoolExecutor(min(os.cpu_count() or 1, 6)) as pool:
        entries = [entry for result in pool.map(lambda sprite: sprite.bake(folder), list(sprites(path))) for entry in result]
    (folder / "sprites.json").write_text("[\n" + ",\n".join(map(json.dumps, entries)) + "\n]\n")
    return entries


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    try:
        bake(pathlib.Path(sys.argv[1]), pathlib.Path(sys.argv[2]))
    except ArtError as error:
        sys.exit(str(error))
    except (OSError, ValueError) as error:
        sys.exit(f"{sys.argv[1]}:1: {error}")

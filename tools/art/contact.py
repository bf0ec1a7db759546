#!/usr/bin/env python3
"""contact.py OUTDIR PICTURE.png [COLOUR]: all bitmaps that bake.py wrote to OUTDIR on one picture, with their names."""
import json
import pathlib
import sys

import canvas
from library import PALETTE

WIDTH, GAP, LABEL = 1600, 12, 14


def contact(folder, picture, paper="Sage"):
    entries = json.loads((folder / "sprites.json").read_text())
    bitmaps = [canvas.Bitmap.open(folder / entry["file"]) for entry in entries]
    places, x, y, row = [], GAP, GAP, 0
    for entry, bitmap in zip(entries, bitmaps):
        wide = max(bitmap.width, 7 * len(entry["name"]))
        if x + wide > WIDTH - GAP:
            x, y, row = GAP, y + row + LABEL + GAP, 0
        places.append((x, y))
        x, row = x + wide + GAP, max(row, bitmap.height)
    labels = "".join(f'<text x="{x}" y="{y + bitmap.height + 11}">{entry["name"]}</text>'
                     for entry, bitmap, (x, y) in zip(entries, bitmaps, places))
    height = y + row + LABEL + GAP
    page = canvas.render(f'<rect width="{WIDTH}" height="{height}" fill="{PALETTE[paper]}"/><g fill="{PALETTE["Ink"]}">{labels}</g>',
                         (0, 0, WIDTH, height), attributes='font-family="Cantarell" font-size="12" font-weight="700"')
    for bitmap, place in zip(bitmaps, places):
        page.place(bitmap, *place)
    page.save(picture)


if __name__ == "__main__":
    if len(sys.argv) not in (3, 4):
        sys.exit(__doc__)
    contact(pathlib.Path(sys.argv[1]), *sys.argv[2:])

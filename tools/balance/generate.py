#!/usr/bin/env python3
"""Writes the long balance tables from their curves, and what looks are rolled from. Short tables are edited by hand.
With --check it writes nothing, and names the files that are not what the curves say.

./test 'Data.*' names what breaks a rule; ./test 'Weeks.*' lives on the farm for a month, an hour each evening, with real matches.
./test '*LongWeeks*' goes on to the last market, and plays ten minutes and three hours a day, too.
"""
import sys
from pathlib import Path

import alpacas
import crafting
import decorations
import looks
import missions
import rewards
import rivals
import rooms
import slots
import strength
from tables import text

ASSETS = Path(__file__).parents[2] / "assets"


def files():
    for module in (rooms, slots, strength, alpacas, crafting, decorations, missions, rewards):
        for name, table in module.tables():
            yield ASSETS / "balance" / f"{name}.json", text(table) + "\n"
    yield ASSETS / "types" / "factory.json", text(looks.factory()) + "\n"
    for area, name in enumerate(rivals.AREAS, 1):
        file = ASSETS / "missions" / f"area-{area}.json"
        yield file, rivals.area_text(area, name, file)


changed = [(file, now) for file, now in files() if not file.exists() or file.read_text(encoding="utf-8") != now]
if "--check" in sys.argv:
    sys.exit("\n".join(f"{file.relative_to(ASSETS)} is not what tools/balance writes" for file, _ in changed) or 0)
for file, now in changed:
    file.write_text(now, encoding="utf-8")

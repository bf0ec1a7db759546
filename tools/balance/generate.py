#!/usr/bin/env python3
"""Writes the long balance tables from their curves, and what looks are rolled from. Short tables are edited by hand.

./test 'Data.*' names what breaks a rule; ./test 'Weeks.*' lives on the farm for a month, an hour each evening, with real matches.
GTEST_ALSO_RUN_DISABLED_TESTS=1 ./test '*LongWeeks*' goes on to the last office, and plays five minutes and four hours a day, too.
"""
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
from tables import write

ASSETS = Path(__file__).parents[2] / "assets"

for module in (rooms, slots, strength, alpacas, crafting, decorations, missions, rewards):
    for name, table in module.tables():
        write(ASSETS / "balance" / f"{name}.json", table)
write(ASSETS / "types" / "factory.json", looks.factory())
rivals.write()

#!/usr/bin/env python3
"""Writes the long balance tables from their curves, and what looks are rolled from. Short tables are edited by hand.

./test 'Data.*' names what breaks a rule; ./test 'Economy.*' plays the farm and tells what a change does to the pace.
GTEST_ALSO_RUN_DISABLED_TESTS=1 ./test '*Weeks*' lives there for two months, with real matches, and tells how full the purse is.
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

#!/usr/bin/env python3
"""Writes the long balance tables from their curves. Short tables in assets/balance are edited by hand."""
from pathlib import Path

import alpacas
import crafting
import decorations
import missions
import rewards
import rooms
import slots
import strength
from tables import write

FOLDER = Path(__file__).parents[2] / "assets" / "balance"

for module in (rooms, slots, strength, alpacas, crafting, decorations, missions, rewards):
    for name, table in module.tables():
        write(FOLDER / f"{name}.json", table)

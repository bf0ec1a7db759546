"""Things made of wool: a new one is a line here. README.md lists what else it needs."""
from typing import NamedTuple


class Product(NamedTuple):
    workshop: str
    taught_at: int                          # workshop level
    coins: int
    wood: int
    metal: int
    worth: float                            # on the counter, against socks
    looks: int                              # part of its points that is plain attraction, in percent
    knack: str                              # what it does besides looking good
    loved_by: str                           # guests who fall for it


PRODUCTS = {
    "Socks":    Product("Knittery", 1, 0, 0, 0, 1.0, 50, "AttractionSpeed", "EntAttraction"),
    "Gloves":   Product("Knittery", 1, 800, 0, 0, 1.1, 55, "CritChance", "PrestAttraction"),
    "Scarf":    Product("Knittery", 3, 3000, 300, 0, 1.2, 45, "CritBonus", "ConsAttraction"),
    "Pillow":   Product("Stitchery", 1, 1500, 100, 0, 1.1, 50, "AttractionBonus", "ConsAttraction"),
    "Blanket":  Product("Stitchery", 3, 6000, 800, 0, 1.3, 60, "AttractionSpeed", "EntAttraction"),
    "Plushy":   Product("Stitchery", 4, 14000, 2500, 900, 1.4, 40, "CritBonus", "EntAttraction"),
    "Hat":      Product("Tailor", 1, 3000, 400, 0, 1.2, 55, "CritChance", "PrestAttraction"),
    "Pullover": Product("Tailor", 3, 16000, 2400, 900, 1.4, 60, "AttractionBonus", "ConsAttraction"),
    "Coat":     Product("Tailor", 5, 24000, 4000, 2000, 1.5, 65, "CritBonus", "PrestAttraction")}

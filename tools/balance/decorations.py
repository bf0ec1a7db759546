"""Booth pieces: what may turn up, where and from which player level on.

A piece that is found by luck has a window of player levels; its item level lies up to three levels around the player's.
Every slot keeps pieces of the first area open for ever, so no roll ever comes up empty.
"""
from tables import dictionary, numbered

ROLLED = -1          # the rarity is drawn
FOR_EVER = 300       # last player level of the window, and three levels of spread
FIXED = -1           # level is MinLevel, and luck never finds the piece

# type, mesh, area from 1, first player level, size for the camera (booths only)
FOUND = [
    ("Booth Fruit Stand", "Booth_FruitStand", 1, 1, 0),
    ("Booth Hay Cart", "Booth_HayCart", 1, 1, 0),
    ("Booth Truck", "Booth_Truck", 1, 4, 1),
    ("Booth Mobile 3", "Booth_Mobile3", 2, 8, 1),
    ("Booth Lake", "Booth_Lake", 3, 14, 1),
    ("Booth Temple", "Booth_Temple", 4, 20, 2),
    ("Booth Mystical", "Booth_Mystical", 5, 26, 1),
    ("Booth Ranger Hut", "Booth_RangerHut", 6, 32, 1),
    ("Booth FjordHouse", "Booth_FjordHouse", 7, 38, 2),
    ("Booth Fortress", "Booth_Fortress", 8, 46, 2),
    ("Booth Japanese1", "Booth_Japanese1", 9, 54, 1),
    ("Booth FerrisWheel", "Booth_FerrisWheel", 10, 62, 2),

    ("Stage Picnic Blanket", "Stage_PicnicBlanket", 1, 1, 0),
    ("Stage Wooden Pallets", "Stage_WoodenPallets", 1, 1, 0),
    ("Stage Puppet Theatre", "Stage_PuppetTheatre", 1, 4, 0),
    ("Stage Summit", "Stage_Summit", 2, 8, 0),
    ("Stage Jetty", "Stage_Jetty", 3, 14, 0),
    ("Stage Treehouse", "Stage_Treehouse", 4, 20, 0),
    ("Stage Oasis", "Stage_Oasis", 5, 26, 0),
    ("Stage Campfire", "Stage_Campfire", 6, 32, 0),
    ("Stage Longship", "Stage_Longship", 7, 38, 0),
    ("Stage Drawbridge", "Stage_Drawbridge", 8, 46, 0),
    ("Stage Tea House", "Stage_TeaHouse", 9, 54, 0),
    ("Stage Neon Lights", "Stage_NeonLights", 10, 62, 0),

    ("Addon Table Sale", "Addon_TableSale", 1, 1, 0),
    ("Addon Scarecrow", "Addon_Scarecrow", 1, 1, 0),
    ("Addon Milk Cans", "Addon_MilkCans", 1, 3, 0),
    ("Addon Cable Car", "Addon_CableCar", 2, 8, 0),
    ("Addon Alphorn", "Addon_Alphorn", 2, 10, 0),
    ("Addon Rowing Boat", "Addon_RowingBoat", 3, 14, 0),
    ("Addon Fountain", "Addon_Fountain", 3, 16, 0),
    ("Addon Hammock", "Addon_Hammock", 4, 20, 0),
    ("Addon Drum", "Addon_Drum", 4, 22, 0),
    ("Addon Cactus", "Addon_Cactus", 5, 26, 0),
    ("Addon Carpet", "Addon_Carpet", 5, 28, 0),
    ("Addon Canoe", "Addon_Canoe", 6, 32, 0),
    ("Addon Wooden Bear", "Addon_WoodenBear", 6, 34, 0),
    ("Addon Lighthouse", "Addon_Lighthouse", 7, 38, 0),
    ("Addon Barrel Sauna", "Addon_BarrelSauna", 7, 40, 0),
    ("Addon Catapult", "Addon_Catapult", 8, 46, 0),
    ("Addon Suit of Armour", "Addon_SuitOfArmour", 8, 48, 0),
    ("Addon Koi Pond", "Addon_KoiPond", 9, 54, 0),
    ("Addon Stone Lantern", "Addon_StoneLantern", 9, 56, 0),
    ("Addon Hot Dog Cart", "Addon_HotDogCart", 10, 62, 0),
    ("Addon Jukebox", "Addon_Jukebox", 10, 64, 0),

    ("AddonMini Flower Pot", "MiniAddon_FlowerPot", 1, 1, 0),
    ("AddonMini Rubber Boots", "MiniAddon_RubberBoots", 1, 1, 0),
    ("AddonMini Egg Basket", "MiniAddon_EggBasket", 1, 3, 0),
    ("AddonMini Cowbell", "MiniAddon_Cowbell", 2, 8, 0),
    ("AddonMini Cheese Wheel", "MiniAddon_CheeseWheel", 2, 10, 0),
    ("AddonMini Rubber Duck", "MiniAddon_RubberDuck", 3, 14, 0),
    ("AddonMini Fishing Rod", "MiniAddon_FishingRod", 3, 16, 0),
    ("AddonMini Coconut", "MiniAddon_Coconut", 4, 20, 0),
    ("AddonMini Parrot", "MiniAddon_Parrot", 4, 22, 0),
    ("AddonMini Magic Lamp", "MiniAddon_MagicLamp", 5, 26, 0),
    ("AddonMini Sand Castle", "MiniAddon_SandCastle", 5, 28, 0),
    ("AddonMini Marshmallows", "MiniAddon_Marshmallows", 6, 32, 0),
    ("AddonMini Binoculars", "MiniAddon_Binoculars", 6, 34, 0),
    ("AddonMini Horned Helmet", "MiniAddon_HornedHelmet", 7, 38, 0),
    ("AddonMini Salted Fish", "MiniAddon_SaltedFish", 7, 40, 0),
    ("AddonMini Tiny Dragon", "MiniAddon_TinyDragon", 8, 46, 0),
    ("AddonMini Goblet", "MiniAddon_Goblet", 8, 48, 0),
    ("AddonMini Paper Crane", "MiniAddon_PaperCrane", 9, 54, 0),
    ("AddonMini Bonsai", "MiniAddon_Bonsai", 9, 56, 0),
    ("AddonMini Pigeon", "MiniAddon_Pigeon", 10, 62, 0),
    ("AddonMini Traffic Cone", "MiniAddon_TrafficCone", 10, 64, 0),
]

# Pieces that please one kind of guest only. The lesson about likings gives the pallets for the ninth market: missions.py.
PLEASES = {"Stage Wooden Pallets": "Sustainability"}
NEVER = -1

# League prizes: one mesh each, painted by rank. They take the player's level when they are won.
LEAGUE = [("Booth League", "Booth_League", 1), ("Stage Throne", "Stage_Throne", 0),
          ("Addon LeagueChest", "Addon_LeagueChest", 0), ("AddonMini Trophy", "MiniAddon_Trophy", 0)]
LEAGUE_METALS = [("Gold", 4), ("Silver", 3), ("Bronze", 2), ("Iron", 1)]     # with their rarity

# Golden booths share the mesh of their plain sister; their paint is the second one.
GOLDEN = ["Booth Truck", "Booth Mobile 3", "Booth Lake", "Booth Temple", "Booth Mystical",
          "Booth FjordHouse", "Booth Fortress", "Booth Japanese1", "Booth FerrisWheel"]


def row(name, mesh, area, first, last, size, rarity=ROLLED, paint=0):
    liking = PLEASES.get(name)
    return {"Name": name, "MinLevel": first, "MaxLevel": last, "BaseAttraction": 0,
            **{f"{kind}Attraction": 0 if liking in (None, kind) else NEVER
               for kind in ["Prestige", "Entertainment", "Sustainability"]},
            "AttractionSpeed": 0, "CritChance": 0, "CritBonus": 0, "AttractionBonus": 0,
            "Rarity": rarity, "MinBiom": area, "MeshToLoad": mesh, "MaterialIndex": paint, "RenderSize": size,
            "Ability": 0}


def all_rows():
    found = {piece[0]: piece for piece in FOUND}
    for name, mesh, area, first, size in FOUND:
        yield row(name, mesh, area, first, FOR_EVER, size)
    for name, mesh, size in LEAGUE:
        for paint, (metal, rarity) in enumerate(LEAGUE_METALS):
            yield row(f"{name} {metal}", mesh, 1, 1, FOR_EVER, size, rarity, paint)
    for plain in GOLDEN:
        _, mesh, area, _, size = found[plain]
        yield row(f"{plain} Premium", mesh, area, 1, FOR_EVER, size, rarity=4, paint=1)


def tables():
    areas = {area: [piece[0] for piece in FOUND if piece[2] == area] for area in range(1, 11)}
    yield "itemDecorationTable", {
        "RandomRollItems": [piece[0] for piece in FOUND],
        "BiomItemTable": numbered(areas),
        "ItemDecorationData": dictionary((r["Name"], r) for r in all_rows()),
    }

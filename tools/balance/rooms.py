"""Rooms: how many, how high, what they cost and what they make.

The pace of the farm hangs on three curves: what the storage holds, which share of it a room costs, and how long it builds.
Every room level belongs to a headquarters level and is priced from the storage of that time, so prices always fit.
"""
from tables import dictionary, nice, numbered

TOP = 10                                   # highest headquarters level
LEVELS = range(1, TOP + 1)

#            coins   food   wood  metal     that a farm of each headquarters level deals with: prices and rewards are shares of it
STORAGE = [(6000, 500, 0, 0),
           (10000, 800, 1200, 0),
           (16000, 1300, 2400, 0),
           (26000, 2000, 4500, 1500),
           (40000, 3000, 7500, 3500),
           (60000, 4500, 12000, 6500),
           (90000, 6500, 18000, 11000),
           (130000, 9500, 27000, 17000),
           (190000, 14000, 40000, 26000),
           (280000, 20000, 60000, 40000)]

SPARE = 1.3                                # the storage holds more, so that rewards find room while somebody saves for something
FIRST_REWARDS = (3500, 150, 0, 0)          # a new purse is full: the first storage also holds what the opening brings

# Share of it that one room level costs, and minutes it builds, by the headquarters level that opens it.
PRICE = [0.25, 0.1, 0.07, 0.19, 0.27, 0.42, 0.7, 0.9, 1.05, 1.2]
MINUTES = [0.25, 2, 6, 10, 12, 20, 36, 52, 80, 90]

# The office: share of the coins, wood and metal, and minutes, for levels 2 to 10.
OFFICE_PRICE = [0.6, 0.5, 0.5, 0.75, 0.9, 1, 1, 1, 1]
OFFICE_MINUTES = [0.5, 5, 20, 45, 120, 240, 360, 480, 600]

# room: (headquarters level of its first level, headquarters levels between two of its levels, price and time against the others)
ROOMS = {
    "Kitchen": (1, 1, 1.0), "OnlineShop": (1, 1, 1.0), "LumberMill": (2, 1, 1.0), "RecyclingYard": (4, 1, 1.0),
    "ShearingRoom": (1, 1, 1.1), "LoveShack": (1, 2, 1.5), "Barbershop": (3, 1, 0.8), "FitnessRoom": (5, 1, 0.9),
    "Knittery": (1, 1, 0.8), "Stitchery": (2, 1, 0.8), "Tailor": (3, 1, 0.8),
    "Spindle": (4, 1, 1.3), "Research": (3, 1, 1.0), "DecorationWorkshop": (3, 1, 1.3),
    "Stable": (1, 2, 1.2), "LivingQuarter": (1, 2, 1.2), "Storage": (1, 1, 2.0),
}
EARLY = {"Research": 2}                     # its first level: the first evening's markets have a trick already
HIGHEST = {"FitnessRoom": 6, "LivingQuarter": 4, "Research": 6}   # with the last level all tricks are known
FIXED = ["Entrance", "BoothShowcase", "Field"]          # one level, never for sale; the booth grows with the office
STAIRS_PRICE = 200

#                       headquarters  1  2  3  4  5  6  7  8  9 10
CAPS = {"Office":                    [1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "Storage":                   [1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "Entrance":                  [1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "BoothShowcase":             [1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "Stairs":                    [6, 8, 10, 12, 14, 16, 16, 16, 16, 16],
        "Kitchen":                   [1, 1, 2, 2, 2, 3, 3, 3, 4, 4],
        "OnlineShop":                [1, 1, 1, 2, 2, 2, 3, 3, 4, 4],
        "LumberMill":                [0, 1, 1, 1, 2, 2, 2, 3, 3, 3],
        "RecyclingYard":             [0, 0, 0, 1, 1, 2, 2, 2, 3, 3],
        "Stable":                    [1, 1, 2, 2, 2, 3, 3, 4, 4, 4],
        "LivingQuarter":             [1, 1, 2, 2, 2, 3, 3, 4, 4, 4],
        "ShearingRoom":              [1, 1, 2, 2, 2, 2, 3, 3, 3, 3],
        "LoveShack":                 [1, 1, 1, 1, 1, 1, 2, 2, 2, 2],
        "Barbershop":                [0, 0, 1, 1, 1, 2, 2, 2, 2, 2],
        "FitnessRoom":               [0, 0, 0, 0, 1, 1, 1, 2, 2, 2],
        "Knittery":                  [1, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "Stitchery":                 [0, 1, 1, 1, 1, 1, 1, 1, 1, 1],
        "Tailor":                    [0, 0, 1, 1, 1, 1, 1, 1, 1, 1],
        "Spindle":                   [0, 0, 0, 1, 1, 1, 1, 1, 1, 1],
        "DecorationWorkshop":        [0, 0, 1, 1, 1, 1, 1, 1, 1, 1],
        "Research":                  [0, 1, 1, 1, 1, 1, 1, 1, 1, 1]}

STABLE_PLACES = [6, 7, 8, 9, 10, 10]
LIVING_PLACES = [4, 5, 6, 7, 7]

# What one room makes in half a minute without help, and the share of the storage that it can
# hold back for its farmer at the first and at the last level. Of the kitchens it is one for each level: together
# they have cooked overnight for the evening's first three markets, whose price runs ahead of the storage.
MAKES = {"Kitchen": ("FoodCapacity", [6, 8, 10, 13, 20, 27, 30, 36, 46, 56],
                     (0.25, 0.25, 0.25, 0.4, 0.6, 0.45, 0.6, 0.55, 0.4, 0.4)),
         "OnlineShop": ("GoldCapacity", [6, 7, 8, 10, 12, 14, 16, 18, 21, 24], (0.25, 0.045)),  # a good part of a night
         "LumberMill": ("WoodCapacity", [4, 5, 7, 8, 10, 12, 14, 16, 18], (0.25, 0.05)),
         "RecyclingYard": ("MetalCapacity", [3, 5, 6, 7, 8, 9, 10], (0.2, 0.06))}
CAPACITIES = ["GoldCapacity", "FoodCapacity", "WoodCapacity", "MetalCapacity"]
SKILL_HELPS = 0.04                          # each point of a worker's skill adds this share


def office_needed(room, level):
    first, apart, _ = ROOMS[room]
    return EARLY[room] if level == 1 and room in EARLY else first + (level - 1) * apart


def highest(room):
    if room == "Office":
        return TOP
    if room not in ROOMS:
        return 1
    return min(HIGHEST.get(room, TOP), sum(office_needed(room, level) <= TOP for level in LEVELS))


def stored(office):
    """Coins, food, wood and metal that a farm of this headquarters level deals with."""
    return STORAGE[min(office, TOP) - 1]


def building_row(minutes, coins, wood, metal, office):
    return {"BuildingTime": minutes, "AlpacaCoinCost": coins, "WoodCost": wood, "MetalCost": metal,
            "RequiredHQLevel": office}


def room_level(room, level):
    if level > highest(room):
        return building_row(0, 0, 0, 0, TOP + 1)
    if room not in ROOMS:
        return building_row(0, STAIRS_PRICE if room == "Stairs" else 0, 0, 0, 1)
    office = office_needed(room, level)
    weight = ROOMS[room][2]
    # the storage is paid from the purse as it was before
    coins, _, wood, metal = stored(office - 1 if room == "Storage" and level > 1 else office)
    share = PRICE[office - 1] * weight
    if level > 1:                          # neighbours grow together, and are paid together
        share = min(share, 0.95 * SPARE / CAPS[room][office - 1])
    if level == 1:
        wood = metal = 0
    return building_row(MINUTES[office - 1] * (1 if office == 1 else weight),
                        nice(coins * share), nice(wood * share), nice(metal * share), office)


def office_level(level):
    if level == 1 or level > TOP:
        return building_row(0, 0, 0, 0, level - 1)
    coins, _, wood, metal = stored(level - 1)
    share = OFFICE_PRICE[level - 2]
    return building_row(OFFICE_MINUTES[level - 2], nice(coins * share), nice(wood * share), nice(metal * share), level - 1)


def building_info(room):
    make = office_level if room == "Office" else lambda level: room_level(room, level)
    return {"MaxLevel": highest(room),
            "BuildingInfoData": numbered((level, make(level)) for level in range(1, highest(room) + 2))}


def made(room, level):
    capacity, amounts, shares = MAKES[room]
    level = min(level, len(amounts))
    amount = amounts[level - 1]
    first, *_, last = shares
    share = shares[level - 1] if len(shares) > 2 else first + (last - first) * (level - 1) / (len(amounts) - 1)
    held = stored(office_needed(room, level))[CAPACITIES.index(capacity)]
    row = dict.fromkeys(CAPACITIES, 0)
    row[capacity] = nice(held * share)
    return row | {"BaseProductionPerHalfMin": amount, "DynamicMultiplier": round(amount * SKILL_HELPS, 2)}


def storage_row(level):
    held = [round(have * SPARE) + more * (level == 1) for have, more in zip(stored(level), FIRST_REWARDS)]
    return dict(zip(CAPACITIES, held)) | {"BaseProductionPerHalfMin": 0, "DynamicMultiplier": 0}


def tables():
    rooms = ["Office", *ROOMS, "Stairs", *FIXED]
    yield "buildingInfoTable", {"BuildingInfos": dictionary((room, building_info(room)) for room in rooms)}
    yield "hqInfoTable", {"BuildingSettingInfoData": numbered(
        (hq, {"BuildCap": dictionary((room, caps[hq - 1]) for room, caps in CAPS.items() if caps[hq - 1])}) for hq in LEVELS)}
    yield "stableInfo", {"StableInfoData": numbered(
        (level, {"AlpacaSize": places}) for level, places in enumerate(STABLE_PLACES, 1))}
    yield "livingRoomInfo", {"LivingRoomInfoData": numbered(
        (level, {"WorkerSize": places}) for level, places in enumerate(LIVING_PLACES, 1))}

    def levels(make, room):
        return {"RessourceInfoData": numbered((level, make(level)) for level in range(1, highest(room) + 2))}
    yield "ressourceInfoTable", {"RessourceInfo": dictionary(
        [("Storage", levels(storage_row, "Storage"))]
        + [(room, levels(lambda level, room=room: made(room, level), room)) for room in MAKES])}

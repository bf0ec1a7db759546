"""The long way from the first table in the meadow to the city: missions, what they ask and pay, and the levels they bring.

Areas and missions count from 1 here, as in the table. `strongest(n)` is the one curve behind all of it: how strong a farm is
expected to be at the n-th mission of the game. Whoever makes a rival for a mission takes his level from it as well.
"""
import json
from functools import cache
from math import exp, log
from pathlib import Path

import rooms
from products import PRODUCTS
from tables import nice, numbered

ASSETS = Path(__file__).parents[2] / "assets"

MISSIONS = [14, 16, 18, 20, 22, 24, 50, 50, 50, 101]      # the last one is the barrier at the edge of town
COUNTED = MISSIONS[:-1] + [100]
AREAS = range(1, 11)

# To reach a headquarters level: mission won, best product, best trading skill, alpacas; and the player level we expect by then.
OFFICE = {2: (1, 7, 1, 1, 2, 4),
          3: (2, 2, 4, 1, 5, 9),
          4: (2, 16, 7, 8, 8, 14),
          5: (3, 16, 13, 14, 11, 20),
          6: (4, 18, 19, 21, 14, 27),
          7: (5, 20, 26, 29, 18, 35),
          8: (6, 24, 34, 38, 22, 45),
          9: (7, 50, 46, 50, 29, 60),
          10: (10, 25, 60, 62, 34, 82)}
# Share of the stored food that a market day takes, by headquarters level.
FOOD = [0.12, 0.07, 0.07, 0.08, 0.1, 0.12, 0.19, 0.2, 0.38, 0.5]
BOSS_FOOD = 0.5                                           # of it: the third try in a row is an easier one, so a store should pay for it
PAY, GOODS, AT_THE_END = 0.04, 0.02, 1.6                  # share of the coins, and of the wood or metal, that a market brings, and what it grows to
LAST_LEVEL = 100                                          # the highest level a player is shown

PER_UPGRADE = [10, 15, 20, 28, 38, 50, 65, 85, 110, 140]  # experience, by headquarters level
PER_MISSION = [20, 25, 30, 40, 50, 60, 70, 90, 110, 130]  # and by area

# What a team does to a guest in a second: in the first markets, and at the end of each land. `./test 'Weeks.*'` prints how a
# living player's power stands against the rivals that follow from it.
FIRST_CHARM = [(1, 9.4), (3, 21), (4, 21.5), (8, 42)]
CHARM = [56, 140, 270, 430, 750, 1300, 2500, 4400, 5700, 9100]

FIRST_CUSTOMERS = [3, 3, 3, 5]                            # the opening tells its jokes to these counts
MOST_CUSTOMERS = 8                                        # so that a match takes a minute, and a boss a little more
# Seconds that such a team needs for a customer. After a few hits luck decides, after many the stronger one wins.
SECONDS = [(1, 5), (4, 5), (5, 10.5), (30, 9), (60, 8.3), (164, 8.1)]
TRENDS = {"none": 0, "fun": 1, "fame": 2, "green": 3, "boss": 4}

# What a match gives besides coins.
GIFTS = {(1, 1): "Booth Fruit Stand", (1, 2): "Stage Picnic Blanket", (1, 6): "AddonMini Flower Pot"}
BOSS_GIFTS = ["Booth Truck", "Booth Mobile 3", "Booth Lake", "Booth Temple", "Booth Mystical", "Booth Ranger Hut",
              "Booth FjordHouse", "Booth Fortress", "Booth Japanese1", "Booth FerrisWheel"]
BOSS_BOXES = ["Splendid Box"] * 5 + ["VIP Chest"] * 5


def position(area, mission):
    """Number of the mission in the whole game, from 1."""
    return sum(MISSIONS[:area - 1]) + mission


def between(anchors, at):
    for (x0, y0), (x1, y1) in zip(anchors, anchors[1:]):
        if at <= x1:
            return y0 + (y1 - y0) * (at - x0) / (x1 - x0)
    return anchors[-1][1]


def office_expected(number):
    return 1 + sum(number > position(*row[:2]) for row in OFFICE.values())


def strongest(number):
    anchors = [(1, 1)] + [(position(*row[:2]), row[5]) for row in OFFICE.values()] + [(sum(COUNTED), LAST_LEVEL)]
    return round(between(anchors, number))


def charm_expected(number):
    """Of the team that somebody has at the n-th mission who plays an hour each evening. It grows by the same share from one to the next."""
    ends = [(position(area, COUNTED[area - 1]), charm) for area, charm in enumerate(CHARM, 1)]
    return exp(between([(at, log(charm)) for at, charm in FIRST_CHARM + ends], number))


def is_boss(area, mission):
    return mission == COUNTED[area - 1]


def customers(area, mission):
    number = position(area, mission)
    if number <= len(FIRST_CUSTOMERS):
        return FIRST_CUSTOMERS[number - 1]
    return min(6 + number // 18, MOST_CUSTOMERS) + (2 if is_boss(area, mission) else 0)


def trend(area, mission):
    if is_boss(area, mission):
        return TRENDS["boss"]
    if position(area, mission) == 9:                      # the lesson about them is given here, with a piece for it:
        return TRENDS["green"]                            # PLEASES in decorations.py
    if position(area, mission) < 9 or mission % 2:
        return TRENDS["none"]
    return 1 + (mission // 2 + area) % 3


def box(area, mission):
    if (area, mission) in [(1, 1), (1, 4)]:
        return "Mystery Box"
    if is_boss(area, mission):
        return BOSS_BOXES[area - 1]
    return {0: "Mystery Box", 3: "Supply Crate", 6: "Market Crate"}.get(mission % 10, "")


def dealt_with(number):
    """Coins, food, wood and metal, as they grow from one headquarters level to the next, and on to the last market."""
    anchors = [(1, 1)] + [(position(*row[:2]), office) for office, row in OFFICE.items()]
    stocks = [(at, rooms.stored(office)) for at, office in anchors]
    stocks.append((sum(COUNTED), [AT_THE_END * held for held in rooms.stored(rooms.TOP)]))
    return [between([(at, held[kind]) for at, held in stocks], number) for kind in range(4)]


@cache
def storage_asked(number):
    """The level that the tasks have led the storage to before they ask for the n-th mission, or one after it."""
    tasks = json.loads((ASSETS / "balance" / "storyQuestTable.json").read_text(encoding="utf-8"))["StoryQuest"]["list"]
    level = 1
    for task in (row["ProgressionCheck"].split("-") for chapter in tasks for row in chapter["Value"]):
        if task[0].isdigit() and position(int(task[0]), int(task[1])) >= number:
            break
        if task[:2] == ["UPGRADEBUILDING", "Storage"]:
            level = int(task[2])
    return level


def mission_row(area, mission, name):
    number = position(area, mission)
    office = office_expected(number)
    food = rooms.stored(office)[1]
    shelves = rooms.stored(storage_asked(number))         # what finds no room is not promised
    coins, _, wood, metal = [amount if shelf else 0 for amount, shelf in zip(dealt_with(number), shelves)]
    boss = is_boss(area, mission)
    more = 2 if boss else 1                               # of the pay
    seconds = between(SECONDS, number) * (1.25 if boss else 1)
    gift = BOSS_GIFTS[area - 1] if boss else GIFTS.get((area, mission), "No Reward")
    return {"MissionName": name,
            "FoodCost": 20 if number <= 3 else nice(food * FOOD[office - 1] * (BOSS_FOOD if boss else 1)),
            "HumanHealth": nice(charm_expected(number) * seconds),
            "customerTrend": trend(area, mission),
            "ObjectTrend": list(PRODUCTS)[number % len(PRODUCTS)] if number > 10 else "",
            "Time": 600,
            "RequiredCustomer": customers(area, mission),
            "GoldReward": nice(coins * PAY * more),
            "WoodReward": nice(wood * GOODS * more) if mission % 2 == 0 else 0,
            "MetalReward": nice(metal * GOODS * more) if mission % 2 else 0,
            "LootboxReward": box(area, mission),
            "GemReward": 25 if boss else 5 if mission % 5 == 0 else 0,
            "BerryReward": 3 if boss else 1 if number > 11 and mission % 4 == 0 else 0,
            "FixedReward": gift}


def upgrades(office):
    """Room levels that can be gained while the headquarters stands at this level, as experience counts them."""
    gained = 1                                            # the office itself
    for room, caps in rooms.CAPS.items():
        if room in ["Office", "Stairs", *rooms.FIXED]:
            continue
        now, before = caps[office - 1], caps[office - 2] if office > 1 else 0
        needs = [rooms.office_needed(room, level) for level in range(1, rooms.highest(room) + 1)]
        gained += before * needs.count(office) + (now - before) * sum(need <= office for need in needs)
    return gained


def experience(office, number):
    """Of a farm that has just reached this headquarters level, with so many missions won."""
    total = sum(PER_UPGRADE[tier - 1] * upgrades(tier) for tier in range(1, office))
    for area, count in enumerate(COUNTED, 1):
        total += PER_MISSION[area - 1] * max(0, min(count, number - sum(COUNTED[:area - 1])))
    return total


def thresholds():
    """Experience at which each level begins: even steps between two headquarters levels."""
    anchors = [(1, 0)] + [(row[5], experience(office, position(*row[:2]))) for office, row in OFFICE.items()]
    anchors.append((LAST_LEVEL + 1, experience(rooms.TOP + 1, sum(COUNTED))))
    return [{"PlayerLvl": level, "ExpOnLvl": round(between(anchors, level))} for level in range(1, LAST_LEVEL + 2)]


def names():
    lines = (ASSETS / "texts" / "en.txt").read_text(encoding="utf-8").splitlines()
    return dict(line.split(" = ", 1) for line in lines if " = " in line and not line.startswith("#"))


def tables():
    told = names()
    yield "biomMissionInfoTable", {"BiomMissionInfo": numbered(
        (area, {"TradingMissionInfoData": numbered(
            (mission, mission_row(area, mission, told[f"Missions/Names/{area}-{mission}"]))
            for mission in range(1, MISSIONS[area - 1] + 1))}) for area in AREAS)}
    yield "HQUpgradeModulTable", {"HQUpgradeInfo": numbered(
        (office, {"Biom": row[0], "Level": row[1], "ProductLevel": row[2], "AlpacaTradeshowSkill": row[3],
                  "AlpacaAmount": row[4]}) for office, row in OFFICE.items())}
    yield "playerLevelTable", {
        "playerLevelInfos": thresholds(),
        "PlayerLevelInfo": numbered(
            (tier, {"expPerUpgrade": PER_UPGRADE[tier - 1], "possibleUpdateCount": upgrades(tier),
                    "expPerMission": PER_MISSION[tier - 1], "possibleMissionCount": COUNTED[tier - 1]}) for tier in AREAS)}

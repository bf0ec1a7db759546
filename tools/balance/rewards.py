"""Presents of all kinds. Amounts are shares of what the storage holds at that time, so they never come too big or too small."""
import missions
import rooms
from strength import M, team
from tables import nice, numbered

RARITIES = ["Common", "UnCommon", "Rare", "Epic", "Legendary"]


def part(office, share, least=40):
    """Coins, food, wood, metal. Wood and metal are promised before the storage takes them, so they start small."""
    return [max(least, nice(held * share)) for held in rooms.stored(office)]


def office_of(player_level):
    return 1 + sum(player_level >= row[5] for row in missions.OFFICE.values())


def diamonds(row):
    """What a diamond buys; rows go by storage or headquarters level, the office looks one higher."""
    coins, food, wood, metal = rooms.stored(row)
    return {"MinDiamond": 2 + row / 2, "BuildingTimeDiamond": 2 + row,
            "GoldDiamond": nice(coins / 80), "FoodDiamond": nice(food / 40),
            "WoodDiamond": max(10, nice(wood / 60)), "MetalDiamond": max(8, nice(metal / 60)),
            "Pets": 450, "GoldenKeys": 60, "GoldenMegaphones": 45, "PigmentSmall": 80, "PigmentBig": 300, "TicketFill": 30,
            "AuctionHouseAlpacaPriceUncommon": 60, "AuctionHouseAlpacaPriceRare": 150, "AuctionHouseAlpacaPriceEpic": 400,
            "AuctionHouseAlpacaPriceLegendary": 950, "AuctionHouseAlpacaPriceHero": 1500,
            "ShearingFullFill": 5, "Training": 4 + row, "GrowUp": 8 + 2 * row}


def box_unit(player_level):
    coins, food, wood, metal = rooms.stored(office_of(player_level))
    row = {}
    for name, held, share in [("Coin", coins, 0.02), ("Food", food, 0.04), ("Metal", metal, 0.025), ("Wood", wood, 0.025)]:
        row |= {f"{name}ValueMin": nice(held * share), f"{name}ValueMax": nice(held * share * 1.5)}
    return row


def hike_rows(office):
    coins, food, wood, metal = rooms.stored(office)
    return [{"SkillLevel": skill, "GoldReward": nice(coins * share), "FoodReward": nice(food * share),
             "WoodReward": nice(wood * share), "MetalReward": nice(metal * share)}
            for skill, share in [(0, 0.05), (5, 0.06), (12, 0.075), (25, 0.09), (45, 0.11), (70, 0.13)]]


def hike_drop(office):
    coins, food, wood, metal = part(office, 0.06)
    chances = [(60, 30, 8, 2, 0), (58, 30, 9, 3, 0), (55, 31, 10, 3, 1), (50, 33, 12, 4, 1), (46, 34, 14, 5, 1),
               (42, 34, 16, 6, 2), (38, 34, 18, 8, 2), (34, 34, 20, 9, 3), (30, 34, 22, 11, 3), (26, 34, 24, 12, 4)][office - 1]
    return {"HQLevel": office, "GoldDrop": coins, "FoodDrop": food, "WoodDrop": wood, "MetalDrop": metal,
            "WoolDrop": 40 * office, "AuctionDrop": 2 + office // 3, "QuallityDrop": 5 * office} \
        | {f"{name}Percentage": chance for name, chance in zip(RARITIES, chances)} \
        | {"BoothPercentage": 20, "AddonPercentage": 22, "StagePercentage": 20, "MiniAddonPercentage": 23, "AlpacaAccPercentage": 15}


def accessory(bracket):
    """Coolness by a fifth of the level, and the magic fabric that a full upgrade of three steps takes: most of a day's."""
    step = max(4, round(0.3 * bus_score(5 * bracket + 2)))
    return {"StartMinCoolness": 2 + 2 * bracket, "StartMaxCoolness": 4 + 3 * bracket,
            "UpgradeMinCoolness": 1 + bracket, "UpgradeMaxCoolness": 2 + bracket * 3 // 2,
            "CostPerFullUpgrade": 3 * step, "RecylePerFullUpgrade": step,
            "UpgradeMinTrend": 1 + bracket // 2, "UpgradeMaxTrend": 1 + bracket, "StartTrendCoolness": 2 + 2 * bracket}


def guests(number):
    """In a bus: also the first ones are full, else most of a rush would be waiting for the next."""
    return min(8 + number // 15, 10), min(9 + number // 10, 16)


def bus_score(number):
    """Points after this bus: each one pays for every seat, else winning the last guest would be worth nothing."""
    return 10 + sum(9 + each // 10 for each in range(1, number + 1)) if number else 0


def bus(number):
    """Buses get fuller and pickier. The score is also the daily magic fabric of a player of that level."""
    least, most = guests(number)
    shares = [(70, 25, 5, 0, 0), (55, 32, 11, 2, 0), (42, 35, 17, 5, 1), (30, 36, 22, 9, 3), (20, 34, 27, 14, 5)][min(number // 20, 4)]
    return {"HumanHealth": nice(team(max(1, number)) * max(1.1, number / 50)) + 5, "Reward": bus_score(number),
            "HumanAmountMin": least, "HumanAmountMax": most,
            "AlpacaAccessorieDropChance": min(5 + number // 5, 25)} | {f"To{name}": share for name, share in zip(RARITIES, shares)}


def advert(office):
    return {"hqLevel": office, "MinFinishInstantBuild": 5, "MinFinishInstantUsual": 5, "MinFinishInstantWares": 5,
            "skipPercentage": 50, "timeSkipValueMax": 30 + 15 * office, "dailyBreedingLimit": 3, "dailyBusLimit": 3}


def wheel(office):
    coins, food, wood, metal = part(office, 0.1)
    return {"CommonGold": coins, "CommonFood": food, "CommonWood": wood, "CommonMetal": metal,
            "UnCommonWool": 60 * office * office, "UnCommonAuctionTickets": 4 + office, "UnCommonMagicFabric": nice(0.6 * bus_score(missions.OFFICE[office][5] if office > 1 else 1)),
            "RareSplendid": 1, "RareSupply": 1, "RareMystery": 2, "EpicMegaphone": 1, "EpicDiamonds": 40, "LegendaryDiamonds": 150,
            "RareColorPigment": 1, "RareBerrys": 2 + office // 3,
            "ChancesCommon": 45, "ChancesUnCommon": 30, "ChancesRare": 17, "ChancesEpic": 7, "ChancesLegenary": 1}


def talent_show(office):
    row = {"HQLevel": office}
    for name, share, more in [("Common", 0.04, 1), ("UnCommon", 0.07, 2), ("Rare", 0.12, 4)]:
        row |= dict(zip([f"{name}{what}" for what in ["Gold", "Food", "Wood", "Metal"]], part(office, share)))
        row |= {f"{name}AuctionTickets": more * (2 + office // 3), f"{name}Yarn": more * office}
        if name != "Rare":
            row |= {f"{name}Wool": 75 * office * office * more, f"{name}QuallityPatches": 5 * office * more}
    return row | {"UnCommonBerries": 1, "RareMysterieBox": 1, "RarePigments": 1, "RareBerries": 3,
                  "EpicBerries": 8, "EpicDiamonds": 40, "EpicMegaphone": 1, "LegendaryDiamonds": 150, "LegendaryKey": 1,
                  "ChanceCommon": 48, "ChanceUnCommon": 30, "ChanceRare": 15, "ChanceEpic": 6, "ChanceLegenary": 1}


def market_day(storage):
    coins, _, wood, metal = rooms.stored(storage)
    return {"StorageLVL": storage, "Gold": nice(coins * 0.03), "Wood": nice(wood * 0.02), "Metal": nice(metal * 0.02)}


def tables():
    yield "premiumInfoTable", {"PremiumTransferData": numbered((row, diamonds(row)) for row in range(1, rooms.TOP + 2))}
    yield "RessourceDropTable", {"RessTable": numbered(
        (level, box_unit(level)) for level in range(0, missions.LAST_LEVEL + 1))}
    yield "HikingLevelInfoDataTable", {"HikingLevelInfoData": numbered((hq, hike_rows(hq)) for hq in rooms.LEVELS)}
    yield "HikeDropInfo", {"HikeDropInfoData": numbered((hq, hike_drop(hq)) for hq in rooms.LEVELS)}
    yield "AlpacaAccessoriesInfo", {"AlpacaAccessoriesInfoData": numbered(
        (bracket, accessory(bracket)) for bracket in range(0, M // 5 + 1))}
    yield "BusRushInfo", {"BusRushInfoData": numbered((number, bus(number)) for number in range(0, M + 1))}
    yield "AdValueInfo", {"AdValueInfoData": numbered((hq, advert(hq)) for hq in rooms.LEVELS)}
    yield "SpinningWheelInfo", {"SpnningWheelInfoData": numbered((hq, wheel(hq)) for hq in rooms.LEVELS)}
    yield "TalentShowRewardInfo", {"TalentShowRewardInfoData": numbered((hq, talent_show(hq)) for hq in rooms.LEVELS)}
    yield "DailyRessourceRewardInfo", {"DailyRessourceRewardInfoData": numbered(
        (level, market_day(level)) for level in range(1, rooms.highest("Storage") + 1))}

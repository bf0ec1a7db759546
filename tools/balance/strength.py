"""How strong things are by their level, and how strong a team of that level is at the booth."""
from products import PRODUCTS
from tables import dictionary, numbered

M = 150                                     # no item, animal or skill grows beyond this level
RARITIES = ["Common", "UnCommon", "Rare", "Epic", "Legendary", "Unique"]
WORTH = [1, 1.15, 1.35, 1.6, 1.9, 2.2]      # of a rarity against common

# Part of the points that goes into plain attraction; the rest makes things quicker, luckier or louder.
ATTRACTION = ({"Alpaca": 60, "Booth": 60, "Stage": 50, "Addon": 40, "MiniAddon": 40}
              | {name: product.looks for name, product in PRODUCTS.items()})


def score(level, rarity=0):
    """Points of an item: a level always adds some, later ones a little more."""
    return round((12 + 3 * level + 0.05 * level * level) * WORTH[rarity])


def alpaca_score(level, rarity=0):
    """An alpaca stands alone beside booths of four pieces and sellers with three wares, so what it learns counts for more."""
    return round(score(level, rarity) * (1 + min(max(level - 5, 0), 30) / 25))


def scores(level, of=score):
    return {f"{name}Score": of(level, rarity) for rarity, name in enumerate(RARITIES)}


def team(level):
    """Attraction a second of a well-kept team: booth pieces, worker with products, alpacas. It fills up over the first levels."""
    pieces = min(1.6 + 0.35 * level, 7)
    return score(level, 1) * pieces * 0.55 / 2


def trend(level):
    row = {}
    for rarity, name in enumerate(RARITIES):
        low = max(1, round(score(level, rarity) * 0.15))
        row |= {f"{name}Min": low, f"{name}Max": round(low * 1.5) + 1}
    return row | {"Percentage": min(60, 15 + level // 2)}


def grown(first, last, level, digits=0):
    """A value that climbs evenly from level 1 to 100 and stays there."""
    value = first + (last - first) * min(level - 1, 99) / 99
    return round(value, digits) if digits else round(value)


def effect(level):
    points = score(level)
    return {
        "SparkleAttraction": round(points * 0.8), "RapidHits": grown(3, 8, level), "RapidPerc": grown(30, 80, level),
        "RecoupAttraction": round(points * 0.6), "ProcHits": grown(6, 3, level), "ProcAttraction": points,
        "SpectacleBonus": round(points * 0.25), "ToxicPer": grown(10, 35, level), "BuildUpPerc": grown(3, 12, level),
        "VulnPer": grown(10, 30, level), "VulnDMG": round(points * 0.3), "AscensDMG": round(points * 2.5),
        "NoCritDMG": max(1, round(points * 0.1)), "LevelUpPer": grown(5, 25, level), "LightSpeedPer": grown(10, 40, level),
        "DropPer": grown(5, 25, level), "RarityUpsPer": grown(2, 12, level), "MilkItFood": grown(5, 150, level),
        "PiggyBankGold": grown(20, 1500, level), "WMPFood": grown(3, 100, level), "WMPGold": grown(15, 1000, level),
        "FinalForm": grown(5, 30, level), "MoneyTime": grown(5, 30, level), "QualiPer": grown(5, 25, level),
        "BreedForSpeedPer": grown(5, 35, level), "LevelsForDaysPer": grown(5, 25, level), "GrowUpPer": grown(10, 50, level)}


def tables():
    levels = range(1, M + 1)
    yield "gearScoreMatrix", {"GearScoreMatrixData": dictionary(
        (kind, {"PrimartyPercentage": part, "SecondaryPercentage": 100 - part}) for kind, part in ATTRACTION.items())}
    yield "gearScoreInfo", {"GearScoreInfoData": numbered((level, scores(level)) for level in levels)}
    yield "gearScoreInfoAlpaca", {"GearScoreInfoData": numbered((level, scores(level, alpaca_score)) for level in levels)}
    yield "TrendStatInfoTable", {"TrendStatInfo": numbered((level, trend(level)) for level in levels)}
    yield "effectValueTable", {"EffectValue": numbered((level, effect(level)) for level in levels)}

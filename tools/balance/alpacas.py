"""Alpacas: how they are bred, trained and shorn, and what the auction house thinks of them."""
import rooms
from strength import M
from tables import numbered

RARITIES = ["Common", "UnCommon", "Rare", "Epic", "Legendary"]

# Babies take after their parents' skill, up to a ceiling by the love shack's level.
PARENTS = [0, 5, 9, 14, 20, 28, 38, 50, 64, 80, 98]
CEILING = [14, 30, 50, 74, 100]
BEST_BABY = [1, 2, 3, 4, 4]                 # rarity that each shack level can bring forth


def breeding_minutes(level):
    """The first babies come while you look on; a level 100 one takes a night."""
    return 0.5 if level <= 4 else min(540, round(1.4 * (level - 4) ** 1.3 + 1))


def growing_minutes(level):
    return 0.5 if level <= 4 else min(480, round(1.1 * (level - 4) ** 1.3 + 1))


def training_minutes(skill):
    return round(min(4 * 1.05 ** (skill - 1), 240), 1)


def baby_levels(shack):
    rows = []
    for skill in PARENTS:
        low = max(1, skill * 6 // 10)
        high = min(max(low + 2 + skill // 8, skill * shack // 5), CEILING[shack - 1])  # in the best shack as good as they
        if rows and low >= high:
            break
        rows.append({"SkillLevel": skill, "MinLevel": low, "MaxLevel": high})
    return rows


def baby_rarity(first, second, shack):
    """Mostly the lesser parent's, sometimes the better one's, now and then one above."""
    shares = [0] * 5
    best = BEST_BABY[shack - 1]
    chance = 6 + 2 * shack
    above, better = min(second + 1, best), min(second, best)
    lesser = min(first, best)
    shares[above] += chance if above > better else 0
    shares[better] += 20 + 5 * shack
    shares[lesser] += 100 - sum(shares)
    return {"RarityA": first, "RarityB": second} | {f"To{name}": share for name, share in zip(RARITIES, shares)}


def wool(skill):
    """Wool of one cycle, with the odd special fleece from practised hands."""
    return {"WoolAmount": 3 + skill // 6, "OddFleece": skill // 10, "CuriousFleece": skill // 20,
            "NoteworthyFleece": skill // 35, "OutstandingFleece": skill // 60, "UniqueFleece": skill // 90}


CYCLES = [20, 40, 70, 110, 150, 190, 230, 270, 310, 360, 360]        # half minutes an alpaca can be left in the shearing room

BUY = [20, 45, 90, 190, 420]                # auction tickets by rarity at the first headquarters level
SALE = [0.1, 0.15, 0.2, 0.2, 0.2]           # share of it that a sale brings; common ones are bred in a minute
OFFERED = [(80, 18, 2, 0, 0), (72, 24, 4, 0, 0), (64, 28, 7, 1, 0), (57, 31, 10, 2, 0), (50, 33, 13, 4, 0),
           (44, 34, 16, 5, 1), (38, 35, 19, 7, 1), (33, 35, 21, 9, 2), (28, 34, 24, 11, 3), (24, 33, 26, 13, 4)]
PRICES = ["CommonPrice", "UncommonPrice", "RarePrice", "EpicPrice", "LegendaryPrice"]


def buying(office):
    shares = dict(zip([f"To{name}" for name in RARITIES], OFFERED[office - 1]))
    return dict(zip(PRICES, ticket_prices(office))) | shares | {"HeroChance": 0 if office < 3 else office / 2}


def ticket_prices(office):
    return [round(price * (1 + 0.25 * (office - 1))) for price in BUY]


def tables():
    levels = range(1, M + 1)
    shacks = range(1, rooms.highest("LoveShack") + 1)
    yield "breedingInfoTable", {"BreedingInfoData": numbered(
        (level, {"BreedingTime": breeding_minutes(level), "GrowUpTime": growing_minutes(level)}) for level in levels)}
    yield "breedingLevelInfoDataTable", {"BreedingLevelInfoData": numbered((shack, baby_levels(shack)) for shack in shacks)}
    yield "breedingProbabilityInfoTable", {"BreedingProbabilityInfoData": numbered(
        (shack, [baby_rarity(a, b, shack) for a in range(5) for b in range(a, 5)]) for shack in shacks)}
    yield "alpacaTrainingInfo", {"AlpacaTrainingInfoData": numbered(
        (level, {"AlpacaTrainingTime": training_minutes(level)}) for level in levels)}
    yield "shearingResultInfoData", {"ShearingResultInfoData": numbered((level, wool(level)) for level in levels)}
    yield "shearingRoomContainerInfo", {"ShearingRoomContainerInfoData": numbered(
        (level, {"Capacity": cycles}) for level, cycles in enumerate(CYCLES, 1))}
    yield "AuctionBuyInfoDataTable", {"AuctionBuyInfoData": numbered((hq, buying(hq)) for hq in rooms.LEVELS)}
    yield "AuctionSaleInfoDataTable", {"AuctionSaleInfoData": numbered(
        (hq, {name: int(price * share) for name, price, share in zip(PRICES, ticket_prices(hq), SALE)}) for hq in rooms.LEVELS)}
    yield "CoolnessBonbonBuffInfo", {"CoolnessBonbonBuffInfoData": numbered(
        (level, {"CoolnessIncrease": 1 + level // 12}) for level in levels)}

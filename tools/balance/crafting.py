"""What the workshops make: wool products, yarn, tools for the market and booth pieces."""
import rooms
from products import PRODUCTS
from strength import ATTRACTION, score
from tables import dictionary, nice, numbered

TOP = 100                                   # highest product level
LEVEL_FIELDS = {"Knittery": "KnitteryLevel", "Stitchery": "StitcheryLevel", "Tailor": "TailorLevel"}
RARE_FROM = [0, 10, 25, 45, 70]             # product level at which each rarity begins

# Highest product level by workshop level; the younger workshops learn faster, all arrive together.
REACH = {"Knittery": [8, 14, 20, 28, 36, 46, 56, 68, 82, 100],
         "Stitchery": [10, 18, 26, 35, 45, 56, 68, 82, 100],
         "Tailor": [14, 24, 34, 44, 56, 68, 82, 100]}

FLEECES = ["OddFleece", "CuriousFleece", "NoteworthyFleece", "OutstandingFleece", "UniqueFleece"]


def wool_a_step(level):
    """Five steps fill one level."""
    return max(2 * level, round(0.06 * level ** 2.4))


def yarn_a_step(level):
    """Yarn comes with the spindle, so nobody needs it before."""
    return 0 if level < 29 else 1 + (level - 29) // 6


def rarity(level):
    return sum(level >= first for first in RARE_FROM) - 1


def product_row(name, level):
    product, kind = PRODUCTS[name], rarity(level)
    points = score(max(level, 1), kind)
    plain = round(points * ATTRACTION[name] / 100)
    stats = dict.fromkeys(["BaseAttraction", "EntAttraction", "ConsAttraction", "PrestAttraction",
                           "AttractionSpeed", "CritChance", "CritBonus", "AttractionBonus"], 0)
    stats["BaseAttraction"] = plain
    stats[product.knack] = 2 * (points - plain)           # knacks count double
    if kind:
        stats[product.loved_by] = plain // 4
    return {"ProductLevel": level, "ProductRarity": kind, "ProductPrefix": "0",
            "CraftingTime": 0.5 if level < 10 else level / 10,
            "RessourceCost": f"{wool_a_step(level)}W:{yarn_a_step(level)}Y",
            "DiamondCost": 2 + level, "DiamondCostVariant": 2 + level * 4 // 5,
            "RecycleWool": max(1, wool_a_step(level))} | stats


def sale_row(name, level):
    common = 4 + 1.5 * level * PRODUCTS[name].worth
    columns = {"CommonValue": 1, "UnCommonValue": 1.2, "RareValue": 1.5, "EpicValue": 2, "LegendValue": 3}
    return {"ProduceTime": 0.5} | {column: round(common * more) for column, more in columns.items()}


def recipe_row(name, product):
    needed = {field: product.taught_at if workshop == product.workshop else 0 for workshop, field in LEVEL_FIELDS.items()}
    return needed | {"GoldCost": product.coins, "WoodCost": product.wood, "MetalCost": product.metal,
                     "InitialLevel": 0 if name == "Socks" else 1}


def reach(workshop, level):
    levels = REACH[workshop]
    return levels[min(level, len(levels)) - 1]


def spindle_row(level):
    """A better spindle makes more at once, and each ball of yarn takes a little less wool and time."""
    yarn = min(2 + level, 10)
    return {"WoolCost": round(yarn * (10.3 - 0.3 * level)), "ProducedYarn": yarn, "TimeToProduce": 6 + 2 * level}


# Tools for the market: coins, wood, wool and metal of one, as share of what the storage holds (wool: pieces at the first office).
TOOLS = {"Megaphone": (0.010, 0.010, 20, 0), "Sleep": (0.008, 0.015, 15, 0), "Treats": (0.010, 0.008, 10, 0),
         "Rain": (0.012, 0.010, 25, 0.010), "Confetti": (0.015, 0.008, 30, 0.012)}
TOOL_TIMES = {"Megaphone": "UpgradeTimeMegaphon", "Sleep": "UpgradeTimeSleeping", "Treats": "UpgradeTimeTreats",
              "Rain": "UpgradeTimeRainCloud", "Confetti": "UpgradeTimeConfetti"}


def tool_costs(office):
    coins, _, wood, metal = rooms.stored(office)
    more = 1 + max(0, office - 5) / 2                     # late farms have more wood and metal than their rooms take

    def cost(share):
        return f"G{nice(coins * share[0])}:WO{share[2] * office}:W{nice(wood * share[1] * more)}:M{nice(metal * share[3] * more)}"
    return {f"{tool}Cost": cost(share) for tool, share in TOOLS.items()}


def tool_upgrade(level):
    _, _, wood, metal = rooms.stored(max(rooms.office_needed("Research", 1), level))
    share = 0.05 + 0.02 * level
    return ({f"{tool}WoodCost": nice(wood * share) for tool in TOOLS} | {f"{tool}MetalCost": nice(metal * share) for tool in TOOLS}
            | {field: 30 * level for field in TOOL_TIMES.values()})


def booth_piece_minutes(level):
    times = {"CraftingTimeCommon": 5, "CraftingTimeUnCommon": 15, "CraftingTimeRare": 45, "CraftingTimeEpic": 120,
             "CraftingTimeLegendary": 300}
    return {field: round(minutes * (0.5 + level / 50), 1) for field, minutes in times.items()}


def tables():
    shown = range(0, TOP + 2)                             # the screen previews one more than the highest
    yield "ItemProductCraftingTable", {"ItemProductCraftingInfoData": dictionary(
        (name, {"ItemProductCraftingInfo": numbered((level, product_row(name, level)) for level in shown)}) for name in PRODUCTS)}
    yield "productInfoTable", {"ProductInfo": dictionary(
        (name, {"ProductInfoData": numbered((level, sale_row(name, level)) for level in shown)}) for name in PRODUCTS)}
    yield "ProductRecipeInfo", {"ProductRecipeInfoData": dictionary(
        (name, recipe_row(name, product)) for name, product in PRODUCTS.items())}
    yield "recipeMaxInfo", {"RecipeMaxInfoData": numbered(
        (level, {"MaxKnittery": reach("Knittery", level), "MaxStichery": reach("Stitchery", level),
                 "MaxTailor": reach("Tailor", level)}) for level in range(1, rooms.TOP + 2))}
    levels = range(1, TOP + 1)
    yield "recipeCostInfo", {"RecipeCostInfoData": numbered(
        (level, {"Rarity": rarity(level), "ItemNamePrefix": "0", "CraftingTime": 0.5 if level < 10 else level / 10,
                 "WoolCost": wool_a_step(level), "SalvageType": FLEECES[rarity(level)], "SalvageMax": 1 + level // 20})
        for level in levels)}
    yield "recipeUpgradesInfo", {"RecipeUpgradesInfoData": numbered(
        (level, {"XPNeeded": 10 * (level - 1) + 2 * (level - 1) ** 2}) for level in levels)}
    yield "SpindleInfoDataTable", {"SpindleInfoData": numbered(
        (level, spindle_row(level)) for level in range(1, rooms.highest("Spindle") + 2))}
    yield "UseableRecipeInfo", {
        "UseableRecipeCostInfoData": numbered((hq, tool_costs(hq)) for hq in rooms.LEVELS),
        "UseableRecipeTimeInfoData": {"MegaphoneTime": 10, "SleepTime": 8, "TreatsTime": 6, "RainTime": 12, "ConfettiTime": 15,
                                      "StackSize": 99},
        "UseableRecipePowerData": {"MegaphoneDMGPercentage": 60, "SleepTime": 18, "TreatsAttSpeedPercentage": 400, "TreatsTime": 12,
                                   "RainTime": 10, "RainAttractionReducePercentage": 50, "ConfettiDMGPercentage": 12,
                                   "ConfettiTime": 10}}
    yield "UseableRecipeUpgradeInfo", {"UseableRecipeUpgradeInfoData": numbered((level, tool_upgrade(level)) for level in rooms.LEVELS)}
    yield "decoCraftingRoomInfo", {"DecoCraftingRoomInfoData": numbered(
        (level, {"LevelMax": min(100, 16 + 12 * (level - 1))}) for level in range(1, rooms.highest("DecorationWorkshop") + 2))}
    yield "craftingDecoInfo", {"CraftingDecoInfoData": numbered((level, booth_piece_minutes(level)) for level in levels)}

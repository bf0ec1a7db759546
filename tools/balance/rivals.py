"""Who stands behind the other booth: a team as large as the player's should be by then, and as charming, times STRENGTH.

`./test 'MatchBalance*'` plays the missions with the team a player has when he meets them, and prints his chances.
"""
import json

import crafting
import decorations
import missions
from strength import ATTRACTION, alpaca_score, score
from teams import ALPACA, BOOTH, DECO, KNACKS, WARES, WORKER, chance, charm, power, sizes

# The rival's charm against that of who plays an hour each evening, by the mission's number; between two of them it changes
# evenly. Whoever is new comes with less to the first lands, and finds it easier there.
STRENGTH = [(4, 1.07), (6, 1.05), (8, 0.98), (10, 0.84), (15, 0.8), (22, 0.775), (39, 0.685), (48, 0.725), (58, 0.83), (72, 0.84),
            (90, 0.86), (114, 0.855), (139, 0.855), (163, 0.825), (189, 0.93), (239, 0.965), (314, 0.98)]
BOSS = [0.93, 0.85, 0.98, 0.95, 1.01, 0.98, 0.99, 1.07, 1.15, 1.22]  # by land: they ask for a better team, or for good timing
LIKED = [(20, 1), (60, 1.04), (260, 1.04), (300, 1.06)]   # that team carries a little of what the guests of a trend fall for
FIRST_THREE = [0.35, 0.3, 0.2]               # nobody loses his first markets, even with a bare booth

AREAS = ["Meadow", "Mountains", "Lake", "Jungle", "Desert", "Forest", "Fjord", "Castle", "Garden", "City"]
ALPACAS = ["Wilma", "Otto", "Pepper", "Gustav", "Flora", "Bruno", "Olga", "Caspar", "Dotty", "Ferdinand", "Mabel", "Hugo"]
SELLERS = ["Mr Plum", "Mrs Quince", "Miss Thistle", "Old Barnaby", "Aunt Odette", "Young Percy", "Madame Figue", "Uncle Boris"]
WOMEN = ["Mrs Quince", "Miss Thistle", "Aunt Odette", "Madame Figue"]
KNOWN = {"Aunt Odette": {"HairColorIndex": 7, "SkinColorIndex": 0, "ShirtIndex": 100}}      # OdettesDress in human_object.h
TRENDS = {1: 3, 2: 4, 3: 5}                # of a mission: the stat that its guests fall for
LUCK, SPEED, MUCH, LOUDNESS = 2, 6, 7, 8
CALM_UNTIL = 6                               # a first guest falls for the third hit of either side: whoever is quicker would win them all
KNACK_OF = {"AttractionSpeed": 6, "CritChance": 2, "CritBonus": 7, "AttractionBonus": 8}


def stats(kind, level, rarity, strength, knack, trend=None):
    if knack == SPEED and level <= CALM_UNTIL:
        knack = LOUDNESS
    points = (alpaca_score if kind == "Alpaca" else score)(max(level, 1), rarity) * strength
    plain = points * ATTRACTION[kind] / 100
    values = [(1, plain), (knack, 2 * (points - plain))] + ([(trend, plain / 4)] if trend and rarity else [])
    return [{"Key": key, "Value": max(1, round(value))} for key, value in values]


def rarity(level):
    """Of what somebody of this level carries: mostly one step behind the best there is."""
    return max(0, crafting.rarity(level + 5) - 1) if level > 5 else 0


def piece(kind, type_name, level, look, **more):
    return {"TradingElementType": kind, "TypeName": type_name, "ItemLevel": level, "Rarity": look} | more


def booth(area, number, level, strength, trend):
    """His booth fills up like the player's: the stand, a stage, something small, something large."""
    slots = [("Booth", "Booth", 1), ("Stage", "Stage", 2), ("MiniAddon", "AddonMini", 5), ("Addon", "Addon", 7)]
    pieces = []
    for at, (kind, start, since) in enumerate(slots):
        own = [name for name, _, home, first, _ in decorations.FOUND if name.split(" ")[0] == start and home <= area and first <= level + 3]
        if number >= since:
            pieces.append(piece(DECO, own[-1 - number % min(2, len(own))], level, rarity(level),
                                combatStats=stats(kind, level, rarity(level), strength, KNACKS[(number + at) % 4], trend)))
    return piece(BOOTH, "Booth", 1, 0, equipedSpawnElements=pieces)


def alpaca(number, place, skill, strength, trend):
    coat, look = (number * 3 + place * 5) % 8, rarity(skill)
    return piece(ALPACA, "Alpaca", skill, look, Name=ALPACAS[(number + 5 * place) % len(ALPACAS)],
                 lookStats={"C0": coat, "C1": coat, "C2": coat, "RC": look, "PFI": number % 3, "PEI": place},
                 skillLevel={"CombatLevel": skill}, combatStats=stats("Alpaca", skill, look, strength, KNACKS[(number + place) % 4], trend))


def seller(number, place, skill, level, strength, company):
    learnt = [name for name, product in crafting.PRODUCTS.items() if product.coins <= 400 * max(number - 1, 0)] or ["Socks"]
    wares = [learnt[(number + place + 2 * slot) % len(learnt)] for slot in range(min(3, skill // 10 + 1))]
    name = SELLERS[(number + 3 * place) % len(SELLERS)]
    look = {"Gender": int(name in WOMEN), "HairColorIndex": number % 6, "SkinColorIndex": (number + place) % 5}
    return piece(WORKER, "Worker", skill, 0, Name=name, Reynholm=company, HumanSkinning=look | KNOWN.get(name, {}),
                 skillLevel={"CombatLevel": skill},
                 equipedSpawnElements=[piece(WARES, name, level, crafting.rarity(level), lookStats={"C0": (number + at) % 8},
                                             combatStats=stats(name, level, crafting.rarity(level), strength, KNACK_OF[crafting.PRODUCTS[name].knack]))
                                       for at, name in enumerate(dict.fromkeys(wares))])


# Some guests of each market come for the rival: his whole team has what they love, and a trick turns them. Most come early, in
# each market at another pace, so he often leads at first. All others see less in his team. Those who come last waver: they like
# a little of what he has, so about as many go to either side, and a trick in time is worth a guest. So the end is open until
# the last ones, also against who is stronger. A few markets are a walk.
# How many fans are missing to the guests that win, how many are there at the beginning, and the seconds between two others:
FANS_COME = [(1, 2, 5), (1, 3, 5), (2, 1, 4.5), (1, 2, 5), (1, 3, 5), (1, 2, 5), (3, 1, 5), (2, 3, 4.5), (3, 2, 6), (1, 2, 5), (6, 1, 8)]
WALK = 6                                     # so many are missing there, and nobody wavers
BY_OTHERS = 0.75                             # what these see in his team
LOVED = [2, 2.3, 2.2, 1.8, 1.6, 1.4, 1.3, 1.3, 1.3, 1.35]             # by land: what his fans see besides, against the expected team
WAVERERS_LOVE = [0.25, 0.29, 0.33, 0.37]     # what those who waver see besides, by the number of fans that are missing
WAVERERS_FROM, WAVERERS_APART, WAVERERS = 6.5, 5, 7       # the first second for each guest that wins, those between two, and how many
KINDS = {3: "CustomerEnt", 4: "CustomerPres", 5: "CustomerCons"}         # by the stat that they fall for


def fans(area, mission):
    """The stat that they fall for: never that of the market's trend. He has none in the first lessons, nor where a boss comes."""
    number = missions.position(area, mission)
    if number <= len(missions.FIRST_CUSTOMERS) or missions.is_boss(area, mission):
        return None
    return next(stat for stat in (3 + number % 3, 3 + (number + 1) % 3) if stat != TRENDS.get(missions.trend(area, mission)))


def waverers(area, mission):
    """The stat that they fall for. In the first land nobody knows tricks yet, and a walk stays one."""
    if area == 1 or not fans(area, mission) or missing_fans(mission) == WALK:
        return None
    return next(stat for stat in KINDS if stat not in (fans(area, mission), TRENDS.get(missions.trend(area, mission))))


def missing_fans(mission):
    return FANS_COME[mission % len(FANS_COME)][0]


def fans_come(area, mission):
    """The seconds at which they do."""
    missing, early, apart = FANS_COME[mission % len(FANS_COME)]
    if area <= 2:                            # markets are short there, and those who play them new
        early, apart = 1, 5
    return [round(apart * max(0, at - early + 1)) for at in range(max(2, missions.customers(area, mission) - missing))]


def waverers_come(area, mission):
    """They fill the hill, so that no others come any more."""
    first = round(WAVERERS_FROM * missions.customers(area, mission))
    return [round(first + WAVERERS_APART * at) for at in range(WAVERERS)]


def members(area, mission, strength):
    number, office = missions.position(area, mission), missions.office_expected(missions.position(area, mission))
    level, trend = missions.strongest(number), TRENDS.get(missions.trend(area, mission))
    alpacas, sellers = sizes(office)
    return ([booth(area, number, level, strength, trend)]
            + [seller(number, at, level, level, strength, missions.is_boss(area, mission)) for at in range(sellers)]
            + [alpaca(number, at, level, strength, trend) for at in range(alpacas)])


# His number before the match, against his charm: at equal numbers half of all first tries are won, also with his fans there.
# `MARKETS=1 ./test '*LongWeeks*'` prints both numbers and who won.
TOLD = [(14, 1.02), (48, 1.055), (90, 1.08), (114, 1.085), (164, 1.105), (214, 1.123), (364, 1.123)]
TOLD_IF_LIKED = 0.965
TOLD_WITH_BOSS = 1                           # nobody there is a fan of his
MOST_LUCK = 0.9


def lucky(members, often):
    """Each has that chance of a lucky hit. Luck shows more in the number than in the match, so it makes the number tell the truth."""
    for member in members:
        luck = often / chance(member)
        for thing in member.get("equipedSpawnElements", [member]):
            values = {stat["Key"]: stat["Value"] for stat in thing["combatStats"]}
            values[LUCK] = values.get(LUCK, 0) + values.pop(MUCH, 0) + round(luck * values[1])
            thing["combatStats"] = [{"Key": key, "Value": value} for key, value in values.items() if value]
    return members


def team(area, mission):
    """As strong as he should be, whatever his talents are."""
    number = missions.position(area, mission)
    boss, liked = missions.is_boss(area, mission), missions.trend(area, mission) in TRENDS
    wanted = FIRST_THREE[number - 1] if number <= 3 else BOSS[area - 1] if boss else missions.between(STRENGTH, number)
    wanted *= missions.charm_expected(number) * (missions.between(LIKED, number) if liked else 1)
    loved = fans(area, mission)
    trend = TRENDS.get(missions.trend(area, mission))
    told = 10 * wanted * missions.between(TOLD, number) * (TOLD_IF_LIKED if liked else TOLD_WITH_BOSS if boss else 1)
    wanted *= BY_OTHERS if loved else 1
    strength, often = 1, 0
    for _ in range(20):                    # what is twice as strong is more than twice as charming
        found = lucky(members(area, mission, strength), often)
        if number > TOLD[0][0]:
            often = min(MOST_LUCK, max(0, often + 2 * (told / wanted / power(found) * charm(found, trend) - 1)))
        strength *= (wanted / charm(found, trend)) ** 0.5
    if loved:
        love = WAVERERS_LOVE[min(missing_fans(mission), 3)] * (0.5 if area == 2 else 1)      # newcomers are there
        besides = {loved: LOVED[area - 1] * missions.charm_expected(number) / wanted, waverers(area, mission): love / BY_OTHERS}
        for thing in (thing for member in found for thing in member.get("equipedSpawnElements", [member])):
            plain = next(stat["Value"] for stat in thing["combatStats"] if stat["Key"] == 1)
            thing["combatStats"] += [{"Key": stat, "Value": max(1, round(more * plain))} for stat, more in besides.items() if stat]
    return found


# With a boss come a few who believe him: after each round one of them buys where he was pleased. He is the first, so that
# he is won over at once.
BOSS_COMES_WITH = [1, 2, 3, 14, 26, 38, 50, 62]


def guests(area, mission):
    """Who comes besides the crowd."""
    if missions.is_boss(area, mission):
        return ([{"SpecialCustomer": f"Boss{area}", "SpawnTimeInSec": 0}]
                + [{"SpecialCustomer": "Customer", "SpawnTimeInSec": second} for second in BOSS_COMES_WITH])
    come = {fans(area, mission): fans_come, waverers(area, mission): waverers_come}
    return [{"SpecialCustomer": KINDS[stat], "SpawnTimeInSec": second}
            for stat, seconds in come.items() if stat for second in seconds(area, mission)]


# Old markets are played again against drawn rivals, who wear the best of their level: nobody's farm has all of that. So they
# are drawn from the level at which things have this part of the points.
DRAWN = [(60, 0.62), (140, 0.57), (190, 0.67), (364, 0.64)]


def drawn_level(number):
    level = missions.strongest(number)
    return next(each for each in range(1, level + 1) if each == level or score(each) >= missions.between(DRAWN, number) * score(level))


def sequence(area, mission, name):
    row = missions.mission_row(area, mission, name)
    return {"MissionName": name, "objectTrend": row["ObjectTrend"], "customerTrend": row["customerTrend"],
            "HumanHealth": row["HumanHealth"], "RequiredCustomer": row["RequiredCustomer"],
            "EnemyLevel": drawn_level(missions.position(area, mission)),
            "SpawnHireHuman": (area, mission) in [(1, 7), (2, 9)],
            "TriggerStoryDialog": area if missions.is_boss(area, mission) else 0,    # a postcard from Granny
            "spawnSets": {"specialSpawns": guests(area, mission)}, "EnemyTraidingSet": {"spawnElements": team(area, mission)}}


def short(value):
    """Without what a record has by itself."""
    if isinstance(value, dict):
        return {key: short(v) for key, v in value.items() if v}
    return [short(v) for v in value] if isinstance(value, list) else value


def by_hand(file):
    """What a designer has saved in `./play --scene Tools` stays as it is. Take its "ByHand" out to have it made anew."""
    levels = json.loads(file.read_text(encoding="utf-8"))["tradingLevel"] if file.exists() else []
    return {mission: level for mission, level in enumerate(levels, 1) if level.get("ByHand")}


def area_text(area, name, file):
    """One mission a line."""
    told, kept = missions.names(), by_hand(file)
    lines = [json.dumps(kept.get(mission) or {"TradingSequence": short(sequence(area, mission, told[f"Missions/Names/{area}-{mission}"]))},
                        ensure_ascii=False) for mission in range(1, missions.MISSIONS[area - 1] + 1)]
    head = json.dumps({"BiomName": name, "TradingBundle": [{"AssetBundleName": "tradeenv"}]})[:-1]
    return f'{head}, "tradingLevel": [\n' + ",\n".join(lines) + "\n]}\n"

#!/usr/bin/env python3
"""Plays the balance tables: a sensible player, three sessions a day. Prints the day each headquarters level is reached.

He empties the rooms, plays the next market while food and strength allow, keeps both builders busy with the cheapest thing
the next headquarters level asks for, and spends his wool on socks. Diamonds, adverts, quests and gifts he leaves alone.
"""
import json
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "assets" / "balance"
SESSIONS = [8 * 60, 13 * 60, 20 * 60]       # minutes of the day
SESSION, FIRST_SESSION = 20, 45             # minutes
MATCH = 3                                   # minutes, with the way there and back
BUILDERS = 2
KEPT = 0.8                                  # of all coins; the rest goes into hires, recipes and booth pieces
PATIENCE = 6.5                                # seconds a customer may take before the rival wins
DAYS = 150

PURSE = ["GoldCapacity", "FoodCapacity", "WoodCapacity", "MetalCapacity"]
PRICE = ["AlpacaCoinCost", None, "WoodCost", "MetalCost"]
NOT_ASKED = ["Office", "Stairs", "Entrance", "BoothShowcase", "Field"]
MISSION_FIRST = {"OnlineShop": 4, "Barbershop": 22}


def plain(value):
    """Dictionaries as they are used, not as they are stored."""
    if isinstance(value, dict):
        if list(value) == ["list"]:
            return {row["Key"]: plain(row["Value"]) for row in value["list"]}
        return {key: plain(inner) for key, inner in value.items()}
    return [plain(row) for row in value] if isinstance(value, list) else value


def table(name):
    value = plain(json.loads((FOLDER / f"{name}.json").read_text(encoding="utf-8")))
    return next(iter(value.values())) if len(value) == 1 else value


BUILDINGS, CAPS, MAKES = table("buildingInfoTable"), table("hqInfoTable"), table("ressourceInfoTable")
WANTED, LEVELS, SCORES = table("HQUpgradeModulTable"), table("playerLevelTable"), table("gearScoreInfo")
PRODUCTS, REACH, TRAINING = table("ItemProductCraftingTable"), table("recipeMaxInfo"), table("alpacaTrainingInfo")
WOOL, CYCLES, STABLES = table("shearingResultInfoData"), table("shearingRoomContainerInfo"), table("stableInfo")
MISSIONS = [mission for area in table("biomMissionInfoTable").values()
            for mission in area["TradingMissionInfoData"].values()][:-1]
AREA_ENDS = [sum(row["possibleMissionCount"] for key, row in LEVELS["PlayerLevelInfo"].items() if key <= area)
             for area in range(0, 11)]


class Farm:
    def __init__(self):
        self.rooms = {room: [1] for room in ["Office", "Storage", "Knittery", "Stable", "ShearingRoom", "LoveShack", "LivingQuarter"]}
        self.held = {}                      # of makers, by room and number
        self.purse = [6000, 500, 0, 0]
        self.jobs = []                      # (minute it ends, room, number)
        self.won = self.wool = self.sock = 0
        self.trade_skill = self.wool_skill = 1
        self.training = {"Barbershop": 0.0, "FitnessRoom": 0.0}
        self.alpacas = 3
        self.now = self.busy_until = 0

    @property
    def office(self):
        return self.rooms["Office"][0]

    def cap(self, kind):
        return MAKES["Storage"]["RessourceInfoData"][self.rooms["Storage"][0]][PURSE[kind]]

    def add(self, kind, amount):
        self.purse[kind] = max(self.purse[kind], min(self.purse[kind] + amount, self.cap(kind)))

    def working(self, room):
        """Number and level of each room of the kind where nobody is hammering."""
        building = {number for _, place, number in self.jobs if place == room}
        return {number: level for number, level in enumerate(self.rooms.get(room, [])) if number not in building}

    def pass_time(self, minutes):
        self.now += minutes
        for end, room, number in [job for job in self.jobs if job[0] <= self.now]:
            self.jobs.remove((end, room, number))
            self.rooms[room][number] += 1
        for room in ["Kitchen", "OnlineShop", "LumberMill", "RecyclingYard", "ShearingRoom"]:
            for number, level in self.working(room).items():
                a_minute, most = self.made(room, level)
                self.held[room, number] = min(self.held.get((room, number), 0) + a_minute * minutes, most)
        for room in self.training:
            self.training[room] += minutes * bool(self.working(room))

    def made(self, room, level):
        """What a room makes in a minute, and how much it holds until somebody comes."""
        if room == "ShearingRoom":
            return 2, CYCLES[level]["Capacity"]
        row = MAKES[room]["RessourceInfoData"][level]
        return 2 * row["BaseProductionPerHalfMin"], max(row[name] for name in PURSE)

    def collect(self):
        for (room, number), amount in self.held.items():
            if room == "ShearingRoom":
                self.wool += amount * WOOL[self.wool_skill]["WoolAmount"]
            else:
                kind = next(i for i, name in enumerate(PURSE) if MAKES[room]["RessourceInfoData"][1][name])
                self.add(kind, amount * (KEPT if kind == 0 else 1))
            self.held[room, number] = 0
        # a trained alpaca starts its next lesson only when somebody taps it
        for room, skill, top in [("Barbershop", "trade_skill", 5), ("FitnessRoom", "wool_skill", 40)]:
            best = max(self.working(room).values(), default=0)
            learnt = getattr(self, skill)
            if best and learnt < 10 * best + top and self.training[room] >= TRAINING[learnt]["AlpacaTrainingTime"]:
                setattr(self, skill, learnt + 1)
                self.training[room] = 0

    def knit(self):
        cost = PRODUCTS["Socks"]["ItemProductCraftingInfo"][self.sock + 1]["RessourceCost"]
        wool = 5 * int(cost.split("W")[0])
        best = max((REACH[level]["MaxKnittery"] for level in self.working("Knittery").values()), default=0)
        if self.wool >= 3 * wool and self.sock < best:      # two other products grow with the socks
            self.wool -= 3 * wool
            self.sock += 1

    def play(self):
        mission = MISSIONS[min(self.won, len(MISSIONS) - 1)]
        if self.now < self.busy_until or self.purse[1] < mission["FoodCost"] or self.won == len(MISSIONS):
            return
        self.purse[1] -= mission["FoodCost"]
        self.busy_until = self.now + MATCH
        if mission["HumanHealth"] > PATIENCE * team(self.level()):
            return                                          # beaten; he will be back with better things
        self.won += 1
        for kind, reward in [(0, "GoldReward"), (2, "WoodReward"), (3, "MetalReward")]:
            self.add(kind, mission[reward])

    def build(self):
        while len(self.jobs) < BUILDERS:
            asked = sorted(self.asked(), key=lambda job: BUILDINGS[job[0]]["BuildingInfoData"][job[2]]["AlpacaCoinCost"])
            if not asked and self.may_grow():
                asked = [("Office", 0, self.office + 1)]
            payable = [job for job in asked if self.can_pay(job)]
            if not payable:
                return
            room, number, level = payable[0]
            row = BUILDINGS[room]["BuildingInfoData"][level]
            for kind in (0, 2, 3):
                self.purse[kind] -= row[PRICE[kind]]
            if level == 1:
                self.rooms.setdefault(room, []).append(0)
            self.jobs.append((self.now + row["BuildingTime"], room, number))

    def can_pay(self, job):
        row = BUILDINGS[job[0]]["BuildingInfoData"][job[2]]
        return all(self.purse[kind] >= row[PRICE[kind]] for kind in (0, 2, 3))

    def asked(self):
        """Rooms and levels that the next headquarters level wants to see: all of them."""
        building = {(room, number) for _, room, number in self.jobs}
        for room, cap in CAPS[self.office]["BuildCap"].items():
            if room in NOT_ASKED or self.won < MISSION_FIRST.get(room, 0):
                continue
            levels = self.rooms.get(room, [])
            for number, level in enumerate(levels):
                if (room, number) not in building and level < top_level(room, self.office):
                    yield room, number, level + 1
            if len(levels) < cap:
                yield room, len(levels), 1

    def may_grow(self):
        wanted = WANTED.get(self.office + 1)
        return wanted and not self.jobs and self.won >= AREA_ENDS[wanted["Biom"] - 1] + wanted["Level"] \
            and self.sock >= wanted["ProductLevel"] and self.trade_skill >= wanted["AlpacaTradeshowSkill"] \
            and self.alpacas >= wanted["AlpacaAmount"]

    def level(self):
        tier, rows = self.office, LEVELS["PlayerLevelInfo"]
        earned = sum(row["expPerUpgrade"] * row["possibleUpdateCount"] for key, row in rows.items() if key < tier)
        before = CAPS[tier - 1]["BuildCap"] if tier > 1 else {}
        for room, levels in self.rooms.items():
            if room in NOT_ASKED:
                continue
            needs = BUILDINGS[room]["BuildingInfoData"]
            for number, level in enumerate(sorted(levels, reverse=True)):
                new = [step for step in range(1, level + 1) if number >= before.get(room, 0) or needs[step]["RequiredHQLevel"] == tier]
                earned += rows[tier]["expPerUpgrade"] * len(new)
        for area, (start, end) in enumerate(zip(AREA_ENDS, AREA_ENDS[1:]), 1):
            earned += rows[area]["expPerMission"] * max(0, min(self.won, end) - start)
        return max(row["PlayerLvl"] for row in LEVELS["playerLevelInfos"][:-1] if row["ExpOnLvl"] <= earned)

    def breed(self):
        room = sum(STABLES[level]["AlpacaSize"] for level in self.rooms["Stable"] if level)
        self.alpacas = min(self.alpacas + 1, room)


def team(level):
    """Attraction a second of a well-kept booth, its worker and alpacas."""
    return SCORES[level]["UnCommonScore"] * min(1.6 + 0.35 * level, 7) * 0.275


def top_level(room, office):
    return sum(row["RequiredHQLevel"] <= office for row in BUILDINGS[room]["BuildingInfoData"].values())


def main():
    farm, reached, start = Farm(), {1: 0}, SESSIONS[0]
    farm.now = start
    for day in range(DAYS):
        for opens in SESSIONS:
            farm.pass_time(max(0, day * 1440 + opens - farm.now))
            farm.breed()
            for _ in range(FIRST_SESSION if farm.now == start else SESSION):
                farm.collect()
                farm.knit()
                farm.play()
                farm.build()
                farm.pass_time(1)
                if farm.office not in reached:
                    reached[farm.office] = farm.now - start
                    print(f"headquarters {farm.office:2}: day {reached[farm.office] / 1440:5.2f}   player level {farm.level():3}, "
                          f"{farm.won} markets won, socks {farm.sock}, skill {farm.trade_skill}")
    print(f"day {DAYS}: {farm.won} markets won, player level {farm.level()}")


if __name__ == "__main__":
    main()

"""Small improvements inside a room: every room level opens one more step of each of its slots."""
from typing import NamedTuple

import alpacas
import crafting
import rooms
from tables import dictionary, nice, numbered

COINS, WOOD, METAL = 0, 2, 3


class Slot(NamedTuple):
    """What a slot is worth at a step: as a number, a share or a text."""
    count: object = lambda step: 0
    share: object = lambda step: 0
    text: object = lambda step: ""


def percent(a_step):
    return Slot(share=lambda step: round(a_step * step, 2))


def halves(capacity):
    """Two shelves hold a resource together."""
    def held(step):
        return rooms.storage_row(max(step, 1))[capacity]
    return [Slot(count=lambda step: held(step) // 2), Slot(count=lambda step: held(step) - held(step) // 2)]


def workshop(name):
    best = Slot(count=lambda step: crafting.reach(name, max(step, 1)))
    return [percent(2)] * 3 + [best] * 3 + [percent(1)]


def maker(name):
    def row(step):
        return rooms.made(name, max(step, 1))
    capacity = rooms.MAKES[name][0]
    return [Slot(count=lambda step: row(step)["BaseProductionPerHalfMin"]), Slot(count=lambda step: row(step)[capacity]),
            percent(2), Slot(share=lambda step: 4 + step)]


def spindle(step):
    row = crafting.spindle_row(max(step, 1))
    return f"{row['WoolCost']}W:{row['ProducedYarn']}Y"


home = [percent(1), percent(2), Slot()]
piece_level = Slot(count=lambda step: min(100, 16 + 12 * max(step - 1, 0)))

# room: (member of a step's row, its slots)
SLOTS = {
    "Storage": ("StorageData", [slot for capacity in rooms.CAPACITIES for slot in halves(capacity)]),
    "Knittery": ("KnitteryData", workshop("Knittery")),
    "Stitchery": ("SticheryData", workshop("Stitchery")),
    "Tailor": ("TailorData", workshop("Tailor")),
    "OnlineShop": ("OnlineshopData", maker("OnlineShop")),
    "Kitchen": ("KitchenData", maker("Kitchen")),
    "LumberMill": ("LumbermillData", maker("LumberMill")),
    "RecyclingYard": ("MetalroomData", maker("RecyclingYard")),
    "Stable": ("StableData", home),
    "LivingQuarter": ("LivingData", home),
    "ShearingRoom": ("ShearingData", [Slot(count=lambda step: alpacas.CYCLES[min(max(step, 1), 10) - 1]), percent(2), percent(2)]),
    "Barbershop": ("TradeTrainingData", [percent(2), percent(2), Slot(count=lambda step: 10 * max(step, 1) + 5)]),
    "FitnessRoom": ("WoolTrainingData", [percent(2), percent(2), Slot(count=lambda step: min(100, 10 * max(step, 1) + 40))]),
    "LoveShack": ("BreedingData", [percent(3), percent(3), percent(1), Slot(count=lambda step: max(step, 1))]),
    "DecorationWorkshop": ("DecoData", [piece_level] * 4 + [percent(2), percent(1)]),
    "Research": ("ResearchData", [Slot(count=lambda step: 25 + 3 * step), Slot(share=lambda step: 5 + step / 2),
                                  Slot(share=lambda step: 50 + 5 * step), Slot(share=lambda step: 30 + 3 * step),
                                  Slot(share=lambda step: 8 + step), percent(1)]),
    "Spindle": ("SpindleData", [percent(2), percent(2), Slot(text=spindle), percent(1)])}


def paid_with(room, step, position):
    """Coins at first; later slots take turns with what the farm has learnt to make."""
    office = rooms.office_needed(room, max(step, 1))
    if office >= 5 and position % 3 == 2:
        return METAL
    return WOOD if office >= 3 and position % 3 == 1 else COINS


def module(room, slot, step, position):
    within = step <= rooms.highest(room)
    reached = min(step, rooms.highest(room))
    return {"CostType": paid_with(room, reached, position), "RequiredRoomLevel": step if within else 0,
            "ValueInfoS": slot.text(reached), "ValueInfoInt": slot.count(reached), "ValueInfoFF": slot.share(reached)}


def step_row(step):
    return {member: {"InfoData": [module(room, slot, step, position) for position, slot in enumerate(slots)]}
            for room, (member, slots) in SLOTS.items()}


def price(room, level):
    coins, _, wood, metal = rooms.stored(rooms.office_needed(room, level))
    return {"GoldCost": nice(coins * 0.02), "WoodCost": nice(wood * 0.03), "MetalCost": nice(metal * 0.03), "WoolCost": 0}


def tables():
    yield "SubUpgradeInfo", {"SubUpgradeInfoData": numbered((step, step_row(step)) for step in range(rooms.TOP + 1))}
    yield "SubgradeCostRoomInfo", {"SubgradeCostRoomInfoData": dictionary(
        (room, {"SubgradeCost": numbered((level, price(room, level)) for level in range(1, rooms.highest(room) + 1))})
        for room in SLOTS)}

"""What a team at the booth does to a guest in a second, as the match counts it."""
from collections import Counter

WARES, DECO, WORKER, ALPACA, BOOTH = range(5)
KNACKS = [6, 2, 7, 8]                      # speed, luck, great luck, loudness: what somebody is good at besides charm itself


def sums(member):
    """His stats with those of what he carries, and the level that they count for."""
    carried = member.get("equipedSpawnElements", [])
    total = Counter()
    for stat in [*member.get("combatStats", []), *(stat for thing in carried for stat in thing["combatStats"])]:
        total[stat["Key"]] += stat["Value"]
    level = member["skillLevel"]["CombatLevel"] if member["TradingElementType"] == ALPACA else \
        sum(thing["ItemLevel"] for thing in carried) // max(1, len(carried)) or 1
    return total, level


def chance(member):
    """Of a lucky hit, if he had as much luck as plain charm."""
    stats, level = sums(member)
    return 0.983 ** level * 0.0015 * stats[1]


def charm(team, trend):
    """What a team does to a guest in a second, as the match counts it."""
    total = 0
    for member in team:
        stats, level = sums(member)
        if member["TradingElementType"] == WORKER:
            stats[1] += member["skillLevel"]["CombatLevel"]
        calm, slow = 0.983 ** level, 0.985 ** level
        lucky = (calm * 0.15 * stats[2] + 1) / 100
        hit = (stats[1] + 0.6 * stats.get(trend, 0)) * (1 + lucky * (0.5 + slow * 0.0099 * stats[7]) + calm * 0.25 * stats[8] / 100)
        total += max(1, hit) * (slow * 0.17 * stats[6] / 100 + 1) / 2
    return total


def power(team):
    """The number that players see before a match. It counts luck for more than a match gives, and no trend."""
    total = 0
    for member in team:
        stats, level = sums(member)
        calm, slow = 0.983 ** level, 0.985 ** level
        lucky = (calm * 0.15 * stats[2] + 1) / 100
        hit = stats[1] * (1 + lucky * (1.5 + slow * 0.0099 * stats[7]) + calm * 0.25 * stats[8] / 100)
        total += int(5 * hit * (slow * 0.17 * stats[6] / 100 + 1))
    return total


def sizes(office):
    """Alpacas and sellers that find room in the showcase."""
    return 1 + (office >= 3) + (office >= 10), 1 + (office >= 5)

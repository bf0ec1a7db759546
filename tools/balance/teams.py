"""What a team at the booth does to a guest in a second, as the match counts it."""
from collections import Counter

WARES, DECO, WORKER, ALPACA, BOOTH = range(5)
KNACKS = [6, 2, 7, 8]                      # speed, luck, great luck, loudness: what somebody is good at besides charm itself


def charm(team, trend):
    """What a team does to a guest in a second, as the match counts it."""
    total = 0
    for member in team:
        carried = member.get("equipedSpawnElements", [])
        sums = Counter()
        for stat in [*member.get("combatStats", []), *(stat for thing in carried for stat in thing["combatStats"])]:
            sums[stat["Key"]] += stat["Value"]
        level = member["skillLevel"]["CombatLevel"] if member["TradingElementType"] == ALPACA else \
            sum(thing["ItemLevel"] for thing in carried) // max(1, len(carried)) or 1
        if member["TradingElementType"] == WORKER:
            sums[1] += member["skillLevel"]["CombatLevel"]
        calm, slow = 0.983 ** level, 0.985 ** level
        lucky = (calm * 0.15 * sums[2] + 1) / 100
        hit = (sums[1] + 0.6 * sums.get(trend, 0)) * (1 + lucky * (0.5 + slow * 0.0099 * sums[7]) + calm * 0.25 * sums[8] / 100)
        total += max(1, hit) * (slow * 0.17 * sums[6] / 100 + 1) / 2
    return total


def sizes(office):
    """Alpacas and sellers that find room in the showcase."""
    return 1 + (office >= 3) + (office >= 10), 1 + (office >= 5)

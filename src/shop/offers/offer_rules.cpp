#include "shop/offers/offer_rules.h"

#include <algorithm>

#include "core/date_time.h"
#include "engine/base/random.h"

namespace tundrel::offers {

namespace {

constexpr std::int64_t Hour = 3600 * DateTime::PerSecond, Day = DateTime::PerDay;
constexpr std::int64_t SuperSale = 3 * Hour, SuperSaleRest = 4 * Day;
constexpr std::int64_t BigPack = Day, BigPackRest = 3 * Day;
constexpr std::int64_t BerryPackRest = 5 * Day;
constexpr std::int64_t UntilMorning = 28 * Hour;  // from midnight to 03:00 of the next day, when clocks are put back

bool IsOver(std::int64_t end, std::int64_t now, std::int64_t longest) { return end < now || end - now > longest; }

bool IsWithin(std::int64_t end, std::int64_t now, std::int64_t length) { return end - length <= now && now < end; }

bool Holds(const std::vector<OfferType>& list, OfferType type) { return std::ranges::count(list, type) != 0; }

/// Each land's booth is for those who are about to finish the land before it, until they are about to finish it, too.
bool IsForLand(const Story& story, int land) {
    constexpr int LastLand = 9, BeforeTheEnd = 3;
    const auto isNearlyDone = [&](int done) {
        const int count = done < int(story.missions.size()) ? story.missions[std::size_t(done)] : 0;
        return story.HasReached(done, count - BeforeTheEnd);
    };
    if (land < 1 || land > LastLand) return false;
    return isNearlyDone(land - 1) && (land == LastLand || !isNearlyDone(land));
}

void OfferBooth(SpecialOfferSave& save, int number, std::int64_t now) {
    save.HFP = save.HFP || save.LSGB != 0;
    save.SGB = save.LSGB = number;
    save.GBET = now + HoursOfGoldenBooth * Hour;
}

/// After two sessions without a booth, whose team is too weak is offered the last one again. Never the first of all.
void OfferLastBoothAgain(SpecialOfferSave& save, const Story& story, std::int64_t now) {
    constexpr int Sessions = 2, FirstBooth = 2;
    if (save.SWGB < Sessions || save.LSGB <= FirstBooth || !IsForLand(story, save.LSGB - 1)) return;
    if (RestOfGoldenBooth(save, now) != 0 || story.ownsLastBooth || !story.isTeamTooWeak || !story.isTeamTooWeak())
        return;
    OfferBooth(save, save.LSGB, now);
    save.SWGB = 0;
}

void UpdateBooth(SpecialOfferSave& save, const Story& story, std::int64_t now) {
    if (save.SGB != 0 && RestOfGoldenBooth(save, now) == 0) {
        save.SGB = 0;
        return;
    }
    for (int land = 1; land < BoothCount; ++land)
        if (save.LSGB != land + 1 && IsForLand(story, land)) return OfferBooth(save, land + 1, now);
    if (save.SGB != 0 && !IsForLand(story, save.SGB - 1)) save.SGB = 0;
    OfferLastBoothAgain(save, story, now);
}

}  // namespace

bool Story::HasReached(int land, int mission) const {
    return completed.Biom > land || (completed.Biom == land && completed.Level >= mission);
}

bool IsInSuperSale(const SpecialOfferSave& save, std::int64_t now) { return IsWithin(save.SSTS, now, SuperSale); }
bool IsInBigPackSale(const SpecialOfferSave& save, std::int64_t now) { return IsWithin(save.BPTS, now, BigPack); }

std::int64_t RestOfGoldenBooth(const SpecialOfferSave& save, std::int64_t now) {
    if (save.SGB == 0 || IsOver(save.GBET, now, HoursOfGoldenBooth * Hour)) return 0;
    return ToSeconds(save.GBET - now);
}

bool IsTimeForNewAlpaca(SpecialOfferSave& save, const Story& story, const Clock& clock) {
    if (!story.HasReached(1, 2) || !IsOver(save.AET, clock.now, UntilMorning)) return false;
    save.AET = clock.nextMorning;
    return true;
}

std::vector<OfferType> Available(SpecialOfferSave& save, const Story& story, const Clock& clock) {
    const std::int64_t now = clock.now;
    const bool isOutOfFirstLand = story.HasReached(1, 0);
    std::vector<OfferType> available;
    const auto add = [&](OfferType type, bool isThere) {
        if (isThere) available.push_back(type);
    };
    add(OfferType::StarterPack, !story.hadStarterPack);
    add(OfferType::SkinPackage, story.canDressFarm && story.hasFarmLook);

    UpdateBooth(save, story, now);
    add(OfferType::GoldenBooth, save.SGB != 0);

    if (save.PBYP && IsOver(save.BYPTS, now, BerryPackRest)) save.PBYP = false;
    add(OfferType::BerryPack, isOutOfFirstLand && !save.PBYP);

    if (story.isPurchaser) {
        if (isOutOfFirstLand && IsOver(save.SSTS + SuperSaleRest, now, SuperSaleRest + SuperSale))
            save.SSTS = now + SuperSale;
        add(OfferType::SuperSale, IsInSuperSale(save, now));
        add(OfferType::AlpacaLove, !story.hadAlpacaLove);
    }
    if (story.canSewOutfits && IsOver(save.BPTS + BigPackRest, now, BigPackRest + BigPack)) {
        save.BPTS = now + BigPack;
        save.PBP = false;
    }
    add(OfferType::BigPack, IsInBigPackSale(save, now) && !save.PBP);
    add(OfferType::Alpaca, story.hasAlpaca);
    return available;
}

std::vector<OfferType> ForStart(SpecialOfferSave& save, const std::vector<OfferType>& available) {
    if (available.empty()) return {};
    const bool isFirst = !std::exchange(save.FOO, true);
    auto candidates = available;
    std::erase_if(candidates, [&](OfferType type) { return std::ranges::count(save.LSO, int(type)) != 0; });
    if (candidates.empty()) {  // each has come: a new round begins, but not with the last one
        candidates = available;
        if (candidates.size() > 1 && !save.LSO.empty()) std::erase(candidates, OfferType(save.LSO.back()));
        save.LSO.clear();
    }
    OfferType chosen = *engine::random::Pick(candidates);
    for (const auto first : {OfferType::GoldenBooth, OfferType::BigPack, OfferType::SuperSale})
        if (Holds(candidates, first)) chosen = first;
    if (isFirst && Holds(candidates, OfferType::StarterPack)) chosen = OfferType::StarterPack;
    save.LSO.push_back(int(chosen));
    return {chosen};
}

int LookOfTheDay(SpecialOfferSave& save, const std::vector<int>& possible, const Clock& clock) {
    const bool isPossible = std::ranges::count(possible, save.RSI) != 0;
    if (possible.empty() || (isPossible && !IsOver(save.SKET, clock.now, UntilMorning))) return save.RSI;
    auto others = possible;
    if (others.size() > 1) std::erase(others, save.RSI);
    save.RSI = *engine::random::Pick(others);
    save.SKET = clock.nextMorning;
    return save.RSI;
}

void RestBerryPack(SpecialOfferSave& save, std::int64_t now) {
    save.PBYP = true;
    save.BYPTS = now + BerryPackRest;
}

}  // namespace tundrel::offers

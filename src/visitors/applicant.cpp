/*
 * Turns applicants into save text and back, and decides when somebody comes and what he can do.
 * FitIntoStory can fix the numbers of early ones; otherwise RollProfession draws a trade with the
 * help of Candidates. It keeps its odds and the last trade in the save record, so each roll
 * depends on those before. RollSkills has to run before Teach, because it overwrites the very
 * levels that Teach raises.
 */
#include "visitors/applicant.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "core/date_time.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

namespace tundrel {

// --- In the save

std::string Applicant::ToText() const {
    // Eight pieces in the order that FromText reads by place, for instance look|Ann|5|2|1|-1|-1|0.
    // A new piece may only be added at the end, or older saves are read wrongly.
    std::string text = engine::json::Write(look) + "|" + name + "|" + std::to_string(tradeLevel);
    for (const int skill : production) text += "|" + std::to_string(skill);
    return text + "|" + std::to_string(profession);
}

/// Every piece has its place, also beside an empty one.
Applicant Applicant::FromText(std::string_view text) {
    const auto pieces = engine::Split(text, '|');
    const auto piece = [&](std::size_t place) { return place < pieces.size() ? pieces[place] : std::string_view(); };
    // A missing or unreadable number falls back to its default, so text that ends after the name
    // gives trade level 1, four skills of 1 and no profession.
    const auto number = [&](std::size_t place, int otherwise) {
        return engine::ToNumber<int>(piece(place)).value_or(otherwise);
    };
    Applicant applicant;
    if (!piece(0).empty()) applicant.look = engine::json::Read<HumanSkinning>(piece(0)).value_or(HumanSkinning{});
    applicant.name = piece(1);
    applicant.tradeLevel = number(2, 1);
    for (std::size_t i = 0; i < applicant.production.size(); ++i) applicant.production[i] = number(3 + i, 1);
    // Keeps the profession within the six entries of MasterOf, whatever the save holds.
    applicant.profession = std::clamp(number(7, 0), 0, 5);
    return applicant;
}

// --- Who comes

namespace hiring {

bool IsDue(const SpecialEventSaveGame& record, std::int64_t now, int toleratedReplays) {
    // 240 minutes are 14,400 seconds, the longest wait that counts as genuine; with more left than
    // that, somebody is due at once.
    constexpr auto Longest = std::int64_t(ResetMinutes * 60) * DateTime::PerSecond;
    const auto left = record.HirehumanFallbackTimer - now;
    const bool stoodAhead = left > Longest;  // the device's clock did when it was set
    return left < 0 || stoodAhead || record.DPM > toleratedReplays;
}

bool FitIntoStory(Applicant& applicant, const Story& story, bool isNew) {
    struct Offer {
        int tradeLevel;
        std::array<int, 4> production;
    };
    std::optional<Offer> offer;
    // The first case that fits wins, and the third area is asked before the second: a best trader
    // of 8 with both areas open gets the offer of 21, not of 12.
    if (story.everHired == 2 && story.officeLevel == 1)
        offer = {5, {2, 1, -1, -1}};
    else if (story.bestTrader <= 19 && story.isInThirdArea)
        offer = {21, {1, 1, -1, -1}};
    else if (story.bestTrader <= 9 && story.isInSecondArea)
        offer = {12, {1, 1, -1, -1}};

    constexpr const char* Cook = "Raviz";
    constexpr int CooksCap = 6, DarkBrown = 0;
    const bool isCook = story.everHired == 1;
    // Stands after the chain so that it replaces whatever offer was made there.
    if (isCook && isNew) offer = {1, {1, 5, -1, -1}};
    // The name shows whether he has been dressed already; without this check another call would
    // roll him a new look.
    if (isCook && applicant.name != Cook) {
        applicant.look = ItemFactory::GetRandomHumanLook(HumanType::Employee, 0, 0);
        applicant.look.ShirtIndex = 2;
        applicant.look.HairIndex = CooksCap;
        applicant.look.HairColorIndex = DarkBrown;  // or one takes him for Sam
        applicant.name = Cook;
    }
    if (offer) {
        applicant.tradeLevel = offer->tradeLevel;
        applicant.production = offer->production;
        applicant.profession = 0;
    }
    // The cook counts as settled even without an offer; he then keeps the numbers he came with.
    return isCook || offer;
}

// --- Trades

std::vector<int> Candidates(int last, int missed, bool hasWood, bool hasMetal) {
    // The trader is favoured unless he was the last one; then it is the missed trade's turn. With
    // last 1, metal but no wood, the list is 2, 3, 3, 5, so a trader has two chances in four.
    const int favoured = last == Trader ? missed : Trader;
    std::vector<int> all;
    for (int profession = 1; profession <= 5; ++profession) {
        if (profession == last || (profession == 4 && !hasWood) || (profession == 5 && !hasMetal)) continue;
        all.insert(all.end(), profession == favoured ? 2 : 1, profession);
    }
    return all;
}

int RollProfession(SpecialEventSaveGame& record, int missed, bool hasWood, bool hasMetal) {
    // PC is the chance in percent. Each miss lifts it from 0 to 30, 60 and 100, and a hit sets it
    // back to 0, so the roll right after a hit can't bring a trade.
    if (engine::random::Range(0.0, 100.0) >= record.PC) {
        record.PC = record.PC == 0 ? 30 : record.PC == 30 ? 60 : 100;
        return 0;
    }
    record.PC = 0;
    const auto candidates = Candidates(record.LSP, missed, hasWood, hasMetal);
    // There is always somebody to pick: 1, 2 and 3 need no material, and at most one of them is
    // left out as the last.
    return record.LSP = *engine::random::Pick(candidates);
}

HumanSkinning GetSpecialEmployeeSkin(HumanSkinning look, int profession) {
    // Professions count from 1 but shirts and hair from 0, so profession 0 must not come here.
    look.ShirtIndex = profession - 1;
    look.HairIndex = ItemFactory::GetSpecialHumanHairByProfessionIndex(look.Gender, profession - 1);
    return look;
}

void RollSkills(Applicant& applicant, int playerLevel) {
    // This worker is built only to read the levels that his constructor settles for the player's
    // level.
    const Worker model(uint(playerLevel), std::string(Worker::WORKER), applicant.look, InventoryOwner::Me, true);
    applicant.tradeLevel = model.SkillLevel().CombatLevel;
    const auto& skills = model.SkillLevel().SubProductionStat->SubStats;
    // Copies no more than the four places hold; if there are fewer stats, the remaining skills
    // stay as they were.
    std::copy_n(skills.begin(), std::min(skills.size(), applicant.production.size()), applicant.production.begin());
}

void Teach(Applicant& applicant, int profession, int playerLevel) {
    constexpr int Ahead = 3;
    // The choice below yields a reference to the one number that is raised. At player level 10,
    // profession 2 maps to place 0, so coins become 13, while a trader's tradeLevel does.
    // Profession 0 maps to -1, for which at() throws.
    applicant.profession = profession;
    (profession == Trader ? applicant.tradeLevel : applicant.production.at(std::size_t(MasterOf[profession]))) =
        playerLevel + Ahead;
    const int gender = applicant.look.Gender;
    applicant.look =
        GetSpecialEmployeeSkin(ItemFactory::GetRandomHumanLook(HumanType::SpecialEmployee, gender), profession);
}

int GetWorstProfession(const std::vector<Crew>& crews) {
    int least = std::numeric_limits<int>::max(), worst = 0;
    for (const auto& crew : crews) {
        // Only a strictly lower skill takes over, so the first of equals wins. Skills 4, 2 for one
        // crew and 2, 0 for the next give the second crew's profession.
        for (const int skill : crew.skills)
            if (skill < least) {
                least = skill;
                worst = crew.profession;
            }
        if (least == 0) break;  // nobody is missed more than one who isn't there
    }
    return worst;
}

}  // namespace hiring
}  // namespace tundrel

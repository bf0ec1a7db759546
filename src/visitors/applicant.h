#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "items/look.h"
#include "trading/outcome/special_event_save.h"

namespace tundrel {

/// Somebody who would like to work on the farm, and what he can do.
struct Applicant {
    HumanSkinning look;
    std::string name;
    int tradeLevel = 1;
    std::array<int, 4> production{1, 1, 1, 1};  // coins, food, wood, metal; -1 cannot
    int profession = 0;                         // as Worker::ProfessionID has it; 0 knows no trade

    std::string ToText() const;  ///< the form that saved games hold
    static Applicant FromText(std::string_view text);

    bool operator==(const Applicant&) const = default;
};

/// Who comes to the gate, and when. Nothing here needs a farm on the screen.
namespace hiring {

constexpr int FallbackOfficeLevel = 2;  // from then on somebody comes by the clock
constexpr double ResetMinutes = 240;
constexpr int Trader = 3;  // the one profession without a room
/// What each profession is best at: a resource, or the market.
constexpr int Market = -2, MasterOf[] = {-1, 1, 0, Market, 2, 3};

/// The clock has run out, or so many matches were repeated that somebody has heard of the farm.
bool IsDue(const SpecialEventSaveGame& record, std::int64_t now, int toleratedReplays);

/// What some applicants depend on.
struct Story {
    int everHired = 0;  // workers that ever came to stay
    uint officeLevel = 0;
    int bestTrader = 0;  // highest trade level among the workers
    bool isInSecondArea = false, isInThirdArea = false;
};
/// The first ones are as the story needs them. True: nothing more is left to chance.
bool FitIntoStory(Applicant& applicant, const Story& story, bool isNew);

/// One more is rolled: 0, or the trade that he knows. The longer nobody had one, the likelier it is. `missed` is the
/// one that the farm needs most.
int RollProfession(SpecialEventSaveGame& record, int missed, bool hasWood, bool hasMetal);
/// Whom the next one is drawn from; who stands there twice comes twice as often.
std::vector<int> Candidates(int last, int missed, bool hasWood, bool hasMetal);

/// What anybody of that level can do.
void RollSkills(Applicant& applicant, int playerLevel);
/// Gives him the trade: clothes, and a skill above the player's level.
void Teach(Applicant& applicant, int profession, int playerLevel);
HumanSkinning GetSpecialEmployeeSkin(HumanSkinning look, int profession);

/// The workers of a kind of room that makes something; 0 stands for a place that is still free.
struct Crew {
    int profession;
    std::vector<int> skills;
};
int GetWorstProfession(const std::vector<Crew>& crews);  ///< 0 without such rooms

}  // namespace hiring
}  // namespace tundrel

#include "quests/achievement_manager.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "quests/achievement_measure.h"

namespace tundrel {

static const engine::KnownType<AchievementManager> known;

namespace {

constexpr int AchievementInfoData::* Steps[] = {&AchievementInfoData::Step1, &AchievementInfoData::Step2,
                                                &AchievementInfoData::Step3, &AchievementInfoData::Step4,
                                                &AchievementInfoData::Step5};
constexpr int AchievementInfoData::* Rewards[] = {&AchievementInfoData::RewardStep1, &AchievementInfoData::RewardStep2,
                                                  &AchievementInfoData::RewardStep3, &AchievementInfoData::RewardStep4,
                                                  &AchievementInfoData::RewardStep5};

int IdOf(const std::string& category) {
    for (const auto& [id, row] : GamedataHandler::GetAllAchievements())
        if (row.Category == category) return row.AchievementID;
    return 0;
}

}  // namespace

void AchievementManager::Created() {
    Instance = this;
    SaveOwners::Register(ACHIEVEMENT_SAVE, this,
                         [this](bool resetData) { resetData ? ResetAchievement() : ReapplyAchievements(); });
}

void AchievementManager::Store() const { FileBasedPrefs::Store(ACHIEVEMENT_SAVE, achievementSave, true); }

void AchievementManager::ResetAchievement() {
    achievementSave = {};
    m_isLoaded = true;
    Store();
}

void AchievementManager::ReapplyAchievements() { m_isLoaded = false; }

std::vector<AchEle>& AchievementManager::GetAchievementElements() {
    if (!std::exchange(m_isLoaded, true)) {
        auto saved = FileBasedPrefs::Load<AchievementSave>(ACHIEVEMENT_SAVE);
        if (const auto text = FileBasedPrefs::GetString(ACHIEVEMENT_SAVE); !saved && text && !text->empty())
            FileBasedPrefs::SetString(std::string(ACHIEVEMENT_SAVE) + ".damaged", *text, true);
        achievementSave = saved ? std::move(*saved) : AchievementSave{};
    }
    return achievementSave.AchEles;
}

int AchievementManager::GetTarget(const AchievementInfoData& row, int step) {
    return step >= 0 && step < int(std::size(Steps)) ? row.*Steps[step] : -1;
}
int AchievementManager::GetDiamondReward(const AchievementInfoData& row, int step) {
    return step >= 0 && step < int(std::size(Rewards)) ? row.*Rewards[step] : 0;
}
bool AchievementManager::HasAchievementsLeft(const AchEle& element) {
    return element.AcID && element.CS < element.AcID->AchievementSteps;
}
bool AchievementManager::IsClaimable(const AchEle& element) {
    return HasAchievementsLeft(element) && element.CV >= element.TV;
}

void AchievementManager::CheckAchievements() {
    auto& elements = GetAchievementElements();
    const auto& table = GamedataHandler::GetAllAchievements();
    std::vector<int> fresh = GamedataHandler::GetAllAchievementsKeys();
    bool hasChanged = false;
    for (auto& element : elements) {
        if (!element.C.empty())
            if (const int id = IdOf(element.C)) {
                element.C.clear();
                element.ID = id;
                hasChanged = true;
            }
        const auto* row = element.ID ? table.Find(element.ID) : nullptr;
        element.AcID = row;
        if (!row) continue;  // it may come back with another version
        std::erase(fresh, element.ID);
        if (element.IV == -1) {
            element.IV = MeasureAchievement(row->Category, true);
            hasChanged = true;
        }
        element.TV = GetTarget(*row, element.CS);
        element.R = GetDiamondReward(*row, element.CS);
        const int since = MeasureAchievement(row->Category, false) - element.IV;
        if (element.CV < since) {
            // Only what the next step still lacks is news; the rest is measured again later.
            hasChanged = hasChanged || element.CV < element.TV;
            element.CV = since;
        }
        element.CV = std::min(element.CV, element.TV);
    }
    for (const int id : fresh) {
        const auto* row = table.Find(id);
        if (!row || row->AchievementSteps == 0) continue;
        elements.push_back({.ID = row->AchievementID,
                            .IV = MeasureAchievement(row->Category, true),
                            .TV = row->Step1,
                            .R = row->RewardStep1,
                            .AcID = row});
        hasChanged = true;
    }
    if (hasChanged) Store();
}

int AchievementManager::GetClaimableAchievement() {
    CheckAchievements();
    return int(std::ranges::count_if(GetAchievementElements(), IsClaimable));
}

bool AchievementManager::completeAchievement(const AchEle& element) {
    auto& elements = GetAchievementElements();
    const auto found = std::ranges::find(elements, element.ID, &AchEle::ID);
    if (found == elements.end() || !IsClaimable(*found)) return false;
    const int diamonds = found->R;
    ++found->CS;
    BaseRessourcesManager::Instance->AddPremiumCoins(diamonds, false);
    found->TV = GetTarget(*found->AcID, found->CS);
    found->R = GetDiamondReward(*found->AcID, found->CS);
    Report("achievement_claimed", {{"diamonds_get", diamonds},
                                   {"diamonds_final", BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins}});
    Store();
    return true;
}

}  // namespace tundrel

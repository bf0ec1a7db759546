#include "farm/characters/base_happiness_manager.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;

static const engine::KnownType<BaseHappinessManager> known;

void BaseHappinessManager::Created() {
    constexpr float LossPerHour = 0.05f;
    Instance = this;
    m_state = FileBasedPrefs::Load<HappienessState>(HAPPINESSSAVEKEY).value_or(HappienessState{0.5f, Now()});
    const auto minutesAway = ToSeconds(Now() - m_state.LastTimeStep) / 60;
    if (minutesAway > 0) m_state.Happiness = std::max(m_state.Happiness - float(minutesAway) / 60 * LossPerHour, 0.0f);
    Save();
    SaveOwners::Register(HAPPINESSSAVEKEY, this, [this](bool resetData) { ResetSaveGame(resetData); });
    Bus::StartListeningGeneric(EventName::PickHappiness, this, &BaseHappinessManager::Pick);
    Bus::StartListening(EventName::UpdateSubgradeHappieness, this, &BaseHappinessManager::UpdateSubgrade);
    Inventory::QueueAction(*this, [this] { UpdateSubgrade(); });
    Bus::TriggerEvent(EventName::UpdateBaseHappiness);
    Start(ShowEmotes());
}

void BaseHappinessManager::Hidden() { Save(); }

void BaseHappinessManager::Save() {
    m_state.LastTimeStep = Now();
    FileBasedPrefs::Store(HAPPINESSSAVEKEY, m_state, true);
}

void BaseHappinessManager::ResetSaveGame(bool) {
    m_state.Happiness = 0.5f;
    Save();
    Bus::TriggerEvent(EventName::UpdateBaseHappiness);
}

// --- How happy

HappinessState BaseHappinessManager::CurrentHappinessState() const {
    using enum HappinessState;
    const float happiness = m_state.Happiness;
    return happiness > 0.75f ? PremiumHappy : happiness > 0.5f ? VeryHappy : happiness > 0.25f ? Happy : Unhappy;
}

float BaseHappinessManager::GetProductionImprovePercentage() const {
    const auto pets = Inventory::Instance().GetPets(InventoryOwner::Me).size();
    return float(HAPPINESS_INCREASE * int(CurrentHappinessState()) + PET_HAPPINESS_INCREASE * int(pets));
}

float BaseHappinessManager::BaseHappiness() const { return std::clamp(m_state.Happiness, m_subgradeImprovement, 1.0f); }

/// Whoever lives well is never quite unhappy.
void BaseHappinessManager::UpdateSubgrade() {
    const float percent = SlotLookups::GetResidentValueInfo("Stable").Happieness +
                          SlotLookups::GetResidentValueInfo("LivingQuarter").Happieness;
    m_subgradeImprovement = std::clamp(percent / 100, 0.0f, 1.0f);
    Bus::TriggerEvent(EventName::UpdateBaseHappiness);
}

void BaseHappinessManager::SetBaseHappiness(float happiness) {
    m_state.Happiness = std::min(happiness, 1.0f);
    Bus::TriggerEvent(EventName::UpdateBaseHappiness);
}

// --- Sighs and smiles

void BaseHappinessManager::RemoveMoveable(const Shared<Character>& character) {
    if (std::erase(selecteditems, character) == 0) return;
    ProcessManager::Instance->RemoveDynamicEvent(DynamicProcess::BaseEmote, character->UniqueID);
    if (const auto bubbles = PressableButtonSubmitManager::Instance)
        bubbles->RemoveDynamicSubmitButton(character->UniqueID);
}

/// The happier the farm and the more experienced its owner, the less a tap does.
void BaseHappinessManager::Pick(const EventArgs& emote) {
    if (const uint id = emote.size() > 0 ? uint(emote[0].ID) : 0; id != 0)
        if (const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(id)))
            RemoveMoveable(character);
    const auto level = GamedataHandler::GetPlayerLevel().Level;
    float more = m_state.Happiness < 0.25f ? 0.05f : level < 20 ? 0.025f : level < 30 ? 0.0125f : 0.01f;
    if (m_state.Happiness >= 0.5f) more /= 2;

    const float before = GetProductionImprovePercentage();
    SetBaseHappiness(BaseHappiness() + more);
    const float now = GetProductionImprovePercentage();
    if (now != before) Report("happiness_changed", {{"productivity_bonus", now}, {"productivity_added", now - before}});
    Save();
}

/// Now and then somebody has something on his mind: first often, then more and more rarely.
engine::Routine BaseHappinessManager::ShowEmotes() {
    constexpr std::size_t MaxActiveEmoteDynamics = 5;
    int chance = 2;
    co_await engine::Seconds(5);
    while (true) {
        while (IsTaught()) co_await engine::Seconds(1);
        const int shown = overPickedDynamicsSinceGameStart;
        co_await engine::Seconds(shown >= 3 ? 60 : shown >= 1 ? 30 : 5);
        if (IsTaught() || selecteditems.size() >= MaxActiveEmoteDynamics) continue;
        const int who = engine::random::Range(0, chance);
        chance = std::min(chance + 1, 10);

        std::vector<Shared<Character>> candidates;
        const auto gather = [&](const auto& everybody) {
            for (const auto& somebody : everybody)
                if (!somebody->IsBusy(true, false) && !std::ranges::count(selecteditems, Shared<Character>(somebody)) &&
                    !EmergingStoryManager::HasStory(*somebody))
                    candidates.push_back(somebody);
        };
        if (who == 0) gather(Inventory::Instance().GetWorker(InventoryOwner::Me));
        if (who == 1) gather(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me));
        const auto* chosen = engine::random::Pick(candidates);
        if (!chosen) continue;
        selecteditems.push_back(*chosen);
        ++overPickedDynamicsSinceGameStart;
        ProcessManager::Instance->AddDynamicEvent({.DID = (*chosen)->UniqueID}, DynamicProcess::BaseEmote);
    }
}

}  // namespace tundrel

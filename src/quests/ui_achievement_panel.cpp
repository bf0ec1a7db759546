#include "quests/ui_achievement_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/kinds/goods.h"
#include "quests/achievement_measure.h"
#include "quests/ui_quest_log.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<AchievementButton> knownRow;
const KnownType<UI_AchievementPanel> known;

const PanelEvent<UI_Director> opens(EventName::OpenAchievementUI, [](UI_Director& ui) {
    ui.QuestLogUIPanel->OpenAt(UI_QuestLog::Medals);
    ui.Open(ui.QuestLogUIPanel);
});
const PanelExample example("Achievements", [] {
    const auto played = [](const char* counter, int amount) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, counter, amount);
    };
    auto& manager = *AchievementManager::Instance;
    manager.CheckAchievements();
    played("OPCH", 31);
    played("WCA", 460);
    played("CFIR", 800);
    for (int medal = 0; medal < 2; ++medal) {
        manager.CheckAchievements();
        for (const auto& element : std::vector<AchEle>(manager.GetAchievementElements()))
            if (AchievementManager::IsClaimable(element)) manager.completeAchievement(element);
    }
    Bus::TriggerEvent(EventName::OpenAchievementUI);
});

std::string Filled(std::string text, int target) {
    const std::string number = ShortAmount(target);
    for (auto at = text.find("{0}"); at != text.npos; at = text.find("{0}", at + number.size()))
        text.replace(at, 3, number);
    return text;
}

QuestView ViewOf(const AchEle& element) {
    const auto& category = element.AcID->Category;
    QuestView view{.name = LocaHelper::GetAchievementName(category),
                   .icon = PictureOfAchievement(category),
                   .thing = "item-FarmersCup",
                   .done = {element.TV, element.CV}};
    if (AchievementManager::HasAchievementsLeft(element)) {
        view.rewards = {std::make_shared<ResourceItem>(uint(element.R), "PremiumCoin", InventoryOwner::TradingMission)};
    } else {
        const int last = AchievementManager::GetTarget(*element.AcID, element.CS - 1);
        view.done = {last, last};
        view.isCollected = true;
    }
    view.words = Filled(LocaHelper::GetAchievementDescription(category), view.done.TargetValue);
    return view;
}

constexpr float AboveFirst = 10;  // in the list

}  // namespace

void AchievementButton::InitAchievement(const AchEle& element, const QuestView& view, bool isChosen) {
    constexpr Color Cream = Color::Hex(0xFAE4C3), Butter = Color::Hex(0xF8D077);
    m_title->SetText(view.name);
    m_icon->SetSprite(view.icon);
    m_ring->SetActive(isChosen);
    m_paper->SetColor(isChosen ? Butter : Cream);
    m_ProgressBar->initBar(view.done.currentValue, view.done.TargetValue, false);
    m_ProgressBar->SetFillAmountAbsolut(view.done.currentValue, true);
    for (int step = 0; step < int(m_steps.size()); ++step) {
        auto& medal = *m_steps[std::size_t(step)];
        medal.object().SetActive(step < element.AcID->AchievementSteps);
        medal.SetSprite(step < element.CS ? "icon-medal" : "icon-medal-open");
    }
}

void AchievementButton::HopStep(int step) {
    if (step < 0 || step >= int(m_steps.size())) return;
    auto& medal = m_steps[std::size_t(step)]->object();
    medal.SetScale(Vec3(2));
    Tween::Scale(medal, 1, 0.5f).Ease(Ease::OutBack);
}

void UI_AchievementPanel::Created() {
    AllMedals->Fill(0, [this](RecyclingList& list, int index) { return OnGetItemByIndex(list, index); });
}

void UI_AchievementPanel::InitPanel() {
    auto& manager = *AchievementManager::Instance;
    manager.CheckAchievements();
    m_elements.clear();
    for (const auto& [id, row] : GamedataHandler::GetAllAchievements()) {
        const auto found = std::ranges::find(manager.GetAchievementElements(), id, &AchEle::ID);
        if (found != manager.GetAchievementElements().end() && found->AcID) m_elements.push_back(*found);
    }
    const auto waits = std::ranges::find_if(m_elements, AchievementManager::IsClaimable);
    m_selected = waits == m_elements.end() ? 0 : int(waits - m_elements.begin());
    AllMedals->SetCount(int(m_elements.size()), true);
    AllMedals->MoveTo(m_selected, AboveFirst);
    ShowSheet();
}

Ref<Object> UI_AchievementPanel::OnGetItemByIndex(RecyclingList& list, int index) {
    constexpr float Least = 84, Edge = 12;
    if (index < 0 || index >= int(m_elements.size())) return {};
    const auto row = list.NewRow("Achievement_Button");
    row->Get<Rect>()->SetSize(
        {list.object().Get<Rect>()->Width() - 2 * Edge, list.LengthOfWholeRows(Least, AboveFirst)});
    const auto& element = m_elements[std::size_t(index)];
    row->Get<AchievementButton>()->InitAchievement(element, ViewOf(element), index == m_selected);
    auto& button = *row->Get<Button>();
    button.OnClick.RemoveAll();
    button.OnClick.Add([this, index] {
        object().GetInParents<UI_QuestLog>()->CloseChest();
        Choose(index);
    });
    return row;
}

void UI_AchievementPanel::Choose(int index) {
    m_selected = index;
    AllMedals->Refresh();
    ShowSheet();
}

void UI_AchievementPanel::ShowSheet() {
    auto& sheet = object().GetInParents<UI_QuestLog>()->Sheet();
    sheet.object().SetActive(!m_elements.empty());
    if (!m_elements.empty()) sheet.Show(ViewOf(m_elements[std::size_t(m_selected)]), false);
}

void UI_AchievementPanel::ClaimChosen() {
    if (m_selected >= int(m_elements.size())) return;
    auto& element = m_elements[std::size_t(m_selected)];
    const auto reward = ViewOf(element).rewards;
    auto& manager = *AchievementManager::Instance;
    if (!manager.completeAchievement(element)) return;
    PlaySound(SoundType::Buy_Diamonds);
    manager.CheckAchievements();
    Bus::TriggerEvent(EventName::UpdateResourceUI);  // the farm's badges count anew
    element = *std::ranges::find(manager.GetAchievementElements(), element.ID, &AchEle::ID);
    object().GetInParents<UI_QuestLog>()->Celebrate(reward);
    Choose(m_selected);
    if (const auto row = AllMedals->RowAt(m_selected)) row->Get<AchievementButton>()->HopStep(element.CS - 1);
    After(0.7f, [this, claimed = m_selected] {
        if (m_selected == claimed) ChooseWaiting();
    });
}

/// The next medal that is ready, wherever it stands in the list.
void UI_AchievementPanel::ChooseWaiting() {
    const auto waits = std::ranges::find_if(m_elements, AchievementManager::IsClaimable);
    const int index = int(waits - m_elements.begin());
    if (waits == m_elements.end() || AchievementManager::IsClaimable(m_elements[std::size_t(m_selected)])) return;
    AllMedals->MoveTo(index, AboveFirst);
    Choose(index);
}

}  // namespace tundrel

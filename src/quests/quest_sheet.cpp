#include "quests/quest_sheet.h"

#include <functional>

#include "engine/scene/type.h"
#include "engine/ui/rect.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "ui/framework/sheet_foot.h"

namespace tundrel {

using namespace engine;

static const KnownType<QuestSheet> known("QuestSheet");

void QuestSheet::Created() {
    for (const auto& reward : rewardButtons)
        reward->button().OnClick.Add([cell = reward.Get()] { cell->itemUIElement().ClickOnElement(); });
}

void QuestSheet::Show(const QuestView& quest, bool hasWay) {
    const bool isDone = quest.done.IsCompleted();
    m_title->SetText(quest.name);
    m_words->SetText(quest.words);
    m_thing->SetSprite(quest.thing);
    m_bar->initBar(quest.done.currentValue, quest.done.TargetValue, false);
    m_bar->SetFillAmountAbsolut(quest.done.currentValue, true);
    GoToButton->object().SetActive(!isDone && hasWay);
    ClaimRewardButton->object().SetActive(isDone && !quest.isCollected);
    const bool hasButton = GoToButton->object().IsActiveSelf() || ClaimRewardButton->object().IsActiveSelf();
    GiveFootTo(*object().Find("Content")->Get<Rect>(), !hasButton);
    m_reward->SetActive(!quest.rewards.empty());
    for (std::size_t i = 0; i < rewardButtons.size(); ++i) {
        const bool isShown = i < quest.rewards.size();
        rewardButtons[i]->object().SetActive(isShown);
        if (isShown) rewardButtons[i]->SetIcon(quest.rewards[i]);
    }
    ShowHelper(quest.name);
}

/// Each task has somebody of the herd who cares for it.
void QuestSheet::ShowHelper(const std::string& quest) {
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    if (herd.empty()) return m_helper->disableCamera();
    const int index = int(std::hash<std::string>()(quest) % herd.size());
    if (std::exchange(m_helperIndex, index) != index) m_helper->SetAlpaca(herd[std::size_t(index)]);
}

}  // namespace tundrel

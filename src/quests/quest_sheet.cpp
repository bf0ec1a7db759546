#include "quests/quest_sheet.h"

#include <algorithm>
#include <functional>

#include "engine/scene/type.h"
#include "engine/ui/rect.h"
#include "framework/sheet_foot.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "quests/ui_quest_log.h"
#include "ui/characters/widgets/bystander.h"

namespace tundrel {

using namespace engine;

static const KnownType<QuestSheet> known;

void QuestSheet::Created() {
    for (const auto& reward : rewardButtons)
        reward->button().OnClick.Add([cell = reward.Get()] { cell->itemUIElement().ClickOnElement(); });
}

void QuestSheet::Show(const QuestView& quest, bool hasWay) {
    const bool isDone = quest.done.IsCompleted();
    m_title->SetText(quest.name);
    ShowFeast(quest.isChest);
    m_words->SetText(quest.words);
    m_feastWords->SetText(quest.words);
    m_thing->SetSprite(quest.thing);
    m_bar->initBar(quest.done.currentValue, quest.done.TargetValue, false);
    m_bar->SetFillAmountAbsolut(quest.done.currentValue, true);
    GoToButton->object().SetActive(!isDone && hasWay);
    ClaimRewardButton->object().SetActive(isDone && !quest.isCollected);
    const bool hasButton = GoToButton->object().IsActiveSelf() || ClaimRewardButton->object().IsActiveSelf();
    GiveFootTo(*object().Find("Content")->Get<Rect>(), !hasButton);
    m_reward->SetActive(!quest.rewards.empty() && !quest.isChest);
    for (std::size_t i = 0; i < rewardButtons.size(); ++i) {
        const bool isShown = i < quest.rewards.size();
        rewardButtons[i]->object().SetActive(isShown);
        if (isShown) rewardButtons[i]->SetIcon(quest.rewards[i]);
    }
    ShowHelper(quest.name);
}

/// The chest itself stands there, for somebody who can't wait.
void QuestSheet::ShowFeast(bool on) {
    m_feast->SetActive(on);
    m_words->object().SetActive(!on);
    m_bar->object().SetActive(!on);
    Rect& thing = *m_thing->object().Get<Rect>();
    thing.SetAnchors(on ? Vec2(0.34f, 0.2f) : Vec2(0.26f, 0), on ? Vec2(0.34f, 0.82f) : Vec2(0.26f, 0.58f));
    m_helper->object().Get<Rect>()->SetAnchors({on ? 0.7f : 0.62f, on ? 0.19f : 0}, {on ? 0.7f : 0.62f, 1});
}

/// Each task has somebody of the herd who cares for it.
void QuestSheet::ShowHelper(const std::string& quest) {
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    if (herd.empty()) return m_helper->disableCamera();
    const auto onlooker = object().GetInParents<UI_QuestLog>()->object().GetInChildren<Bystander>(true);
    const int others = std::max(int(herd.size()) - 1, 1);
    int index = int(std::hash<std::string>()(quest) % std::size_t(others));
    if (herd.size() > 1 && index >= onlooker->Who() % int(herd.size())) ++index;  // nobody stands there twice
    if (std::exchange(m_helperIndex, index) != index) m_helper->SetAlpaca(herd[std::size_t(index)]);
}

}  // namespace tundrel

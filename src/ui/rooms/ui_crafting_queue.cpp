#include "ui/rooms/ui_crafting_queue.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_CraftingQueue> known;

/// A tap calls work off, and the next thing takes its place: a second one must not hit that.
void UI_CraftingQueue::Created() {
    for (int i = 0; i < Places(); ++i) {
        m_jobs[i]->Add<Deliberate>();
        m_jobs[i]->Get<Button>()->OnClick.Add([this, i] {
            if (m_shown && i < m_shown->Count()) OnTap.Raise(i);
        });
    }
}

void UI_CraftingQueue::Show(const CraftingJobs& jobs) {
    m_shown = jobs;
    for (int i = 0; i < Places(); ++i) {
        const auto* craft = jobs.At(i);
        const auto thing = m_jobs[i]->Find("Thing");
        thing->SetActive(craft != nullptr);
        if (!craft) continue;
        thing->Find("Icon")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(craft->ItemToCraft));
        ShowTime(i);
    }
}

void UI_CraftingQueue::Frame() {
    if (!m_shown) return;
    const int count = std::min(Places(), m_shown->Count());
    for (int i = 0; i < count; ++i) ShowTime(i);
}

/// Only the one in work tells its time and fills up.
void UI_CraftingQueue::ShowTime(int index) {
    const bool isReady = m_shown->IsReady(index), isInWork = !isReady && (index == 0 || m_shown->IsReady(index - 1));
    const auto thing = m_jobs[index]->Find("Thing");
    const int left = m_shown->SecondsLeft(index);
    const float needed = float(std::max(1, m_shown->SecondsNeeded(index)));
    thing->Find("Done")->Get<Image>()->SetFillAmount(isReady    ? 1
                                                     : isInWork ? std::clamp(1 - float(left) / needed, 0.0f, 1.0f)
                                                                : 0);
    thing->Find("Time")->SetActive(isInWork);
    if (const auto tick = thing->Find("Tick")) tick->SetActive(isReady);
    if (isInWork) thing->Find("Left")->Get<Text>()->SetText(KVRUtils::ConvertSecToFormat(std::max(1, left), 1));
}

}  // namespace tundrel

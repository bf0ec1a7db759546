#include "farm/bubbles/pressable_button_submit_manager.h"

#include <algorithm>

#include "core/farm_steps.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<PressableButtonSubmitManager> known("PressableButtonSubmitManager");
engine::Ref<PressableButtonSubmitManager> PressableButtonSubmitManager::Instance;

void PressableButtonSubmitManager::Created() {
    Instance = this;
    FarmSteps::Join(FarmStep::ResetAllButton, this, [this] { ResetAllButton(); });
}

static void TakeAway(std::vector<engine::Ref<PressButtonUI>>& bubbles, auto fits) {
    const auto found = std::ranges::find_if(bubbles, [&](auto& bubble) { return bubble && fits(*bubble); });
    if (found == bubbles.end()) return;
    (*found)->object().Destroy();
    bubbles.erase(found);
}

PressButtonUI& PressableButtonSubmitManager::AddBubble(int EventType, uint eventData, uint eventData2) {
    auto& bubble = engine::Object::Make("Bubble", &object()).Add<PressButtonUI>();
    bubble.EventType = EventType;
    bubble.EventData = eventData;
    bubble.EventData2 = eventData2;
    pressButtonUIs.push_back(&bubble);
    return bubble;
}

void PressableButtonSubmitManager::AddPressableToRoom(const engine::Shared<Item>&, GridId grid, RoomId id,
                                                      int EventType, uint eventData, uint eventData2) {
    if (HasAllreadySubmitButtonByRoom(grid, id)) return;
    auto& bubble = AddBubble(EventType, eventData, eventData2);
    bubble.GridID = grid;
    bubble.RoomID = id;
}

void PressableButtonSubmitManager::AddDynamicPressable(UniqueId id, int EventType, uint eventData, uint eventData2) {
    for (const auto& bubble : pressButtonUIs)
        if (bubble->DynamicID == id) {
            bubble->EventData = eventData;
            return;
        }
    AddBubble(EventType, eventData, eventData2).DynamicID = id;
}

bool PressableButtonSubmitManager::HasAllreadySubmitButton(UniqueId id) const {
    return std::ranges::any_of(pressButtonUIs, [id](auto& bubble) { return bubble->DynamicID == id; });
}

bool PressableButtonSubmitManager::HasAllreadySubmitButtonByRoom(GridId grid, RoomId room) const {
    return std::ranges::any_of(pressButtonUIs,
                               [&](auto& bubble) { return bubble->GridID == grid && bubble->RoomID == room; });
}

void PressableButtonSubmitManager::RemoveDynamicSubmitButton(UniqueId id) {
    TakeAway(pressButtonUIs, [id](auto& bubble) { return bubble.DynamicID == id; });
}

void PressableButtonSubmitManager::RemoveRoomSubmitButton(GridId grid, RoomId room) {
    TakeAway(pressButtonUIs, [&](auto& bubble) { return bubble.GridID == grid && bubble.RoomID == room; });
}

void PressableButtonSubmitManager::ResetAllButton() {
    for (auto* bubbles : {&pressButtonUIs, &pressButtonAcitvity})
        while (!bubbles->empty()) TakeAway(*bubbles, [](auto&) { return true; });
}

void PressableButtonSubmitManager::Show(bool on) {
    for (const auto* bubbles : {&pressButtonUIs, &pressButtonAcitvity, &pressButtonStory})
        for (const auto& bubble : *bubbles) bubble->object().SetActive(on);
}

}  // namespace tundrel

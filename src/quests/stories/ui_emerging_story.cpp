#include "quests/stories/ui_emerging_story.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_EmergingStory>("UI_EmergingStory")
                       .Call<&UI_EmergingStory::OnSubmitButtonClick>("OnSubmitButtonClick")
                       .Call<&UI_EmergingStory::OnCancelButtonClick>("OnCancelButtonClick");

const PanelEvent<UI_Director> opens(EventName::OpenEmergingStoryPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.EmergingStoryPanel->init(EmergingStoryType(args[0].valueInt), Cast<Character>(args.Value<Shared<Item>>(0)),
                                args.Value<std::function<void()>>(1));
    ui.Open(ui.EmergingStoryPanel);
});

void ShowExample(EmergingStoryType type, const Shared<Item>& somebody) {
    const std::function<void()> nothing = [] {};
    Bus::TriggerEventGeneric(EventName::OpenEmergingStoryPanel,
                             {EventArgSpec(somebody, {.valueInt = int(type)}), EventArgSpec(nothing)});
}
const PanelExample worker("EmergingStory", [] { ShowExample(EmergingStoryType::BetterAtKitchen, ExampleWorker()); });
const PanelExample berry("EmergingStory-Berry",
                         [] { ShowExample(EmergingStoryType::FeedAlpacaBerry, ExampleAlpaca()); });

}  // namespace

void UI_EmergingStory::init(EmergingStoryType type, const Shared<Character>& somebody,
                            std::function<void()> submitAction) {
    const Wish& wish = Wish::Of(type);
    const auto alpaca = Cast<Alpaca>(somebody);
    m_submitAction = std::move(submitAction);
    m_HumanImg->object().SetActive(!alpaca);
    m_alpacaImg->object().SetActive(bool(alpaca));
    if (alpaca)
        m_alpacaImg->SetAlpaca(alpaca);
    else
        m_HumanImg->Show(Cast<Worker>(somebody));
    NameText->SetText(somebody->Name);
    StoryText->SetText(LocaHelper::GetEmergingStorySentence(wish.Name()));
    m_skillImage->SetSprite(wish.skill);
    m_skillText->SetText(std::to_string(wish.ValueOf(*somebody)));
    m_room->SetSprite(wish.picture);
    m_submitText->SetText(LocaHelper::GetPhrase(alpaca ? "HereYouAre" : "GoAhead"));
}

void UI_EmergingStory::OnSubmitButtonClick() {
    if (const auto grant = std::exchange(m_submitAction, nullptr)) grant();
    ScreenCancel();
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel

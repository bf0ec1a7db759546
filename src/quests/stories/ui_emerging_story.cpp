#include "quests/stories/ui_emerging_story.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/messages/ui_dialog_panel.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_EmergingStory>()
                       .Call<&UI_EmergingStory::OnSubmitButtonClick>()
                       .Call<&UI_EmergingStory::OnCancelButtonClick>();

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
    if (alpaca) {
        m_HumanImg->disableCamera();
        m_alpacaImg->SetAlpaca(alpaca);
    } else {
        m_alpacaImg->disableCamera();
        m_HumanImg->SetMood(Mood::Excited);
        m_HumanImg->Show(Cast<Worker>(somebody));
    }
    NameText->SetText(AsTyped(somebody->Name));
    UIDialogPanel::Write(*StoryText, LocaHelper::GetEmergingStorySentence(wish.Name()));
    m_skillImage->SetSprite(wish.skill);
    m_skillText->SetText(std::to_string(wish.ValueOf(*somebody)));
    m_room->SetSprite(wish.picture);
    m_submitText->SetText(LocaHelper::GetPhrase(alpaca ? "HereYouAre" : "GoAhead"));
    ShowWhereTo(wish, *somebody);
}

/// The room that he has in mind is seen beside him. Who only has a berry in mind stands in the light himself.
void UI_EmergingStory::ShowWhereTo(const Wish& wish, const Character& somebody) {
    m_light->FallOn({});
    if (!wish.room) {
        if (somebody.SpawnedMesh) ShowSpeakerHimself(*somebody.SpawnedMesh, *m_light);
        return;
    }
    const auto rooms = Inventory::Instance().GetItemByName(wish.room, InventoryOwner::Me);
    if (const auto room = rooms.empty() ? nullptr : Cast<Building>(rooms.front())) ShowBesideSpeaker(*room, *m_light);
}

void UI_EmergingStory::OnSubmitButtonClick() {
    if (const auto grant = std::exchange(m_submitAction, nullptr)) grant();
    ScreenCancel();
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel

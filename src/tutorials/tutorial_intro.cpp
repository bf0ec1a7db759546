#include "tutorials/tutorial_intro.h"

#include <vector>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "scenes/sequence_animation_manager.h"
#include "tutorials/tutorial_manager.h"
#include "ui/framework/ui_dialog_panel.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

static const KnownType<Tutorial_Intro> known("Tutorial_Intro");
Ref<Tutorial_Intro> Tutorial_Intro::Instance;

namespace {

constexpr int Index = 0, NextTutorial = 1;

void ShowFarmButtons(bool on) { Bus::TriggerEventGeneric(EventName::HideInGameUI, {EventArg{.valueBool = on}}); }

void Look(Vec3 place, float seconds) {
    Bus::TriggerEventGeneric(EventName::BlendToPosition,
                             {EventArgSpec(std::vector{place}, EventArg{.valueFloat = seconds})});
}

}  // namespace

bool Tutorial_Intro::IsDue() const {
    const auto& save = TutorialManager::Instance->tutorialSave;
    return save.TutorialIndex < 0 && save.completedTutorials.empty() && SequenceAnimationManager::Instance;
}

Routine Tutorial_Intro::PreStart() {
    FileBasedPrefs::CanSave = false;
    TutorialManager::Instance->tutorialSave.isRunning = true;  // nobody else speaks up meanwhile
    TutorialManager::Instance->tutorialSave.TutorialIndex = Index;
    SequenceAnimationManager::Instance->SetAnimation(0);
    constexpr double Patience = 5;  // a player without a story is better off than one without a farm
    const double start = clock::UnscaledNow();
    co_await Until(
        [start] { return SequenceAnimationManager::Instance->IsSpawned() || clock::UnscaledNow() > start + Patience; });
}

void Tutorial_Intro::ApplySaveGame() { Start(DelayedTutorialDudeAndBlend()); }

Routine Tutorial_Intro::DelayedTutorialDudeAndBlend() {
    auto& story = *SequenceAnimationManager::Instance;
    const Vec3 home = Camera::Main()->object().WorldPosition();
    ShowFarmButtons(false);
    if (story.IsSpawned()) {
        story.StartAnimation();
        co_await Until([&story] { return story.isIntroAnimationDone(); });
        constexpr int Black = 2, Fade = 1;
        story.StartBlendAndFade(Black, Fade);
        co_await Seconds(Black);
        Look(home + Vec3(0, 9, -3), 0.01f);
        co_await Seconds(0.6f);
        constexpr float Glide = 3.5f;
        Look(home, Glide);
        co_await Seconds(Glide);
    } else {
        story.SetAnimation(-1);  // it may not come any more
    }
    ShowFarmButtons(true);
    co_await Seconds(0.2f);
    const Dialog welcome{.CharacterName = "Characters/Sam",
                         .LocaKey = "Dialogs/Intro/1##Dialogs/Intro/2##Dialogs/Intro/3",
                         .name = "Intro"};
    Bus::TriggerEventGeneric(
        EventName::OpenDialogUI,
        {EventArgSpec(welcome), EventArgSpec(std::function<void()>([this] { FinishTutorial(); })),
         EventArgSpec(std::function<void(int)>([](int) { Bus::TriggerEvent(EventName::TriggerDialogStep); }))});
}

void Tutorial_Intro::FinishTutorial() {
    auto& tutorials = *TutorialManager::Instance;
    tutorials.tutorialSave.isRunning = false;
    tutorials.tutorialSave.completedTutorials.push_back(Index);
    FileBasedPrefs::CanSave = true;
    tutorials.SetSaveGame();
    FileBasedPrefs::ManualySave();
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);  // until now the farm took no taps
    Bus::TriggerEventWithID(EventName::StartTutorial, NextTutorial);
}

}  // namespace tundrel

#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/texts.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "engine/ui/controls.h"
#include "engine/ui/rect.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "scenes/audio_manager.h"
#include "support/new_farm.h"
#include "ui/farm/ui_settings.h"

namespace tundrel {

using namespace engine;

namespace {

struct Settings : NewFarm {
    void OpenSettings() {
        Bus::TriggerEvent(EventName::OpenSettingsUI);
        game.Run(0.5);
    }
    void TapSwitch(const std::string& row) {
        const Vec2 middle = game.Find(row).Find("Switch")->Get<Rect>()->ScreenCenter();
        game.Tap(middle.x, middle.y);
    }
};

}  // namespace

TEST_F(Settings, HoldAtOnceAndAreKept) {
    OpenSettings();
    const auto& audio = *AudioManager::Instance;
    TapSwitch("Music");
    EXPECT_TRUE(audio.GetMuteStateMusic());
    EXPECT_FALSE(audio.GetMuteStateSFX());
    TapSwitch("Sounds");
    EXPECT_TRUE(audio.GetMuteStateSFX() && audio.GetMuteStateAmbience());

    const auto languages = game.Find("Language").Get<Dropdown>();
    const std::vector<std::pair<std::string, std::string>> all{{"de", "Musik"},  {"fr", "Musique"}, {"es", "Música"},
                                                               {"it", "Musica"}, {"pt", "Música"},  {"ru", "Музыка"},
                                                               {"en", "Music"}};
    for (const auto& [code, music] : all) {
        languages->SetValue((languages->Value() + 1) % int(all.size()));
        game.Frame();
        EXPECT_EQ(texts::Language(), code);
        game.Expect("Music", music);
    }
    languages->SetValue(int(OptionsSettings::LanguageOption::RU));

    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.2);
    GameDataManager::Instance->ResetOptions(false);
    OpenSettings();
    game.Expect("Language", "Русский");
    EXPECT_FALSE(game.Find("Music").Find("Switch")->Get<Toggle>()->IsOn());
    EXPECT_TRUE(audio.GetMuteStateMusic()) << "opening the panel changes nothing";
}

TEST_F(Settings, ThePhonesBackButtonFirstShutsTheOpenList) {
    OpenSettings();
    const auto languages = game.Find("Language").Get<Dropdown>();
    const Vec2 middle = languages->object().Get<Rect>()->ScreenCenter();
    game.Tap(middle.x, middle.y);
    ASSERT_TRUE(languages->IsOpen());
    game.Key("Escape");
    game.Run(0.5);
    EXPECT_FALSE(languages->IsOpen());
    EXPECT_TRUE(languages->object().IsActive()) << "the page stays";
    game.Key("Escape");
    game.Run(0.5);
    EXPECT_FALSE(languages->object().IsActive());
}

TEST_F(Settings, TheEndOfAnAccountIsPromisedOnlyWhenItIsWrittenDown) {
    const auto ask = [&] {
        OpenSettings();
        game.Press("DeleteAccount");
        game.Press("Main");  // delete
        game.Run(1);         // a question takes no tap at once
        game.Press("Main");  // yes, really
        game.Run(3);
    };
    auto& server = *FirebaseManager::Instance;
    game.RunUntil([&] { return server.IsSignedIn(); });
    auto& line = dynamic_cast<LocalBackend&>(*Services::Get().backend).GetLine();
    line.CutOff(true);
    ask();
    EXPECT_FALSE(app::IsQuitting());
    game.Expect("Title", LocaHelper::GetFeedbackMessageHeader("GoOnlineToDownload"));

    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.2);
    line.CutOff(false);
    ask();
    EXPECT_TRUE(server.IsFlaggedToDelete());
    EXPECT_TRUE(app::IsQuitting());
}

TEST_F(Settings, LettersToTheMakersSayWhoWrites) {
    OpenSettings();
    std::string letter;
    app::Pretend().openUrl = [&](const std::string& url) { return letter = url, true; };
    game.Find("Settings").Get<UI_Settings>()->OnSupportButtonClick();
    EXPECT_TRUE(letter.starts_with("mailto:")) << letter;
    EXPECT_NE(letter.find("subject=Tundrel%21%20Support%20-%20ID%20%3A%20farmer1&"), letter.npos) << letter;
    EXPECT_NE(letter.find("%0D%0A%20ID%20%3A%20farmer1%0D%0A%20Build%20%3A%20"), letter.npos) << letter;
}

TEST_F(Settings, ShortAnswersRiseOneAtATimeAndGo) {
    const auto say = [](const std::string& text) {
        Bus::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = text}});
    };
    say("First");
    say("Too soon");
    game.Frame();
    game.Expect("Lines", "First");
    for (int i = 0; i < 6; ++i) {
        game.Run(0.6);
        say("Again " + std::to_string(i));
    }
    game.Frame();
    int shown = 0;
    for (const auto& text : game.Find("Lines").GetAllInChildren<Text>()) shown += text->GetText() == "Again 5";
    EXPECT_EQ(shown, 1);
    game.Run(2.2);
    EXPECT_TRUE(game.Find("Lines").GetAllInChildren<Text>().empty()) << "nothing stays on the screen";
}

TEST_F(Settings, AShortAnswerNeverLiesOverAQuestion) {
    Bus::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = "Not one more fits"}});
    game.Run(0.1);
    game.Expect("Lines", "Not one more fits");
    TellInPanel("BuildingIsCurrentlyUpgrading");
    game.Run(0.1);
    EXPECT_TRUE(game.Find("Lines").GetAllInChildren<Text>().empty());
}

}  // namespace tundrel

#include <gmock/gmock.h>

#include "core/stored_settings.h"
#include "engine/data/files.h"
#include "items/kinds/lootbox.h"
#include "online/online_manager.h"
#include "online/phones.h"
#include "online/redeem_modul.h"
#include "shop/in_app_purchasing_store.h"
#include "ui/messages/ui_redeem_pop_up_panel.h"

using namespace tundrel;
using engine::Credential;

namespace {

const Credential Anna{"apple.com", "anna"};

struct CloudSaveTest : testing::Test {
    Phones phones;

    static void Play(int seconds) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Time, "PlayedTime", seconds);
    }
    static int Played() { return ProgressManager::Instance->GetRawValue("PlayedTime").AllTimeCollectedAmount(); }
    int InCloud() const {
        for (auto& [id, rating] : phones.server->data["PlayerRating"].GetChildren())
            if (id == FirebaseManager::GetFirebaseID()) return std::stoi(rating["PlayedTime"].Text());
        return -1;
    }
    FirebaseManager& Take(const char* phone, bool isOnline = true) {
        auto& client = phones.Take(phone, isOnline);
        auto& inventory = Inventory::Instance();  // a save without anything is no farm
        if (inventory.GetItemByName("Mystery Box").empty())
            LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
        inventory.SaveInventory(true);
        return client;
    }
    void SignIn(FirebaseManager& client) {
        client.CheckSignIn(Anna);
        PlayFrames(20);
    }
    static void PlayAndShare(int seconds) {
        Play(seconds);
        FirebaseManager::Instance->SubmitDataToFirebase(false);
        PlayFrames(5);
    }
    enum Farm { Here, Online };
    static void Choose(FirebaseManager& client, Farm farm) {
        ASSERT_TRUE(client.offeredSave);
        farm == Online ? void(AcceptFarm(client)) : client.DropOfferedSave();
        PlayFrames(40, 0.1);
    }
    static void Buy() {
        InAppPurchasingStore::Instance->Buy("com.quillmere.tundrel.diamondpackage2", {});
        PlayFrames(5);
    }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
};

}  // namespace

TEST_F(CloudSaveTest, TheFarmFollowsItsPlayer) {
    auto* client = &Take("old phone");
    SignIn(*client);
    Play(100);
    client->SubmitDataToFirebase(false);
    PlayFrames(5);
    EXPECT_EQ(InCloud(), 100);

    client = &Take("new phone");
    EXPECT_FALSE(client->offeredSave) << "nobody knows yet who plays here";
    SignIn(*client);
    ASSERT_TRUE(client->offeredSave);
    EXPECT_EQ(Played(), 0);
    EXPECT_TRUE(AcceptFarm(*client));
    EXPECT_EQ(Played(), 100);
    Play(50);
    client->SubmitDataToFirebase(false);
    PlayFrames(5);

    client = &Take("old phone");
    ASSERT_TRUE(client->offeredSave);
    AcceptFarm(*client);
    EXPECT_EQ(Played(), 150);
    client = &Take("new phone");
    EXPECT_FALSE(client->offeredSave);
}

TEST_F(CloudSaveTest, TwoFarmsAreNeverMadeOneWithoutAsking) {
    SignIn(Take("home"));
    Play(100);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(5);
    SignIn(Take("train"));
    AcceptFarm(*FirebaseManager::Instance);
    Play(500);  // in a tunnel
    Take("home");
    Play(10);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(5);
    ASSERT_EQ(InCloud(), 110);

    auto* client = &Take("train", false);
    phones.GoOnline();
    ASSERT_TRUE(client->offeredSave) << "he is ahead here, but has gone on there, too";
    client->SubmitDataToFirebase(true);
    phones.Wait(60);
    EXPECT_EQ(InCloud(), 110) << "both stay until he has chosen";
    client->DropOfferedSave();
    phones.Wait(10);
    PlayFrames(600);
    EXPECT_EQ(InCloud(), 600);
    client = &Take("home");
    EXPECT_TRUE(client->offeredSave);
}

TEST_F(CloudSaveTest, AnotherPhoneIsNotOverwrittenInTheMiddleOfAGame) {
    SignIn(Take("home"));
    const std::string id = FirebaseManager::GetFirebaseID();
    phones.server->data.Set("PlayerRating/" + id, *engine::Value::FromJson(R"({"PlayedTime":"70","PlayerXP":"0"})"));
    Play(100);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(20);
    EXPECT_EQ(InCloud(), 70);
}

/// The game is never closed on either phone, only left.
TEST_F(CloudSaveTest, WhoComesBackIsAskedOnlyAboutWhatIsNew) {
    SignIn(Take("home"));
    Play(100);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(5);
    auto& client = Take("train");
    SignIn(client);
    const auto comeBack = [&] {
        engine::world::Pause();
        engine::world::Resume();
        PlayFrames(20);
        return client.offeredSave.has_value();
    };
    ASSERT_TRUE(client.offeredSave);
    client.DropOfferedSave();
    EXPECT_FALSE(comeBack()) << "he has said no";
    phones.line->CutOff(true);
    comeBack();
    phones.line->CutOff(false);
    phones.Wait(31);
    EXPECT_FALSE(client.offeredSave) << "he has said no";

    phones.server->data.Set("PlayerRating/" + FirebaseManager::GetFirebaseID(),
                            *engine::Value::FromJson(R"({"PlayedTime":"170","PlayerXP":"0"})"));
    EXPECT_TRUE(comeBack()) << "he has played on there";
    client.DropOfferedSave();
    SignIn(client);
    EXPECT_TRUE(client.offeredSave) << "he may want it after all";
}

TEST_F(CloudSaveTest, AFailedLookIsNoEmptyCloud) {
    SignIn(Take("home"));
    Play(100);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(5);
    const auto home = engine::app::HomeFolder();
    Take("another");
    for (const char* file : {FileBasedPrefs::SaveFileName, FileBasedPrefs::SaveFileNameBackup})
        std::filesystem::remove(home / file);
    const auto stored = phones.server->data["PlayerSaves"];
    auto& client = Take("home", false);
    phones.GoOnline();
    phones.line->FailNext(6);
    phones.Wait(31);
    EXPECT_EQ(phones.server->data["PlayerSaves"], stored);
    for (int minute = 0; minute < 20; ++minute) phones.Wait(60);
    EXPECT_EQ(phones.server->data["PlayerSaves"], stored);
    EXPECT_TRUE(client.offeredSave);
}

/// The new phone has a place of its own, which is another player's since he has signed in.
TEST_F(CloudSaveTest, TheLeagueGoesOnWithTheFarm) {
    const auto win = [](int matches) {
        ProgressManager::Instance->SetLastTriedLevel(1, 9);
        ProgressManager::Instance->CompleteLevel();
        for (int i = 0; i < matches; ++i) OnlineManager::Instance->PlayedTradeMission();
        PlayFrames(60);
    };
    const auto record = [] { return OnlineManager::Instance->onlineHighscoreSaveList; };
    auto& guest = Take("old phone");
    win(13);
    SignIn(guest);
    EXPECT_EQ(guest.firebaseSaveFile.SFLB, 1) << "it is his own first account";
    const std::string anna = FirebaseManager::GetFirebaseID();
    OnlineManager::Instance->onlineHighscoreSaveList.RewardedRank = 2;
    OnlineManager::Instance->SetLastRank(5);
    Play(100);
    FirebaseManager::Instance->SubmitDataToFirebase(false);
    PlayFrames(5);
    const std::string bracket = "FarmersLeague/A/1/Player/";
    for (int i = 0; i < 49; ++i) phones.server->data.Set(bracket + "other" + std::to_string(i) + "/Score", 1);

    auto& client = Take("new phone");
    win(1);
    ASSERT_EQ(client.firebaseSaveFile.SFLB, 2);
    SignIn(client);
    EXPECT_EQ(client.firebaseSaveFile.SFLB, 0);
    AcceptFarm(client);
    EXPECT_EQ(record().CurrentTradeMissions, 13);
    EXPECT_EQ(record().RewardedRank, 2);
    PlayFrames(60);
    EXPECT_NE(client.GetLeagueEndingStep(), 0);
    win(1);
    EXPECT_EQ(phones.server->data.At(bracket + anna + "/Score").Whole(), 14);
}

/// Each player has one place in a period. A phone that takes another one before he has chosen his farm would cost him
/// the one that comes with it.
TEST_F(CloudSaveTest, TheLeagueWaitsForTheFarm) {
    const auto play = [&](int matches) {
        ProgressManager::Instance->SetLastTriedLevel(1, 9);
        ProgressManager::Instance->CompleteLevel();
        for (int i = 0; i < matches; ++i) OnlineManager::Instance->PlayedTradeMission();
        PlayFrames(60);
        Play(100);
        FirebaseManager::Instance->SubmitDataToFirebase(false);
        PlayFrames(5);
    };
    SignIn(Take("home"));
    play(1);
    SignIn(Take("train"));
    AcceptFarm(*FirebaseManager::Instance);
    Take("home");
    phones.Wait(3 * 86'400);
    FirebaseManager::Instance->UpdatePlayerFarmersLeague();  // the last period is settled
    PlayFrames(60);
    play(5);
    const std::string bracket = "FarmersLeague/B/1/Player/";
    for (int i = 0; i < 49; ++i) phones.server->data.Set(bracket + "other" + std::to_string(i) + "/Score", 1);

    auto& client = Take("train");
    PlayFrames(60);
    AcceptFarm(client);
    play(1);
    EXPECT_EQ(phones.server->data.At(bracket + FirebaseManager::GetFirebaseID() + "/Score").Whole(), 6);
}

/// Two payments are still open on a phone whose farm has gone on elsewhere.
TEST_F(CloudSaveTest, WhatWasPaidForComesToTheFarmThatStays) {
    const auto pay = [] {
        engine::Services::Get().publisher->Buy("com.quillmere.tundrel.diamondpackage2");
        PlayFrames(2);
    };
    const auto playSeconds = [](int seconds) { PlayFrames(seconds * 10, 0.1); };
    const auto playAtHome = [&] {
        Take("home");
        if (FirebaseManager::Instance->offeredSave) AcceptFarm(*FirebaseManager::Instance);
        Play(1000);
        FirebaseManager::Instance->SubmitDataToFirebase(false);
        PlayFrames(5);
    };
    SignIn(Take("home"));
    playAtHome();
    const int before = Diamonds();
    SignIn(Take("train"));
    AcceptFarm(*FirebaseManager::Instance);
    pay();
    phones.Kill();
    playAtHome();

    auto* client = &Take("train", false);
    playSeconds(20);
    EXPECT_EQ(Diamonds(), before) << "who knows whether this farm stays?";
    phones.GoOnline();
    ASSERT_TRUE(client->offeredSave);
    playSeconds(70);
    pay();
    playSeconds(5);
    EXPECT_EQ(Diamonds(), before) << "he is asked just now";
    phones.Kill();
    client = &Take("train");
    ASSERT_TRUE(client->offeredSave);
    AcceptFarm(*client);
    playSeconds(2);
    EXPECT_EQ(Diamonds(), before + 2 * 750);
    EXPECT_TRUE(engine::Services::Get().publisher->Payments().empty());

    pay();
    phones.Kill();
    Take("train", false);
    playSeconds(61);
    EXPECT_EQ(Diamonds(), before + 3 * 750) << "nobody waits for a cloud that can't be reached";
}

/// She has her diamonds at once. Then she goes on with the farm of the other phone, which has never heard of them.
TEST_F(CloudSaveTest, WhatSheWasGivenComesAlongToTheFarmThatGoesOn) {
    SignIn(Take("home"));
    PlayAndShare(100);
    const int before = Diamonds();
    SignIn(Take("train"));
    AcceptFarm(*FirebaseManager::Instance);
    Take("home");
    phones.line->CutOff(true);
    Buy();
    RedeemParcel::Waiting() = RedeemModul{.Gems = 50, .DatumTime = "today"};
    UI_RedeemPopUpPanel::HandOver(*RedeemParcel::Waiting());
    RedeemParcel::SettleGoods();
    const int all = before + 750 + 50;
    EXPECT_EQ(Diamonds(), all);
    const auto settings = engine::app::HomeFolder() / StoredSettings::FileName;

    Take("train");
    PlayAndShare(1000);
    engine::StoreFile(settings, "{\"damaged");
    Choose(Take("home"), Online);
    EXPECT_EQ(Diamonds(), all);
    Choose(Take("train"), Online);
    EXPECT_EQ(Diamonds(), all);
    Buy();
    EXPECT_EQ(Diamonds(), all + 750) << "another payment, on another phone";
    Choose(Take("home"), Here);
    EXPECT_EQ(Diamonds(), all + 750) << "the cloud had it at once, and so has the farm that stays";
    EXPECT_TRUE(engine::Services::Get().publisher->Payments().empty());
}

/// A guest takes it along to her first account. A friend who was signed in on that phone does not leave hers behind.
TEST_F(CloudSaveTest, WhatWasPaidForStaysWithWhoHasPaid) {
    SignIn(Take("home"));
    PlayAndShare(100);
    const int before = Diamonds();
    auto* client = &Take("new phone");
    Buy();
    SignIn(*client);
    Choose(*client, Online);
    EXPECT_EQ(Diamonds(), before + 750);

    client = &Take("friend's phone");
    client->CheckSignIn({"apple.com", "berta"});
    PlayFrames(20);
    Buy();
    SignIn(*client);
    Choose(*client, Online);
    EXPECT_EQ(Diamonds(), before + 750);
}

/// A month after she has asked for it, her old account is gone.
TEST_F(CloudSaveTest, WhatWasPaidForOutlivesItsAccount) {
    SignIn(Take("home"));
    PlayAndShare(100);
    const int before = Diamonds();
    auto& client = Take("new phone");
    client.CheckSignIn({"apple.com", "old account"});
    PlayFrames(20);
    Buy();
    engine::Services::Get().backend->GetAccounts().SignOut();
    PlayFrames(320, 0.1);
    SignIn(client);
    Choose(client, Online);
    EXPECT_EQ(Diamonds(), before + 750);
}

/// Each phone has a payment of its own, and by chance both farms have come equally far.
TEST_F(CloudSaveTest, WhatWasPaidForIsNotLostBetweenFarmsThatLookAlike) {
    SignIn(Take("home"));
    PlayAndShare(100);
    const int before = Diamonds();
    SignIn(Take("train"));
    AcceptFarm(*FirebaseManager::Instance);
    PlayAndShare(100);
    Choose(Take("home"), Online);
    for (const char* phone : {"home", "train"}) {
        Take(phone, false);
        Buy();
        phones.GoOnline();
        PlayFrames(400, 0.1);
    }
    EXPECT_FALSE(FirebaseManager::Instance->offeredSave);
    EXPECT_EQ(Diamonds(), before + 2 * 750);
}

TEST_F(CloudSaveTest, AParcelIsNotOpenedByAFriend) {
    auto& client = Take("home");
    SignIn(client);
    PlayAndShare(100);
    const int before = Diamonds();
    RedeemParcel::Receive({.Gems = 50, .DatumTime = "today"});
    client.CheckSignIn({"apple.com", "berta"});
    PlayFrames(40, 0.1);
    EXPECT_FALSE(RedeemParcel::Waiting());
    EXPECT_EQ(Diamonds(), before);
    SignIn(client);
    PlayFrames(400, 0.1);
    EXPECT_EQ(Diamonds(), before + 50);
}

/// The phone dies before the parcel's file is gone, and the farm is damaged.
TEST_F(CloudSaveTest, AParcelIsNotOpenedTwice) {
    Take("home");
    const int before = Diamonds();
    const auto home = engine::app::HomeFolder(), file = home / "remote.data";
    RedeemParcel::Receive({.Gems = 50, .DatumTime = "today"});
    const std::string parcel = engine::ReadFile(file);
    UI_RedeemPopUpPanel::HandOver(*RedeemParcel::Waiting());
    RedeemParcel::SettleGoods();
    Take("another");
    engine::StoreFile(file, parcel);
    for (const char* save : {FileBasedPrefs::SaveFileName, FileBasedPrefs::SaveFileNameBackup})
        std::filesystem::remove(home / save);
    Take("home");
    EXPECT_FALSE(RedeemParcel::Waiting());
    PlayFrames(40, 0.1);
    EXPECT_EQ(Diamonds(), before + 50);
}

/// Nothing is left of it but what the phone remembers, and that was damaged before.
TEST_F(CloudSaveTest, WhatWasPaidForOutlivesALostFarm) {
    Take("home");
    const int before = Diamonds();
    const auto home = engine::app::HomeFolder();
    Buy();
    Take("another");
    engine::StoreFile(home / StoredSettings::FileName, "{\"damaged");
    Take("home");
    Take("another");
    for (const char* file : {FileBasedPrefs::SaveFileName, FileBasedPrefs::SaveFileNameBackup})
        std::filesystem::remove(home / file);
    Take("home");
    PlayFrames(40, 0.1);
    EXPECT_EQ(Diamonds(), before + 750);
}

/// The gate is stuck: the empty farm in memory is nobody's.
TEST_F(CloudSaveTest, AFarmThatCantBeOpenedNowIsSafeInTheCloud) {
    auto& client = Take("home");
    SignIn(client);
    Play(100);
    client.SubmitDataToFirebase(false);
    PlayFrames(5);
    const SavingPause stuck;
    Play(100);
    client.SubmitDataToFirebase(true);
    PlayFrames(5);
    EXPECT_EQ(InCloud(), 100);
}

TEST_F(CloudSaveTest, ALostAnswerIsNoSecondFarm) {
    auto& client = Take("home");
    SignIn(client);
    Play(100);
    phones.line->LoseNext();
    client.SubmitDataToFirebase(false);
    PlayFrames(5);
    EXPECT_EQ(InCloud(), 100);
    Play(100);
    phones.Wait(31);
    EXPECT_FALSE(client.offeredSave);
    client.SubmitDataToFirebase(false);
    PlayFrames(5);
    EXPECT_EQ(InCloud(), 200);
}

TEST_F(CloudSaveTest, AnAccountIsMarkedOnlyWhenItsMarkIsStored) {
    auto& client = Take("home");
    std::vector<bool> told;
    const auto tell = [&](bool isMarked) { told.push_back(isMarked); };
    phones.line->FailNext();
    client.FlagToDelete(tell);
    PlayFrames(3);
    EXPECT_FALSE(client.IsFlaggedToDelete());
    client.FlagToDelete(tell);
    PlayFrames(3);
    EXPECT_THAT(told, testing::ElementsAre(false, true));
    EXPECT_TRUE(phones.server->data["DeleteFlags"][FirebaseManager::GetFirebaseID()]);

    auto& back = Take("home");
    phones.Wait(60);
    EXPECT_TRUE(back.IsFlaggedToDelete());
    auto& panel = engine::Object::Make("Welcome back");
    back.Start(back.CheckSaveStateAndAcceptUnflagDeletion(&panel));
    PlayFrames(30);
    EXPECT_TRUE(back.IsFlaggedToDelete());
    phones.line->CutOff(true);
    panel.SetActive(false);
    PlayFrames(30);
    EXPECT_TRUE(back.IsFlaggedToDelete());
    phones.line->CutOff(false);
    PlayFrames(320, 0.1);
    EXPECT_FALSE(back.IsFlaggedToDelete()) << "he need not be told again";
    EXPECT_FALSE(phones.server->data["DeleteFlags"]);
}

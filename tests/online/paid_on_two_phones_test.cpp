#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>
#include <optional>

#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/base/random_source.h"
#include "engine/data/files.h"
#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "online/firebase_manager.h"
#include "online/rules.h"
#include "shop/in_app_purchasing_store.h"
#include "support/killed_phone.h"
#include "support/new_farm.h"
#include "support/wanted.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr int InPack = 750, InParcel = 1;

/// Anna has two phones, a bad line and no patience: she buys, leaves, comes back, or a battery dies, at any moment.
class Anna {
public:
    Anna(int seed, std::filesystem::path homes) : m_dice(std::uint64_t(seed)), m_homes(std::move(homes)) {
        m_server->rules = FarSide().Rules();
        std::filesystem::remove_all(m_homes);
        for (const char* phone : {"a", "b"}) {
            Take(phone);
            Play(3);
            FirebaseManager::Instance->CheckSignIn({"apple.com", "anna"});
            Settle();
        }
        m_owed = Diamonds();
    }
    ~Anna() { Leave(); }

    void DoSomething() {
        const int what = m_dice.Range(0, 13);
        if (what <= 2) Buy();
        if (what == 3) GetParcel();
        if (what == 4 || what == 5) ChangeLine();
        if (what == 6) LookAway();
        if (what == 7 || what == 8) Take(Other());
        if (what == 9) Kill(m_phone);
        if (what == 10) Kill(Other());
        if (what >= 11) Play(m_dice.Range(1, 100));
        if (m_dice.Range(0, 2)) AnswerIfAsked();
    }
    /// The line is good, and she goes on with the farm of the other phone until both are the same.
    void ComeToRest() {
        for (int i = 0; i < 4; ++i) {
            Take(Other());
            Settle();
        }
    }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
    int Owed() const { return m_owed; }
    const std::string& Story() const { return m_story; }

private:
    std::string Other() const { return m_phone == "a" ? "b" : "a"; }
    void Play(double seconds) {
        for (int i = 0; i < seconds * 10; ++i) m_game->Frame(0.1);
    }

    void Buy() {
        const bool hasWindow = m_dice.Range(0, 2);  // the store's own lies over the game
        m_story += hasWindow ? " Buy" : " buy";
        if (hasWindow) m_game->Pause();
        InAppPurchasingStore::Instance->Buy("com.quillmere.tundrel.diamondpackage2", {});
        if (hasWindow) m_game->Resume(20);
        for (int frames = m_dice.Range(3, 90); frames > 0; --frames) m_game->Frame();
        m_owed += InPack;
    }
    void GetParcel() {
        const std::string place = "RedeemCode/New/" + FirebaseManager::GetFirebaseID();
        if (m_server->data.At(place)) return;  // there is room for one
        m_story += " parcel";
        m_server->data.Set(place + "/Gems", InParcel);
        m_server->data.Set(place + "/DatumTime", std::to_string(m_story.size()));
        m_owed += InParcel;
    }
    void ChangeLine() {
        const int trouble = m_dice.Range(0, 8);
        m_line->CutOff(trouble == 0);
        m_line->SetDelay(trouble == 1 ? m_dice.Range(1, 12) : m_dice.Range(0.0, 1.0));
        if (trouble == 2) m_line->LoseNext(m_dice.Range(1, 4));
        if (trouble == 3) m_line->FailNext(m_dice.Range(1, 4));
        m_story += std::array{" cut", " slow", " lose", " fail", " fine"}[std::size_t(std::min(trouble, 4))];
    }
    void LookAway() {
        m_story += " away";
        m_game->Pause();
        m_game->Run(0.1);
        m_game->Resume(m_dice.Range(10, 9000));
        for (int frames = m_dice.Range(0, 200); frames > 0; --frames) m_game->Frame();
    }

    static bool IsAsked() {
        const auto& ui = UI_Director::Get();
        return ui.IsShown(ui.RedeemPopupPanel);
    }
    /// She takes what is in parcels, and goes on with either farm.
    bool AnswerIfAsked(bool mayStay = true) {
        if (!IsAsked()) return false;
        m_game->Run(1);
        const bool stays = mayStay && FirebaseManager::Instance->offeredSave && m_dice.Range(0, 3) == 0;
        m_story += stays ? " N" : " Y";
        m_game->Press(stays ? "RedeemPopup/Stay" : "RedeemPopup/Main");
        Play(8);
        return true;
    }
    void Settle() {
        for (int quiet = 0; quiet < 30; ++quiet, Play(1))
            if (AnswerIfAsked(false)) quiet = 0;
    }

    void Take(const std::string& phone) {
        if (m_game) {
            m_game->Pause();
            m_game->Run(m_dice.Range(0, 7));
        }
        Leave();
        Begin(phone);
    }
    /// Nothing is saved any more, and later she begins with what lies on the disk.
    void Kill(const std::string& next) {
        m_story += " killed";
        CopyKilledHome(m_homes / m_phone, m_homes / "killed");
        Leave();
        std::filesystem::remove_all(m_homes / m_phone);
        std::filesystem::rename(m_homes / "killed", m_homes / m_phone);
        if (m_dice.Range(0, 3) == 0) {
            m_story += " and damaged";
            StoreFile(m_homes / m_phone / FileBasedPrefs::SaveFileName, "rubbish");  // the backup is older
        }
        Begin(next);
        ChangeLine();
        Play(m_dice.Range(0, 8));
    }
    void Leave() {
        if (m_game) FileBasedPrefs::WaitForWriter();
        m_game.reset();
    }
    void Begin(const std::string& phone) {
        m_phone = phone;
        m_story += " " + phone + ":";
        m_game.emplace(Vec2(1280, 720), m_homes / phone);
        app::Pretend().online = true;
        auto backend = std::make_unique<LocalBackend>(m_server, m_homes / phone / "user");
        m_line = &backend->GetLine();
        Services::Get().backend = std::move(backend);
        OpenFarm(*m_game);
        LearnEverything();
    }

    RandomSource m_dice;
    std::shared_ptr<LocalServer> m_server = std::make_shared<LocalServer>();
    const std::filesystem::path m_homes;
    std::optional<Headless> m_game;
    std::string m_phone, m_story;
    Line* m_line = nullptr;
    int m_owed = 0;
};

}  // namespace

/// SEEDS=100-150 plays others.
TEST(PaidOnTwoPhones, AllArrivesOnce) {
    const auto homes = app::HomeFolder() / "phones";
    for (const int seed : WantedSeeds(1, 12)) {
        Anna anna(seed, homes);
        for (int i = 0; i < 26; ++i) anna.DoSomething();
        anna.ComeToRest();
        EXPECT_EQ(anna.Diamonds(), anna.Owed()) << "seed " << seed << ":" << anna.Story();
    }
}

}  // namespace tundrel

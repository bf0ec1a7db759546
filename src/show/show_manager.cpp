#include "show/show_manager.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "scenes/loading_manager.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"
#include "scenes/scene_management.h"
#include "show/show_entry.h"
#include "show/show_stage.h"
#include "trading/data/trading_sequence.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

using namespace engine;

static const KnownType<ShowManager> known;

namespace {

constexpr const char *Host = "CharactersHost", *HostIsLoaded = "CharacterHost";

const std::array soundAssetBundleRefs{AssetBundleRef{SoundType::Talent_Show_Track, "Talent_Sound_BG"},
                                      AssetBundleRef{SoundType::Talent_Show_Applaus, "Talent_Show_Applaus"},
                                      AssetBundleRef{SoundType::Talent_Show_PointAdd, "Talent_Show_PointAdd"}};

void HostSays(const char* words) {
    const Dialog dialog{.CharacterName = "Characters/Host", .LocaKey = words, .Mood = Mood::Excited};
    Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(dialog)});
}

void Dress(AlpacaModel& model, const Shared<Alpaca>& alpaca) {
    model.SetStatsToMaterial(alpaca->GetCustomView()->GetFullLook(), alpaca, false);
    model.Trigger("TalentShowIn");
}

}  // namespace

// --- The way in

void ShowManager::Created() {
    Instance = this;
    loadingTime = clock::Now();
    LoadingProgress::TalentShow = [] {
        return Instance ? std::optional(Instance->GetLoadingElements()) : std::nullopt;
    };
    Bus::StartListening(EventName::ExitLevel, this, &ShowManager::LoadLevel);
}

void ShowManager::Started() {
    for (const auto& model : {PlayerAlpaca, EnemyAlpaca}) model->StartTalentMode();
    Inventory::QueueAction(*this, [this] { ReadyWithLoading(); });
}

void ShowManager::ReadyWithLoading() {
    auto& factory = *ItemFactory::Instance;
    const auto isThere = [this](const std::string& what) { return [this, what] { m_loaded.insert(what); }; };
    factory.LoadTypeBundle(
        Host, this, [this](const auto&, const auto&) { m_loaded.insert(HostIsLoaded); }, isThere(HostIsLoaded));
    for (const auto& sound : soundAssetBundleRefs)
        factory.LoadSoundBundle(
            sound, this,
            [this](const auto& clip, const AssetBundleRef& reference) {
                m_loaded.insert(reference.AssetBundle);
                AudioManager::Instance->SetAudioData(reference.SoundType, clip);
                if (reference.SoundType == SoundType::Talent_Show_Track)
                    AudioManager::Instance->PlayMusicSoundLoop(reference.SoundType);
            },
            isThere(sound.AssetBundle));
    Start(startTrading());
}

/// The bar fills smoothly, however fast the device is.
LoadingProgress::Elements ShowManager::GetLoadingElements() const {
    constexpr double loadingSmoothDelay = 2;
    constexpr int loadingParts = 10;
    LoadingProgress::Elements elements;
    const int parts = int(std::clamp((clock::Now() - loadingTime) / loadingSmoothDelay, 0.0, 1.0) * loadingParts);
    for (int i = 0; i < loadingParts; ++i) {
        elements.required.push_back("P" + std::to_string(i));
        if (i < parts) elements.loaded.push_back(elements.required.back());
    }
    elements.required.push_back(HostIsLoaded);
    for (const auto& sound : soundAssetBundleRefs) elements.required.push_back(sound.AssetBundle);
    elements.loaded.insert(elements.loaded.end(), m_loaded.begin(), m_loaded.end());
    return elements;
}

void ShowManager::TakeTeams() {
    const auto show = GameDataManager::Instance->CustomtradingSequenceToLoad;
    if (!show || GameDataManager::Instance->TradingType != TradingType::AlpacaShow) return InventTeams();
    playerAlpaca = GetAlpacas(show->PlayerTraidingSet, InventoryOwner::TradingObjects);
    enemyAlpaca = GetAlpacas(show->EnemyTraidingSet, InventoryOwner::TradingObjects);
}

/// `./play --scene Theatre` has come without anybody.
void ShowManager::InventTeams() {
    constexpr uint Level = 20;
    if (!AssetProvider::Instance) Template("tradeenvshowroomassets/stage").Copy();
    playerAlpaca = GetAlpacas(talent_show::RollRivals(Level), InventoryOwner::TradingObjects);
    enemyAlpaca = GetAlpacas(talent_show::RollRivals(Level), InventoryOwner::TradingObjects);
}

Routine ShowManager::startTrading() {
    TakeTeams();
    co_await Until([this] { return GetLoadingElements().IsComplete() && !LoadingManager::Instance; });
    if (!HasLearned(Lesson::TalentShow)) BeginLesson(Lesson::TalentShow);

    talent_show::Team team;
    for (const auto& alpaca : playerAlpaca) team.push_back(talent_show::TalentsOf(*alpaca));
    const auto level = uint(GamedataHandler::GetPlayerLevel().Level);
    possibleCategories = talent_show::GenerateCategoryTable(
        team, int(enemyAlpaca.size()), GamedataHandler::GetTalentRewardRateInfo(),
        CombatStatContainer::GetTrendValue(level, Rarity::rare), IsLearning(Lesson::TalentShow));
    Bus::StartListening(EventName::IntroComplete, this, &ShowManager::TriggerDialogEvent);
    PlaySound(SoundType::Talent_Show_Applaus);
    ShowIntro::Begin(playerAlpaca.front());
}

// --- The host

void ShowManager::TriggerDialogEvent() {
    Bus::StopListening(EventName::IntroComplete, this, &ShowManager::TriggerDialogEvent);
    Bus::StartListening(EventName::EndDialog, this, &ShowManager::AfterIntroDialog);
    HostSays("Dialogs/TalentShow/1");
}

void ShowManager::AfterIntroDialog() {
    Bus::StopListening(EventName::EndDialog, this, &ShowManager::AfterIntroDialog);
    Bus::TriggerEvent(EventName::InitTalentMode);
    Islocked = false;
    RolloutNewQuestion();
}

// --- A turn

void ShowManager::RolloutNewQuestion() {
    currentEnemyAlpaca = enemyAlpaca.at(std::size_t(GetCurrentCategory().EnemyAlpaca));
    Dress(*EnemyAlpaca, currentEnemyAlpaca);
    if (std::exchange(currentPlayerAlpaca, nullptr)) PlayerAlpaca->StartTalentMode();
    if (AssetProvider::Instance) AssetProvider::Instance->BeginTurn();
    PlaySound(SoundType::Swoosh_1);
    Bus::TriggerEvent(EventName::RolloutNewCategory);
}

void ShowManager::SelectAlpacaForCategory(const Shared<Alpaca>& alpaca) {
    Islocked = true;
    currentPlayerAlpaca = alpaca;
    Dress(*PlayerAlpaca, alpaca);
    Sing(true);
}

/// Until the jury has made up its mind.
void ShowManager::Sing(bool on) {
    if (const auto moves = PlayerAlpaca->Animator()) moves->SetBool("IsOnStage", on);
    if (AssetProvider::Instance) AssetProvider::Instance->ShowSong(true, on);
}

int ShowManager::GetAlpacaValue(bool isPlayer) const {
    if (!isPlayer) return currentRolledStat;
    return currentPlayerAlpaca ? GetCurrentCategory().GetModeValue(talent_show::TalentsOf(*currentPlayerAlpaca))
                               : talent_show::CannotDoIt;
}

bool ShowManager::IsPlayerWinner() const { return GetCurrentCategory().IsWonWith(GetAlpacaValue(true)); }

bool ShowManager::HasHero(int heroIndex) const {
    return std::ranges::any_of(playerAlpaca, [&](const auto& alpaca) { return alpaca->HeroIndex == heroIndex; });
}

void ShowManager::SpawnPrePointFX() { Start(particleSequence(IsPlayerWinner())); }

Routine ShowManager::particleSequence(bool playerIsWinner) {
    const auto stage = AssetProvider::Instance;
    co_await Seconds(0.5);
    Sing(false);
    if (stage) stage->ShowSpotLight(!playerIsWinner, false);
    if (stage) stage->ShowSpotLight(playerIsWinner, true);
    co_await Seconds(0.5);
    PlaySound(SoundType::Talent_Show_PointAdd);
    if (stage) stage->ShowSong(playerIsWinner, true);
    co_await Seconds(2);
    if (stage) stage->ShowSpotLight(playerIsWinner, false);
    if (stage) stage->ShowSong(playerIsWinner, false);
}

void ShowManager::GivePoint() {
    const bool playerIsWinner = IsPlayerWinner();
    if (AssetProvider::Instance) AssetProvider::Instance->Clap(playerIsWinner);
    ++(playerIsWinner ? playerPoints : enemyPoints);
    decided.push_back(playerIsWinner);
    possibleCategories.erase(possibleCategories.begin());
    Start(possibleCategories.empty() ? EndSequence(playerIsWinner) : ReleaseCurrentAlpacas(playerIsWinner));
}

void ShowManager::React(bool playerIsWinner) {
    PlayerAlpaca->Trigger(playerIsWinner ? "TalentWin" : "TalentLoss");
    EnemyAlpaca->Trigger(playerIsWinner ? "TalentLoss" : "TalentWin");
    if (currentPlayerAlpaca->HeroIndex == ItemFactory::PRINCESS_HERO_INDEX && ObjectPooler::instance)
        ObjectPooler::instance->SpawnFromPool(playerIsWinner ? "FX_PrincessWin" : "FX_PrincessLoose",
                                              PlayerAlpaca->object().WorldPosition());
}

Routine ShowManager::ReleaseCurrentAlpacas(bool playerIsWinner) {
    React(playerIsWinner);
    co_await Seconds(3.2);
    RolloutNewQuestion();
}

// --- The end

Routine ShowManager::EndSequence(bool playerIsWinner) {
    React(playerIsWinner);
    co_await Seconds(2.5);
    Tell(Trigger::FINISHTALENTMODE);
    Bus::StartListening(EventName::EndDialog, this, &ShowManager::AfterOutroDialog);
    HostSays("Dialogs/TalentShow/2");
}

void ShowManager::AfterOutroDialog() {
    Bus::StopListening(EventName::EndDialog, this, &ShowManager::AfterOutroDialog);
    After(0.5f, [] { Bus::TriggerEvent(EventName::OpenTradingResultUI); });
}

void ShowManager::ClearStage() {
    for (const auto& model : {PlayerAlpaca, EnemyAlpaca}) model->object().SetActive(false);
    if (AssetProvider::Instance) AssetProvider::Instance->Clear();
}

void ShowManager::LoadLevel() {
    if (isLoading) return;
    GameDataManager::Instance->DynamicBundles.clear();
    isLoading = SceneManagement::Instance->LoadBehindPicture(m_loadedLvl);
}

}  // namespace tundrel

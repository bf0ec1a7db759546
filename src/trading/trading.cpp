#include "trading/trading.h"

#include <algorithm>
#include <cstdlib>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/material.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/visual.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "items/item.h"
#include "scenes/audio_manager.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"
#include "scenes/scene_management.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/trading_tutorial_manager.h"

namespace tundrel {

static const engine::KnownType<Trading> known;

static bool IsAlone(const GameDataManager& game) {
    return !(game.TradingType == TradingType::Mission ? game.TradingSequenceToLoad : game.CustomtradingSequenceToLoad);
}

void Trading::Created() {
    Instance = this;
    auto& game = *GameDataManager::Instance;
    if (IsAlone(game) && std::getenv("RUSH")) game.TradingType = TradingType::Endless;
    LoadingProgress::Trading = [] { return Instance ? std::optional(Instance->GetLoadingElements()) : std::nullopt; };
    Bus::StartListening(EventName::ExitLevel, this, &Trading::LoadLevel);
    Bus::StartListening(EventName::ToggleFreezeTradingSimulation, this, &Trading::SetSimulationState);
    Bus::StartIDListening(EventName::SetSimulationSpeed, this, &Trading::ChooseSpeed);
    Bus::StartListeningGeneric(EventName::UseTradingUseable, this, &Trading::UseUseable);
    Bus::StartListeningGeneric(EventName::UseAlpacaAbility, this, &Trading::UseAbility);
}

void Trading::PointFlies(int side, engine::Vec3 from, float) {
    if (ShowPoint) ShowPoint(side, from);
    if (SendPoint) SendPoint(side, from);
}

void Trading::Started() {
    if (tradingSequence) return;
    const auto& game = *GameDataManager::Instance;
    if (IsAlone(game)) return OpenAlone();
    const auto type = game.TradingType;
    Open(type, type == TradingType::Mission ? game.TradingSequenceToLoad : game.CustomtradingSequenceToLoad);
}

/// `MISSION=3-5 ./play --scene Trading` plays the fifth mission of the third area, between two teams of equal power and
/// with two tools; with RUSH=1 its team meets the buses.
void Trading::OpenAlone() {
    int area = 1, number = 1;
    if (const char* wanted = std::getenv("MISSION")) std::sscanf(wanted, "%d-%d", &area, &number);
    const auto found = TradingLoadingManager::Mission(area - 1, number - 1);
    if (!found) return engine::log::Error("There is no such mission");
    auto mission = std::make_shared<TradingSequence>(*found);
    mission->PlayerTraidingSet = mission->EnemyTraidingSet;
    mission->EnemyTraidingSet = QuickerButLessCharming(mission->EnemyTraidingSet);
    mission->PlayerTradingUsableElements.tradingUsableElements = {{"Megaphone", 1}, {"Confetti", 1}};
    Open(GameDataManager::Instance->TradingType, mission);
}

void Trading::Open(TradingType type, std::shared_ptr<TradingSequence> mission) {
    if (const auto save = FileBasedPrefs::Load<TutorialSave>(TutorialSave::Key)) m_balancingManager.SetDramaMode(*save);
    CombatSpeed = GameDataManager::Instance->OptionsSetting().CombatSpeed;
    highestArea = ProgressManager::Instance->GetHighestCompletedLevel(false).first;
    triggerTutorial =
        TradingTutorialManager::ChooseFor(type, mission->PlayerTradingUsableElements.tradingUsableElements);
    AudioManager::Instance->PlayMusicSoundLoop(SoundType::Trading_Music);
    Begin(type, std::move(mission), std::uint64_t(engine::random::Range(0, 1 << 30)));
    Bus::TriggerEventGeneric(EventName::initTradingActionBarUI,
                             {EventArgSpec(tradingSequence->PlayerTradingUsableElements.tradingUsableElements)});
}

/// Both booths stand as soon as the match has begun.
LoadingProgress::Elements Trading::GetLoadingElements() const {
    std::vector<std::string> types;
    for (const TradingShop* shop : {&PlayerBooth, &EnemyBooth})
        for (const auto& entity : shop->tradingElementContainers) types.push_back(entity->Entity()->ItemTypeName());
    return {types, types};
}

/// The patterns of coats drift as slowly as at home, however fast the match is.
static void SetPatternSpeed(float speed) { engine::Material::SetGlobal("GlobalTimeScale", speed); }

void Trading::Frame() {
    if (!tradingSequence) return;
    if (Outcome && !IsResultReady()) Outcome->CountLate(*this);
    Advance(engine::clock::UnscaledDelta());
    if (engine::clock::Scale() != TimeScale()) engine::clock::SetScale(TimeScale());
    if (TimeScale() != 0) SetPatternSpeed(1 / TimeScale());
}

void Trading::Destroyed() {
    engine::clock::SetScale(1);
    SetPatternSpeed(1);
}

void Trading::LoadLevel() {
    if (isLoading) return;
    GameDataManager::Instance->DynamicBundles.clear();
    isLoading = SceneManagement::Instance->LoadBehindPicture(m_loadedLvl);
}

// --- What the player does

void Trading::UseUseable(const EventArgs& args) {
    const auto& [side, slot, level] = [&] {
        const auto& numbers = args.Value<std::vector<int>>(0);
        return std::array{numbers.at(0), numbers.at(1), numbers.at(2)};
    }();
    Booth(side).useUseable(args[0].valueString);
    if (side != 0) return;
    HasUsedTrick = true;
    auto& left = tradingSequence->PlayerTradingUsableElements.tradingUsableElements;
    const auto used = std::ranges::find(left, args[0].valueString, &TradingUseableElement::Name);
    if (used != left.end()) left.erase(used);
    if (WaitsForTrick()) triggerTutorial = TradingTutorialManager::ChooseFor(Type(), left);
}

void Trading::UseAbility(const EventArgs& args) {
    const auto& numbers = args.Value<std::vector<int>>(0);
    Booth(numbers.at(1)).useAlpacaAbility(numbers.at(2), HeroAbility(numbers.at(3)));
}

// --- What the match tells

void Trading::Announce(EventName event) { Bus::TriggerEvent(event); }
void Trading::Announce(EventName event, int id) { Bus::TriggerEventWithID(event, id); }

void Trading::TutorialStep(Trigger step) { Tell(step); }

void Trading::Count(const char* statistic) {
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, statistic, 1);
}

void Trading::PlaySound(SoundType sound) { tundrel::PlaySound(sound); }

void Trading::ShowEffect(const char* tag, engine::Vec3 at, float seconds) { Appear(tag, at, seconds); }

engine::Ref<engine::Object> Trading::Appear(std::string_view tag, engine::Vec3 at, float seconds) {
    constexpr int InFront = 500;   // of all but the boards
    constexpr int Farthest = 100;  // that parts of one effect lie from each other
    if (!ObjectPooler::instance) return {};
    const auto effect = ObjectPooler::instance->SpawnFromPool(std::string(tag), at, engine::Quat(1, 0, 0, 0), seconds);
    if (!effect) return {};
    const int place = tag.starts_with("FX_Ability") ? int(-1000 * at.z) - 200 : InFront;
    for (const auto& part : effect->GetAllInChildren<engine::Visual>(true))
        if (std::abs(part->Order) < Farthest) part->Order += place;  // a copy comes again
    return effect;
}

/// It rises from where it was won, before everything on the stage.
void Trading::ShowText(const std::string& text, engine::Vec3 at, engine::Color color) {
    constexpr float Seconds = 2, Rise = 0.5f, Front = -4;
    constexpr int BeforeAll = 1400;
    auto& line = engine::Object::Make("Words", &object());
    line.SetPosition({at.x, at.y, Front});
    auto& words = line.Add<engine::WorldText>();
    words.SetFontSize(48);
    words.SetColor(color);
    words.SetOutline(5);
    words.SetOutlineColor(engine::Color::Hex(0x5B3129));
    words.SetAlignX(engine::AlignX::Center);
    words.Order = BeforeAll;
    words.SetText(text);
    engine::Tween::MoveY(line, at.y + Rise, Seconds).OnEnd([&line] { line.Destroy(); });
}

void Trading::Hit(const CombatLogEventData& hit, engine::Vec3 at) {
    Bus::TriggerEventGeneric(EventName::CombatLogText, {EventArgSpec(hit), EventArgSpec(at)});
}

void Trading::Sold(const TradingPoduct& product, int side) {
    Bus::TriggerEventGeneric(EventName::Trading_ShoppingAction, {EventArgSpec(product, {.ID = side})});
}

void Trading::HeroActs(TradingElementContainer& hero, int ability) {
    if (ShowHero) ShowHero(hero, ability);
}

// --- Lessons

void Trading::Teach(int tutorial) {
    triggerTutorial = -1;
    if (const auto lessons = TradingTutorialManager::Instance) lessons->TriggerTradingTutorial(tutorial);
}

void Trading::FirstOnStage() {
    using enum TradingTutorialManager::Place;
    if (triggerTutorial == FirstMatch || triggerTutorial == DuckPond) Teach(triggerTutorial);
}

bool Trading::WaitsForTrick() const {
    using enum TradingTutorialManager::Place;
    return triggerTutorial == FirstMegaphone || triggerTutorial == FirstTreats;
}

void Trading::SecondPassed() {
    using enum TradingTutorialManager::Place;
    constexpr int PointsBeforeEnd = 3;
    const bool isNearlyWon = PlayerBooth.WonCustomer >= tradingSequence->RequiredCustomer - PointsBeforeEnd;
    const bool isNeeded = (triggerTutorial == Megaphone && isNearlyWon) || (WaitsForTrick() && IsTrickNeeded());
    if ((isNeeded && CanUseUseable) || (triggerTutorial == BusRush && IsEndless())) Teach(triggerTutorial);
}

}  // namespace tundrel

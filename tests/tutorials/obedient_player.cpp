#include "tutorials/obedient_player.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "core/file_based_prefs.h"
#include "economy/progress_manager.h"
#include "engine/app/scenes.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "engine/ui/on_screen.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_navigator.h"
#include "scenes/sequence_animation_manager.h"
#include "support/killed_phone.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;
namespace fs = std::filesystem;

/// Sees what the overlay was asked to show.
struct ObedientPlayer::Watcher : Component {
    std::optional<CutoutHintOption> light;
    Ref<Object> arrow, from, to;

    double handSince = -1;
    int scenes = 0;

    void Created() override {
        object().SurviveSceneChange();
        scenes = engine::scenes::OnLoaded([this](const std::string&) { Listen(); });
        Listen();
    }
    void Destroyed() override { engine::scenes::Forget(scenes); }
    void Listen() {
        light.reset();
        arrow = from = to = nullptr;
        Bus::StartListeningGeneric(EventName::SetTutorialUIHint, this, &Watcher::OnLight);
        Bus::StartListeningGeneric(EventName::SetTutorialArrow, this, &Watcher::OnArrow);
        Bus::StartListeningGeneric(EventName::SetTutorialHand, this, &Watcher::OnHand);
    }
    void OnLight(const EventArgs& args) {
        light.reset();
        if (args[0].valueBool) light = args.Value<CutoutHintOption>(0);
    }
    void OnArrow(const EventArgs& args) { arrow = args[0].valueBool ? args.Value<Ref<Object>>(1) : nullptr; }
    void OnHand(const EventArgs& args) {
        const double now = clock::UnscaledNow();
        if (args[0].valueBool && from && now - handSince < 0.1) ADD_FAILURE() << "the hand never gets to the room";
        handSince = now;
        from = args[0].valueBool ? args.Value<Ref<Object>>(1) : nullptr;
        to = args[0].valueBool ? args.Value<Ref<Object>>(2) : nullptr;
    }
};

namespace {

bool IsTalking() { return bool(ui::FindShown("Dialog")); }

std::optional<Box> AreaOf(const Ref<Object>& thing) { return thing ? ui::AreaOf(*thing) : std::nullopt; }
std::optional<Vec2> MiddleOf(const Ref<Object>& thing) {
    const auto area = AreaOf(thing);
    return area ? std::optional(area->center()) : std::nullopt;
}

/// Of a panel that asks for nothing else.
std::optional<Vec2> TheOnlyButton() {
    for (const char* button : {"TradingResult/Confirm", "Message/Main"})
        if (const auto found = MiddleOf(ui::FindShown(button))) return found;
    return std::nullopt;
}

std::string TopPanel() {
    const auto panels = PanelNavigator::Instance;
    return panels && panels->currentActivePanel ? panels->currentActivePanel->object().Name() : "";
}

}  // namespace

ObedientPlayer::ObedientPlayer(Vec2 screen)
    : m_screen(screen), m_home(fs::temp_directory_path() / ("lessons-" + std::to_string(getpid()))) {
    fs::remove_all(m_home);
    fs::create_directories(m_home / "0");
}

ObedientPlayer::~ObedientPlayer() {
    game.reset();
    std::error_code ignored;
    fs::remove_all(m_home, ignored);
}

void ObedientPlayer::Open(const char* scene) {
    game.reset();
    game.emplace(m_screen, m_home / std::to_string(m_kills));
    TutorialManager::MayBegin = isLedOn;
    app::Pretend().language = language;
    game->Open(scene);
    m_watcher = &Object::Make("Watcher").Add<Watcher>();  // a lesson may go on as soon as the farm is seen
    game->RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
}

void ObedientPlayer::OpenFarm() {
    Open("scenes/MainMenu");
    game->Run(0.5);
}

void ObedientPlayer::OpenAsPlayersDo() { Open("scenes/Start"); }

void ObedientPlayer::KillAndOpen() {
    Kill();
    OpenFarm();
}

void ObedientPlayer::Kill() {
    FileBasedPrefs::WaitForWriter();
    const auto before = m_home / std::to_string(m_kills), after = m_home / std::to_string(++m_kills);
    CopyKilledHome(before, after);
    game.reset();
    fs::copy(before / "headless-clock.txt", after, fs::copy_options::overwrite_existing);
}

void ObedientPlayer::WinMatch() {
    const auto [land, market] = ProgressManager::Instance->GetLastTriedLevel();
    CompleteMission(land, market);
    FileBasedPrefs::ManualySave();
    KillAndOpen();
}

void ObedientPlayer::Begin(const Tutorial& tutorial) {
    TutorialManager::Instance->PrepareFor(tutorial);
    for (int i = 0; i < 20 && !IsTaught(); ++i) {
        game->Run(0.5);
        if (!IsTaught()) BeginLesson(tutorial.lesson);
    }
    ASSERT_TRUE(IsLearning(tutorial.lesson)) << tutorial.name << " does not begin";
}

int ObedientPlayer::Row() {
    const auto lesson = TutorialManager::Instance ? TutorialManager::Instance->currentSequence : nullptr;
    return lesson ? lesson->SequenceIndex : -1;
}

std::string ObedientPlayer::Where() {
    const auto lesson = TutorialManager::Instance ? TutorialManager::Instance->currentSequence : nullptr;
    return lesson ? lesson->Plan().name + ", row " + std::to_string(Row()) : "no lesson";
}

std::optional<Box> ObedientPlayer::AreaToTap() const {
    if (const auto& light = m_watcher->light; light && !light->DisableUIHintArrow) {
        const auto& target = light->SpecificArrowID == 1   ? light->Rect2Transform
                             : light->SpecificArrowID == 2 ? light->Rect3Transform
                                                           : light->RectTransform;
        if (target) return AreaOf(&target->object());
    }
    return AreaOf(m_watcher->arrow);
}

std::optional<Vec2> ObedientPlayer::PlaceToTap() const {
    const auto area = AreaToTap();
    return area ? std::optional(area->center()) : std::nullopt;
}

bool ObedientPlayer::IsPointedAt() const {
    return !IsTalking() && m_watcher && (PlaceToTap() || (MiddleOf(m_watcher->from) && MiddleOf(m_watcher->to)));
}

void ObedientPlayer::KeepPicture() {
    const char* folder = std::getenv("PICTURES");
    if (!folder || !*folder || (!IsTalking() && !IsPointedAt())) return;
    const std::string name = Where() + (!IsTalking() ? ", turn" : m_watcher->light ? ", lit talk" : ", talk");
    if (m_seen.insert(name).second) game->Picture(fs::path(folder) / (name + ".png"));
}

std::string ObedientPlayer::Shown() const {
    if (!IsTalking() && !IsPointedAt()) return "";
    const auto& light = m_watcher->light;
    const auto lit = light && light->RectTransform ? light->RectTransform->object().Name() : "";
    return Where() + (IsTalking() ? ", talk" : ", " + lit);
}

/// Frame by frame, as what is shown may be there for a moment only.
bool ObedientPlayer::Tap(const Target& thing) {
    const auto sight = thing->Look();
    if (!sight || !sight->isInReach) return false;
    game->Tap(sight->area.center().x, sight->area.center().y);
    return true;
}

void ObedientPlayer::LookOn(double seconds) {
    for (const double end = clock::UnscaledNow() + seconds; clock::UnscaledNow() < end;) {
        game->Frame();
        const std::string shown = Shown();
        if (shown.empty() || shown == m_shown) continue;
        m_shown = shown;
        waits.try_emplace(shown, clock::UnscaledNow() - m_doneAt);
    }
}

bool ObedientPlayer::DoWhatIsShown() {
    if (input::WantsText()) {
        game->Type("Sunny Side");
        game->Key("Return");
        return true;
    }
    const auto story = SequenceAnimationManager::Instance;
    if (IsTalking() || (story && story->IsSpawned())) {
        game->Tap(m_screen.x / 2, m_screen.y / 7);
        return true;
    }
    if (!m_watcher) return false;
    if (const auto from = MiddleOf(m_watcher->from), to = MiddleOf(m_watcher->to); from && to) {
        input::TouchDown(0, *from);
        game->Run(0.1);  // in a hurry, but he has seen the hand press
        for (int i = 1; i <= 20; ++i) {
            const auto place = MiddleOf(m_watcher->to);
            input::TouchMove(0, glm::mix(*from, place.value_or(*to), float(i) / 20));
            game->Frame();
        }
        game->Run(0.2);
        input::TouchUp(0, MiddleOf(m_watcher->to).value_or(*to));
        game->Frame();
        return true;
    }
    auto place = PlaceToTap();
    if (!place) place = TheOnlyButton();
    if (place) game->Tap(place->x, place->y);
    return place.has_value();
}

void ObedientPlayer::GoToMarket() {
    const bool isLost = IsLearning(Lesson::TradePower) && !HasReached(LessonRow::LostAtThePond);
    isLost ? KillAndOpen() : WinMatch();
}

void ObedientPlayer::PlayToTheEnd(const std::function<bool()>& isEnough) {
    constexpr double OnFarm = 20, AtMarket = 400;  // his patience
    const log::Capture lines;
    std::size_t heard = 0;
    std::string where = Where();
    double since = clock::UnscaledNow();
    while (IsTaught() && !(isEnough && isEnough())) {
        for (; heard < lines.lines().size(); ++heard)
            if (const auto& [level, text] = lines.lines()[heard];
                level == log::Level::Error && text.find(", row ") != std::string::npos)
                ADD_FAILURE() << text << ", on " << m_screen.x << " x " << m_screen.y;
        if (skipsMatches && !FarmScene::Instance) GoToMarket();
        KeepPicture();
        const std::string shown = Shown();
        if (DoWhatIsShown() && (IsTalking() || shown != m_answered))
            m_answered = shown, m_doneAt = clock::UnscaledNow();
        LookOn(0.4);
        if (Where() != where) where = Where(), since = clock::UnscaledNow();
        if (clock::UnscaledNow() - since > (FarmScene::Instance ? OnFarm : AtMarket)) {
            game->Picture(fs::temp_directory_path() / "stuck.png");
            FAIL() << "nothing goes on at " << where << ", " << TopPanel() << " is open; see /tmp/stuck.png";
        }
    }
}

void ObedientPlayer::PressWhatHeMayNot() {
    if (!IsPointedAt() || input::WantsText()) return;
    const std::string where = Where(), panel = TopPanel();
    for (int i = 0; i < 12; ++i) {
        const auto lit = AreaToTap();  // the view may still be on its way
        const Vec2 finger = m_screen * Vec2(float(i % 4) * 0.28f + 0.08f, float(i / 4) * 0.4f + 0.1f);
        if (lit && glm::distance(finger, glm::clamp(finger, lit->min, lit->max())) < 150) continue;
        game->Tap(finger.x, finger.y);
    }
    const auto lit = AreaToTap();
    const auto meant = lit ? ui::TopmostAt(lit->center()) : nullptr;
    if (!meant || !meant->GetInParents<UICloseButton>()) game->Key("Escape");  // which is that cross on a phone
    game->Run(0.3);
    EXPECT_EQ(Where(), where) << "a tap beside the light led on";
    EXPECT_EQ(TopPanel(), panel) << "at " << where;
}

std::vector<const Tutorial*> LessonsOfTheFarm() {
    std::vector<const Tutorial*> lessons;
    for (const auto* tutorial : Tutorial::All())
        if (tutorial->lesson > Lesson::Decoration && tutorial->lesson < Lesson::FirstMatch) lessons.push_back(tutorial);
    return lessons;
}

}  // namespace tundrel

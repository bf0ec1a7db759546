#include "show/show_stage.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

using namespace engine;

static const KnownType<AssetProvider> knownStage;
static const KnownType<JuryMember> knownJury;
static const KnownType<ShowIntro> knownIntro;

namespace {

constexpr float ClapSeconds = 2.2f;

// The public from behind, 12.8 wide; broader screens have more of the same.
struct Seat {
    const char* who;
    float x, y;
};
constexpr Seat Seats[] = {{"alpaca", 0.6f, 0},      {"person", 1.96f, -0.07f},  {"hat", 3.3f, -0.16f},
                          {"cheers", 4.7f, -0.02f}, {"bun", 6.22f, -0.13f},     {"alpaca", 7.6f, -0.06f},
                          {"cheers", 9, 0},         {"person", 10.46f, -0.14f}, {"hat", 11.8f, -0.04f},
                          {"bun", 12.9f, -0.12f}};
struct Bench {
    Color tone;
    float y, shift, scale;
};
const std::array Benches{Bench{Color::Hex(0x8A2E3C), 0.3f, 0.7f, 0.84f}, Bench{Color::Hex(0x5B3129), -0.16f, 0, 1}};

}  // namespace

// --- The stage

void AssetProvider::Created() {
    Instance = this;
    SeatPublic();
    FitView();
}

void AssetProvider::SeatPublic() {
    constexpr float Width = 13, BehindCards = 3.4f;
    constexpr int InFront = 600;
    int number = 0;
    for (std::size_t row = 0; row < Benches.size(); ++row)
        for (const int block : {-1, 0, 1})
            for (const Seat& seat : Seats) {
                const auto& bench = Benches[row];
                const float x = seat.x + bench.shift - Width / 2 + Width * float(block);
                const bool cheers = std::string_view(seat.who) == "cheers" || ++number % 3 == 0;
                auto& head = Object::Make("Guest", &object());
                auto& picture = head.Add<SpriteRenderer>();
                picture.SetSprite(std::string("crowd-") + (cheers ? "person" : seat.who));
                picture.Tint = bench.tone;
                picture.Order = InFront + 100 * int(row);
                head.SetScale(Vec3(bench.scale));
                m_public.push_back({.object = &head,
                                    .seat = {x, bench.y + seat.y, -1},
                                    .isInTheWay = std::abs(x) < BehindCards,
                                    .cheers = cheers,
                                    .phase = float(number % 7)});
            }
}

/// Boards and public keep to the lower edge: squarer screens show more of the night.
void AssetProvider::FitView() {
    constexpr float Width = 12.8f, Height = 7.2f, BehindEdge = 0.3f;
    const auto view = Camera::Main();
    if (!view) return;
    const float height = std::max(Height, Width / view->Aspect()), side = height * view->Aspect() / 2;
    view->Size = height / 2;
    view->object().SetPosition({0, height / 2, -20});
    m_high->SetPosition({0, height, 0});
    m_left->SetPosition({-side - BehindEdge, height, 0});
    m_right->SetPosition({side + BehindEdge, height, 0});
}

void AssetProvider::Frame() {
    constexpr float Seconds = 0.3f, Depth = 1.3f;
    const float passed = clock::Delta();
    m_ducked = std::clamp(m_ducked + (m_makesRoom ? passed : -passed), 0.0f, Seconds);
    m_clapping = std::max(0.0f, m_clapping - passed);
    const float depth = Depth * Eased(Ease::InOutSine, m_ducked / Seconds);
    const float joy = std::min({1.0f, m_clapping * 3, (ClapSeconds - m_clapping) * 4});
    for (const auto& head : m_public) {
        const float beat = float(clock::Now()) * (9 + head.phase / 4) + head.phase;
        const float hop = joy * 0.16f * std::abs(std::sin(beat)) + 0.012f * std::sin(beat / 5);
        head.object->SetPosition(head.seat + Vec3(0, hop - (head.isInTheWay ? depth : 0), 0));
    }
    FitView();
}

void AssetProvider::BeginTurn() {
    m_makesRoom = true;
    ShowSpotLight(true, false);
    ShowSpotLight(false, true);
    LookTo(false);
}

void AssetProvider::ShowSpotLight(bool isPlayer, bool on) {
    (isPlayer ? playerSpotLight : enemySpotLight)->SetActive(on);
    if (on) LookTo(isPlayer);
}

void AssetProvider::ShowSong(bool isPlayer, bool on) { (isPlayer ? playerWonFx : enemyWonFx)->SetActive(on); }

/// People are drawn looking left.
void AssetProvider::LookTo(bool player) {
    for (std::size_t i = 0; i + 1 < JuryAnimator.size(); ++i) {
        const Vec3 size = JuryAnimator[i]->Scale();
        JuryAnimator[i]->SetScale({player ? std::abs(size.x) : -std::abs(size.x), size.y, 1});
    }
}

/// One beside the other, for all to count.
void AssetProvider::LayEgg() {
    constexpr float Apart = 0.4f, Hop = 0.5f;
    auto& table = *m_egg->Parent();
    const Vec3 place = m_egg->Position() - Vec3(Apart * float(table.ChildCount() - 1), 0, 0);
    auto& egg = m_egg->Copy(&table);
    egg.SetPosition(JuryAnimator.back()->Position() - table.Position());
    egg.SetActive(true);
    Tween::Jump(egg, place, Hop, 0.5f);
}

/// The hen is for the rival.
void AssetProvider::Clap(bool forPlayer) {
    m_makesRoom = false;
    m_clapping = ClapSeconds;
    if (!forPlayer) LayEgg();
    for (const auto& member : JuryAnimator) {
        const auto moves = member->Get<Animator>();
        if (moves && forPlayer) moves->SetBool("IsHappy", true);
        if (!moves && !forPlayer) Tween::Jump(*member, member->Position(), 0.4f, 0.7f, 2);
    }
    for (const auto& head : m_public)
        if (head.cheers) head.object->Get<SpriteRenderer>()->SetSprite("crowd-cheers");
    After(ClapSeconds, [this] {
        for (const auto& member : JuryAnimator)
            if (const auto moves = member->Get<Animator>()) moves->SetBool("IsHappy", false);
        for (const auto& head : m_public)
            if (head.cheers) head.object->Get<SpriteRenderer>()->SetSprite("crowd-person");
    });
}

void AssetProvider::Clear() {
    for (const auto& part : m_performance) part->SetActive(false);
    for (const auto& head : m_public) head.object->SetActive(false);
}

// --- The jury

void JuryMember::Created() {
    auto& rig = *object().Get<Rig>();
    const auto wear = [&](std::initializer_list<const char*> parts, const std::string& label) {
        for (const char* part : parts) rig.SetLabel(part, Name(label));
    };
    wear({"Shirt", "Hip", "ArmLeft", "ArmRight"}, "Style_0" + std::to_string(Style));
    wear({"Hat"}, "Hat_0" + std::to_string(Hat));
    wear({"Hair", "HairBG"}, "Hair_0" + std::to_string(Hair));
    if (!Beard.empty()) wear({"Beard"}, Beard);
    for (const char* hidden : {"LegLeft", "LegRight", "Hip"}) rig.FindPart(hidden)->Visible = false;
}

// --- Before the curtain

void ShowIntro::Begin(const Shared<Alpaca>& star) {
    const auto intro = world::Find<ShowIntro>();
    if (!intro) return Bus::TriggerEvent(EventName::IntroComplete);
    intro->Start(intro->Appear(star));
}

void ShowIntro::Shown() {
    m_light->SetActive(false);
    Bus::StartListening(EventName::InitTalentMode, this, &ShowIntro::Open);
}

Routine ShowIntro::Appear(Shared<Alpaca> star) {
    constexpr float BeforeLight = 0.5f, TillHostComes = 1.5f;
    co_await Seconds(BeforeLight);
    Moment::PopUp(*m_light);
    m_star->SetAlpaca(star, [this] { m_star->Cheer(); });
    co_await Seconds(TillHostComes);
    Bus::TriggerEvent(EventName::IntroComplete);
}

void ShowIntro::Open() {
    Tween::Scale(*m_light, 0.01f, 0.25f).OnEnd([light = m_light] {
        if (light) light->SetActive(false);
    });
    m_curtain->Open();
    After(Curtain::OpenSeconds, [this] { object().SetActive(false); });
}

}  // namespace tundrel

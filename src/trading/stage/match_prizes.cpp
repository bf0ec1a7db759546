#include "trading/stage/match_prizes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/characters/human_model.h"
#include "scenes/play_sound.h"
#include "trading/stage/match_stage.h"
#include "trading/trading.h"

namespace tundrel {

static const engine::KnownType<MatchPrizes> knownPrizes;
static const engine::KnownType<MatchBus> knownBus;

namespace {

constexpr const char* CaughtKey = "TOKENS";  // how many he has caught so far
constexpr int KnowsHow = 3;                  // who has caught so many
constexpr int OnBoards = 1300;               // the order of what lies on them

void Draw(engine::Object& object, const std::string& sprite, int order) {
    auto& picture = object.Add<engine::SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
}

/// By TradingCollectableType
constexpr std::array Tokens{"token-gold", "token-effort", "token-dollar"};
/// By BallonType
constexpr std::array BallonIcons{"gift-time",
                                 "stat-EntertainmentAttraction",
                                 "stat-ConsciousAttraction",
                                 "stat-PrestigeAttraction",
                                 "gift-golden",
                                 "item-Megaphone",
                                 "item-Treats",
                                 "item-Confetti",
                                 "gift-boss"};

}  // namespace

void MatchPrizes::Frame() {
    const auto match = Trading::Instance;
    if (!match || !match->tradingSequence) return;
    const bool isOver = match->Outcome.has_value();  // nothing is left lying before the rewards
    for (const auto& token : match->Collectables.spawnedCollectables)
        if (!isOver)
            Show(token.number, Tokens.at(std::size_t(token.type)), "",
                 match->places.sides[token.side].Booth.position + engine::Vec3(0, 2, 0), token.place->position);
    if (!isOver && IsNearEnd(*match)) CallBeforeLost();
    PointAtFirst();
    for (std::size_t i = 0; !isOver && i < match->collectableBallons.size(); ++i) {
        const auto& ballon = match->collectableBallons[i];
        const bool isInPlace = Show(-ballon.number, "balloon-white", BallonIcons.at(std::size_t(ballon.m_ballonType)),
                                    ballon.from, match->places.BallonTargetPos.at(i).position);
        if (isInPlace && !std::exchange(m_hadBallon, true)) Tell(Trigger::ARRIVEDBUBBLEPOS);
    }
    std::erase_if(m_prizes, [](const auto& entry) {
        const bool isGone = entry.second.lastFrame != engine::clock::Frame();
        if (isGone && entry.second.picture) entry.second.picture->Destroy();
        return isGone;
    });
    const auto& pointer = engine::input::GetPointer();
    if (pointer.isUp && !pointer.hasMoved && !pointer.beganOverUi && !pointer.wasCancelled) Tap(pointer.position);
}

bool MatchPrizes::Show(int number, const std::string& skin, const std::string& icon, engine::Vec3 from,
                       engine::Vec3 to) {
    constexpr float Speed = 3;
    Prize& prize = m_prizes[number];
    prize.lastFrame = engine::clock::Frame();
    if (!prize.picture) {
        prize.picture = &engine::Object::Make(skin, &object());
        prize.picture->SetPosition({from.x, from.y, -3});
        auto& body = number > 0 ? engine::Object::Make("Body", prize.picture.Get()) : *prize.picture;
        Draw(body, skin, OnBoards);
        if (!icon.empty()) Draw(engine::Object::Make(icon, &body), icon, OnBoards + 1);
    }
    const engine::Vec3 place(to.x, to.y, -3);
    prize.picture->SetPosition(
        engine::MoveTowards(prize.picture->Position(), place, Speed * engine::clock::UnscaledDelta()));
    const bool isThere = prize.picture->Position() == place;
    if (isThere && prize.liesSince == 0) prize.liesSince = engine::clock::UnscaledNow();
    return isThere;
}

/// Once more, and one side has won. What still lies there then is lost.
bool MatchPrizes::IsNearEnd(const TradingMatch& match) {
    constexpr float NearlyWon = 0.55f;
    if (match.IsDecided()) return true;
    const int last = match.tradingSequence->RequiredCustomer - 1;
    if (match.IsEndless() || match.attractionCustomers.empty()) return false;
    const auto& guest = *match.attractionCustomers.front();
    const auto isNear = [&](const TradingShop& booth, int health) {
        return booth.WonCustomer >= last && float(health) < float(guest.MaxHealth()) * (1 - NearlyWon);
    };
    return isNear(match.PlayerBooth, guest.PlayerHealth()) || isNear(match.EnemyBooth, guest.EnemyHealth());
}

void MatchPrizes::PointAtFirst() {
    constexpr double Patience = 1;
    constexpr float Above = 0.46f, Size = 0.5f, Down = 168;
    const auto waits = std::ranges::find_if(m_prizes, [](const auto& entry) {
        const Prize& prize = entry.second;
        return entry.first > 0 && prize.lastFrame == engine::clock::Frame() && prize.liesSince > 0 &&
               engine::clock::UnscaledNow() - prize.liesSince > Patience;
    });
    const bool points = waits != m_prizes.end() && FileBasedPrefs::GetInt(CaughtKey, 0) < KnowsHow;
    m_hand->SetActive(points);
    if (!points) return;
    const float sway = 0.08f * std::sin(6 * float(engine::clock::UnscaledNow()));
    m_hand->SetPosition(waits->second.picture->Position() + engine::Vec3(0, Above + sway, 0));
    m_hand->SetScale(engine::Vec3(Size));
    m_hand->SetRotationZ(Down);
}

void MatchPrizes::CallBeforeLost() {
    constexpr double Pause = 1.7;
    constexpr float Height = 0.45f, Apart = 0.12f;
    if (engine::clock::UnscaledNow() < m_callsAgain) return;
    float later = 0;
    for (const auto& [number, prize] : m_prizes) {
        if (number < 0 || !prize.picture) continue;
        engine::feel::Hop(prize.picture->Child(0), Height).Delay(later).RealTime();
        later += Apart;
    }
    if (later == 0) return;
    m_callsAgain = engine::clock::UnscaledNow() + Pause;
    PlaySound(SoundType::ItemReward_Popup);
}

/// One at a time, the first that lies under the finger; else whoever stands there.
void MatchPrizes::Tap(engine::Vec2 pixel) {
    constexpr float Radius = 0.5f;
    const engine::Vec3 finger = m_view->ScreenToWorld(pixel, 1);
    const auto isUnder = [&](int number) {
        const auto prize = m_prizes.find(number);
        return prize != m_prizes.end() &&
               glm::distance(engine::Vec2(prize->second.picture->Position()), engine::Vec2(finger)) < Radius;
    };
    auto& match = *Trading::Instance;
    for (std::size_t i = 0; i < match.collectableBallons.size(); ++i)
        if (isUnder(-match.collectableBallons[i].number)) return match.UseBallon(i);
    for (std::size_t i = 0; i < match.Collectables.spawnedCollectables.size(); ++i)
        if (isUnder(match.Collectables.spawnedCollectables[i].number)) {
            const int caught = FileBasedPrefs::GetInt(CaughtKey, 0);
            if (caught < KnowsHow) FileBasedPrefs::SetInt(CaughtKey, caught + 1);
            return match.Collectables.CollectItem(i);
        }
    if (const auto stage = engine::world::Find<MatchStage>()) stage->Answer(m_view->ScreenRay(pixel));
}

void MatchBus::Frame() {
    constexpr float FarAway = 11, AtItsPlace = 3.82f;
    const auto match = Trading::Instance;
    const bool isThere = match && match->IsEndless() && match->BusProgress() > 0 && match->BusProgress() < 2;
    m_body->SetActive(isThere);
    if (std::exchange(m_isThere, isThere) != isThere && isThere) Paint(TradingMatch::GetTrendID(match->BusKind()));
    if (!isThere) return;
    const float way = match->BusProgress() <= 1 ? match->BusProgress() : 2 - match->BusProgress();
    const float eased = way * (2 - way);
    m_body->SetPosition({glm::mix(FarAway, AtItsPlace, eased), m_body->Position().y, m_body->Position().z});
    for (const auto& guest : m_guests) guest->SetActive(match->BusProgress() <= 1);
}

/// In the colour of a trend, and with those in it who like that. They stand between the glass and the wall below it.
void MatchBus::Paint(int trend) {
    constexpr std::array Skins{"bus-plain", "bus-fun", "bus-green", "bus-grand", "bus-boss"};
    constexpr std::array Kinds{HumanType::Ordinary, HumanType::Entertainment, HumanType::Green, HumanType::Prestige,
                               HumanType::Ordinary};
    constexpr engine::Vec3 Seat{0.36f, -1.12f, 0};  // from a window's upper left corner
    constexpr float Small = 0.56f;
    constexpr int BeforeTheGlass = -1895;
    const std::string skin = Skins.at(std::size_t(trend));
    m_body->Find("Skin")->Get<engine::SpriteRenderer>()->SetSprite(skin);
    m_body->Find("Wall")->Get<engine::SpriteRenderer>()->SetSprite(skin + "-wall");
    for (const auto& guest : std::exchange(m_guests, {})) guest->Destroy();
    for (const char* window : {"Window1", "Window2", "Window3"}) {
        const auto guest = MakeGuest(*m_body, Kinds.at(std::size_t(trend)));
        guest->SetEnabled(false);  // who orders the others doesn't know of him
        guest->Animator()->SetBool("IsWaving", true);
        engine::Object& figure = guest->object();
        figure.SetPosition(m_body->Find(window)->Position() + Seat);
        figure.SetScale(engine::Vec3(Small));
        figure.Find("Shadows")->SetActive(false);
        for (const auto& part : figure.GetAllInChildren<engine::Visual>(true)) part->Order = BeforeTheGlass;
        m_guests.push_back(&figure);
    }
}

}  // namespace tundrel

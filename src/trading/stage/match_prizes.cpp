#include "trading/stage/match_prizes.h"

#include <array>
#include <utility>

#include "core/lessons.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/type.h"
#include "farm/characters/human_model.h"
#include "trading/stage/match_stage.h"
#include "trading/trading.h"

namespace tundrel {

static const engine::KnownType<MatchPrizes> knownPrizes("MatchPrizes");
static const engine::KnownType<MatchBus> knownBus("MatchBus");

namespace {

constexpr int OnBoards = 1300;  // the order of what lies on them

void Draw(engine::Object& object, const std::string& sprite, int order) {
    auto& picture = object.Add<engine::SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
}

/// By TradingCollectableType and by BallonType
constexpr std::array TokenIcons{"item-Zadudo-Vudar", "item-Quest-Scrolls", "item-Auction-Tickets"};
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
            Show(token.number, "token-calls", TokenIcons.at(std::size_t(token.type)),
                 match->places.sides[token.side].Booth.position + engine::Vec3(0, 2, 0), token.place->position);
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
        Draw(*prize.picture, skin, OnBoards);
        if (number > 0) Draw(engine::Object::Make("Petals", prize.picture.operator->()), "call-rays", OnBoards - 1);
        Draw(engine::Object::Make(icon, prize.picture.operator->()), icon, OnBoards + 1);
    }
    const engine::Vec3 place(to.x, to.y, -3);
    prize.picture->SetPosition(
        engine::MoveTowards(prize.picture->Position(), place, Speed * engine::clock::UnscaledDelta()));
    return prize.picture->Position() == place;
}

/// One at a time, the first that lies under the finger.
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
        if (isUnder(match.Collectables.spawnedCollectables[i].number)) return match.Collectables.CollectItem(i);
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

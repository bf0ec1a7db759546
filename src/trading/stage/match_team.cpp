#include "trading/stage/match_team.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/built_pictures.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/worker.h"
#include "trading/trading.h"

namespace tundrel {

namespace {

// Figures are ordered by their distance: -1000 z - 200. Between these is room for them.
constexpr float SellersAt = 2, AlpacasAt = 0.4f;
constexpr float BehindCounter = 0.8f;  // a step up, so that sellers look over it
enum Order { BoothBack = -2400, BoothFront = -2000, Stages = -800 };
constexpr float Seller = 0.92f, AlpacaOnStage = 0.92f;

/// Whoever charms glows at once, and fades a moment later.
float Glow(float secondsSinceHit) {
    constexpr float Comes = 0.1f, Stays = 0.4f, Goes = 0.3f;
    if (secondsSinceHit < Comes) return secondsSinceHit / Comes;
    return 1 - std::clamp((secondsSinceHit - Comes - Stays) / Goes, 0.0f, 1.0f);
}

bool IsAlpaca(const TradingElementContainer& member) {
    return member.EntityType() == TradingElementContainer::TradingEntityType::Alpaca;
}

}  // namespace

void Illuminate(const engine::Object& figure, float share) {
    constexpr engine::Color Rests{0.94f, 0.9f, 0.94f, 1};
    if (const auto rig = figure.GetInChildren<engine::Rig>()) rig->Tint = engine::Mix(Rests, engine::Color(), share);
}

MatchTeam::MatchTeam(engine::Object& stage, const TradingShop& shop) : m_stage(stage), m_shop(shop) {
    BuildBooth();
    BringPeople();
}

bool MatchTeam::IsRival() const { return m_shop.PlayerIdx() == 1; }

// --- What stands there

engine::Object& MatchTeam::Put(const std::string& sprite, engine::Vec3 at, int order, bool isMirrored, float scale) {
    auto& piece = engine::Object::Make(sprite, &m_stage);
    piece.SetPosition(at);
    piece.SetScale({isMirrored ? -scale : scale, scale, 1});
    auto& picture = piece.Add<engine::SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
    return piece;
}

void MatchTeam::BuildBooth() {
    constexpr engine::Vec3 Beside{-1.28f, -0.16f, 0}, OnCounter{0.54f, 1.26f, 0}, Roof{0, 4, 0};
    const bool isRival = IsRival();
    const std::string side = isRival ? "-rival" : "-player";
    const engine::Vec3 foot = MatchPlaces::Market().sides[m_shop.PlayerIdx()].Booth.position;
    const auto at = [&](engine::Vec3 place) { return foot + engine::Vec3(isRival ? -place.x : place.x, place.y, 0); };

    std::string stand, addon = "built-Addon", mini = "built-AddonMini";
    if (m_shop.usedbooth)
        for (const auto& item : m_shop.usedbooth->GetEquippedItem()) {
            const auto piece = engine::Cast<DecorationItem>(item);
            const std::string drawn = BuiltPicture(piece->ItemTypeName());
            if (piece->m_slotPosition == SlotPosition::Booth) stand = drawn;
            if (piece->m_slotPosition == SlotPosition::Addon) addon = drawn;
            if (piece->m_slotPosition == SlotPosition::MiniAddon) mini = drawn;
        }
    if (stand.empty()) {
        Put("booth-wall" + side, foot, BoothBack - 1, false);
        Put("booth-frame", foot, BoothBack, false);
        Put("booth-counter" + side, foot, BoothFront, false);
        Put("booth-cloth" + side, foot, BoothFront + 1, false);
        Put(isRival ? "roof-hat" : "roof-daisy", at(Roof), BoothFront + 2, false);
    } else {
        const bool hasNumbers = stand.starts_with("built-Booth-Mobile-3");  // they are drawn the other way round, too
        Put(BuiltBack(stand), foot, BoothBack, isRival);
        Put(stand + (isRival && hasNumbers ? "-front-mirror" : "-front"), foot, BoothFront, isRival);
        Put("side-cloth" + side, foot, BoothFront + 1, false);
    }
    Put(mini, at(OnCounter), BoothFront + 3, isRival);
    Put(addon, at(Beside), BoothFront + 4, isRival);
}

void MatchTeam::BringPeople() {
    const bool isRival = IsRival();
    std::string podium = isRival ? "podium-rival" : "podium-player";
    if (m_shop.usedbooth)
        for (const auto& item : m_shop.usedbooth->GetEquippedItem())
            if (engine::Cast<DecorationItem>(item)->m_slotPosition == SlotPosition::Stage)
                podium = BuiltPicture(item->ItemTypeName());

    int number = 0;
    for (const auto& entity : m_shop.GetTradingEntity(TradingElementContainer::TradingEntityType::Alpaca)) {
        const auto alpaca = engine::Cast<Alpaca>(entity->Entity());
        const engine::Vec3 at = entity->GetEntityWorldPos();
        const float size = m_shop.alpacas.size() > 1 ? 0.88f - 0.05f * float(number) : 1;
        const float behind = 0.02f * float(number);
        Put(podium, at - engine::Vec3(0, 0.14f, 0), Stages - 30 * number, isRival, size);
        auto& figure = engine::Template("items/Alpaca").Copy(&m_stage);
        figure.SetPosition(at + engine::Vec3(0, 0.14f * size, AlpacasAt + behind));
        figure.SetScale({(isRival ? 1 : -1) * AlpacaOnStage * size, AlpacaOnStage * size, 1});
        const auto model = figure.GetInChildren<AlpacaModel>(true);
        model->SetStatsToMaterial(alpaca->GetCustomView()->GetFullLook(), alpaca, false);
        m_people[entity.get()] = &figure;
        ++number;
    }
    for (const auto& entity : m_shop.GetTradingEntity(TradingElementContainer::TradingEntityType::Worker)) {
        const auto worker = engine::Cast<Worker>(entity->Entity());
        auto& figure = engine::Template("figures/person").Copy(&m_stage);
        figure.SetPosition(entity->GetEntityWorldPos() + engine::Vec3(0, BehindCounter, SellersAt));
        figure.SetScale({(isRival ? 1 : -1) * Seller, Seller, 1});
        const auto model = figure.GetInChildren<HumanModel>(true);
        model->SkinHuman(worker, worker->Reynholm ? HumanType::ReynholmEmployee : HumanType::Employee);
        m_people[entity.get()] = &figure;
    }
}

// --- How they feel

void MatchTeam::Feel(Mood mood, float gameSeconds) {
    m_mood = mood;
    m_feelsUntil = engine::clock::Now() + double(gameSeconds);
}

void MatchTeam::Hop(float apart, float share) {
    constexpr float Alpacas = 0.35f, Sellers = 0.2f;
    float later = 0;
    for (const auto& member : m_shop.tradingElementContainers) {
        const auto figure = m_people.find(member.get());
        if (figure == m_people.end()) continue;
        const auto body = figure->second->GetInChildren<engine::Rig>();
        if (!body) continue;
        engine::feel::Hop(body->object(), share * (IsAlpaca(*member) ? Alpacas : Sellers)).Delay(later);
        later += apart;
    }
}

/// A row before the counter, from the alpacas outwards.
engine::Vec3 MatchTeam::NextKeepsake() {
    constexpr float First = 4.0f, Apart = 0.26f, Counter = 2.5f;  // there is room for ten
    const float x = First + Apart * float(m_keepsakes++);
    return {IsRival() ? x : -x, Counter, 0};
}

void MatchTeam::Frame() {
    constexpr engine::Color Shaded{0.8f, 0.76f, 0.85f, 1};
    const auto match = Trading::Instance;
    const Mood mood = engine::clock::Now() < m_feelsUntil ? m_mood : Mood::Busy;
    for (const auto& member : m_shop.tradingElementContainers) {
        const auto figure = m_people.find(member.get());
        if (figure == m_people.end()) continue;
        const bool isHero = member.get() == match->ActingHero, isAlpaca = IsAlpaca(*member);
        if (mood == Mood::Sorry) {
            if (const auto rig = figure->second->GetInChildren<engine::Rig>()) rig->Tint = Shaded;
        } else {
            const bool shines = isHero || !isAlpaca || mood != Mood::Busy;
            Illuminate(*figure->second, shines ? 1 : Glow(float(match->CharmClock.Now() - member->LastHit())));
        }
        const auto animator = figure->second->GetInChildren<engine::Animator>();
        if (!animator) continue;
        using State = TradingElementContainer::TradingEntityState;
        const bool plays = match->IsRunning() && !match->StoppedSimulation && mood == Mood::Busy;
        animator->SetInt("AttackIndex", 1 + int(member->ElementLevel()) % 5);
        animator->SetFloat("AttackSpeed", !plays || member->State() == State::Sleeping ? 0
                                          : member->State() == State::SlowMo           ? 0.1f
                                                                                       : 1 / member->Interval());
        animator->SetBool("IsSleeping", member->State() == State::Sleeping);
        animator->SetBool("IsSpecialAttack", isHero);
        animator->SetBool("IsHappy", mood == Mood::Glad || (mood == Mood::Greeting && isAlpaca));
        animator->SetBool("IsWaving", mood == Mood::Greeting);
        animator->SetBool("IsSorry", mood == Mood::Sorry);
        animator->SetBool("IsWinning", mood == Mood::Winning);
    }
}

}  // namespace tundrel

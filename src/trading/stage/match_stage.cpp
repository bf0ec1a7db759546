#include "trading/stage/match_stage.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/built_pictures.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/worker.h"
#include "scenes/object_pooler.h"
#include "trading/stage/speech_bubble_behavior.h"
#include "trading/trading.h"

namespace tundrel {

static const engine::KnownType<MatchStage> knownStage("MatchStage");
static const engine::KnownType<MatchEnvironment> knownEnvironment("MatchEnvironment");

namespace {

// Figures are ordered by their distance: -1000 z - 200. Between these is room for them.
constexpr float SellersAt = 2, AlpacasAt = 0.4f;
constexpr float BehindCounter = 0.8f;  // a step up, so that sellers look over it
enum Order { BoothBack = -2400, BoothFront = -2000, Stages = -800 };

constexpr float GuestOnMat = 1.12f, GuestOnHill = 0.58f, GuestBehindBoards = 0.8f, Seller = 0.92f,
                AlpacaOnStage = 0.92f;

/// Things are smaller on the hill, and those behind the boards stand lower than the stage.
float ScaleAt(float z) {
    constexpr float Hill = 4;
    return z >= 0 ? glm::mix(GuestOnMat, GuestOnHill, std::min(1.0f, z / Hill))
                  : glm::mix(GuestOnMat, GuestBehindBoards, std::min(1.0f, -z));
}

/// In full colour, or as it looks in the evening.
void Illuminate(const engine::Object& figure, float share) {
    constexpr engine::Color Rests{0.8f, 0.7f, 0.8f, 1};
    if (const auto rig = figure.GetInChildren<engine::Rig>()) rig->Tint = engine::Mix(Rests, engine::Color(), share);
}

/// Whoever decides now is cut out with a rim of paper.
void ShowRim(const engine::Object& figure, bool on) {
    constexpr float Width = 11;
    static const engine::MaterialRef rimmed = [] {
        const auto coat = engine::Material::Make("Coat");
        coat->Set("_Rim", Width);
        return coat;
    }();
    if (const auto rig = figure.GetInChildren<engine::Rig>()) rig->Coat = on ? rimmed : nullptr;
}

/// Whoever charms glows at once, and fades a moment later.
float Glow(float secondsSinceHit) {
    constexpr float Comes = 0.1f, Stays = 0.4f, Goes = 0.3f;
    if (secondsSinceHit < Comes) return secondsSinceHit / Comes;
    return 1 - std::clamp((secondsSinceHit - Comes - Stays) / Goes, 0.0f, 1.0f);
}

}  // namespace

void MatchStage::Created() { KVREventManager::StartIDListening(EventName::TriggerEmote, this, &MatchStage::ShowEmote); }

void MatchStage::Frame() {
    const auto match = Trading::Instance;
    if (!match || !match->tradingSequence) return;
    FitView();
    if (!m_isSetUp) {
        m_isSetUp = true;
        SetUp(match->PlayerBooth);
        if (!match->IsEndless()) SetUp(match->EnemyBooth);
    }
    for (const auto& customer : match->allCustomer)
        if (!m_guests.contains(customer.get())) Welcome(customer);
    for (auto guest = m_guests.begin(); guest != m_guests.end();) {
        if (guest->second.who->IsGone()) {
            guest->second.model->object().Destroy();
            guest = m_guests.erase(guest);
        } else {
            Follow((guest++)->second);
        }
    }
    ShowCrowd();
    ShowAttacks();
}

/// The stage stands still in the middle: squarer screens show more sky and a little more of the boards.
void MatchStage::FitView() {
    constexpr float Width = 12.8f, Height = 7.2f;
    const float height = std::max(Height, Width / m_view->Aspect()), more = height - Height;
    m_view->Size = height / 2;
    m_view->object().SetPosition({0, Height / 2 + more / 6, -20});
    const float side = height * m_view->Aspect() / 2 + 0.14f, top = Height + more * 2 / 3;
    m_curtainLeft->SetPosition({-side, top, -3});
    m_curtainRight->SetPosition({side, top, -3});
}

// --- The sides

engine::Object& MatchStage::Put(const std::string& sprite, engine::Vec3 at, int order, bool isMirrored, float scale) {
    auto& piece = engine::Object::Make(sprite, &object());
    piece.SetPosition(at);
    piece.SetScale({isMirrored ? -scale : scale, scale, 1});
    auto& picture = piece.Add<engine::SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
    return piece;
}

void MatchStage::BuildBooth(const TradingShop& shop) {
    constexpr engine::Vec3 Beside{-1.28f, -0.16f, 0}, OnCounter{0.54f, 1.26f, 0}, Roof{0, 4, 0};
    const bool isRival = shop.PlayerIdx() == 1;
    const std::string side = isRival ? "-rival" : "-player";
    const engine::Vec3 foot = MatchPlaces::Market().sides[shop.PlayerIdx()].Booth.position;
    const auto at = [&](engine::Vec3 place) { return foot + engine::Vec3(isRival ? -place.x : place.x, place.y, 0); };

    std::string stand, addon = "built-Addon", mini = "built-AddonMini";
    if (shop.usedbooth)
        for (const auto& item : shop.usedbooth->GetEquippedItem()) {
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

void MatchStage::SetUp(const TradingShop& shop) {
    BuildBooth(shop);
    const bool isRival = shop.PlayerIdx() == 1;
    std::string podium = isRival ? "podium-rival" : "podium-player";
    if (shop.usedbooth)
        for (const auto& item : shop.usedbooth->GetEquippedItem())
            if (engine::Cast<DecorationItem>(item)->m_slotPosition == SlotPosition::Stage)
                podium = BuiltPicture(item->ItemTypeName());

    int number = 0;
    for (const auto& entity : shop.GetTradingEntity(TradingElementContainer::TradingEntityType::Alpaca)) {
        const auto alpaca = engine::Cast<Alpaca>(entity->Entity());
        const engine::Vec3 at = entity->GetEntityWorldPos();
        const float size = shop.alpacas.size() > 1 ? 0.88f - 0.05f * float(number) : 1;
        const float behind = 0.02f * float(number);
        Put(podium, at - engine::Vec3(0, 0.14f, 0), Stages - 30 * number, isRival, size);
        auto& figure = engine::Template("items/Alpaca").Copy(&object());
        figure.SetPosition(at + engine::Vec3(0, 0.14f * size, AlpacasAt + behind));
        figure.SetScale({(isRival ? 1 : -1) * AlpacaOnStage * size, AlpacaOnStage * size, 1});
        const auto model = figure.GetInChildren<AlpacaModel>(true);
        model->SetStatsToMaterial(alpaca->GetCustomView()->GetFullLook(), alpaca, false);
        m_team[entity.get()] = &figure;
        ++number;
    }
    for (const auto& entity : shop.GetTradingEntity(TradingElementContainer::TradingEntityType::Worker)) {
        const auto worker = engine::Cast<Worker>(entity->Entity());
        auto& figure = engine::Template("figures/person").Copy(&object());
        figure.SetPosition(entity->GetEntityWorldPos() + engine::Vec3(0, BehindCounter, SellersAt));
        figure.SetScale({(isRival ? 1 : -1) * Seller, Seller, 1});
        const auto model = figure.GetInChildren<HumanModel>(true);
        model->SkinHuman(worker, worker->Reynholm ? HumanType::ReynholmEmployee : HumanType::Employee);
        m_team[entity.get()] = &figure;
    }
}

/// Everybody dances to the beat of his own charm.
void MatchStage::ShowAttacks() {
    const auto match = Trading::Instance;
    for (const TradingShop* shop : {&match->PlayerBooth, &match->EnemyBooth})
        for (const auto& entity : shop->tradingElementContainers) {
            const auto figure = m_team.find(entity.get());
            if (figure == m_team.end()) continue;
            const bool isHero = entity.get() == match->ActingHero;
            if (entity->EntityType() == TradingElementContainer::TradingEntityType::Alpaca)
                Illuminate(*figure->second, isHero ? 1 : Glow(float(match->Now() - entity->LastHit())));
            const auto animator = figure->second->GetInChildren<engine::Animator>();
            if (!animator) continue;
            using State = TradingElementContainer::TradingEntityState;
            const bool plays = match->IsRunning() && !match->StoppedSimulation;
            animator->SetInt("AttackIndex", 1 + int(entity->ElementLevel()) % 5);
            animator->SetFloat("AttackSpeed", !plays || entity->State() == State::Sleeping ? 0
                                              : entity->State() == State::SlowMo           ? 0.1f
                                                                                           : 1 / entity->Interval());
            animator->SetBool("IsSleeping", entity->State() == State::Sleeping);
            animator->SetBool("IsSpecialAttack", isHero);
        }
}

// --- Guests

static engine::Ref<HumanModel> MakePerson(engine::Object& parent) {
    return engine::Template("figures/person").Copy(&parent).GetInChildren<HumanModel>(true);
}

static void Dress(HumanModel& model, HumanType type) {
    model.SkinHuman(Inventory::Instance().GetRandomHuman(1, "Worker", false, InventoryOwner::Init, type), type);
}

engine::Ref<HumanModel> MakeGuest(engine::Object& parent, HumanType type) {
    const auto guest = MakePerson(parent);
    Dress(*guest, type);
    return guest;
}

void MatchStage::Welcome(const std::shared_ptr<CustomerBehaviour>& customer) {
    const auto model = MakePerson(object());
    if (const int boss = customer->BossNumber()) {
        model->SkinBoss(boss);
    } else {
        Dress(*model, customer->IsGolden ? HumanType::Golden : customer->humanType);
    }
    m_guests[customer.get()] = {customer, model, ++m_count};
}

void MatchStage::Follow(Guest& guest) {
    using State = CustomerBehaviour::CustomerState;
    const auto& who = *guest.who;
    engine::Object& figure = guest.model->object();
    engine::Vec3 at = who.Position();
    float speed = who.AnimationSpeed;
    const bool decides = who.customerState == State::Attraction;
    if (decides) {
        const auto seen = MatchPlaces::Market().OnHisWay(at);
        if (seen.isInLight && seen.position != at) speed = 0;
        at = seen.position;
    }
    const float scale = ScaleAt(at.z);
    const bool isBeforeEvening = decides || at.z <= 0;
    if (decides)
        at.z = std::min(at.z, 0.0f);  // before the evening as soon as he leaves the hill
    else
        at.z += 0.01f * float(guest.number % 20);  // nobody stands in another
    figure.SetPosition(at);
    figure.SetScale({who.IsFacingRight() ? -scale : scale, scale, 1});
    figure.SetActive(who.IsVisible);
    constexpr float TillLit = 0.3f;
    const float step = engine::clock::UnscaledDelta() / TillLit;
    guest.light = std::clamp(guest.light + (decides ? step : -step), 0.0f, 1.0f);
    Illuminate(figure, isBeforeEvening ? guest.light : 1);
    ShowRim(figure, decides);
    if (guest.animationSpeed != speed) guest.model->SetAnimationMoveSpeed(guest.animationSpeed = speed);
    if (const auto animator = guest.model->Animator()) {
        const bool isThinking = who.IsThinking || (decides && speed == 0 && who.IdleAnimation.empty());
        animator->SetBool("IsThinking", isThinking || who.IdleAnimation == "IsThinking");
        const bool hasActOfHisOwn = who.BossNumber() != 0;  // instead of waving and beaming like everybody
        animator->SetBool("IsWaving", !hasActOfHisOwn && who.IdleAnimation == "IsWaving");
        animator->SetBool("IsHappy", who.IsHappy || (!hasActOfHisOwn && who.IdleAnimation == "IsHappy"));
    }
}

/// They run in one heap, and all buy at once.
void MatchStage::ShowCrowd() {
    constexpr engine::Vec3 Heap[] = {{0, 0, 0},           {-0.62f, 0.05f, 0.02f}, {0.58f, 0.04f, 0.03f},
                                     {-1.2f, 0, -0.01f},  {1.14f, 0.02f, 0.01f},  {-0.3f, 0.1f, 0.05f},
                                     {0.3f, 0.11f, 0.06f}};
    constexpr float Running = 2;
    const auto match = Trading::Instance;
    const auto crowd = match->premiumCustomer;
    if (!crowd) {
        for (const auto& model : m_crowd) model->object().Destroy();
        return m_crowd.clear();
    }
    if (m_crowd.empty()) {
        m_hasCrowdBought = false;
        m_crowdWasAt = crowd->position;
        for (std::size_t i = 0; i < std::size(Heap); ++i) m_crowd.push_back(MakeGuest(object(), HumanType::Employee));
    }
    const engine::Vec3 way = crowd->position - m_crowdWasAt;
    const bool isRunning = way != engine::Vec3(0);
    const float scale = ScaleAt(crowd->position.z);
    m_crowdWasAt = crowd->position;
    for (std::size_t i = 0; i < m_crowd.size(); ++i) {
        engine::Object& figure = m_crowd[i]->object();
        figure.SetPosition(crowd->position + Heap[i]);
        if (isRunning) figure.SetScale({way.x > 0 ? -scale : scale, scale, 1});
        m_crowd[i]->SetAnimationMoveSpeed(isRunning ? Running : 0);
        if (const auto animator = m_crowd[i]->Animator()) animator->SetBool("IsHappy", !isRunning);
    }
    if (!crowd->isBuying || std::exchange(m_hasCrowdBought, true)) return;
    for (const std::size_t buyer : {0, 3, 4})
        match->Appear("FX_Dollar", crowd->position + Heap[buyer] + engine::Vec3(0, 2, 0), -1);
}

void MatchStage::ShowEmote(int emotion) {
    if (!ObjectPooler::instance) return;
    for (const auto& [customer, guest] : m_guests) {
        if (customer->customerState != CustomerBehaviour::CustomerState::Attraction || !guest.model) continue;
        engine::Object& figure = guest.model->object();
        if (const auto bubble = ObjectPooler::instance->SpawnFromPool("SpeechBubble", figure.WorldPosition()))
            bubble->Get<SpeechBubbleBehavior>()->initSpeechBubble(&figure, emotion);
    }
}

/// Long names are written smaller, so that they stay on their sign.
void MatchEnvironment::Frame() {
    constexpr float Largest = 33, Smallest = 14;
    if (!Trading::Instance || !Trading::Instance->tradingSequence) return;
    const std::string name = Trading::Instance->tradingSequence->Name();
    if (name == m_missionName->GetText()) return;
    m_missionName->SetText(name);
    auto& style = m_missionName->Style;
    const auto fits = [&] {
        return engine::TextBlock::Measure(name, style, m_missionName->Area.x).y <= m_missionName->Area.y;
    };
    for (style.size = Largest; style.size > Smallest && !fits();) --style.size;
}

}  // namespace tundrel

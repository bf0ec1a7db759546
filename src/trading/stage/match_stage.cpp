#include "trading/stage/match_stage.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/render/material.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "farm/characters/human_model.h"
#include "items/inventory.h"
#include "items/kinds/worker.h"
#include "scenes/object_pooler.h"
#include "trading/stage/match_team.h"
#include "trading/stage/speech_bubble_behavior.h"
#include "trading/trading.h"

namespace tundrel {

static const engine::KnownType<MatchStage> knownStage;
static const engine::KnownType<MatchEnvironment> knownEnvironment;

namespace {

constexpr float GuestOnMat = 1.12f, GuestOnHill = 0.58f, GuestBehindBoards = 0.8f;

/// Things are smaller on the hill, and those behind the boards stand lower than the stage.
float ScaleAt(float z) {
    constexpr float Hill = 4;
    return z >= 0 ? glm::mix(GuestOnMat, GuestOnHill, std::min(1.0f, z / Hill))
                  : glm::mix(GuestOnMat, GuestBehindBoards, std::min(1.0f, -z));
}

/// Whoever decides now is cut out with a rim of paper.
void ShowRim(const engine::Object& figure, bool on) {
    static const engine::MaterialRef rimmed = [] {
        const auto coat = engine::Material::Make("Coat");
        coat->Set("_Rim", 1);
        return coat;
    }();
    if (const auto rig = figure.GetInChildren<engine::Rig>()) rig->Coat = on ? rimmed : nullptr;
}

}  // namespace

MatchStage::MatchStage() = default;
MatchStage::~MatchStage() = default;

void MatchStage::Created() { Bus::StartIDListening(EventName::TriggerEmote, this, &MatchStage::ShowEmote); }

void MatchStage::Frame() {
    const auto match = Trading::Instance;
    if (!match || !match->tradingSequence) return;
    FitView();
    if (m_teams.empty()) {
        m_teams.push_back(std::make_unique<MatchTeam>(object(), match->PlayerBooth));
        if (!match->IsEndless()) m_teams.push_back(std::make_unique<MatchTeam>(object(), match->EnemyBooth));
    }
    for (const auto& customer : match->allCustomer)
        if (!m_guests.contains(customer.get())) Welcome(customer);
    for (auto guest = m_guests.begin(); guest != m_guests.end();) {
        if (guest->second.who->IsGone()) {
            guest->second.model->object().Destroy();
            if (guest->second.pennant) guest->second.pennant->Destroy();
            guest = m_guests.erase(guest);
        } else {
            Follow((guest++)->second);
        }
    }
    ShowCrowd();
    if (ObjectPooler::instance)
        for (const char* tricks : {"FX_Useable", "FX_Ability"})
            ObjectPooler::instance->Hold(tricks, match->StoppedSimulation);
    for (const auto& team : m_teams) team->Frame();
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

void MatchStage::Answer(const engine::Ray& finger) {
    constexpr float Height = 0.25f;
    engine::Object* touched = nullptr;
    float nearest = std::numeric_limits<float>::max();
    for (const auto& body : object().GetAllInChildren<engine::BoxCollider>())
        if (const auto hit = body->Hit(finger); hit && hit->distance < nearest) {
            nearest = hit->distance;
            touched = &body->object();
        }
    while (touched && touched->Parent() != &object()) touched = touched->Parent();
    const auto rig = touched ? touched->GetInChildren<engine::Rig>() : nullptr;
    if (!rig) return;
    engine::feel::Hop(rig->object(), Height).RealTime();
    const auto human = touched->GetInChildren<HumanModel>();
    const bool isWoman = human && human->WomanObject && human->WomanObject->object().IsActive();
    engine::TouchSounds::Play(!human ? "hum_happy" : isWoman ? "woman" : "man");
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

/// The side that has clearly more of what somebody loves; -1 is none.
static int FavouriteOf(StatType loved) {
    constexpr float Clearly = 1.1f;
    if (loved == StatType::None || Trading::Instance->IsEndless()) return -1;
    const auto sum = [&](const TradingShop& booth) {
        float all = 0;
        for (const auto& member : booth.tradingElementContainers) all += float(member->GetAttackValue(loved));
        return all;
    };
    const float ours = sum(Trading::Instance->PlayerBooth), theirs = sum(Trading::Instance->EnemyBooth);
    return ours > theirs * Clearly ? 0 : theirs > ours * Clearly ? 1 : -1;
}

void MatchStage::Welcome(const std::shared_ptr<CustomerBehaviour>& customer) {
    const auto model = MakePerson(object());
    if (const int boss = customer->BossNumber()) {
        model->SkinBoss(boss);
    } else {
        Dress(*model, customer->IsGolden ? HumanType::Golden : customer->humanType);
    }
    Guest& guest = m_guests[customer.get()] = {customer, model, ++m_count};
    if (const int side = FavouriteOf(customer->BonusType); side >= 0) GivePennant(guest, side);
}

void MatchStage::GivePennant(Guest& guest, int side) {
    guest.pennant = &engine::Object::Make("Pennant", &object());
    guest.pennant->Add<engine::SpriteRenderer>().SetSprite(side == 0 ? "fan-player" : "fan-rival");
    auto& sign = engine::Object::Make("Loved", guest.pennant.Get()).Add<engine::SpriteRenderer>();
    sign.SetSprite("stat-" + std::string(NameOf(guest.who->BonusType)));
    sign.object().SetPosition({0, 0.02f, 0});
    sign.object().SetScale(engine::Vec3(0.8f));
}

/// He wears it on his chest, and shows it when he is next, so that a trick can wait for him: whoever could count them
/// all on the hill would know the end.
void MatchStage::FollowWithPennant(Guest& guest) {
    constexpr float Chest = 0.95f, Smallest = 0.95f;
    constexpr int Front = 60;  // of the figure that it belongs to
    const engine::Object& figure = guest.model->object();
    const engine::Vec3 at = figure.Position();
    const float scale = figure.Scale().y;
    guest.pennant->SetPosition(at + engine::Vec3(0, Chest * scale, 0));
    guest.pennant->SetScale(engine::Vec3(std::max(scale, Smallest)));
    const bool isGone = guest.who->customerState >= CustomerBehaviour::CustomerState::Shopping;
    guest.pennant->SetActive(guest.who->IsVisible && guest.who->PickedForAttration &&
                             (!isGone || guest.who->IsRejoicing));
    int order = int(-1000 * at.z) - 200 + Front;
    for (const auto& part : guest.pennant->GetAllInChildren<engine::SpriteRenderer>()) part->Order = order++;
}

// --- What they feel together

/// Those who wait turn to whoever leads now.
void MatchStage::CheerFromHill(int side, float gameSeconds) {
    constexpr float Hill = 2, Apart = 0.07f, Height = 0.5f;
    float later = 0;
    for (auto& [customer, guest] : m_guests) {
        if (customer->Position().z < Hill || customer->customerState == CustomerBehaviour::CustomerState::Attraction)
            continue;
        guest.cheersUntil = engine::clock::Now() + double(gameSeconds);
        guest.cheersRight = side == 1;
        engine::feel::Hop(*guest.model->selectedHuman, Height).Delay(later);
        later += Apart;
    }
}

void MatchStage::WaveFromHill(float gameSeconds) {
    for (auto& [customer, guest] : m_guests) guest.greetsUntil = engine::clock::Now() + double(gameSeconds);
}

/// He likes what he sees, and throws something of his own over to the booth, where it stays.
void MatchStage::BossLikes(int side) {
    constexpr const char* Things[] = {"mayor-tool",  "scout-tool",    "diva-tool",        "explorer-flag",
                                      "trader-sack", "ranger-can",    "businessman-tool", "organiser-tool",
                                      "geisha-tool", "godfather-tool"};
    constexpr float Glad = 1.4f, Arc = 1.2f, Thrown = 0.6f, Kept = 0.34f;
    constexpr int InFlight = 450, BeforeCounter = -1950;
    const auto boss = std::ranges::find_if(m_guests, [](const auto& entry) { return entry.first->BossNumber() != 0; });
    if (boss == m_guests.end() || !Team(side)) return;
    Guest& guest = boss->second;
    guest.cheersUntil = engine::clock::Now() + double(Glad);
    guest.cheersRight = side == 1;
    engine::feel::Hop(*guest.model->selectedHuman);
    const std::string name = std::string("person-") + Things[guest.who->BossNumber() - 1];
    auto& thing = engine::Object::Make(name, &object());
    auto& picture = thing.Add<engine::SpriteRenderer>();
    picture.SetSprite(name);
    picture.Order = InFlight;
    thing.SetPosition(guest.model->object().Position() + engine::Vec3(side == 1 ? 0.5f : -0.5f, 1.6f, 0));
    thing.SetScale(engine::Vec3(Thrown));
    engine::feel::Fly(thing, Team(side)->NextKeepsake(), Arc).OnEnd([&thing, &picture] {
        picture.Order = BeforeCounter;
        thing.SetRotationZ(0);
        thing.SetScale(engine::Vec3(Kept));
        engine::feel::Squash(thing);
    });
}

void MatchStage::Follow(Guest& guest) {
    using State = CustomerBehaviour::CustomerState;
    const auto& who = *guest.who;
    engine::Object& figure = guest.model->object();
    engine::Vec3 at = who.Position();
    float speed = who.AnimationSpeed;
    const bool decides = who.customerState == State::Attraction || who.IsRejoicing;
    if (decides) {
        const auto seen = MatchPlaces::Market().OnHisWay(at);
        if (seen.stillWaits || (seen.isInLight && seen.position != at)) speed = 0;
        at = seen.position;
    } else if (who.customerState == State::AttractionInit) {
        at = MatchPlaces::Market().BeforeTheOthers(at);
    }
    const float scale = ScaleAt(at.z);
    const bool isBeforeEvening = decides || at.z <= 0;
    constexpr float BehindHim = 0.07f, Apart = 0.01f;  // nobody stands in another
    if (decides)
        at.z = std::min(at.z, BehindHim);  // before the evening as soon as he leaves the hill
    else
        at.z += (at.z > 0 ? Apart : -Apart) * float(guest.number % 20);
    figure.SetPosition(at);
    const bool cheers = engine::clock::Now() < guest.cheersUntil;
    const bool looksRight = cheers ? guest.cheersRight : who.IsFacingRight();
    figure.SetScale({looksRight ? -scale : scale, scale, 1});
    figure.SetActive(who.IsVisible);
    constexpr float TillLit = 0.3f;
    const float step = engine::clock::UnscaledDelta() / TillLit;
    guest.light = std::clamp(guest.light + (decides ? step : -step), 0.0f, 1.0f);
    Illuminate(figure, isBeforeEvening ? guest.light : 1);
    ShowRim(figure, decides);
    if (guest.pennant) FollowWithPennant(guest);
    if (cheers) speed = 0;
    if (guest.animationSpeed != speed) guest.model->SetAnimationMoveSpeed(guest.animationSpeed = speed);
    if (const auto animator = guest.model->Animator()) {
        const bool isThinking = who.IsThinking || (decides && speed == 0 && who.IdleAnimation.empty());
        animator->SetBool("IsThinking", isThinking || who.IdleAnimation == "IsThinking");
        const bool hasActOfHisOwn = who.BossNumber() != 0;  // instead of waving and beaming like everybody
        animator->SetBool("IsWaving", !hasActOfHisOwn && who.IdleAnimation == "IsWaving");
        animator->SetBool("IsHappy", who.IsHappy || cheers || (!hasActOfHisOwn && who.IdleAnimation == "IsHappy"));
        animator->SetBool("IsGreeting", engine::clock::Now() < guest.greetsUntil);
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
        match->Appear("FX_Dollar", crowd->position + Heap[buyer] + engine::Vec3(0, 2, 0), 2);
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

void MatchEnvironment::Started() { engine::Material::SetGlobal("ShadowColor", ShadowColor); }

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

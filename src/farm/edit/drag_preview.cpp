#include "farm/edit/drag_preview.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "data/products.h"
#include "economy/resources.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "farm/base_room.h"
#include "farm/characters/greeting.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/capabilities.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/object_pooler.h"

namespace tundrel {

using engine::Ref, engine::Shared, engine::Vec3;

static const engine::KnownType<DragPreview> known;

// --- What would he change?

namespace {

using Change = DragPreview::Change;

Change ByAmount(const std::string& kind, int change) {
    return {kind, (change < 0 ? "- " : "+ ") + std::to_string(std::abs(change)), change >= 0};
}

std::string PercentOf(const char* sign, float share) {
    return LocaHelper::GetPhrase("Percent", sign + std::to_string(std::lround(100 * share)));
}

/// He makes room for the newcomer, unless both live in the same group of rooms already.
bool HasToGo(const Character* other, const Character& newcomer) {
    if (!other) return false;
    const auto home = newcomer.GetPlacedBuilding(), his = other->GetPlacedBuilding();
    return !home || !his || home->controllerRoom() != his->controllerRoom() || home->GridID != his->GridID;
}

int PowerChange(const Alpaca& alpaca, const Building& showcase) {
    const auto room = BaseRoom::Of(showcase);
    const bool hasPlace = std::ranges::any_of(room->AlpacaSlots, [&](auto& slot) {
        return !slot->assignedDynamic() && slot->LevelDependency <= showcase.Level();
    });
    const auto self = engine::Cast<Alpaca>(Inventory::Instance().GetItemByID(alpaca.UniqueID));
    const Vec3 finger = DynamicManager::Instance ? DynamicManager::Instance->DragOriginPos : Vec3(0);
    const auto other = hasPlace ? nullptr : room->GetDependentAlpaca(finger, self);
    const bool leaves = other && other->GetPlacedBuilding() != alpaca.GetPlacedBuilding();
    return alpaca.GetTradingPower() - (leaves ? other->GetTradingPower() : 0);
}

}  // namespace

std::optional<Change> DragPreview::ChangeOf(const Shared<Character>& character, const Building& building) {
    const auto room = BaseRoom::Of(building);
    if (!room || !character) return std::nullopt;
    const auto alpaca = engine::Cast<Alpaca>(character);
    const auto worker = engine::Cast<Worker>(character);
    const auto& type = building.ItemTypeName();
    const auto isOneOf = [&](auto... types) { return ((type == types) || ...); };

    if (type == "BoothShowcase")
        return alpaca ? std::optional(ByAmount("Power", PowerChange(*alpaca, building))) : std::nullopt;
    if (!ProductsOf(type).empty())
        return worker ? std::optional(Change{"Wool", PercentOf("- ", Worker::CostReduceImprovement)}) : std::nullopt;
    if (isOneOf("Research", "DecorationWorkshop", "Spindle"))
        return worker ? std::optional(Change{"Time", PercentOf("+ ", Worker::ProduceImprovement)}) : std::nullopt;
    if (type == "ShearingRoom") {
        if (!alpaca) return std::nullopt;
        const auto other = room->GetDependentAlpaca(Vec3(0), alpaca);
        const int lost = HasToGo(other.get(), *alpaca) ? other->SkillLevel().Making(ResourceType::Wool) : 0;
        return ByAmount("Wool", alpaca->SkillLevel().Making(ResourceType::Wool) - lost);
    }
    const auto generator = room->object().Get<IGenerateable>();
    if (!generator || !worker) return std::nullopt;
    const auto made = Resource::Of(generator->GetGeneratedType())->type;
    if (auto& skills = worker->SkillLevel().SubProductionStat) skills->UpdateState();
    const auto other = room->GetDependentWorker(Vec3(0), worker);
    const auto perHour = [&](const Worker& somebody) {
        return engine::ToInt(generator->GetDynamicMultiplier() * 2 * 60 * float(somebody.SkillLevel().Making(made)));
    };
    return ByAmount(generator->GetGeneratedType(),
                    perHour(*worker) - (HasToGo(other.get(), *worker) ? perHour(*other) : 0));
}

// --- What one sees of it

/// They are few, and each sign asks in each frame.
static std::vector<Ref<DragPreview>> s_seen;

/// Who is lifted again while his picture still falls or waits for him is whole before he is copied.
static void EndOthersOf(const Shared<Character>& character, const DragPreview& present) {
    std::erase(s_seen, nullptr);
    for (const auto& other : s_seen)
        if (other.Get() != &present) other->EndFor(*character);
}

Ref<engine::Object> DragPreview::PictureOf(const engine::Object& figure) {
    for (const auto& one : s_seen)
        if (one && one->m_character && one->m_character->SpawnedMesh.Get() == &figure) return &one->object();
    return nullptr;
}

void DragPreview::EndFor(const Character& character) {
    if (m_character.get() != &character) return;
    m_gap.Fill();
    m_walker.Show();
    object().Destroy();
}

void DragPreview::InitPreview(const Shared<Character>& character) {
    constexpr int OverEverything = 2000;
    EndOthersOf(character, *this);
    s_seen.emplace_back(this);
    for (const auto& rig : character->SpawnedMesh->GetAllInChildren<engine::Rig>(true))
        engine::feel::Rest(rig->object());  // who is just turning round would stay as narrow as he is now
    auto& figure = character->SpawnedMesh->Copy(&*FigureSpawn);
    figure.SetPosition(Vec3(0));
    if (const auto model = figure.GetInChildren<CharacterModel>(true)) model->SetEnabled(false);
    for (const auto& picture : figure.GetAllInChildren<engine::Visual>(true)) {
        if (dynamic_cast<engine::Rig*>(picture.Get()))
            picture->Order = OverEverything;
        else
            picture->Visible = false;  // his shadow stays on the ground
    }
    Act("Carried", true);
    m_character = character;
    m_isCarried = true;
    m_gap.Cut(*character->SpawnedMesh);
    engine::TouchSounds::Play(Greeting::VoiceOf(*character));
    engine::feel::Squash(*FigureSpawn, -0.8f);  // stretched: he is heavy
    ChangePreview(true, nullptr, nullptr);
}

/// The object itself is where the finger wants him: rooms are chosen by it.
void DragPreview::Frame() {
    constexpr float Neck = 1.75f, Settles = 0.25f, LagAtFirst = 0.08f, Lag = 0.03f, Left = 0.37f;
    if (!m_isCarried) return;
    const float passed = engine::clock::Delta();
    const Vec3 wanted = object().WorldPosition();
    if (m_age == 0) m_hangsAt = wanted;
    m_age += passed;
    const Vec3 way = (wanted - m_hangsAt) * (1 - std::pow(Left, passed / (m_age < Settles ? LagAtFirst : Lag)));
    m_hangsAt += way;
    const float angle = m_swing.Swing(passed > 0 ? way.x / passed : 0, passed), turn = glm::radians(angle);
    FigureSpawn->SetRotationZ(angle);
    FigureSpawn->SetPosition(m_hangsAt - wanted + Neck * Vec3(std::sin(turn), 1 - std::cos(turn), 0));
}

void DragPreview::LetGo(std::optional<Vec3> place) {
    const auto figure = m_character ? m_character->SpawnedMesh : nullptr;
    StopAll();
    if (m_isCarried) TellGain();
    m_isCarried = false;
    ProductionIncreaseObject->SetActive(false);
    if (!figure) return object().Destroy();
    const bool isWelcome = place.has_value();
    FigureSpawn->SetRotationZ(0);
    FigureSpawn->SetPosition(Vec3(0));
    for (const auto& rig : FigureSpawn->GetAllInChildren<engine::Rig>(true)) rig->Tint = PossibleColor;
    Act("Carried", false);
    object().SetWorldPosition(place.value_or(figure->WorldPosition()));
    if (isWelcome) m_gap.Fill();
    if (isWelcome) m_walker.Hide(*figure);
    engine::feel::Land(object(), m_hangsAt, [self = Ref<DragPreview>(this), isWelcome] {
        if (!self) return;
        const Vec3 ground = self->object().WorldPosition();
        gestures::Dust(ground);
        engine::TouchSounds::Play("wood_2");
        if (!isWelcome || !self->m_character->SpawnedMesh) return self->object().Destroy();
        gestures::Notice(ground, self->m_character->SpawnedMesh.Get());
        self->BeGlad();
    });
}

void DragPreview::Act(const char* clip, bool on) {
    for (const auto& animator : FigureSpawn->GetAllInChildren<engine::Animator>(true)) animator->SetBool(clip, on);
}

/// So are those who live there.
void DragPreview::BeGlad() {
    constexpr float High = 0.35f, Again = 0.65f;
    StandAmongTheOthers();
    Act("IsHappy", true);
    engine::feel::Hop(*FigureSpawn, High);
    After(Again, [this] { engine::feel::Hop(*FigureSpawn, High); });
    if (ObjectPooler::instance) ObjectPooler::instance->SpawnFromPool("FX_Welcome", object().WorldPosition());
    if (const auto home = BaseRoom::Of(m_character->GetPlacedBuilding())) gestures::Rejoice(*home, Again / 2);
    Start(WaitForHim());
}

void DragPreview::StandAmongTheOthers() {
    const auto himself = m_character->SpawnedMesh->GetAllInChildren<engine::Rig>(true);
    const auto seen = FigureSpawn->GetAllInChildren<engine::Rig>(true);
    for (std::size_t i = 0; i < std::min(himself.size(), seen.size()); ++i) seen[i]->Order = himself[i]->Order;
}

engine::Routine DragPreview::WaitForHim() {
    constexpr float Near = 0.3f;
    constexpr double Glad = 1.3, Longest = 20;
    const double since = engine::clock::Now();
    const Vec3 ground = object().WorldPosition();
    co_await engine::Seconds(Glad);
    Act("IsHappy", false);
    co_await engine::Until([&] {
        const auto figure = m_character->SpawnedMesh;
        return !figure || glm::distance(engine::Vec2(figure->WorldPosition()), engine::Vec2(ground)) < Near ||
               engine::clock::Now() > since + Longest;
    });
    TurnToHisWork();
    object().Destroy();
}

/// He himself may look the other way already.
void DragPreview::TurnToHisWork() const {
    const auto himself = m_character->SpawnedMesh ? m_character->SpawnedMesh->GetInChildren<engine::Rig>() : nullptr;
    const auto seen = FigureSpawn->GetInChildren<engine::Rig>(true);
    if (himself && seen && himself->object().WorldMatrix()[0].x * seen->object().WorldMatrix()[0].x < 0)
        engine::feel::TurnRound(himself->object());
}

void DragPreview::ChangePreview(bool possible, const Shared<Character>& character,
                                const Shared<Building>& hoveredBuilding) {
    m_valueDiff = 0;
    for (const auto& figure : FigureSpawn->GetAllInChildren<engine::Rig>(true))
        figure->Tint = possible ? PossibleColor : NegativColor;
    StopAll();
    if (character && hoveredBuilding && hoveredBuilding->ItemTypeName() == "BoothShowcase" &&
        engine::Cast<Alpaca>(character)) {
        Start(UpdatePower(character, hoveredBuilding));
        return;
    }
    SetProductionState(hoveredBuilding ? ChangeOf(character, *hoveredBuilding) : std::nullopt);
}

/// On the stage it depends on whom he stands next to.
engine::Routine DragPreview::UpdatePower(Shared<Character> character, Shared<Building> showcase) {
    while (showcase->SpawnedMesh) {
        m_valueDiff = PowerChange(*engine::Cast<Alpaca>(character), *showcase);
        SetProductionState(ByAmount("Power", m_valueDiff));
        co_await engine::Seconds(0.1f);
    }
}

void DragPreview::SetProductionState(const std::optional<Change>& change) {
    ProductionIncreaseObject->SetActive(change.has_value());
    if (change && change != m_shown) {
        const auto& kind = change->itemTypeName;
        ProductionSprite->SetSprite(kind == "Power"  ? "stat-TradingPowerSummary"
                                    : kind == "Time" ? "sign-clock"
                                                     : ItemFactory::GetItemSprite(kind));
        ProductionText->SetText(change->productionText);
        ProductionText->SetColor(change->isPositiv ? IncreaseColor : DecreaseColor);
    }
    m_shown = change;
}

void DragPreview::Destroyed() {
    m_gap.Fill();
    m_walker.Show();
}

void DragPreview::TellGain() {
    if (m_valueDiff <= 0) return;
    Bus::TriggerEventGeneric(EventName::DisplayFloatingText,
                             {EventArgSpec(ProductionText->object().WorldPosition(),
                                           {.ID = 1, .valueString = "+" + std::to_string(m_valueDiff)})});
}

}  // namespace tundrel

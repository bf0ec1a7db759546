#include "farm/bubbles/pressable_button_submit_manager.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "core/unbiased_time.h"
#include "economy/resources.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_activity_manager.h"
#include "farm/bubbles/unhappy_symbol.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

namespace tundrel {

using engine::Ref, engine::Shared, engine::Vec3;

static const engine::KnownType<PressableButtonSubmitManager> known;

namespace {

/// Only the one that leads the group shows that something is ready.
void MarkReady(const Shared<Building>& leader, bool isReady) {
    const auto mark = [](const Shared<Building>& building, bool on) {
        const auto room = BaseRoom::Of(building);
        if (room && room->selectionBehaviour) room->selectionBehaviour->SetReadyEventState(on, *room);
    };
    if (!leader) return;
    for (const int id : std::vector(*leader->combinedRooms))
        mark(BaseGridSystem::Instance->getRoom(RoomId(id), leader->GetGridID()), false);
    mark(leader, isReady);
}

/// The picture of what waits there; none: no bubble.
std::string PictureOf(const Building& building, RoomProcess process) {
    using enum RoomProcess;
    static const std::map<std::string, std::string> Products{
        {"Knittery", "item-Socks"}, {"Stitchery", "item-Pillow"}, {"Tailor", "item-Coat"}};
    switch (process) {
        case Breeding:
            return "skill-Breeding";
        case RoomProcess::Building:
            return "farm-star";
        case Upgrade:
            return "icon-up";
        case Produce: {
            const auto product = Products.find(building.ItemTypeName());
            return product == Products.end() ? "icon-pack" : product->second;
        }
        case GenerateResources: {
            const auto room = building.SpawnedMesh ? building.SpawnedMesh->Get<IGenerateable>() : nullptr;
            return room ? ItemFactory::GetItemSprite(room->GetGeneratedType()) : "icon-pack";
        }
        case CraftingDeco:
            return "item-GenericStage";
        case CraftingSpindle:
            return "item-Yarn";
        default:
            return {};
    }
}

std::string PictureOf(DynamicProcess process) {
    using enum DynamicProcess;
    switch (process) {
        case GrowingUp:
            return "farm-star";
        case Exhausted:
            return "icon-moon";
        case Shearing:
            return "item-Wool";
        case TrainingCombat:
            return "skill-Trading";
        case TrainingBreeding:
            return "skill-Breeding";
        default:
            return "skill-Wool";
    }
}

bool IsEmote(const PressButtonUI& bubble) {
    return bubble.DynamicID != 0 && bubble.EventType == int(DynamicProcess::BaseEmote);
}

bool IsGrownAlpaca(const Item& somebody) {
    const auto alpaca = dynamic_cast<const Alpaca*>(&somebody);
    return alpaca && alpaca->isAdult();
}

/// 1: she looks to the left, and her tail is on the right.
float SideOfTail(const PressButtonUI& bubble) {
    const auto body = engine::Cast<ISpawnable>(bubble.spawnable)->GetSpawnedMesh();
    return !body || (body->Rotation() * Vec3(1, 0, 0)).x > 0 ? 1 : -1;
}

void PinToBack(PressButtonUI& bubble) {
    if (bubble.object().ChildCount() == 0) return;
    auto& face = bubble.object().Child(0);
    Vec3 place = face.Position();
    place.x = std::abs(place.x) * SideOfTail(bubble);
    face.SetPosition(place);
    bubble.ClickCollider->Center.x = place.x;
}

/// Its point stays where it is at full size.
void ScaleAround(Vec3 point, PressButtonUI& bubble, float scale) {
    bubble.object().SetScale({scale, scale, 1});
    bubble.object().Get<FollowObject>()->Offset = point * (1 - scale);
}

/// Beside the head and below the ceiling: the wood above it is for the times of those who live upstairs.
void HangThought(PressButtonUI& bubble, float scale) {
    constexpr float Height = 2.25f, BesideAlpaca = 0.6f, BesideHuman = 0.95f;
    const auto& thinker = *bubble.spawnable;
    const float side = dynamic_cast<const Worker*>(&thinker) ? BesideHuman
                       : IsGrownAlpaca(thinker)              ? BesideAlpaca * SideOfTail(bubble)
                                                             : 0;
    bubble.object().SetScale({scale, scale, 1});
    bubble.object().Get<FollowObject>()->Offset = Vec3(side, Height, 0) - bubble.ClickCollider->Center * scale;
}

void TakeAway(std::vector<Ref<PressButtonUI>>& bubbles, auto fits) {
    const auto found = std::ranges::find_if(bubbles, [&](auto& bubble) { return bubble && fits(*bubble); });
    if (found == bubbles.end()) return;
    (*found)->object().Destroy();
    bubbles.erase(found);
}

auto IsOf(UniqueId id) {
    return [id](const PressButtonUI& bubble) { return bubble.DynamicID == id; };
}
auto IsOf(GridId grid, RoomId room) {
    return [=](const PressButtonUI& bubble) { return bubble.GridID == grid && bubble.RoomID == room; };
}

}  // namespace

void PressableButtonSubmitManager::Created() {
    Instance = this;
    FarmSteps::Join(FarmStep::ResetAllButton, this, [this] { ResetAllButton(); });
}

// --- New ones

PressButtonUI* PressableButtonSubmitManager::AddOver(Bubbles& list, const engine::Object& prototype,
                                                     const Shared<Item>& item, Vec3 beside) {
    const auto spawnable = engine::Cast<ISpawnable>(item);
    const auto body = spawnable ? spawnable->GetSpawnedMesh() : nullptr;
    if (!body) return nullptr;
    auto& copy = prototype.Copy(&object());
    auto& bubble = *copy.Get<PressButtonUI>();
    auto& follower = *copy.Get<FollowObject>();
    bubble.spawnable = item;
    if (const auto building = engine::Cast<Building>(item)) {
        bubble.GridID = building->GetGridID();
        bubble.RoomID = building->GetRoomID();
        follower.StayOver(*body->Get<BaseRoom>(), beside);
    } else {
        bubble.DynamicID = item->UniqueID;
        follower.target = body;
        follower.UpdatePos();
    }
    copy.SetActive(m_isShown && !m_isBehindPaper);
    list.push_back(&bubble);
    return &bubble;
}

void PressableButtonSubmitManager::AddPressableToRoom(const Shared<Item>&, GridId grid, RoomId id, int EventType,
                                                      uint eventData, uint eventData2) {
    constexpr std::int64_t PerMillisecond = DateTime::PerSecond / 1000, MINROOMADDTIMEDELAYMILLISEC = 500;
    const auto grids = BaseGridSystem::Instance;
    if (!grids || grids->IsEditing()) return;
    const auto building = grids->getRoom(id, grid);
    const auto room = BaseRoom::Of(building);
    if (!room) return;
    const auto process = RoomProcess(EventType);
    if (HasAllreadySubmitButtonByRoom(grid, id)) {
        if (process == RoomProcess::GenerateResources) ShowFull(*building);
        return;
    }
    const auto sinceTap = UnbiasedTime::GetNetworkTime().Ticks - LastRemovedTick;
    if (sinceTap > -PerMillisecond && sinceTap / PerMillisecond <= MINROOMADDTIMEDELAYMILLISEC) return;
    const auto picture = PictureOf(*building, process);
    if (picture.empty()) return;

    constexpr Vec3 BelowTheHearts{0, -0.4f, 0}, BelowTheCeiling{0, 0.8f, 0};
    const Vec3 beside = process == RoomProcess::Breeding ? BelowTheHearts : BelowTheCeiling;
    auto& bubble = *AddOver(pressButtonUIs, engine::Template("farm/Bubble"), building, beside);
    bubble.SetPicture(picture);
    bubble.EventType = EventType;
    bubble.EventData = eventData;
    bubble.EventData2 = eventData2;
    if (process == RoomProcess::Building || process == RoomProcess::Upgrade)  // a whole room is to be unwrapped
        bubble.object().SetScale(Vec3(1.4f));
    if (process == RoomProcess::GenerateResources) {
        bubble.Priority = 2;
        ShowFull(*building);
    }
    MarkReady(building, true);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void PressableButtonSubmitManager::ShowFull(const Building& generator) {
    const auto room = generator.SpawnedMesh->Get<IGenerateable>();
    if (!room) return;
    const auto& made = *Resource::Of(room->GetGeneratedType());
    const bool isFull = made.Held() >= made.Limit();
    for (const auto& bubble : pressButtonUIs)
        if (IsOf(generator.GetGridID(), generator.GetRoomID())(*bubble) && bubble->IsFull != isFull)
            bubble->SetFull(isFull);
}

void PressableButtonSubmitManager::AddDynamicPressable(UniqueId id, int EventType, uint eventData, uint eventData2) {
    if (HasAllreadySubmitButton(id)) {
        if (EventType == int(DynamicProcess::Shearing))
            for (const auto& bubble : pressButtonUIs)
                if (bubble->DynamicID == id) bubble->EventData = eventData;
        return;
    }
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(id));
    if (!character || !character->SpawnedMesh) return;
    const bool isEmote = EventType == int(DynamicProcess::BaseEmote);
    const char* form = isEmote ? "farm/Emote" : IsGrownAlpaca(*character) ? "farm/BackPin" : "farm/CreatureBubble";
    auto& bubble = *AddOver(pressButtonUIs, engine::Template(form), character);
    bubble.EventType = EventType;
    bubble.EventData = eventData;
    bubble.EventData2 = eventData2;
    if (const auto symbol = bubble.object().Get<UnhappySymbol>()) {
        const auto& wishes =
            engine::Cast<Worker>(character) ? symbol->UnhappyHumanSprites : symbol->UnhappyAlpacaSprites;
        if (!wishes.empty()) bubble.SetPicture(wishes[std::size_t(engine::random::Range(0, int(wishes.size())))]);
    } else {
        bubble.SetPicture(PictureOf(DynamicProcess(EventType)));
    }
    Bus::TriggerEvent(EventName::UpdateUI);
}

void PressableButtonSubmitManager::AddActivityPressable(const engine::Object& prototype, const Shared<Item>& item,
                                                        int EventType) {
    auto* bubble = AddOver(pressButtonAcitvity, prototype, item);
    if (!bubble) return;
    bubble->EventType = EventType;
    Bus::TriggerEvent(EventName::UpdateUI);
}

void PressableButtonSubmitManager::AddStoryPressable(const engine::Object& prototype, const Shared<Item>& item) {
    auto* bubble = AddOver(pressButtonStory, prototype, item);
    if (!bubble) return;
    bubble->DynamicID = item->UniqueID;  // of a room, too
    Bus::TriggerEvent(EventName::UpdateUI);
}

// --- As long as they are there

float PressableButtonSubmitManager::EmoteScale(float cameraZ) {
    constexpr float MIN_BUTTON_SCALE = 0.2f, MAX_BUTTON_SCALE = 0.4f, Near = 4, Far = 16;
    return std::lerp(MIN_BUTTON_SCALE, MAX_BUTTON_SCALE, std::clamp(-cameraZ, Near, Far) / Far);
}

float PressableButtonSubmitManager::NearScale(float cameraZ, float nearest) {
    return std::clamp(-cameraZ / nearest, 0.2f, 1.0f);
}

void PressableButtonSubmitManager::Frame() {
    constexpr float Point = 0.26f;  // of the pins, which shrink towards it
    const auto camera = engine::Camera::Main();
    if (!camera) return;
    const float z = camera->object().WorldPosition().z;
    for (const auto& bubble : pressButtonUIs)
        if (IsEmote(*bubble) && bubble->spawnable) {
            HangThought(*bubble, EmoteScale(z) * NearScale(z, 4));
        } else if (bubble->spawnable && IsGrownAlpaca(*bubble->spawnable)) {
            PinToBack(*bubble);
            ScaleAround({bubble->ClickCollider->Center.x, Point, 0}, *bubble, NearScale(z, 5));
        }
}

bool PressableButtonSubmitManager::HasAllreadySubmitButton(UniqueId id) const {
    return std::ranges::any_of(pressButtonUIs, [fits = IsOf(id)](auto& bubble) { return fits(*bubble); });
}

bool PressableButtonSubmitManager::HasAllreadySubmitButtonByRoom(GridId grid, RoomId room) const {
    return std::ranges::any_of(pressButtonUIs, [fits = IsOf(grid, room)](auto& bubble) { return fits(*bubble); });
}

void PressableButtonSubmitManager::SetShown(bool on) {
    m_isShown = on;
    for (const auto* bubbles : {&pressButtonUIs, &pressButtonAcitvity, &pressButtonStory})
        for (const auto& bubble : *bubbles) bubble->object().SetActive(on && !m_isBehindPaper);
}

void PressableButtonSubmitManager::HideBehindPaper(bool on) {
    m_isBehindPaper = on;
    SetShown(m_isShown);
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (const auto room = BaseRoom::Of(building); room && room->selectionBehaviour)
            room->selectionBehaviour->HideReady(on);
}

// --- And gone

void PressableButtonSubmitManager::RemoveDynamicSubmitButton(UniqueId id) { TakeAway(pressButtonUIs, IsOf(id)); }

void PressableButtonSubmitManager::RemoveRoomSubmitButton(GridId grid, RoomId room) {
    if (!HasAllreadySubmitButtonByRoom(grid, room)) return;
    if (BaseGridSystem::Instance) MarkReady(BaseGridSystem::Instance->getRoom(room, grid), false);
    TakeAway(pressButtonUIs, IsOf(grid, room));
}

void PressableButtonSubmitManager::RemoveDynamicAcitvityButton(UniqueId id, bool ResetActivity) {
    RemoveActivity(IsOf(id), ResetActivity);
}

void PressableButtonSubmitManager::RemoveRoomAcitvityButton(GridId grid, RoomId room, bool ResetActivity) {
    RemoveActivity(IsOf(grid, room), ResetActivity);
}

void PressableButtonSubmitManager::RemoveActivity(const std::function<bool(const PressButtonUI&)>& fits, bool reset) {
    TakeAway(pressButtonAcitvity, [&](PressButtonUI& bubble) {
        const bool isMeant = fits(bubble);
        if (isMeant && reset) FarmActivityManager::Instance->ResetActivity(*bubble.spawnable, bubble.EventType);
        return isMeant;
    });
}

void PressableButtonSubmitManager::RemoveStoryButton(UniqueId id) { TakeAway(pressButtonStory, IsOf(id)); }

void PressableButtonSubmitManager::ResetAllButton() {
    for (const auto& bubble : std::exchange(pressButtonUIs, {})) bubble->object().Destroy();
    while (!pressButtonAcitvity.empty()) RemoveActivity([](auto&) { return true; }, true);
}

}  // namespace tundrel

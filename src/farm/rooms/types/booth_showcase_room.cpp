/*
 * Shows the booth of the player in its room and tells how many places that room has open. Once the
 * room is set up it listens for SpawnBooth and, if there is a booth already, sends that event
 * itself, so first showing and later changes both run through InitBooth to ShowBooth. ShowBooth
 * needs no room and can fill any set of pictures.
 */
#include "farm/rooms/types/booth_showcase_room.h"

#include "engine/scene/type.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "scenes/item_factory.h"

namespace tundrel {

static const engine::KnownType<BoothShowcaseRoom> known;

// Counts places by level, taken or not: at level 2, dependencies of 0, 2 and 3 give 2. Without a
// showcase room the answer is 0.
static int OpenSlots(std::vector<engine::Ref<RoomSlot>> BaseRoom::* slots) {
    const auto showcase = Booth::GetShowcase();
    const auto room = BaseRoom::Of(showcase);
    if (!room) return 0;
    return int(
        std::ranges::count_if((*room).*slots, [&](auto& slot) { return slot->LevelDependency <= showcase->Level(); }));
}

int Booth::GetMaxAlpacaSlots() { return OpenSlots(&BaseRoom::AlpacaSlots); }
int Booth::GetMaxWorkerSlots() { return OpenSlots(&BaseRoom::workerSlots); }

void BoothShowcaseRoom::SetGridAndID(::tundrel::GridId grid, RoomId room,
                                     const engine::Shared<Building>& buildingData) {
    UseableRoom::SetGridAndID(grid, room, buildingData);
    // In the editor's hands the room never starts to listen, so it isn't filled with the player's
    // booth.
    if (buildingData->Owner() == InventoryOwner::Editor) return;
    // Listening has to start before the event is sent below, or this room would miss its own first
    // booth.
    Bus::StartListeningGeneric(EventName::SpawnBooth, this, &BoothShowcaseRoom::InitBooth);
    if (Inventory::Instance().OwnBooth())
        Bus::TriggerEventGeneric(EventName::SpawnBooth, {EventArgSpec(BoothTable::OfPlayer())});
}

void BoothShowcaseRoom::InitBooth(const EventArgs& args) {
    const auto& table = args.Value<engine::Shared<BoothTable>>(0);
    // Other owners' tables may come by the same event and are passed over.
    if (!table || !table->Booth || table->InventoryOwner != InventoryOwner::Me) return;
    ShowBooth(*table->Booth, {m_booth, m_stage, m_addon, m_miniAddon});
}

/// How far a picture's solid part reaches below its pivot.
static float FeetOf(const engine::SpriteRenderer& picture) {
    // With the pivot at 0.5, 400 pixels of height, 20 of air and scale 1 this is (200 - 20) / 100
    // = 1.8 units.
    const auto& sprite = picture.GetSprite();
    return sprite ? (sprite->pivot.y * sprite->pixels.size.y - sprite->air.y) / sprite->scale / 100 : 0;
}

/// What lies in its slots hides what stands there otherwise.
void BoothShowcaseRoom::ShowBooth(const Booth& booth, const BoothPictures& pictures) {
    const std::pair<SlotPosition, engine::Ref<engine::SpriteRenderer>> places[] = {
        {SlotPosition::Booth, pictures.booth},
        {SlotPosition::Stage, pictures.stage},
        {SlotPosition::Addon, pictures.addon},
        {SlotPosition::MiniAddon, pictures.miniAddon}};
    for (const auto& [position, picture] : places) {
        if (!picture) continue;
        engine::Shared<DecorationItem> item;
        // The first item found for a position wins.
        for (const auto& slot : booth.Equipment().EquipSlots)
            if (slot.slotPosition == position && !item) item = Inventory::Instance().GetDecoItem(slot.DynID);
        const bool isBareBooth = !item && position == SlotPosition::Booth;
        if (item) picture->SetSprite(ItemFactory::GetItemSprite(item->ItemTypeName()));
        if (isBareBooth) picture->SetSprite("booth-bare");
        const float scale = isBareBooth ? 1 : position == SlotPosition::Booth ? 3.4f : 1.8f;
        picture->object().SetScale(engine::Vec3(scale));
        // Comes after the new sprite and scale, since both decide how far the feet reach. Feet of
        // 1.8 at scale 1 put the pivot at 2.07, so the solid part stands on 0.27.
        if (position == SlotPosition::Booth) {
            constexpr float Floor = 0.27f;
            const auto place = picture->object().Position();
            picture->object().SetPosition({place.x, Floor + scale * FeetOf(*picture), place.z});
        }
        // An empty booth slot still shows the bare booth; the other pictures vanish without an
        // item.
        picture->object().SetActive(item || isBareBooth);
    }
}

uint BoothShowcaseRoom::GetUniqueBoothID() const {
    const auto booth = Inventory::Instance().OwnBooth();
    if (!booth) return 0;
    const auto& slots = booth->Equipment().EquipSlots;
    // The first equipment slot counts as the skin, whatever its position says; a DynID of 0 means
    // it is empty.
    return !slots.empty() && slots.front().DynID != 0 ? slots.front().DynID : booth->UniqueID;
}

}  // namespace tundrel

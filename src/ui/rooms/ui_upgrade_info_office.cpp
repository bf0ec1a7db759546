#include "ui/rooms/ui_upgrade_info_office.h"

#include <algorithm>
#include <utility>

#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "ui/rooms/room_picture.h"

namespace tundrel {

static const engine::KnownType<UI_OfficeLvLUnlockCard> card;
static const engine::KnownType<UI_UpgradeInfoOffice> cards;

std::string PictureOfNews(const std::string& key) {
    constexpr std::pair<const char*, const char*> features[] = {{"BaseEditing", "icon-build"},
                                                                {"BaseSkinning", "icon-sun"},
                                                                {"SalvagingItem", "icon-recycle"},
                                                                {"NewAlpacaSlot", "item-Alpaca"},
                                                                {"NewHumanSlot", "item-Worker"}};
    for (const auto& [feature, picture] : features)
        if (key == feature) return picture;
    return ItemFactory::GetItemSprite(key);
}

uint HighestRoomLevel(uint office, const std::string& room) {
    uint level = 1;
    while (level < GamedataHandler::MaxBuildingLevel(room) &&
           GamedataHandler::GetBuildingInfoData(room, level + 1).RequiredHQLevel <= office)
        ++level;
    return level;
}

void UI_OfficeLvLUnlockCard::InitCard(const std::string& type, const std::string&, const std::string& Item) {
    const bool isRoom = type == NewBuildingType || type == NewUpgradeType;
    m_star->SetActive(type == NewUpgradeType);
    if (!isRoom && type != NewFeatureType) return;
    itemText->SetText(isRoom ? LocaHelper::GetRoomName(Item) : LocaHelper::GetItemName(Item));
    const bool hasRoom = isRoom && engine::sprites::Find("room-" + Item);
    m_window->object().SetActive(hasRoom);
    ItemImage->SetSprite(hasRoom ? "" : PictureOfNews(Item));
    if (hasRoom) {  // as much as there is place for, from its floor up
        constexpr float Usual = 500;
        ShowRoom(Item, m_window->Width() / std::max(Usual, RoomWidth(Item)), *m_room, *m_things);
    }
    if (type == NewUpgradeType)
        m_level->SetText(std::to_string(HighestRoomLevel(uint(Inventory::Instance().GetHQLevel()) + 1, Item)));
}

void UI_UpgradeInfoOffice::SetInfo() {
    clearSpawnedCards();
    for (const auto& [type, subType, key] : GamedataHandler::GetUnlockFeature(Inventory::Instance().GetHQLevel() + 1)) {
        engine::Object& copy = UnlockCardTemplate->object().Copy(m_contentAnchor.Get());
        copy.SetActive(true);
        copy.Get<UI_OfficeLvLUnlockCard>()->InitCard(type, subType, key);
        m_spawnedoUnlockCards.push_back(&copy);
    }
}

void UI_UpgradeInfoOffice::clearSpawnedCards() {
    for (const auto& spawned : m_spawnedoUnlockCards)
        if (spawned) spawned->Destroy();
    m_spawnedoUnlockCards.clear();
}

}  // namespace tundrel

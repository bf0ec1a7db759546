#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A room's sign; features are no things: signs stand for them.
std::string PictureOfNews(const std::string& key);
/// The highest level that a room may have with such an office.
uint HighestRoomLevel(uint office, const std::string& room);

/// Something that the next office level opens.
class UI_OfficeLvLUnlockCard : public engine::Component {
public:
    static constexpr const char *NewBuildingType = "NEW Building", *NewUpgradeType = "NEW Upgrade",
                                *NewFeatureType = "NEW Feature";

    void InitCard(const std::string& type, const std::string& subType, const std::string& Item);

private:
    engine::Ref<engine::Text> itemText, m_level;
    engine::Ref<engine::Image> ItemImage, m_room, m_things;
    engine::Ref<engine::Rect> m_window;
    engine::Ref<engine::Object> m_star;
    BOOST_DESCRIBE_CLASS(UI_OfficeLvLUnlockCard, (engine::Component), (), (),
                         (itemText, m_level, ItemImage, m_room, m_things, m_window, m_star))
};

/// All that the next office level opens, as cards.
class UI_UpgradeInfoOffice : public engine::Component {
public:
    void SetInfo();
    void clearSpawnedCards();
    const std::vector<engine::Ref<engine::Object>>& Cards() const { return m_spawnedoUnlockCards; }

private:
    std::vector<engine::Ref<engine::Object>> m_spawnedoUnlockCards;
    engine::Ref<engine::Object> m_contentAnchor;
    engine::Ref<UI_OfficeLvLUnlockCard> UnlockCardTemplate;
    BOOST_DESCRIBE_CLASS(UI_UpgradeInfoOffice, (engine::Component), (), (), (m_contentAnchor, UnlockCardTemplate))
};

}  // namespace tundrel

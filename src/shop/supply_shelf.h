#pragma once

#include "data/enums.h"
#include "engine/scene/object.h"

namespace engine {
class Button;
class Image;
class ProgressBar;
class Text;
}  // namespace engine

namespace tundrel {

class StorageShelf;

/// How much there is of one supply, and what filling it up takes; when it is full there is nothing to have.
class SupplyCard : public engine::Component {
public:
    bool IsOpen() const { return m_isOpen; }
    void SetOpen(bool on);  ///< closed it shows its boards and nothing else
    float Share() const;    ///< of what fits in
    void OnLook(std::function<void()> call);

private:
    void Created() override;
    void Shown() override { Refresh(); }
    void Refresh();

    ResourceType resourceType = ResourceType::AlpacaCoin;
    bool m_isOpen = true;
    engine::Ref<engine::ProgressBar> m_bar;
    engine::Ref<engine::Image> m_filling, m_tag;
    engine::Ref<engine::Text> m_name;
    engine::Ref<StorageShelf> m_shelf;
    engine::Ref<engine::Object> m_picture, m_full, m_offers;
    engine::Ref<engine::Button> m_look;
    BOOST_DESCRIBE_CLASS(SupplyCard, (engine::Component), (), (),
                         (resourceType, m_bar, m_filling, m_shelf, m_picture, m_full, m_offers, m_tag, m_name, m_look))
};

/// The supplies side by side. Two have room for all that can be done with them. Of more, one is looked at, at first the
/// emptiest, and the others stand back.
class SupplyShelf : public engine::Component {
public:
    void Look(const SupplyCard& card);

private:
    void Created() override;
    void Hidden() override { m_looked = {}; }
    void LateFrame() override;
    void Share(bool atOnce);
    std::vector<engine::Ref<SupplyCard>> Cards() const;

    engine::Ref<const SupplyCard> m_looked;
    std::size_t m_count = 0;
    BOOST_DESCRIBE_CLASS(SupplyShelf, (engine::Component), (), (), ())
};

}  // namespace tundrel

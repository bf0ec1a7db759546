#pragma once

#include <memory>
#include <vector>

#include "engine/ui/image.h"
#include "trading/match/customer_behaviour.h"

namespace tundrel {

/// The hoop round whoever is being won over: each side climbs its half. Who reaches the heart on top first has won.
class CustomerAttractionBarBehavior : public engine::Component {
public:
    void initBarSetup(std::shared_ptr<CustomerBehaviour> customer, bool isEndless);
    void decideForSide(CustomerBehaviour::DecidedSide side);

    static constexpr float BAR_FILL_SPEED = 1.5f, ENDLESS_HEALTH_MAX = 0.87f, DEFAULT_HEALTH_MAX = 0.43f;

private:
    void LateFrame() override;
    void Follow();

    std::shared_ptr<CustomerBehaviour> m_currentCustomer;
    bool m_isEndless = false;
    engine::Ref<engine::Image> m_playerHealthImg, m_EnemyHealthImg, m_EmojiImg;

    BOOST_DESCRIBE_CLASS(CustomerAttractionBarBehavior, (engine::Component), (), (),
                         (m_playerHealthImg, m_EnemyHealthImg, m_EmojiImg))
};

/// Two hoops take turns: the next guest has one while the last one still shows who has won.
class AttractionBars : public engine::Component {
private:
    void Frame() override;

    std::shared_ptr<CustomerBehaviour> m_guest;
    std::size_t m_turn = 0;
    std::vector<engine::Ref<CustomerAttractionBarBehavior>> m_bars;

    BOOST_DESCRIBE_CLASS(AttractionBars, (engine::Component), (), (), (m_bars))
};

}  // namespace tundrel

#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

/// Eight pages, one tab each, under the purse of the farm.
class Gallery : public engine::Component {
public:
    bool Pay(int coins);  ///< false when there are not enough
    void Earn(int coins);
    void ShowPurse();  ///< under dark paper with a hole, until somebody taps it

    static void WobbleWhenTapped(engine::Object& frame);  ///< the thing in it

private:
    void Created() override;
    void ShowCoins(int coins);

    int m_coins = 12480;
    int m_shownCoins = 12480;  // counts up or down to the others
    engine::Tween m_counting;
    engine::Ref<engine::Object> m_tabs, m_pages;
    engine::Ref<engine::Text> m_purse;  // "Coins/Amount"
    engine::Ref<engine::Image> m_shade;

    BOOST_DESCRIBE_CLASS(Gallery, (engine::Component), (), (), (m_tabs, m_pages, m_purse, m_shade))
};

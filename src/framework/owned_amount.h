#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

/// How much the player owns of what a panel takes: `<use template="kit/cost"> <OwnedAmount type="Wood"/> ...`. What he
/// can't have yet is not shown.
class OwnedAmount : public engine::Component {
public:
    void Expect(int coming);  ///< it is on its way here, and only counted when ...
    void Arrive();

private:
    void Created() override;
    void Shown() override { Refresh(); }
    void Hidden() override;
    void Refresh();

    std::string m_type;
    engine::Ref<engine::Text> m_amount;
    int m_coming = 0;
    BOOST_DESCRIBE_CLASS(OwnedAmount, (engine::Component), (), (), (m_type, m_amount))
};

}  // namespace tundrel

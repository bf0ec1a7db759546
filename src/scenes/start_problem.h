#pragma once

#include <string>

#include "engine/scene/component.h"

namespace engine {
class Text;
}

namespace tundrel {

/// Stands where the farm would be when it can't be opened, and says why. Nothing is written meanwhile.
class StartProblem : public engine::Component {
public:
    /// Claims the player's home and looks whether his farm can be read. The name of the message that says what is
    /// wrong, such as "FarmIsOpen"; none when all is well.
    static std::string Find();
    static inline std::string Message = "FarmIsUnreadable";  ///< the one to show

    void Leave();

private:
    void Created() override;

    engine::Ref<engine::Text> m_title, m_words;

    BOOST_DESCRIBE_CLASS(StartProblem, (engine::Component), (), (), (m_title, m_words))
};

}  // namespace tundrel

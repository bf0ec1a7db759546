#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// The present of the day and special offers are shown when the player comes to his farm, and again when he comes back
/// to it after hours.
class WelcomeBack : public engine::Component {
public:
    static bool BeginFarm();  ///< false when there is nothing to show

private:
    void Frame() override;
    BOOST_DESCRIBE_CLASS(WelcomeBack, (engine::Component), (), (), ())
};

}  // namespace tundrel

#pragma once

#include <functional>

#include "data/enums.h"
#include "engine/scene/component.h"

namespace tundrel {

/// The running trading match; there is none on the farm.
class Trading : public engine::Component {
public:
    static engine::Ref<Trading> Instance;

    /// Ends the match with what has been reached so far; the match itself sets this.
    std::function<void()> OnFinishInistantTrade;
    void FinishInistantTrade() const {
        if (OnFinishInistantTrade) OnFinishInistantTrade();
    }

    StatType BostetTrend = StatType::None;  // counts double in an endless match

private:
    void Created() override { Instance = this; }
};

}  // namespace tundrel

#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "items/interfaces.h"

namespace tundrel {

/// Who stands nearer to the camera is drawn over those behind him. Outside the farm characters order themselves.
///
/// The nearest character has the order -200, the next ones at least 50 less each. Their shadows on the ground have the
/// order BehindCharacters; rooms and all else behind them need lower ones.
class DraworderManager : public engine::Component {
public:
    static inline engine::Ref<DraworderManager> Instance;
    static constexpr int BehindCharacters = -20000;

    struct SortedElement {
        engine::Shared<IMoveable> moveable;
        engine::Shared<ISpawnable> spawnable;  // the same character: it has the view
        int depth = 0;                         // in thousandths of a unit, as of this frame

        int CompareTo(const SortedElement* other) const;  ///< -1, 0 or 1; without another it is 1
    };
    std::vector<SortedElement> moveables;

    void RegisterMoveable(const engine::Shared<IMoveable>& moveable);
    void DeregisterMoveable(const engine::Shared<IMoveable>& moveable);

private:
    void Created() override { Instance = this; }
    void LateFrame() override;
};

}  // namespace tundrel

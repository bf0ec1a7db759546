#include "farm/characters/drawn_elements.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<SpriteOrderOffset> known;

void DrawnElements::Collect(const engine::Object& root, const std::vector<engine::Ref<engine::Visual>>& shadows,
                            int offset) {
    if (!m_elements.empty()) return;
    for (const auto& visual : root.GetAllInChildren<engine::Visual>(true)) {
        visual->Order += offset;
        if (std::ranges::find(shadows, visual) != shadows.end()) continue;
        const auto own = visual->object().Get<SpriteOrderOffset>();
        m_elements.push_back({visual, visual->Order, own ? own->Offset : 0});
    }
}

void DrawnElements::SetOrder(int& counter) {
    const int base = counter + Behind;
    for (const auto& element : m_elements) {
        --counter;
        if (element.visual) element.visual->Order = base + element.authored + element.offset;
    }
}

void DrawnElements::SetOrderByDepth(float z, float stepsPerUnit) {
    for (const auto& element : m_elements)
        if (element.visual)
            element.visual->Order = engine::ToInt(element.authored - stepsPerUnit * z) + Behind + element.offset;
}

}  // namespace tundrel

#include "farm/input/edit_press.h"

#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/ui/rect.h"

namespace tundrel {

static const engine::KnownType<EditPress> known;

void EditPress::Show(float held) {
    constexpr engine::Vec2 AboveTheFinger(0, 95);
    m_ring->SetActive(held > 0);
    if (held <= 0) return;
    m_held->SetFillAmount(held);
    if (const auto place = object().Get<engine::Rect>()->FromScreen(engine::input::GetPointer().position))
        m_ring->SetPosition(engine::Vec3(*place + AboveTheFinger, 0));
}

}  // namespace tundrel

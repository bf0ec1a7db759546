#include "engine/ui/afterimage.h"

#include "engine/render/device.h"
#include "engine/render/render_texture.h"
#include "engine/ui/element_walk.h"
#include "engine/ui/image.h"

namespace engine {

Ref<Rect> ui::TakeAfterimage(const Rect& element) {
    const Canvas* canvas = element.GetCanvas();
    if (!device::IsShown() || !canvas || !canvas->IsOverlay()) return nullptr;
    ElementWalk walk;
    walk.Read(element);
    Vec2 low = ScreenSize(), high(0);
    for (const auto& item : walk.items)
        for (const Vec2 corner : {item.area.min, item.area.max()}) {
            const Vec2 at(item.graphic->object().WorldMatrix() * Vec4(corner, 0, 1));
            low = glm::min(low, at), high = glm::max(high, at);
        }
    low = glm::floor(glm::max(low, Vec2(0))), high = glm::ceil(glm::min(high, ScreenSize()));
    const Vec2 size = high - low;
    if (size.x < 1 || size.y < 1) return nullptr;

    const auto picture = RenderTexture::GetLarge(int(size.x), int(size.y));
    picture->Paint(low, [&](DrawList& list) { walk.Draw(list); });
    Object& object = Object::Make("Afterimage", &canvas->object());
    auto& place = object.Add<Rect>();
    const float scale = canvas->Scale();
    place.SetAnchor(Vec2(0));
    place.SetPosition((low + size / 2.f) / scale);
    place.SetSize(size / scale);
    auto& shown = object.Add<RawImage>();
    shown.TakesPresses = false;
    shown.SetTexture(picture);
    return &place;
}

}  // namespace engine

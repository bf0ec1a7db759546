#include "engine/scene/tween.h"
#include "engine/ui/graphic.h"

namespace engine {

Tween Tween::Move(Rect& element, Vec2 to, float seconds) {
    return Of(element, &Rect::Position, &Rect::SetPosition, to, seconds);
}
Tween Tween::Resize(Rect& element, Vec2 to, float seconds) {
    return Of(element, &Rect::Size, &Rect::SetSize, to, seconds);
}
Tween Tween::Tint(Graphic& element, const Color& to, float seconds) {
    return Of(element, &Graphic::GetColor, &Graphic::SetColor, to, seconds);
}
Tween Tween::Fade(Graphic& element, float alpha, float seconds) {
    return Of(element, &Graphic::Alpha, &Graphic::SetAlpha, alpha, seconds);
}

}  // namespace engine

#include "framework/sheet_foot.h"

#include "engine/ui/rect.h"

namespace tundrel {

void GiveFootTo(engine::Rect& content, bool on) {
    constexpr float Awning = 101, Foot = 148, Edge = 24;
    const float below = on ? Edge : Foot;
    content.SetSize({content.Width(), content.ParentRect()->Height() - Awning - below});
    content.SetPosition({content.Position().x, (below - Awning) / 2});
}

}  // namespace tundrel

#include "ui/rooms/room_title.h"

#include <algorithm>

#include "engine/ui/layout.h"

namespace tundrel {

using namespace engine;

void ShowRoomTitle(Text& title, const std::string& name, Rect& stars) {
    constexpr float Middle = -344, Widest = 428, Gap = 12;  // seen from the sheet's right edge
    title.SetText(name);
    const float starsWidth = ui::PreferredSize(stars).x;
    const float width = std::min(title.PreferredSize().x + 4, Widest - Gap - starsWidth);
    const float left = Middle - (width + Gap + starsWidth) / 2;
    Rect& place = *title.object().Get<Rect>();
    place.SetWidth(width);
    place.SetPosition({left + width * place.Pivot().x, place.Position().y});
    stars.SetPosition({left + width + Gap, stars.Position().y});
}

}  // namespace tundrel

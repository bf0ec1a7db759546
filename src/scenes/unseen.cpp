/*
 * Switches off those visuals of a figure that were visible and remembers only them, so Show leaves
 * alone whatever was hidden before.
 */
#include "scenes/unseen.h"

#include <utility>

namespace tundrel {

void Unseen::Hide(const engine::Object& figure) {
    Show();
    for (const auto& picture : figure.GetAllInChildren<engine::Visual>(true))
        if (std::exchange(picture->Visible, false)) m_pictures.push_back(picture);
}

void Unseen::Show() {
    for (const auto& picture : std::exchange(m_pictures, {}))
        if (picture) picture->Visible = true;
}

}  // namespace tundrel

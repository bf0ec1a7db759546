#include "engine/render/visual.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/render/painter.h"

namespace engine {

Visual::Visual() { Painter::Visuals().push_back(this); }

Visual::~Visual() {
    auto& visuals = Painter::Visuals();
    // The youngest mostly go first. A gap keeps the order of the others; the next frame closes it.
    auto found = std::find(visuals.rbegin(), visuals.rend(), this);
    *found = nullptr;
}

void Visual::NoteSeen() { m_seenIn = clock::Frame(); }

bool Visual::WasSeen() const {
    if (!Painter::HasLooked()) Painter::Look();
    return m_seenIn >= clock::Frame() - 1;
}

}  // namespace engine

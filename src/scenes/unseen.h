#pragma once

#include <vector>

#include "engine/render/visual.h"
#include "engine/scene/object.h"

namespace tundrel {

/// Who isn't seen for a while, with his shadow: a picture of him stands somewhere else.
class Unseen {
public:
    Unseen() = default;
    explicit Unseen(const engine::Object& figure) { Hide(figure); }
    Unseen(Unseen&&) = default;
    Unseen& operator=(Unseen&&) = delete;
    ~Unseen() { Show(); }

    void Hide(const engine::Object& figure);
    void Show();

private:
    std::vector<engine::Ref<engine::Visual>> m_pictures;
};

}  // namespace tundrel

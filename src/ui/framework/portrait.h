#pragma once

#include "engine/ui/image.h"

namespace tundrel {

/// A face in a round frame: its upper half may look out, the lower one is as round as the frame.
class Portrait : public engine::RawImage {
public:
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    engine::MaterialRef m_cut;

    BOOST_DESCRIBE_CLASS(Portrait, (engine::RawImage), (), (), ())
};

}  // namespace tundrel

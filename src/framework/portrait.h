#pragma once

#include "engine/ui/image.h"

namespace tundrel {

/// A head in a ring, whose inner side its rectangle is: ears, hair and hats look out above.
class Portrait : public engine::RawImage {
public:
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    engine::MaterialRef m_cut;

    BOOST_DESCRIBE_CLASS(Portrait, (engine::RawImage), (), (), ())
};

}  // namespace tundrel

#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"

namespace tundrel {

/// A patch on an outfit. It falls askew onto its place, a needle runs round it, a snip, and it sits.
class SewnPatch : public engine::Component {
public:
    static constexpr float Seconds = 1;

    void Show(bool on);  ///< at once; whatever moves is finished
    void Sew();

private:
    void Hidden() override { m_sewing.Kill(); }
    float Seam() const { return m_seam->FillAmount(); }
    void SetSeam(float share);

    engine::Tween m_sewing;
    engine::Ref<engine::Image> m_seam;
    engine::Ref<engine::Object> m_needle, m_scissors, m_glint;

    BOOST_DESCRIBE_CLASS(SewnPatch, (engine::Component), (), (), (m_seam, m_needle, m_scissors, m_glint))
};

}  // namespace tundrel

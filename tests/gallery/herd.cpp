#include <vector>

#include "engine/scene/animator.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "stage.h"

using namespace engine;

namespace {

constexpr std::array<std::uint32_t, 8> Wool = {0xF8D077, 0xF5B3A6, 0xC48A58, 0xC5B0DA,
                                               0xFAE4C3, 0xA3CDE3, 0xEC7760, 0xF2AE3D};

/// What a figure can do, and what its coat can look like.
class GalleryHerd : public Component {
    void Created() override {
        auto& stage = *object().GetInChildren<GalleryStage>();
        m_herd = {&stage.Add(Looks[5], -4.65f), &stage.Add(Looks[2], -1.6f), &stage.Add(Looks[4], 1.45f),
                  &stage.Add(Looks[3], 4.6f, "baby")};
        for (const char* state : {"Idle", "Walk", "Run", "IsEating", "IsSleeping", "Salto"})
            object().Find(state)->Get<Button>()->OnClick.Add(*this, [this, state] { Play(state); });
        m_dye->OnClick.Add(*this, [this] { Dye(); });
        Dye();
    }

    void Play(const std::string& state) {
        for (const auto& alpaca : m_herd) {
            auto& animator = *alpaca->object().Get<Animator>();
            animator.SetFloat("Speed", state == "Walk" ? 1.0f : state == "Run" ? 2.0f : 0.0f);
            for (const char* pose : {"IsEating", "IsSleeping"}) animator.SetBool(pose, state == pose);
            if (state == "Salto") animator.SetTrigger("Salto");
        }
    }

    /// Three colours, spread by a gradient, with an ornament cut into them; one ornament wanders.
    void Dye() {
        for (int i = 0; i < int(m_herd.size()); ++i) {
            const auto color = [&](int step) {
                return Color::Hex(Wool[std::size_t(m_dyed * 3 + i * 2 + step) % Wool.size()]);
            };
            const auto coat = Material::Make("Coat");
            coat->Set("_Color0", color(0));
            coat->Set("_Color1", color(3));
            coat->Set("_Color2", Color::Hex(0xFFF9EE));
            coat->Set("_GradientTexture", TextureStack::Named("coat-gradient"));
            coat->Set("_PatternTexture", TextureStack::Named("coat-pattern"));
            coat->Set("_GradientIndex", i + m_dyed);
            coat->Set("_PatternIndex", (i * 3 + m_dyed) % 12);
            coat->Set("_Pattern_Strength", i == 0 ? 0.0f : 1.0f);
            coat->Set("_Pattern_Tilling", 3.0f);
            coat->Set("_Pattern_Speed_Global", i == 1 ? 1.0f : 0.0f);
            coat->Set("_Pattern_Speed", i == 1 ? 0.1f : 0.0f);
            m_herd[std::size_t(i)]->Coat = coat;
        }
        ++m_dyed;
    }

    std::vector<Ref<Rig>> m_herd;
    Ref<Button> m_dye;
    int m_dyed = 0;
    BOOST_DESCRIBE_CLASS(GalleryHerd, (Component), (), (), (m_dye))
};

const KnownType<GalleryHerd> known;

}  // namespace

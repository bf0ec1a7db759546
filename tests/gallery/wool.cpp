#include "engine/scene/type.h"
#include "engine/ui/controls.h"
#include "gallery.h"
#include "stage.h"

using namespace engine;

namespace {

/// Wool that a finger takes away.
class GalleryWool : public Component {
    static constexpr int Width = 336, Height = 224, Blade = 18;
    static constexpr Box Body{{117, 38}, {112, 73}};  // on the mask; only there grows wool
    static constexpr int All = int(Body.size.x * Body.size.y);
    static constexpr Color Shorn{0, 1, 0, 1};

    /// The same alpaca twice: the woolly one lies over the shorn one, and the mask takes her away.
    void Created() override {
        m_woolly->Add(Looks[0], 0);
        Rig& shorn = m_shorn->Add(Looks[0], 0);
        shorn.SetLabel("Body", "Body_Sheared");
        shorn.SetLabel("LegFront", "Leg_FR_Sheared");
        shorn.SetLabel("LegRear", "Leg_BR_Sheared");

        m_mask = MaskTexture::Make(Width, Height);
        const auto shear = Material::Make("Shear");
        shear->Set("_Blend", m_mask);
        m_woolly->object().Get<RawImage>()->SetMaterial(shear);
        auto& finger = m_woolly->object().Parent()->Add<PointerEvents>();
        for (const auto kind : {PointerEvent::Kind::Down, PointerEvent::Kind::Drag})
            finger.On(kind, [this](const PointerEvent& event) { Shear(event.position - event.delta, event.position); });

        m_grow->OnClick.Add(*this, [this] { Grow(); });
        m_showMe->OnClick.Add(*this, [this] { object().GetInParents<Gallery>()->ShowPurse(); });
        Grow();
    }

    void Grow() {
        m_mask->Clear();
        m_mask->Apply();
        m_cut = 0;
        Weigh();
    }

    /// A quick finger skips much of its way in a frame.
    void Shear(Vec2 from, Vec2 to) {
        const Rect& rect = *m_woolly->object().Get<Rect>();
        const auto start = rect.FromScreen(from), end = rect.FromScreen(to);
        if (!start || !end) return;
        const auto onMask = [&](Vec2 point) { return (point - rect.Local().min) / rect.Size() * Vec2(Width, Height); };
        const Vec2 first = onMask(*start), last = onMask(*end);
        const int steps = 1 + int(glm::distance(first, last) / 3);
        for (int i = 1; i <= steps; ++i) Cut(glm::mix(first, last, float(i) / float(steps)));
        if (m_cut < All && m_cut > All * 4 / 5) Finish();
        m_mask->Apply();
        Weigh();
    }

    void Cut(Vec2 at) {
        for (int y = std::max(0, int(at.y) - Blade); y < std::min(Height, int(at.y) + Blade); ++y)
            for (int x = std::max(0, int(at.x) - Blade); x < std::min(Width, int(at.x) + Blade); ++x) {
                if (glm::distance(Vec2(x, y), at) > Blade || m_mask->Get(x, y) == Shorn) continue;
                m_mask->Set(x, y, Shorn);
                m_cut += Body.Contains(Vec2(x, y));
            }
    }

    /// The last locks fall on their own.
    void Finish() {
        m_mask->Clear(Shorn);
        m_cut = All;
        for (const auto& alpaca : {m_woolly, m_shorn}) alpaca->Cheer();
    }

    void Weigh() {
        const float share = float(m_cut) / float(All);
        m_basket->SetValue(share);
        m_basket->SetText(std::to_string(int(share * 5000)) + " g of wool");
    }

    Ref<GalleryStage> m_woolly, m_shorn;
    Ref<Button> m_grow, m_showMe;
    Ref<ProgressBar> m_basket;
    std::shared_ptr<MaskTexture> m_mask;
    int m_cut = 0;
    BOOST_DESCRIBE_CLASS(GalleryWool, (Component), (), (), (m_woolly, m_shorn, m_grow, m_showMe, m_basket))
};

const KnownType<GalleryWool> known;

}  // namespace

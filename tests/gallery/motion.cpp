#include "engine/render/particles.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "gallery.h"

using namespace engine;

namespace {

class GalleryMotion : public Component {
    void Created() override {
        for (const auto& button : {m_collect, m_ready}) button->OnClick.Add(*this, [this] { Collect(); });
        Tween::MoveY(m_ready->object(), 8, 0.6f).Relative().Ease(Ease::InOutSine).LoopForthAndBack();
        const auto thing = [this](const char* cell) -> Object& {
            return *object().Find(std::string(cell) + "Cell/Thing");
        };
        const auto image = [&](const char* cell) -> Image& { return *thing(cell).Get<Image>(); };
        const Vec3 home = thing("Move").Position(), side(50, 0, 0), down(0, 12, 0);

        thing("Move").SetPosition(home - side);
        Tween::Move(thing("Move"), home + side, 1).Ease(Ease::InOutQuad).LoopForthAndBack();
        thing("Jump").SetPosition(home - side - down);
        Tween::Jump(thing("Jump"), home + side - down, 36, 1.2f, 2).LoopForthAndBack();
        Tween::Turn(thing("Turn"), 360, 2).Ease(Ease::InOutBack).Loop();
        Tween::Scale(thing("Scale"), 1.35f, 0.7f).Ease(Ease::InOutSine).LoopForthAndBack();
        Tween::Shake(thing("Shake"), {9, 9, 0}, 1).Loop();
        Tween::ShakeRotation(thing("Swing"), {0, 0, 25}, 1.5f).Loop();
        image("Colour").SetColor(Color::Hex(0xEC7760));
        Tween::Tint(image("Colour"), Color::Hex(0xF2AE3D), 0.9f).LoopForthAndBack();
        Tween::Fade(image("Fade"), 0.1f, 0.9f).LoopForthAndBack();
        Tween::Resize(*thing("Size").Get<Rect>(), {160, 100}, 0.8f).Ease(Ease::InOutBack).LoopForthAndBack();
        Tween::Of(image("Fill"), &Image::FillAmount, &Image::SetFillAmount, 0.2f, 1.2f)
            .Ease(Ease::InOutSine)
            .LoopForthAndBack();
        Tween::ScaleY(thing("Stretch"), 1.4f, 0.5f).LoopForthAndBack();
        Tween::Sequence()
            .Append(Tween::Jump(thing("Sequence"), home, 36, 0.5f))
            .Append(Tween::ScaleY(thing("Sequence"), 0.7f, 0.12f))
            .Append(Tween::ScaleY(thing("Sequence"), 1, 0.25f).Ease(Ease::OutBack))
            .Append(Tween::Turn(thing("Sequence"), -360, 0.6f))
            .Interval(0.5f)
            .Loop();
    }

    void SetReady(bool on) {
        m_ready->object().SetActive(on);
        m_collect->SetInteractable(on);
    }

    /// The first coin that arrives starts the counting.
    void Collect() {
        const Ref<Gallery> gallery = object().GetInParents<Gallery>();
        const Ref<Object> purse = gallery->object().Find("Coins/Icon");
        SetReady(false);
        m_shower->Play();
        m_shower->FlyTo([purse] { return purse->WorldPosition(); }, 0.4f, 0.9f,
                        [this, gallery, purse] {
                            gallery->Earn(850);
                            m_pop.Complete();
                            m_pop = Tween::Scale(*purse, 1.3f, 0.12f).LoopForthAndBack(6);
                        },
                        [this] {
                            SetReady(true);
                            m_cheer->SetActive(false);
                            m_cheer->SetActive(true);
                        });
    }

    Ref<Button> m_collect, m_ready;
    Ref<ParticleSystem> m_shower;
    Ref<Object> m_cheer;
    Tween m_pop;
    BOOST_DESCRIBE_CLASS(GalleryMotion, (Component), (), (), (m_collect, m_ready, m_shower, m_cheer))
};

const KnownType<GalleryMotion> known;

}  // namespace

#include <algorithm>
#include <array>
#include <cmath>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

namespace {

using engine::Color, engine::Tween, engine::Vec2, engine::Vec3;

/// Rises, and can be read to the end: wherever the view goes, it stays whole and clear of the buttons at the edges.
class RisingWords : public engine::Component {
public:
    static constexpr float Height = 1.1f;
    Vec3 place{0};
    float duration = 2;

    Vec2 Size() const {
        const auto& text = *object().Get<engine::WorldText>();
        return engine::TextBlock::Measure(text.GetText(), text.Style) / 100.0f;
    }
    /// Who collects from neighbours in one go reads every number: each begins above those that it would cover.
    void BeginAbove(const std::vector<engine::Ref<RisingWords>>& others) {
        constexpr float Air = 0.05f;
        for (bool isFree = false; !isFree;) {
            isFree = true;
            for (const auto& other : others) {
                const Vec2 there(other->object().WorldPosition()), room = (Size() + other->Size()) / 2.0f;
                const float below = there.y - place.y;
                if (other == this || std::abs(there.x - place.x) >= room.x) continue;
                if (below <= -room.y || below >= room.y + Height) continue;
                place.y = there.y + room.y + Air;
                isFree = false;
            }
        }
    }

private:
    void LateFrame() override {
        m_age += engine::clock::Delta();
        const float risen = Eased(engine::Ease::OutQuad, std::min(m_age / duration, 1.0f));
        object().SetWorldPosition(InSight(place + Vec3(0, Height * risen, 0)));
    }

    Vec3 InSight(Vec3 wanted) const {
        constexpr float Sides = 0.09f, Top = 0.28f, Foot = 0.2f;  // of the screen: buttons, purse and names
        const auto camera = engine::Camera::Main();
        if (!camera) return wanted;
        const Vec3 pixel = camera->WorldToScreen(wanted);
        const float unit = camera->WorldToScreen(wanted + Vec3(1, 0, 0)).x - pixel.x;
        const Vec2 half = Size() * unit / 2.0f, screen = camera->PixelSize();
        const auto within = [](float at, float least, float most) {
            return least < most ? std::clamp(at, least, most) : (least + most) / 2;
        };
        const Vec2 seen(within(pixel.x, screen.x * Sides + half.x, screen.x * (1 - Sides) - half.x),
                        within(pixel.y, screen.y * Foot + half.y, screen.y * (1 - Top) - half.y));
        return camera->ScreenToWorld(seen, pixel.z);
    }

    float m_age = 0;
};

/// Short words that rise from a place on the farm. A number is read at once, and nobody is as tall as it is.
class FloatingTexts : public engine::Component {
private:
    static float SizeFrom(float away) {
        constexpr float Usual = 9;
        return std::min(1.0f, away / Usual);
    }

    /// "60 +1" is two numbers: their outlines are as wide as the gap.
    static std::string Apart(std::string words) {
        if (const auto gap = words.find(" +"); gap != words.npos) words.insert(gap, "  ");
        return words;
    }

    void Created() override { Bus::StartListeningGeneric(EventName::DisplayFloatingText, this, &FloatingTexts::Show); }

    void Show(const EventArgs& args) {
        static const std::array Outlines{Color::Hex(0x9C5B12), Color::Hex(0xA8451B), Color::Hex(0x5B3129),
                                         Color::Hex(0x3D5A80), Color::Hex(0x167F7F)};  // coins, food, wood, metal, wool
        const auto& looks = args[0];
        if (looks.valueString.empty() || looks.valueString == "0") return;
        const Vec3 place = args.Value<Vec3>(0) + Vec3(0, 0.4f, -0.2f);
        auto& line = engine::Template("farm/FloatingText").Copy(&object(), place);
        auto& text = *line.Get<engine::WorldText>();
        text.SetText(Apart(looks.valueString));
        text.SetOutlineColor(Outlines[std::size_t(std::clamp(looks.valueInt, 0, int(Outlines.size()) - 1))]);
        const auto camera = engine::Camera::Main();
        const float size = camera ? SizeFrom(std::abs(place.z - camera->object().WorldPosition().z)) : 1;
        text.SetFontSize(text.Style.size * size * (looks.valueFloat > 0 ? looks.valueFloat : 1));
        const bool isNumber = looks.valueString.find_first_of("+0123456789") == 0;
        const float duration = isNumber ? 1.8f : 2;
        line.SetScale(Vec3(0.6f));
        Tween::Scale(line, 1, 0.25f).Ease(engine::Ease::OutBack);
        auto& rises = line.Add<RisingWords>();
        rises.place = place;
        rises.duration = duration;
        if (isNumber) rises.BeginAbove(object().GetAllInChildren<RisingWords>());
        Color faded = text.Tint;
        faded.a = 0;
        Tween::Sequence()
            .Interval(duration - 0.4f)
            .Append(Tween::Of(text, &engine::WorldText::Tint, &engine::WorldText::Tint, faded, 0.4f));
        line.Destroy(duration);
    }

    BOOST_DESCRIBE_CLASS(FloatingTexts, (engine::Component), (), (), ())
};

const engine::KnownType<FloatingTexts> known;

}  // namespace

}  // namespace tundrel

#include <algorithm>
#include <array>

#include "core/event_bus.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

namespace {

using engine::Color, engine::Tween, engine::Vec3;

/// Short words that rise from a place on the farm.
class FloatingTexts : public engine::Component {
private:
    void Created() override {
        KVREventManager::StartListeningGeneric(EventName::DisplayFloatingText, this, &FloatingTexts::Show);
    }

    void Show(const EventArgs& args) {
        constexpr float Duration = 1.6f, Height = 1.1f;
        static const std::array Outlines{Color::Hex(0x9C5B12), Color::Hex(0xA8451B), Color::Hex(0x5B3129),
                                         Color::Hex(0x3D5A80), Color::Hex(0x167F7F)};  // coins, food, wood, metal, wool
        const auto& looks = args[0];
        if (looks.valueString.empty() || looks.valueString == "0") return;
        const Vec3 place = args.Value<Vec3>(0) + Vec3(0, 0.4f, -0.2f);
        auto& line = engine::Template("farm/FloatingText").Copy(&object(), place);
        auto& text = *line.Get<engine::WorldText>();
        text.SetText(looks.valueString);
        text.SetOutlineColor(Outlines[std::size_t(std::clamp(looks.valueInt, 0, int(Outlines.size()) - 1))]);
        if (looks.valueFloat > 0) text.SetFontSize(text.Style.size * looks.valueFloat);
        line.SetScale(Vec3(0.6f));
        Tween::Scale(line, 1, 0.25f).Ease(engine::Ease::OutBack);
        Tween::MoveWorld(line, place + Vec3(0, Height, 0), Duration);
        Color faded = text.Tint;
        faded.a = 0;
        Tween::Sequence()
            .Interval(Duration - 0.4f)
            .Append(Tween::Of(text, &engine::WorldText::Tint, &engine::WorldText::Tint, faded, 0.4f));
        line.Destroy(Duration);
    }

    BOOST_DESCRIBE_CLASS(FloatingTexts, (engine::Component), (), (), ())
};

const engine::KnownType<FloatingTexts> known("FloatingTexts");

}  // namespace

}  // namespace tundrel

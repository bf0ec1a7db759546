#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

/// One figure for each state that its animator knows, in rows, with the name below.
class Movements : public Component {
    static constexpr int Columns = 14;
    static constexpr float Width = 0.91f, Height = 1.02f,
                           Pixels = 100;  // a cell, and the canvas in a unit of the world

    void Created() override {
        for (const char* figure : {"person", "alpaca", "pet"})
            for (const auto& state : animators::Find(figure)->layers.at(0).states) Add(figure, state.name);
    }

    void Add(const std::string& figure, Name state) {
        const int column = m_count % Columns, row = m_count / Columns;
        ++m_count;
        const Vec2 feet((float(column) - (Columns - 1) / 2.0f) * Width, 3.6f - (float(row) + 0.86f) * Height);
        Object& place = Object::Make(state.Text(), &*m_everybody);
        place.SetPosition({feet, 0});
        place.SetScale(Vec3(figure == "pet" ? 0.5f : figure == "person" ? 0.27f : 0.2f));
        auto& rig = place.Add<Rig>();
        rig.SetModel(figure);
        for (const char* skin : {"Face", "Nose", "Lids", "HandLeft", "HandRight"})
            if (auto* part = figure == "person" ? rig.FindPart(skin) : nullptr) part->Tint = Color::Hex(0xEFCC9E);
        auto& animator = place.Add<Animator>();
        animator.SetController(figure);
        animator.Play(state);
        m_playing.push_back({&animator, state});

        Object& caption = Template("movements-caption").Copy(&object());
        caption.Get<Rect>()->SetPosition((feet - Vec2(0, 0.07f)) * Pixels);
        caption.Get<Text>()->SetText(state.Text());
    }

    /// What is played once begins again.
    void Frame() override {
        for (auto& [animator, state] : m_playing)
            if (animator->State() != state) animator->Play(state);
    }

    std::vector<std::pair<Ref<Animator>, Name>> m_playing;
    Ref<Object> m_everybody;
    int m_count = 0;
    BOOST_DESCRIBE_CLASS(Movements, (Component), (), (), (m_everybody))
};

const KnownType<Movements> known;

}  // namespace

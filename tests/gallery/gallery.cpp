#include <array>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/render/render_texture.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "engine/ui/text_input.h"

// The gallery: what panels are made of, alive on six pages. The pages themselves are the templates beside this file.

using namespace engine;

namespace {

constexpr std::array Names = {"Daisy", "Otto", "Granny", "Rosa", "Biscuit", "Luna", "Bruno", "Pip", "Clover", "Mabel"};
constexpr std::array<std::uint32_t, 8> Coats = {0xF8D077, 0xF5B3A6, 0xC48A58, 0xC5B0DA,
                                                0xFAE4C3, 0xA3CDE3, 0xEC7760, 0xF2AE3D};

/// Turns the pages.
class Gallery : public Component {
    void Created() override {
        for (int i = 0; i < m_tabs->ChildCount(); ++i)
            m_tabs->Child(i).Get<Toggle>()->OnChange.Add(*this,
                                                         [this, i](bool on) { m_pages->Child(i).SetActive(on); });
    }

    void Shown() override {
        Tween::Of(
            *m_filling, &ProgressBar::Value,
            [](ProgressBar& bar, float value) {
                bar.SetValue(value);
                bar.SetText(std::to_string(int(value * 40)) + " / 40");
            },
            1, 5)
            .Ease(Ease::InOutSine)
            .LoopForthAndBack();
    }

    Ref<Object> m_tabs, m_pages;
    Ref<ProgressBar> m_filling;
    BOOST_DESCRIBE_CLASS(Gallery, (Component), (), (), (m_tabs, m_pages, m_filling))
};

class GalleryRow : public Component {
public:
    void Show(int index) {
        m_number->SetText(std::to_string(index + 1));
        m_name->SetText(Names[std::size_t(index) % Names.size()]);
        m_coat->SetColor(Color::Hex(Coats[std::size_t(index) * 5 % Coats.size()]));
        const int mood = index * 37 % 101;
        m_mood->SetValue(float(mood) / 100);
        m_mood->SetText(std::to_string(mood) + " %");
    }

private:
    Ref<Text> m_number, m_name;
    Ref<Image> m_coat;
    Ref<ProgressBar> m_mood;
    BOOST_DESCRIBE_CLASS(GalleryRow, (Component), (), (), (m_number, m_name, m_coat, m_mood))
};

class GalleryLists : public Component {
    void Created() override {
        m_herd->Fill(1000, [](RecyclingList& list, int index) {
            const auto row = list.NewRow("Row");
            row->Get<GalleryRow>()->Show(index);
            return row;
        });
        const std::pair<Ref<Button>, int> ways[] = {{m_first, 0}, {m_middle, 499}, {m_last, 999}};
        for (const auto& [button, index] : ways)
            button->OnClick.Add(*this, [this, index = index] { m_herd->MoveTo(index, 12); });

        constexpr std::array items = {"yarn", "cheese", "jumper", "jam", "bell", "lantern"};
        constexpr std::array frames = {"common", "uncommon", "rare", "epic", "legendary"};
        const auto put = [&](Object& content, int index, std::size_t frame) {
            Object& object = Template("kit/frame").Copy(&content);
            object.Get<Image>()->SetSprite(std::string("kit-frame-") + frames[frame]);
            object.Find("Medal")->SetActive(frame == 4);
            object.Find("Item")->Get<Image>()->SetSprite(std::string("item-") +
                                                         items[std::size_t(index) % items.size()]);
        };
        for (int i = 0; i < 12; ++i) put(m_shelf->Content().object(), i, std::size_t(i) % frames.size());
        for (int i = 0; i < 40; ++i) put(*m_jars, i * 5 + 3, std::size_t(i * i) % 3);
    }

    Ref<RecyclingList> m_herd;
    Ref<ScrollView> m_shelf;
    Ref<Object> m_jars;
    Ref<Button> m_first, m_middle, m_last;
    BOOST_DESCRIBE_CLASS(GalleryLists, (Component), (), (), (m_herd, m_shelf, m_jars, m_first, m_middle, m_last))
};

/// Alpacas before a camera of their own, for pages that show them in a RawImage.
class Herd {
public:
    Herd(int count, Vec2 pixels, float height) : m_stage(&Object::Make("Stage")) {
        static int stages = 0;
        m_stage->SetPosition({0, 1000.0f * float(++stages), 0});  // nobody else looks there
        Object& eye = Object::Make("Eye", &*m_stage);
        eye.SetPosition({0, height * 0.45f, -10});
        Camera& camera = eye.Add<Camera>();
        camera.Orthographic = true;
        camera.Size = height / 2;
        camera.Target = texture = RenderTexture::Get(int(pixels.x), int(pixels.y));
        for (int i = 0; i < count; ++i) {
            Object& object = Object::Make("Alpaca", &*m_stage);
            object.SetPosition({(float(i) - float(count - 1) / 2) * 2.9f, 0, 0});
            auto& rig = object.Add<Rig>();
            rig.SetModel("alpaca");
            rig.Coat = Material::Make("Coat");
            rig.Coat->Set("_Color0", Color::Hex(0xFFF9EE));
            rig.Coat->Set("_Color1", Color::Hex(0xDD7F2B));
            rig.Coat->Set("_Color2", Color::Hex(0xFAE4C3));
            object.Add<Animator>().SetController("alpaca");
            rigs.push_back(&rig);
        }
    }
    ~Herd() {
        if (m_stage) m_stage->Destroy();
    }
    Herd(const Herd&) = delete;

    std::shared_ptr<RenderTexture> texture;
    std::vector<Ref<Rig>> rigs;

private:
    Ref<Object> m_stage;
};

/// What is written appears letter by letter, and is said by an alpaca.
class GalleryWords : public Component {
    void Created() override {
        m_speak->OnClick.Add(*this, [this] { Say(m_say->GetText()); });
        m_say->OnEnd.Add(*this, [this](const std::string& text) { Say(text); });
        m_links->object().Add<PointerEvents>().On(PointerEvent::Kind::Click, [this](const PointerEvent& event) {
            const std::string link = m_links->LinkAt(event.position);
            if (link == "map") Say("Delicious. The legend was a little dry.");
            if (link == "hat") Say("What hat? Oh. That was lunch.");
            if (link == "otto") Say("Otto is not amused. Otto is never amused.");
        });
    }
    void Shown() override {
        m_herd = std::make_unique<Herd>(1, Vec2(600, 480), 3.4f);
        m_speaker->SetTexture(m_herd->texture);
        m_words->SetTags(true);
        m_words->SetText(
            "Good morning! I can <color=#C94B3B>write</color>, I can <color=#4C7BA6>count</color>, and I can "
            "<color=#5D8546>chew</color>, "
            "though not at the same time.");
        Type();
    }
    void Hidden() override { m_herd = nullptr; }

    void Say(const std::string& text) {
        if (text.empty()) return;
        m_words->SetTags(false);
        m_words->SetText(text);
        Type();
    }
    void Type() {
        Stop(m_typing);
        m_typing = Start(TypeLetters());
    }
    Routine TypeLetters() {
        for (int count = 0; count <= m_words->CharacterCount(); ++count) {
            m_words->SetVisibleCharacters(count);
            co_await RealSeconds(0.03);
        }
        m_words->SetVisibleCharacters(-1);
    }

    Ref<Text> m_words, m_links;
    Ref<RawImage> m_speaker;
    Ref<TextInput> m_say;
    Ref<Button> m_speak;
    RoutineHandle m_typing;
    std::unique_ptr<Herd> m_herd;
    BOOST_DESCRIBE_CLASS(GalleryWords, (Component), (), (), (m_words, m_links, m_speaker, m_say, m_speak))
};

class GalleryMotion : public Component {
    void Created() override {
        m_collect->OnClick.Add(*this, [this] { Collect(); });
        const auto thing = [this](const char* cell) -> Object& {
            return *object().Find(std::string(cell) + "Cell/Thing");
        };
        const auto image = [&](const char* cell) -> Image& { return *thing(cell).Get<Image>(); };
        const Vec3 home = thing("Move").Position(), side(50, 0, 0);

        thing("Move").SetPosition(home - side);
        Tween::Move(thing("Move"), home + side, 1).LoopForthAndBack();
        thing("Jump").SetPosition(home - side);
        Tween::Jump(thing("Jump"), home + side, 40, 1.2f, 2).LoopForthAndBack();
        Tween::Turn(thing("Turn"), 360, 2).Ease(Ease::InOutBack).Loop();
        Tween::Scale(thing("Scale"), 1.35f, 0.7f).Ease(Ease::InOutSine).LoopForthAndBack();
        Tween::Shake(thing("Shake"), {9, 9, 0}, 1).Loop();
        Tween::ShakeRotation(thing("Swing"), {0, 0, 25}, 1.5f).Loop();
        image("Colour").SetColor(Color::Hex(0xEC7760));
        Tween::Of(image("Colour"), &Image::GetColor, &Image::SetColor, Color::Hex(0xF2AE3D), 0.9f).LoopForthAndBack();
        Tween::Of(image("Fade"), &Image::Alpha, &Image::SetAlpha, 0.1f, 0.9f).LoopForthAndBack();
        Tween::Of(*thing("Size").Get<Rect>(), &Rect::Size, &Rect::SetSize, Vec2(150, 64), 0.8f)
            .Ease(Ease::OutBack)
            .LoopForthAndBack();
        Tween::Of(image("Fill"), &Image::FillAmount, &Image::SetFillAmount, 0.2f, 1.2f)
            .Ease(Ease::InOutSine)
            .LoopForthAndBack();
        Tween::ScaleY(thing("Stretch"), 1.5f, 0.5f).LoopForthAndBack();
        Tween::Sequence()
            .Append(Tween::Jump(thing("Sequence"), home, 40, 0.5f))
            .Append(Tween::ScaleY(thing("Sequence"), 0.7f, 0.12f))
            .Append(Tween::ScaleY(thing("Sequence"), 1, 0.25f).Ease(Ease::OutBack))
            .Append(Tween::Turn(thing("Sequence"), -360, 0.6f))
            .Interval(0.5f)
            .Loop();
    }

    void Collect() {
        const Ref<Object> counter = object().GetInParents<Gallery>()->object().Find("Coins/Icon");
        m_shower->Play();
        m_shower->FlyTo([counter] { return counter ? counter->WorldPosition() : Vec3(0); }, 0.5f, 0.9f,
                        [counter] {
                            if (counter) Tween::Scale(*counter, 1.3f, 0.12f).LoopForthAndBack(6);
                        },
                        [] {});
    }

    Ref<Button> m_collect;
    Ref<ParticleSystem> m_shower;
    BOOST_DESCRIBE_CLASS(GalleryMotion, (Component), (), (), (m_collect, m_shower))
};

class GalleryHerd : public Component {
    void Created() override {
        for (const char* state : {"Idle", "Walk", "Run", "IsEating", "IsSleeping", "Salto"})
            object().Find(state)->Get<Button>()->OnClick.Add(*this, [this, state] { Play(state); });
        m_dye->OnClick.Add(*this, [this] { Dye(); });
    }
    void Shown() override {
        m_herd = std::make_unique<Herd>(4, Vec2(1132 * 2, 372 * 2), 3.9f);
        m_live->SetTexture(m_herd->texture);
        Dye();
        Play("Walk");
    }
    void Hidden() override { m_herd = nullptr; }

    void Play(const std::string& state) {
        for (const auto& rig : m_herd->rigs) {
            auto& animator = *rig->object().Get<Animator>();
            animator.SetFloat("Speed", state == "Walk" ? 1.0f : state == "Run" ? 2.0f : 0.0f);
            for (const char* pose : {"IsEating", "IsSleeping"}) animator.SetBool(pose, state == pose);
            if (state == "Salto") animator.SetTrigger("Salto");
        }
    }

    void Dye() {
        for (std::size_t i = 0; i < m_herd->rigs.size(); ++i) {
            const auto color = [&](int step) {
                return Color::Hex(Coats[std::size_t(m_dyed * 3 + int(i) * 2 + step) % Coats.size()]);
            };
            const auto coat = Material::Make("Coat");
            coat->Set("_Color0", color(0));
            coat->Set("_Color1", color(3));
            coat->Set("_Color2", Color::Hex(0xFFF9EE));
            coat->Set("_GradientTexture", TextureStack::Named("coat-gradient"));
            coat->Set("_PatternTexture", TextureStack::Named("coat-pattern"));
            coat->Set("_GradientIndex", int(i) + m_dyed);
            coat->Set("_PatternIndex", (int(i) * 3 + m_dyed) % 12);
            coat->Set("_Pattern_Strength", i == 0 ? 0.0f : 1.0f);
            coat->Set("_Pattern_Tilling", 3.0f);
            coat->Set("_Pattern_Speed_Global", i == 2 ? 1.0f : 0.0f);
            coat->Set("_Pattern_Speed", i == 2 ? 0.1f : 0.0f);
            m_herd->rigs[i]->Coat = coat;
        }
        ++m_dyed;
    }

    Ref<RawImage> m_live;
    Ref<Button> m_dye;
    std::unique_ptr<Herd> m_herd;
    int m_dyed = 0;
    BOOST_DESCRIBE_CLASS(GalleryHerd, (Component), (), (), (m_live, m_dye))
};

/// Wool that a finger takes away, and a dark sheet with a hole that shows the way.
class GalleryWool : public Component {
    static constexpr int Width = 336, Height = 224, Blade = 15;
    static constexpr Color Shorn{0, 1, 0, 1};

    void Created() override {
        m_mask = MaskTexture::Make(Width, Height);
        const auto wool = Material::Make("Shear");
        wool->Set("_Blend", m_mask);
        m_fleece->SetMaterial(wool);
        auto& events = m_fleece->object().Add<PointerEvents>();
        for (const auto kind : {PointerEvent::Kind::Down, PointerEvent::Kind::Drag})
            events.On(kind, [this](const PointerEvent& event) { Shear(event.position - event.delta, event.position); });
        m_grow->OnClick.Add(*this, [this] { Grow(); });
        m_showMe->OnClick.Add(*this, [this] { ShowCoins(); });
        m_shade->object().Add<PointerEvents>().On(PointerEvent::Kind::Click,
                                                  [this](const PointerEvent&) { m_shade->object().SetActive(false); });
        Grow();
    }

    void Grow() {
        m_mask->Clear();
        m_mask->Apply();
        m_shorn = 0;
        Weigh();
    }

    /// A quick finger skips much of its way in a frame.
    void Shear(Vec2 from, Vec2 to) {
        const Rect& rect = m_fleece->GetRect();
        const auto start = rect.FromScreen(from), end = rect.FromScreen(to);
        if (!start || !end) return;
        const auto onMask = [&](Vec2 point) { return (point - rect.Local().min) / rect.Size() * Vec2(Width, Height); };
        const Vec2 first = onMask(*start), last = onMask(*end);
        const int steps = 1 + int(glm::distance(first, last) / 3);
        for (int i = 1; i <= steps; ++i) Cut(glm::mix(first, last, float(i) / float(steps)));
        m_mask->Apply();
        Weigh();
    }

    void Cut(Vec2 at) {
        for (int y = int(at.y) - Blade; y <= int(at.y) + Blade; ++y)
            for (int x = int(at.x) - Blade; x <= int(at.x) + Blade; ++x)
                if (x >= 0 && y >= 0 && x < Width && y < Height && glm::distance(Vec2(x, y), at) <= Blade &&
                    m_mask->Get(x, y) != Shorn) {
                    m_mask->Set(x, y, Shorn);
                    ++m_shorn;
                }
    }

    void Weigh() {
        const float share = float(m_shorn) / (Width * Height);
        m_basket->SetValue(share);
        m_basket->SetText(std::to_string(int(share * 5000)) + " g of wool");
    }

    void ShowCoins() {
        const auto paper = Material::Make("Cutout");
        const Vec2 at = object().GetInParents<Gallery>()->object().Find("Coins")->Get<Rect>()->ScreenCenter();
        const float width = ui::ScreenSize().x;
        paper->Set("_PosSize", Vec4(at / width, 0, 0));
        paper->Set("_Radius", 1.0f);
        m_shade->SetMaterial(paper);
        m_shade->object().SetActive(true);
        const float hole = 96 * m_shade->GetRect().GetCanvas()->Scale() / width;
        Tween::Of(
            *m_shade, [paper](const Image&) { return paper->Float("_Radius"); },
            [paper](Image&, float radius) { paper->Set("_Radius", radius); }, hole, 0.7f);
    }

    Ref<Image> m_fleece, m_shade;
    Ref<Button> m_grow, m_showMe;
    Ref<ProgressBar> m_basket;
    std::shared_ptr<MaskTexture> m_mask;
    int m_shorn = 0;
    BOOST_DESCRIBE_CLASS(GalleryWool, (Component), (), (), (m_fleece, m_shade, m_grow, m_showMe, m_basket))
};

const KnownType<Gallery> s_gallery("Gallery");
const KnownType<GalleryRow> s_row("GalleryRow");
const KnownType<GalleryLists> s_lists("GalleryLists");
const KnownType<GalleryWords> s_words("GalleryWords");
const KnownType<GalleryMotion> s_motion("GalleryMotion");
const KnownType<GalleryHerd> s_herd("GalleryHerd");
const KnownType<GalleryWool> s_wool("GalleryWool");

}  // namespace

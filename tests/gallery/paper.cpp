#include <array>

#include "engine/audio/channel.h"
#include "engine/scene/type.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_input.h"
#include "gallery.h"
#include "talk.h"

using namespace engine;

namespace {

constexpr std::pair<const char*, const char*> Answers[] = {
    {"Build", "A barn? A ballroom? Or a barn with a ballroom?"},
    {"Info", "I am soft. That is all you need to know."},
    {"Quest", "Three letters. The fourth one was delicious."},
    {"Map", "Who has eaten the map? I only ask because I would like the rest."},
    {"Hammer", "Careful, I have four feet and love them all."},
    {"More", "A film about me? At last."},
};
constexpr std::array Greetings = {"Hello!",      "Guten Tag!", "¡Buenos días!", "Bonjour !",
                                  "Buongiorno!", "Bom dia!",   "Добрый день!"};

/// All that the kit has, and an alpaca with an opinion on it.
class GalleryPaper : public Component {
    void Created() override {
        for (const auto& [button, answer] : Answers)
            object().Find(button)->Get<Button>()->OnClick.Add(*this, [this, answer = answer] { m_talk->Say(answer); });
        object().Find("Later")->Get<Button>()->OnClick.Add(
            *this, [this] { m_talk->Say("Not yet. But thank you for asking."); });
        m_farmName->OnEnd.Add(*this, [this](const std::string& name) {
            if (!name.empty()) m_talk->Say(name + "? I would live there.");
        });
        m_language->OnChange.Add(*this, [this](int language) { m_talk->Say(Greetings[std::size_t(language)]); });
        m_upgrade->OnClick.Add(*this, [this] { Upgrade(); });

        const Ref<Gallery> gallery = object().GetInParents<Gallery>();
        const Ref<AudioChannel> channel = gallery->object().Get<AudioChannel>();
        m_volume->OnChange.Add(*this, [channel](float volume) { channel->SetVolume(volume); });
        m_music->OnChange.Add(*this, [channel](bool on) { channel->SetMuted(!on); });
        const Ref<Object> carrots = gallery->object().Find("Carrots");
        m_rain->OnChange.Add(*this, [carrots](bool on) { carrots->SetActive(on); });
    }

    void Shown() override {
        const auto show = [](ProgressBar& bar, float value) {
            bar.SetValue(value);
            bar.SetText(std::to_string(int(value * 40)) + " / 40");
        };
        m_filling->SetValue(0);
        m_fill = Tween::Of(*m_filling, &ProgressBar::Value, show, 1, 5).Ease(Ease::InOutSine).LoopForthAndBack();
    }
    void Hidden() override { m_fill.Kill(); }

    void Upgrade() {
        if (!object().GetInParents<Gallery>()->Pay(850)) return m_talk->Say("We are out of coins. Do not look at me.");
        m_level->SetText("Kitchen - Level " + std::to_string(++m_kitchen));
        m_talk->Say("A bigger kitchen! I have waited all my life.");
    }

    Ref<GalleryTalk> m_talk;
    Ref<TextInput> m_farmName;
    Ref<Dropdown> m_language;
    Ref<Slider> m_volume;
    Ref<Toggle> m_music, m_rain;
    Ref<ProgressBar> m_filling;
    Ref<Button> m_upgrade;
    Ref<Text> m_level;
    Tween m_fill;
    int m_kitchen = 2;
    BOOST_DESCRIBE_CLASS(GalleryPaper, (Component), (), (),
                         (m_talk, m_farmName, m_language, m_volume, m_music, m_rain, m_filling, m_upgrade, m_level))
};

const KnownType<GalleryPaper> known;

}  // namespace

#include "engine/scene/type.h"
#include "engine/ui/text_input.h"
#include "talk.h"

using namespace engine;

namespace {

class GalleryWords : public Component {
    void Created() override {
        m_speak->OnClick.Add(*this, [this] { m_talk->Say(m_say->GetText()); });
        m_links->object().Add<PointerEvents>().On(PointerEvent::Kind::Click, [this](const PointerEvent& event) {
            const std::string link = m_links->LinkAt(event.position);
            if (link == "map") m_talk->Say("Delicious. The legend was a little dry.");
            if (link == "hat") m_talk->Say("What hat? Oh. That was lunch.");
            if (link == "otto") m_talk->Say("Otto is not amused. Otto is never amused.");
        });
    }

    Ref<GalleryTalk> m_talk;
    Ref<Text> m_links;
    Ref<TextInput> m_say;
    Ref<Button> m_speak;
    BOOST_DESCRIBE_CLASS(GalleryWords, (Component), (), (), (m_talk, m_links, m_say, m_speak))
};

const KnownType<GalleryWords> known;

}  // namespace

#pragma once

#include "engine/scene/routine.h"
#include "engine/ui/text.h"

/// An alpaca and what she says, letter by letter. She begins with the words that the layout gives her.
class GalleryTalk : public engine::Component {
public:
    void Say(const std::string& text);  ///< as it stands: tags in it are letters like others

private:
    void Created() override;
    void Shown() override;
    void Type();
    engine::Routine TypeLetters();

    std::string m_greeting;
    engine::Ref<engine::Text> m_words;
    engine::RoutineHandle m_typing;

    BOOST_DESCRIBE_CLASS(GalleryTalk, (engine::Component), (), (), (m_words))
};

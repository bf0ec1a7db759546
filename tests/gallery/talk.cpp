#include "talk.h"

#include "engine/scene/type.h"
#include "stage.h"

using namespace engine;

static const KnownType<GalleryTalk> known;

void GalleryTalk::Created() {
    m_greeting = m_words->GetText();
    object().GetInChildren<GalleryStage>()->Add(Looks[0], 0);
}

void GalleryTalk::Shown() {
    m_words->SetTags(true);
    m_words->SetText(m_greeting);
    Type();
}

void GalleryTalk::Say(const std::string& text) {
    if (text.empty() || !object().IsActive()) return;  // who leaves the page while writing hears no answer
    m_words->SetTags(false);
    m_words->SetText(text);
    Type();
}

void GalleryTalk::Type() {
    Stop(m_typing);
    m_typing = Start(TypeLetters());
}

Routine GalleryTalk::TypeLetters() {
    for (int count = 0; count <= m_words->CharacterCount(); ++count) {
        m_words->SetVisibleCharacters(count);
        co_await RealSeconds(0.03);
    }
    m_words->SetVisibleCharacters(-1);
}

#pragma once

#include "engine/base/shared.h"
#include "engine/ui/text_input.h"

namespace tundrel {

class Character;

/// The name of somebody, which his owner may change: kit/name with this. A name that is too short is refused.
class NameEditor : public engine::Component {
public:
    void Show(const engine::Shared<Character>& character, bool mayChange);
    bool IsWriting() const { return Input().IsWriting(); }

private:
    void Created() override;
    void OnNameChanged();
    engine::TextInput& Input() const { return *object().Get<engine::TextInput>(); }

    engine::Shared<Character> m_character;
    engine::Ref<engine::Object> m_pencil;
    BOOST_DESCRIBE_CLASS(NameEditor, (engine::Component), (), (), (m_pencil))
};

}  // namespace tundrel

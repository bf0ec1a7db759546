#include "ui/characters/widgets/name_editor.h"

#include "core/kvr_utils.h"
#include "core/tell_player.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<NameEditor> known;

void NameEditor::Created() {
    Input().OnEnd.Add([this](const std::string&) { OnNameChanged(); });
}

void NameEditor::Show(const engine::Shared<Character>& character, bool mayChange) {
    m_character = character;
    Input().SetText(character->Name);
    Input().SetInteractable(mayChange);
    m_pencil->SetActive(mayChange);
}

void NameEditor::OnNameChanged() {
    const std::string& name = Input().GetText();
    if (!m_character || m_character->IsDeleted || name == m_character->Name) return;
    if (!KVRUtils::IsLongEnoughName(name)) {
        Input().SetText(m_character->Name);
        return TellInPanel("NameTooShort");
    }
    m_character->SetName(name);
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel

#include "ui/characters/widgets/name_editor.h"

#include "core/tell_player.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<NameEditor> known("NameEditor");

/// Letters, not bytes; those beyond the basic plane count twice, as they always did.
static std::size_t LengthOf(const std::string& name) {
    std::size_t length = 0;
    for (const unsigned char byte : name) length += (byte & 0xC0) == 0x80 ? 0 : byte >= 0xF0 ? 2 : 1;
    return length;
}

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
    constexpr std::size_t ShortestName = 3;
    const std::string& name = Input().GetText();
    if (!m_character || m_character->IsDeleted || name == m_character->Name) return;
    if (LengthOf(name) < ShortestName) {
        Input().SetText(m_character->Name);
        return TellInPanel("NameTooShort");
    }
    m_character->SetName(name);
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel

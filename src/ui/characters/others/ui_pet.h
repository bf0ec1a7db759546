#pragma once

#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/name_editor.h"

namespace tundrel {

class Pet;

/// One pet: its name, and what it does for the farm.
class UI_Pet : public UIPanel {
public:
    void init(const engine::Shared<Pet>& pet);

private:
    void Shown() override;

    engine::Shared<Pet> m_pet;
    engine::Ref<NameEditor> m_NameText;
    engine::Ref<engine::Text> m_DescriptionText;
    engine::Ref<engine::Object> m_cat, m_dog;  // what each of them is like
    BOOST_DESCRIBE_CLASS(UI_Pet, (UIPanel), (), (), (m_NameText, m_DescriptionText, m_cat, m_dog))
};

}  // namespace tundrel

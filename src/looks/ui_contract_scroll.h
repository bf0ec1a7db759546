#pragma once

#include <string>

#include "engine/ui/text_input.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// The scroll on which the player gives his farm a name.
class UI_ContractScroll : public UIPanel {
public:
    void OnNameChanged(const std::string& name);
    void SignDocument();

private:
    void Created() override;
    void Shown() override;

    std::string originName;  // the last one that will do
    engine::Ref<engine::TextInput> NameText;
    BOOST_DESCRIBE_CLASS(UI_ContractScroll, (UIPanel), (), (), (NameText))
};

}  // namespace tundrel

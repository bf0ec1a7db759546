#pragma once

#include "core/event_bus.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/name_editor.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

/// A nest wobbles, and out comes a baby. A tap hurries it. The baby belongs to the farm from the first moment on.
class UI_BreedingPanel : public UIPanel {
public:
    void SetBreedAnimation(const EventArgs& args);

private:
    void Frame() override;
    void Hidden() override;
    engine::Routine Wobble();
    static void MoveIn(const engine::Shared<Alpaca>& baby);

    EventArgs m_args;
    bool m_isHurried = false;

    engine::Ref<engine::Object> m_nest, m_burst;
    BOOST_DESCRIBE_CLASS(UI_BreedingPanel, (UIPanel), (), (), (m_nest, m_burst))
};

/// The newborn, its name and how rare it is.
class UI_BreedingResultPanel : public UIPanel {
public:
    void setUIAlpacaStyle(const EventArgs& args);
    void ScreenCancel() override {}  ///< only its button ends it
    void OnSubmitButtonClick() { UIPanel::ScreenCancel(); }

private:
    void Hidden() override;

    engine::Shared<Alpaca> m_baby;

    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<NameEditor> m_nameText_InputField;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<engine::Object> m_burst;
    BOOST_DESCRIBE_CLASS(UI_BreedingResultPanel, (UIPanel), (), (),
                         (m_stage, m_nameText_InputField, m_rarityCard, m_burst))
};

}  // namespace tundrel

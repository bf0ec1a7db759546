#pragma once

#include "core/event_bus.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/moment.h"
#include "ui/characters/widgets/name_editor.h"
#include "ui/characters/widgets/rarity_card.h"

namespace tundrel {

/// A nest that can hardly wait: ears look out, duck again, and then somebody leaps up. A tap hurries it. The baby
/// belongs to the farm from the first moment on.
class UI_BreedingPanel : public Moment {
public:
    void SetBreedAnimation(const EventArgs& args);

private:
    void Shown() override;
    void Hidden() override;
    void CloseNest();
    void Peep(float height, float seconds);
    engine::Routine Wobble();
    static void CheckReview();
    static void MakeSpecial(Alpaca& baby);
    static void MoveIn(const engine::Shared<Alpaca>& baby);

    EventArgs m_args;
    engine::Tween m_hop;

    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<engine::Object> m_nest, m_top, m_burst;
    BOOST_DESCRIBE_CLASS(UI_BreedingPanel, (Moment), (), (), (m_stage, m_nest, m_top, m_burst))
};

/// The newborn leaps out of the wool; then come how rare it is, its name, and its welcome.
class UI_BreedingResultPanel : public Moment {
public:
    void setUIAlpacaStyle(const EventArgs& args);
    void ScreenCancel() override {}  ///< only its button ends it
    void OnSubmitButtonClick() { UIPanel::ScreenCancel(); }

private:
    void Hidden() override;
    void LeapOut();

    engine::Shared<Alpaca> m_baby;

    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<NameEditor> m_nameText_InputField;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<engine::Image> m_sky, m_flash;
    engine::Ref<engine::Object> m_burst, m_hen, m_chick, SubmitButton;
    BOOST_DESCRIBE_CLASS(UI_BreedingResultPanel, (Moment), (), (),
                         (m_stage, m_nameText_InputField, m_rarityCard, m_sky, m_flash, m_burst, m_hen, m_chick,
                          SubmitButton))
};

}  // namespace tundrel

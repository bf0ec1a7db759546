#pragma once

#include <vector>

#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "items/look.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// New colours for an alpaca. It tries them on at once; only the last button changes its wool, and takes the pigment.
class UI_AlpacaEditor : public UIPanel {
public:
    void InitEditor(const EventArgs& args);

    void OnRevertButtonClick();
    void BuyAndApplyReskin();

    static int getCostPerTier(int tier);
    int Cost() const;  ///< of all that differs from what it wears now

private:
    using Pair = std::pair<int, int>;  // a colour: its index and its palette
    static constexpr int Slots = 3;

    void Created() override;
    void Shown() override;
    void onAlpacaColorButtonClick(int slot);
    void onavailableAlpacaColorButtonClick(int colour);
    void Try(int slot, Pair colour);
    bool IsWorn(int colour) const;
    engine::Color TriedOn(int slot) const;
    void MakePalette();
    void UpdateRessource();
    void ShowChoice();
    void ShowTins();
    static Pair ColourOf(const LookStats& look, int slot);
    static void SetColour(LookStats& look, int slot, Pair colour);

    engine::Shared<Alpaca> originAlpaca, m_alpaca;  // the real one, and the one before the mirror
    LookStats m_origin, m_look;
    int m_slot = 0;

    engine::Ref<engine::Text> m_alpacaName, m_CostText, m_buyWords;
    std::vector<engine::Ref<engine::Object>> m_alpacaColorButtons;
    std::vector<engine::Ref<engine::Object>> m_availableAlpacaColorButtons;
    engine::Ref<engine::Object> m_palette, m_stage;
    engine::Ref<engine::Image> m_bucketColour;
    engine::Ref<engine::Button> m_buy;

    BOOST_DESCRIBE_CLASS(UI_AlpacaEditor, (UIPanel), (), (),
                         (m_alpacaName, m_CostText, m_alpacaColorButtons, m_palette, m_stage, m_bucketColour, m_buy,
                          m_buyWords))
};

}  // namespace tundrel

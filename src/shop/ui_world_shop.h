#pragma once

#include <vector>

#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "shop/berry_deal.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

class WorldShop_ShopButton : public engine::Component {
public:
    void initButton(const BerryDeal& deal);

private:
    engine::Ref<engine::Text> PriceText, BonbonCountText;
    BOOST_DESCRIBE_CLASS(WorldShop_ShopButton, (engine::Component), (), (), (PriceText, BonbonCountText))
};

/// Granny's stall on the map of the world: three sizes of berries, each for tickets or for diamonds.
class UI_WorldShop : public UIPanel {
public:
    void InitShop();
    void ClosePanel();

private:
    void Created() override;
    void Shown() override;
    void UpdateRessources();
    void Buy(const BerryDeal& deal, const engine::Object& button);
    static void SayWhatIsMissing(BerryCurrency currency);

    double m_lockedUntil = 0;
    std::vector<engine::Ref<WorldShop_ShopButton>> TicketButton, DiamondButton;  // by size
    engine::Ref<SpeakerStage> GrannyImage;
    engine::Ref<engine::Object> BonbonImage;

    BOOST_DESCRIBE_CLASS(UI_WorldShop, (UIPanel), (), (), (TicketButton, DiamondButton, GrannyImage, BonbonImage))
};

}  // namespace tundrel

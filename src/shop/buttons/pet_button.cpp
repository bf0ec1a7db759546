#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "farm/dynamic_manager.h"
#include "framework/cost_text.h"
#include "items/inventory.h"
#include "shop/pet_deal.h"
#include "shop/ui_premium_shop.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

using namespace engine;

/// A cat or a dog for the farm. Whoever lives there already is called.
class UI_PremiumShop_Pets : public UI_PremiumShop_Button {
public:
    void InitButton() override;
    /// Nobody can move in while the player is at a market.
    PremiumState CheckPremiumState() const override {
        if (!DynamicManager::Instance) return PremiumState::Disabled;
        return IsOwned() ? PremiumState::Locked : PremiumState::Activ;
    }
    void OnPremiumButtonDone();

private:
    void Shown() override { m_stage->SetPet(petType); }
    bool IsOwned() const { return bool(Inventory::Instance().GetFirstItem(petType)); }
    static int DiamondPrice() { return GamedataHandler::GetPremiumTransferData(true, false).Pets; }

    std::string petType;
    Ref<Text> m_DescriptionText, m_PriceText;
    Ref<Object> ViewTransform, PriceTransform, m_tick, m_country;
    Ref<PetUIRenderer> m_stage;

    BOOST_DESCRIBE_CLASS(UI_PremiumShop_Pets, (UI_PremiumShop_Button), (), (),
                         (petType, m_DescriptionText, m_PriceText, ViewTransform, PriceTransform, m_tick, m_country,
                          m_stage))
};

static const auto known = KnownType<UI_PremiumShop_Pets>().Call<&UI_PremiumShop_Pets::OnPremiumButtonDone>();

void UI_PremiumShop_Pets::InitButton() {
    const bool isOwned = IsOwned();
    m_DescriptionText->SetText(LocaHelper::GetPhrase("IncreasesYourFarmHappinessByX", PetDeal::Happier));
    ShowCost(*m_PriceText, std::to_string(DiamondPrice()), PetDeal::CanPay(DiamondPrice()));
    ViewTransform->SetActive(isOwned);
    PriceTransform->SetActive(!isOwned);
    m_tick->SetActive(isOwned);
    m_country->SetActive(!isOwned);
}

void UI_PremiumShop_Pets::OnPremiumButtonDone() {
    Tell(HintStep::CLOSEPANEL);
    if (!IsOwned() && !PetDeal::CanPay(DiamondPrice())) return UI_PremiumShop::Instance->LeadToDiamonds();
    PetDeal::AdoptOrShow(petType, DiamondPrice());
}

}  // namespace tundrel

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "shop/pet_deal.h"
#include "ui/characters/widgets/character_stage.h"

// Plain buttons that sell one thing each, for a price that their panel sets.
namespace tundrel {

using namespace engine;

class UI_Shop_Pet_Button : public Component {
public:
    void initButton();
    void BuyPet() const {
        if (isAllreadyInFarm || PetDeal::CanPay(DiamondCost)) PetDeal::AdoptOrShow(m_itemType, DiamondCost);
    }

private:
    void Shown() override { m_stage->SetPet(m_itemType); }

    std::string m_itemType;
    int DiamondCost = 0;
    bool isAllreadyInFarm = false;
    Ref<PetUIRenderer> m_stage;
    Ref<Text> m_priceText, m_NameText, m_DescriptionText;
    Ref<Object> AllreadyBoughtBG, ShineObject, ViewTextObject, CostTextObject;
    BOOST_DESCRIBE_CLASS(UI_Shop_Pet_Button, (Component), (), (),
                         (m_itemType, DiamondCost, m_stage, m_priceText, m_NameText, m_DescriptionText,
                          AllreadyBoughtBG, ShineObject, ViewTextObject, CostTextObject))
};

class UI_Shop_PremiumItem_Button : public Component {
public:
    void initButton(const std::string& PremiumItemTypeName);
    void BuyItem() const;

private:
    std::string m_itemType;
    int AddedAmount = 1, DiamondCost = 0;
    Ref<Image> m_Icon;
    Ref<Text> m_priceText, m_NameText, m_DescriptionText;
    BOOST_DESCRIBE_CLASS(UI_Shop_PremiumItem_Button, (Component), (), (),
                         (AddedAmount, DiamondCost, m_Icon, m_priceText, m_NameText, m_DescriptionText))
};

/// Only shows what there is.
class UI_Shop_Ressource_Button : public Component {
public:
    void initButton(const std::string& itemTypeName, int ressourceType) {
        m_RessourceType = ressourceType;
        m_NameText->SetText(LocaHelper::GetItemName(itemTypeName));
        for (const auto& thing : m_heap->GetAllInChildren<Image>(true))
            thing->SetSprite(ItemFactory::GetItemSprite(itemTypeName));
    }

private:
    int m_RessourceType = 0;
    Ref<Text> m_NameText;
    Ref<Object> m_heap;
    BOOST_DESCRIBE_CLASS(UI_Shop_Ressource_Button, (Component), (), (), (m_NameText, m_heap))
};

namespace {

const auto knownPet = KnownType<UI_Shop_Pet_Button>().Call<&UI_Shop_Pet_Button::BuyPet>();
const auto knownItem = KnownType<UI_Shop_PremiumItem_Button>().Call<&UI_Shop_PremiumItem_Button::BuyItem>();
const KnownType<UI_Shop_Ressource_Button> knownRessource;

/// No panel of the game has them so far.
const PanelExample example("ShopItems", [] {
    auto& panel = PanelNavigator::Instance->Find("ShopItems");
    for (const auto& pet : panel.object().GetAllInChildren<UI_Shop_Pet_Button>(true)) pet->initButton();
    panel.object().GetInChildren<UI_Shop_PremiumItem_Button>(true)->initButton(goods::GoldenMegaphone);
    panel.object().GetInChildren<UI_Shop_Ressource_Button>(true)->initButton("Food", int(ResourceType::Food));
    Bus::TriggerEventGeneric(EventName::OpenUIPanel, {EventArgSpec(&panel)});
});

}  // namespace

void UI_Shop_Pet_Button::initButton() {
    isAllreadyInFarm = bool(Inventory::Instance().GetFirstItem(m_itemType));
    AllreadyBoughtBG->SetActive(isAllreadyInFarm);
    ViewTextObject->SetActive(isAllreadyInFarm);
    ShineObject->SetActive(!isAllreadyInFarm);
    CostTextObject->SetActive(!isAllreadyInFarm);
    m_NameText->SetText(LocaHelper::GetItemName(m_itemType));
    m_DescriptionText->SetText(LocaHelper::GetPhrase("IncreasesYourFarmHappinessByX", PetDeal::Happier));
    ShowCost(*m_priceText, std::to_string(DiamondCost), PetDeal::CanPay(DiamondCost));
}

void UI_Shop_PremiumItem_Button::initButton(const std::string& PremiumItemTypeName) {
    m_itemType = PremiumItemTypeName;
    m_Icon->SetSprite("large-" + ItemFactory::GetItemSprite(m_itemType));
    m_NameText->SetText(LocaHelper::GetItemName(m_itemType));
    m_DescriptionText->SetText(LocaHelper::GetItemDescription(m_itemType));
    ShowCost(*m_priceText, std::to_string(DiamondCost),
             BaseRessourcesManager::Instance->CanPurchaseWithPremium(DiamondCost));
}

void UI_Shop_PremiumItem_Button::BuyItem() const {
    if (!BaseRessourcesManager::Instance->CanPurchaseWithPremium(DiamondCost)) return;
    AskToProceed(LocaHelper::GetItemName(m_itemType), DiamondCost,
                 [type = m_itemType, amount = AddedAmount, price = DiamondCost] {
                     if (!BaseRessourcesManager::Instance->Purchase_WithPremium(price)) return;
                     PremiumItem::Create(0, 1, type, amount, true, InventoryOwner::Me);
                     Inventory::Instance().SaveInventory(false);
                     TellGladly(LocaHelper::GetPhrase("PurchaseOfXWasSuccesful", LocaHelper::GetItemName(type)));
                 });
}

}  // namespace tundrel

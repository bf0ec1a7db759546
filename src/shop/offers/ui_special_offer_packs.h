#pragma once

#include <string>
#include <vector>

#include "data/goods.h"
#include "engine/scene/object.h"
#include "shop/offers/offer_packs.h"
#include "shop/offers/ui_special_offer_element.h"

namespace tundrel {

/// A pack of things that are counted: each has a card with its picture and how many there are.
class UI_SpecialOffer_Pack : public UI_SpecialOffer_Element {
public:
    void init() override;
    std::string Title() const override;
    void StartButton() override { HandOut(); }

protected:
    struct Good {
        std::string type;
        int amount;
    };
    virtual std::vector<Good> Goods() const = 0;

private:
    engine::Ref<engine::Object> m_upper, m_lower;  // two rows of cards
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Pack, (UI_SpecialOffer_Element), (), (), (m_upper, m_lower))
};

class UI_SpecialOffer_Starterpack : public UI_SpecialOffer_Pack {
public:
    tundrel::OfferType OfferType() const override { return OfferType::StarterPack; }
    std::string Product() const override { return offer_packs::StarterPack::Product; }
    void init() override;

private:
    using Pack = offer_packs::StarterPack;
    std::vector<Good> Goods() const override {
        return {{"PremiumCoin", Pack::DiamondCount}, {goods::Tickets, Pack::TicketCount}};
    }

    engine::Ref<engine::Text> m_valueText;
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Starterpack, (UI_SpecialOffer_Pack), (), (), (m_valueText))
};

class UI_SpecialOffer_Berrypack : public UI_SpecialOffer_Pack {
public:
    tundrel::OfferType OfferType() const override { return OfferType::BerryPack; }
    std::string Product() const override { return offer_packs::BerryPack::Product; }

private:
    using Pack = offer_packs::BerryPack;
    std::vector<Good> Goods() const override {
        return {
            {"PremiumCoin", Pack::DiamondCount}, {goods::Tickets, Pack::TicketCount}, {goods::Berry, Pack::BerryCount}};
    }
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Berrypack, (UI_SpecialOffer_Pack), (), (), ())
};

class UI_SpecialOffer_BigPack : public UI_SpecialOffer_Pack {
public:
    tundrel::OfferType OfferType() const override { return OfferType::BigPack; }
    std::string Product() const override { return offer_packs::BigPack::Product; }

private:
    using Pack = offer_packs::BigPack;
    std::vector<Good> Goods() const override {
        return {{"PremiumCoin", Pack::DiamondCount},
                {goods::Key, Pack::KeyCount},
                {goods::Fabric, Pack::PatchesCount()},
                {goods::Pigment, Pack::PigmentCount}};
    }
    std::optional<std::int64_t> EndingTime() const override;
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_BigPack, (UI_SpecialOffer_Pack), (), (), ())
};

class UI_SpecialOffer_TrueAlpacaLove : public UI_SpecialOffer_Pack {
public:
    tundrel::OfferType OfferType() const override { return OfferType::AlpacaLove; }
    std::string Product() const override { return offer_packs::AlpacaLove::Product; }

private:
    using Pack = offer_packs::AlpacaLove;
    std::vector<Good> Goods() const override {
        return {{"PremiumCoin", Pack::DiamondCount}, {goods::Tickets, Pack::TicketCount}};
    }
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_TrueAlpacaLove, (UI_SpecialOffer_Pack), (), (), ())
};

/// Nothing to take here: for three hours there are more diamonds in every pack of the shop.
class UI_SpecialOffer_SuperSale : public UI_SpecialOffer_Element {
public:
    tundrel::OfferType OfferType() const override { return OfferType::SuperSale; }
    std::string Title() const override;
    void StartButton() override { GotoSaleShop(); }
    void GotoSaleShop();

private:
    std::optional<std::int64_t> EndingTime() const override;
    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_SuperSale, (UI_SpecialOffer_Element), (), (), ())
};

}  // namespace tundrel

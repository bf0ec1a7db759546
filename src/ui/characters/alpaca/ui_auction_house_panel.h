#pragma once

#include <vector>

#include "engine/ui/list.h"
#include "framework/ui_panel.h"
#include "scenes/curtain.h"
#include "ui/characters/alpaca/auction.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/moment.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/characters/widgets/skills_display_element.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

/// One alpaca on offer, in the limelight; sold, its place is empty.
class AlpacaBuyPreviewCard : public engine::Component {
public:
    void Init(const engine::Shared<Alpaca>& alpaca);  ///< none: sold
    engine::Button& BuyButton() const { return *m_buyButton; }
    engine::Button& BuyPremiumButton() const { return *m_buyPremiumButton; }

    engine::Shared<Alpaca> m_alpaca;

private:
    void ShowPrice(engine::Button& button, int price, int owned);

    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<engine::Text> m_nameText, m_powerText;
    engine::Ref<engine::Image> m_cloth, m_trendImage;
    engine::Ref<SkillsDisplayElement> m_market, m_wool;
    engine::Ref<engine::Button> m_buyButton, m_buyPremiumButton;
    engine::Ref<engine::Object> m_paper, m_soldOut;
    BOOST_DESCRIBE_CLASS(AlpacaBuyPreviewCard, (engine::Component), (), (),
                         (m_stage, m_nameText, m_powerText, m_cloth, m_trendImage, m_market, m_wool, m_buyButton,
                          m_buyPremiumButton, m_paper, m_soldOut))
};

/// The alpaca market: three on offer every four hours, and tickets for those who leave the farm.
class UI_AuctionHousePanel : public UIPanel {
public:
    void initBuyWindow();
    void initAuction(const engine::Shared<Alpaca>& selected);

    void OnShopButtonClick();  ///< the other side: buying or selling
    void OnSellButtonClick();
    void RefreshByPremiumCoins();
    void RefreshByAds();
    void OnAuctionTicketIconClick();  ///< what tickets are for

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void OnUpdateUI();
    void ShowOffers(bool turnsCards);
    engine::Routine TurnCards();
    void UpdateTime();
    void BuyAlpaca(AlpacaBuyPreviewCard& card, bool withDiamonds);
    void TakeHome(const engine::Shared<Alpaca>& alpaca, bool withDiamonds);

    void ShowHerd();
    engine::Ref<engine::Object> Row(engine::RecyclingList& list, int index);
    void ShowPortrait(engine::RawImage& face, int index);
    void selectAlpaca(engine::Shared<Alpaca> alpaca);
    void ShowSide(bool isSelling);
    static bool IsBusy(const Alpaca& alpaca);

    Auction m_auction;
    bool m_isSelling = false;
    int m_shownSecond = -1;
    std::vector<engine::Shared<Alpaca>> m_alpacas;  // that could be sold
    engine::Shared<Alpaca> m_selected;

    engine::Ref<engine::Object> m_BuyPanel, m_SellPanel;
    engine::Ref<engine::Rect> m_purse, AuctionTicketButtonRect;
    std::vector<engine::Ref<AlpacaBuyPreviewCard>> m_shopAlpacaCards;
    engine::Ref<engine::Text> toShopButtonText, m_refreshText, m_refreshCoinReset, m_nameText, m_currentAlpacaPower,
        m_currentAlpacaAuctionTickets;
    engine::Ref<engine::Object> AdResetButton;
    engine::Ref<engine::RecyclingList> m_herd;
    engine::Ref<SpeakerStage> m_auctioneer;
    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<SkillsDisplayElement> m_market, m_wool;
    engine::Ref<engine::Button> m_sellButton;

    BOOST_DESCRIBE_CLASS(UI_AuctionHousePanel, (UIPanel), (), (),
                         (m_BuyPanel, m_SellPanel, m_purse, AuctionTicketButtonRect, m_shopAlpacaCards,
                          toShopButtonText, m_refreshText, m_refreshCoinReset, m_nameText, m_currentAlpacaPower,
                          m_currentAlpacaAuctionTickets, AdResetButton, m_herd, m_auctioneer, m_stage, m_rarityCard,
                          m_market, m_wool, m_sellButton))
};

/// The hammer falls three times, the curtain opens, and the new one of the herd struts in. A tap hurries it.
class UI_AuctionAnimationPanel : public Moment {
public:
    void init(const engine::Shared<Alpaca>& alpaca);
    void Confirm() { ScreenCancel(); }

private:
    void Hidden() override;
    engine::Routine Present();

    engine::Shared<Alpaca> m_alpaca;
    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    engine::Ref<engine::Text> m_name;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<Curtain> m_curtain;
    engine::Ref<engine::Image> m_light;
    engine::Ref<engine::Object> m_paper, m_hammer, m_ConfirmButton, m_burst, m_rain;
    BOOST_DESCRIBE_CLASS(UI_AuctionAnimationPanel, (Moment), (), (),
                         (m_stage, m_name, m_paper, m_rarityCard, m_curtain, m_light, m_hammer, m_ConfirmButton,
                          m_burst, m_rain))
};

}  // namespace tundrel

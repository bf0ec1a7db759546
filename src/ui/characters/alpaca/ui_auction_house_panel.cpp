#include "ui/characters/alpaca/ui_auction_house_panel.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/deliberate.h"
#include "farm/edit/preview_render_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/play_sound.h"
#include "scenes/views/item_ui_element.h"
#include "ui/characters/alpaca/alpaca_sale.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/characters/widgets/explain.h"
#include "ui/messages/ui_validation_popup.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<AlpacaBuyPreviewCard> card;
const auto known = KnownType<UI_AuctionHousePanel>()
                       .Call<&UI_AuctionHousePanel::OnShopButtonClick>()
                       .Call<&UI_AuctionHousePanel::OnSellButtonClick>()
                       .Call<&UI_AuctionHousePanel::RefreshByPremiumCoins>()
                       .Call<&UI_AuctionHousePanel::RefreshByAds>()
                       .Call<&UI_AuctionHousePanel::OnAuctionTicketIconClick>();
const auto bow = KnownType<UI_AuctionAnimationPanel>().Call<&UI_AuctionAnimationPanel::Confirm>();

const PanelEvent<UI_Director> opens(EventName::OpenAuctionHouseUI, [](UI_Director& ui, const EventArgs& args) {
    ui.closeAllOpenPanels();
    if (args.Holds<Shared<Alpaca>>(0) && args.Value<Shared<Alpaca>>(0))
        ui.AuctionHousePanel->initAuction(args.Value<Shared<Alpaca>>(0));
    else
        ui.AuctionHousePanel->initBuyWindow();
    ui.setActiveMenuPanel(*ui.AuctionHousePanel, true);
});
const PanelEvent<UI_Director> bows(EventName::OpenBuyAlpacaAuctionAnimation,
                                   [](UI_Director& ui, const EventArgs& args) {
                                       ui.setActiveMenuPanel(*ui.AlpacaAuctionAnimationPanel, true);
                                       ui.AlpacaAuctionAnimationPanel->init(args.Value<Shared<Alpaca>>(0));
                                   });

const PanelExample example(
    "AuctionHouse",
    [] {
        ExampleAlpaca();
        ChangeCounter(goods::Tickets, 340);
        Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
        constexpr uint Level = 12;
        constexpr Rarity OnOffer[] = {Rarity::rare, Rarity::uncommon, Rarity::epic};
        const auto offers = Auction::Offers();
        for (std::size_t i = 0; i < std::min(offers.size(), std::size(OnOffer)); ++i) {
            offers[i]->SetRarity(OnOffer[i]);
            offers[i]->SetStats(Customview{Inventory::Instance().GetRandomLookByRarity(OnOffer[i])});
            offers[i]->SetCombatStats(Alpaca::GetCombatValues(true, OnOffer[i], Level,
                                                              GamedataHandler::GetAlpacaStatTemplateData(Level), true));
        }
        PanelExample::Then([] { Bus::TriggerEvent(EventName::UpdateUI); });
    },
    2);
void ShowBow() {
    Bus::TriggerEventGeneric(EventName::OpenBuyAlpacaAuctionAnimation, {EventArgSpec(ExampleAlpaca())});
    Moment::ShowItsEnd("AlpacaAuctionAnimation");
}
const PanelExample bowExample("AlpacaAuctionAnimation", ShowBow, 4);

using goods::Tickets;

int WoolSkill(const Alpaca& alpaca) { return std::max(1, alpaca.SkillLevel().Making(ResourceType::Wool)); }

void ShowTrend(Image& image, const Alpaca& alpaca) {
    const std::string picture = TrendOf(alpaca).skill;
    image.object().SetActive(!picture.empty());
    if (!picture.empty()) image.SetSprite(picture);
}

}  // namespace

// --- One on offer

void AlpacaBuyPreviewCard::Init(const Shared<Alpaca>& alpaca) {
    m_alpaca = alpaca;
    m_paper->SetActive(alpaca != nullptr);
    m_soldOut->SetActive(!alpaca);
    if (!alpaca) return m_stage->disableCamera();
    m_stage->SetAlpaca(alpaca);
    m_nameText->SetText(alpaca->Name);
    m_cloth->SetColor(RarityCard::ColorOf(alpaca->ItemRarity()));
    m_nameText->SetColor(RarityCard::InkOn(alpaca->ItemRarity()));
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(alpaca->GetTradingPower()));
    m_market->setSkill(SkillsDisplayElement::Skill::Trading, alpaca->SkillLevel().CombatLevel);
    m_wool->setSkill(SkillsDisplayElement::Skill::Wool, WoolSkill(*alpaca));
    ShowTrend(*m_trendImage, *alpaca);
    ShowPrice(*m_buyButton, Auction::TicketPrice(*alpaca), CounterAmount(Tickets));
    ShowPrice(*m_buyPremiumButton, IsTaught() ? 0 : Auction::DiamondPrice(*alpaca),
              BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins);
}

void AlpacaBuyPreviewCard::ShowPrice(Button& button, int price, int owned) {
    button.object().SetActive(price > 0);
    ShowCost(*button.object().Find("Amount")->Get<Text>(), std::to_string(price), owned >= price);
}

// --- Buying

void UI_AuctionHousePanel::Created() {
    for (const auto& card : m_shopAlpacaCards) {
        card->BuyButton().OnClick.Add([this, card] { BuyAlpaca(*card, false); });
        card->BuyPremiumButton().OnClick.Add([this, card] { BuyAlpaca(*card, true); });
    }
    Bus::StartListening(EventName::UpdateUI, this, &UI_AuctionHousePanel::OnUpdateUI);
}

void UI_AuctionHousePanel::Shown() {
    m_auction.Load();
    Report("auction_house_open");
    ShowCost(*m_refreshCoinReset, std::to_string(Auction::DiamondCost),
             BaseRessourcesManager::Instance->CanPurchaseWithPremium(Auction::DiamondCost));
    AdResetButton->SetActive(GoogleMobileAdsManager::Offers(AdType::RefreshAuctionHouse));
    if (m_isSelling) return ShowHerd();
    m_auctioneer->Show("CharactersAuctioneer");
    ShowOffers(m_auction.CheckRefresh());
}

void UI_AuctionHousePanel::OnUpdateUI() {
    if (!object().IsActive()) return;
    if (m_isSelling)
        ShowHerd();
    else
        ShowOffers(false);
}

void UI_AuctionHousePanel::ShowSide(bool isSelling) {
    constexpr float BesideTheSheet = -150;
    m_isSelling = isSelling;
    m_BuyPanel->SetActive(!isSelling);
    m_SellPanel->SetActive(isSelling);
    if (!isSelling && object().IsActive()) m_auctioneer->Show("CharactersAuctioneer");
    m_purse->SetPosition({isSelling ? BesideTheSheet : 0, 0});
    toShopButtonText->SetText(LocaHelper::GetSingleWord(isSelling ? "BuyAlpacas" : "SellAlpacas"));
}

void UI_AuctionHousePanel::initBuyWindow() {
    ShowSide(false);
    if (object().IsActive()) ShowOffers(m_auction.CheckRefresh());
    Tell(Trigger::SELECTAUCTIONBUYBUTTON);
}

void UI_AuctionHousePanel::ShowOffers(bool turnsCards) {
    StopAll();
    for (const auto& card : m_shopAlpacaCards) {
        Tween::KillAll(card->object());
        card->object().SetScale(Vec3(1));
    }
    if (turnsCards) {
        for (const auto& card : m_shopAlpacaCards) card->Init(nullptr);
        Start(TurnCards());
        return;
    }
    const auto offers = Auction::Offers();
    for (std::size_t i = 0; i < m_shopAlpacaCards.size(); ++i)
        m_shopAlpacaCards[i]->Init(i < offers.size() ? offers[i] : nullptr);
}

/// One after the other, rare ones with a fanfare.
Routine UI_AuctionHousePanel::TurnCards() {
    constexpr float HalfTurn = 0.2f;
    const auto offers = Auction::Offers();
    for (std::size_t i = 0; i < m_shopAlpacaCards.size(); ++i) {
        auto& card = *m_shopAlpacaCards[i];
        Tween::ScaleX(card.object(), 0, HalfTurn).Ease(Ease::InQuad);
        co_await Seconds(HalfTurn);
        card.Init(i < offers.size() ? offers[i] : nullptr);
        Tween::ScaleX(card.object(), 1, HalfTurn).Ease(Ease::OutBack);
        const bool isRare = card.m_alpaca && card.m_alpaca->ItemRarity() > Rarity::rare;
        PlaySound(isRare ? SoundType::ItemReward_Popup_Rare : SoundType::UI_Click_Nr2);
    }
}

void UI_AuctionHousePanel::Frame() {
    if (!m_isSelling && m_auction.CheckRefresh()) {
        ShowOffers(true);
        Deliberate::Rest(*m_BuyPanel);
    }
    const int left = m_auction.SecondsLeft();
    if (left == m_shownSecond) return;
    m_shownSecond = left;
    UpdateTime();
}

void UI_AuctionHousePanel::UpdateTime() { m_refreshText->SetText(KVRUtils::ConvertSecToFormat(m_shownSecond, 1)); }

void UI_AuctionHousePanel::BuyAlpaca(AlpacaBuyPreviewCard& card, bool withDiamonds) {
    const auto alpaca = card.m_alpaca;
    if (!alpaca) return;
    const int diamonds = withDiamonds ? Auction::DiamondPrice(*alpaca) : 0;
    const auto& inventory = Inventory::Instance();
    const bool canBuy = BaseRessourcesManager::Instance->CanPurchaseWithPremium(diamonds) &&
                        inventory.GetFarmAlpacaCount() < inventory.GetAlpacaSize();
    if (diamonds > 0 && canBuy)
        AskToProceed(alpaca->Name, diamonds, [this, alpaca] { TakeHome(alpaca, true); });
    else
        TakeHome(alpaca, withDiamonds);
}

void UI_AuctionHousePanel::TakeHome(const Shared<Alpaca>& alpaca, bool withDiamonds) {
    switch (Auction::Buy(alpaca, withDiamonds)) {
        case Auction::Refusal::None:
            break;
        case Auction::Refusal::HerdIsFull:
            return TellInPanel("AlpacaLimitReached", MessageKind::GOTOSTABLEMESSAGE);
        case Auction::Refusal::TooFewTickets:
            return OpenPremiumShop({ShopLayer::Diamonds}, "Resource Redirect");
        case Auction::Refusal::TooFewDiamonds:  // the way to the shop is open already
        case Auction::Refusal::Gone:
            return;
    }
    PlaySound(SoundType::Alpaca_Buy);
    ShowOffers(false);
    Bus::TriggerEventGeneric(EventName::OpenBuyAlpacaAuctionAnimation, {EventArgSpec(alpaca)});
    Tell(Trigger::BUYAUCTIONALPACA);
}

void UI_AuctionHousePanel::RefreshByPremiumCoins() {
    if (m_auction.SecondsLeft() == 0 || m_auction.HasJustBegun()) return;  // nobody pays for what comes by itself
    auto& manager = *BaseRessourcesManager::Instance;
    if (!manager.CanPurchaseWithPremium(Auction::DiamondCost))
        return OpenPremiumShop({ShopLayer::Diamonds}, "Resource Redirect");
    if (!manager.AddPremiumCoins(-Auction::DiamondCost, true)) return;
    Report("auction_house_refresh", {{"duration", m_auction.SecondsLeft()},
                                     {"diamonds_used", Auction::DiamondCost},
                                     {"diamonds_final", manager.PlayerPurse().PremiumCoins}});
    m_auction.EndNow();
    ShowOffers(m_auction.CheckRefresh());
}

void UI_AuctionHousePanel::RefreshByAds() {
    if (m_auction.SecondsLeft() == 0) return;
    const auto refresh = [panel = Ref<UI_AuctionHousePanel>(this)] {
        if (!panel) return;
        panel->m_auction.EndNow();
        const bool isNew = panel->m_auction.CheckRefresh();
        if (panel->object().IsActive() && !panel->m_isSelling) panel->ShowOffers(isNew);
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(refresh, AdType::RefreshAuctionHouse);
}

// --- Selling

void UI_AuctionHousePanel::OnAuctionTicketIconClick() {
    Explain(*AuctionTicketButtonRect, LocaHelper::GetItemName(Tickets), LocaHelper::GetItemDescription(Tickets));
}

void UI_AuctionHousePanel::OnShopButtonClick() {
    if (m_isSelling) return initBuyWindow();
    Tell(HintStep::SELECTAUCTIONSELLBUTTON);
    initAuction(nullptr);
}

void UI_AuctionHousePanel::initAuction(const Shared<Alpaca>& selected) {
    m_selected = selected;
    ShowSide(true);
    if (object().IsActive()) ShowHerd();
}

void UI_AuctionHousePanel::ShowHerd() {
    auto& inventory = Inventory::Instance();
    m_alpacas = inventory.GetAlpacas(true, InventoryOwner::Me);
    std::ranges::copy(inventory.GetAlpacas(true, InventoryOwner::Hikeing), std::back_inserter(m_alpacas));
    if (!std::ranges::count(m_alpacas, m_selected)) m_selected = m_alpacas.empty() ? nullptr : m_alpacas.front();
    m_herd->Fill(int(m_alpacas.size()), [this](RecyclingList& list, int index) { return Row(list, index); });
    if (m_selected) selectAlpaca(m_selected);
}

bool UI_AuctionHousePanel::IsBusy(const Alpaca& alpaca) {
    return alpaca.Owner() == InventoryOwner::Hikeing || alpaca.IsHeroAlpaca() || alpaca.IsBusy(true, true);
}

Ref<Object> UI_AuctionHousePanel::Row(RecyclingList& list, int index) {
    constexpr auto Butter = Color::Hex(0xF8D077), Cream = Color::Hex(0xFAE4C3);
    const auto alpaca = m_alpacas[std::size_t(index)];
    const auto row = list.NewRow("Seller");
    const auto room = alpaca->GetPlacedBuilding();
    const bool isChosen = alpaca == m_selected;
    row->Find("Name")->Get<Text>()->SetText(alpaca->Name);
    row->Find("Where")->Get<Text>()->SetText(alpaca->Owner() == InventoryOwner::Hikeing
                                                 ? LocaHelper::GetPhrase("OnAHike")
                                             : room ? LocaHelper::GetRoomName(room->ItemTypeName())
                                                    : LocaHelper::GetPhrase("InTheMeadow"));
    row->Find("Busy")->SetActive(IsBusy(*alpaca));
    row->Find("Ring")->SetActive(isChosen);
    row->Find("Paper")->Get<Image>()->SetColor(isChosen ? Butter : Cream);
    row->Find("Market")->Get<SkillsDisplayElement>()->setSkill(SkillsDisplayElement::Skill::Trading,
                                                               alpaca->SkillLevel().CombatLevel);
    row->Find("Wool")->Get<SkillsDisplayElement>()->setSkill(SkillsDisplayElement::Skill::Wool, WoolSkill(*alpaca));
    ShowTrend(*row->Find("TrendImage")->Get<Image>(), *alpaca);
    ShowPortrait(*row->Find("Face")->Get<RawImage>(), index);
    auto& press = *row->Get<Button>();
    press.OnClick.RemoveAll();
    press.OnClick.Add([this, alpaca] { selectAlpaca(alpaca); });
    return row;
}

/// It may be drawn only after the row has gone to somebody else.
void UI_AuctionHousePanel::ShowPortrait(RawImage& face, int index) {
    face.SetTexture(nullptr);
    if (!PreviewRenderManager::instance) return;
    const auto alpaca = m_alpacas[std::size_t(index)];
    PreviewRenderManager::instance->SetRenderTexture(
        alpaca->UniqueID, RenderPreview::Alpaca, face,
        [this, index, alpaca, face = Ref<RawImage>(&face)](const PreviewRenderManager::Picture& picture) {
            const bool isStillHis = index < int(m_alpacas.size()) && m_alpacas[std::size_t(index)] == alpaca;
            const auto row = m_herd->RowAt(index);
            if (isStillHis && face && (!row || face->object().IsInside(*row))) face->SetTexture(picture);
        });
}

void UI_AuctionHousePanel::selectAlpaca(Shared<Alpaca> alpaca) {
    if (std::exchange(m_selected, alpaca) != alpaca) m_herd->Refresh();
    m_stage->SetAlpaca(alpaca);
    m_nameText->SetText(alpaca->Name);
    m_rarityCard->SetRarity(alpaca->ItemRarity());
    m_currentAlpacaPower->SetText(BaseRessourcesManager::RessourceFormating(alpaca->GetTradingPower()));
    m_market->setSkill(SkillsDisplayElement::Skill::Trading, alpaca->SkillLevel().CombatLevel);
    m_wool->setSkill(SkillsDisplayElement::Skill::Wool, WoolSkill(*alpaca));
    const bool isUnique = alpaca->ItemRarity() == Rarity::unique;
    m_currentAlpacaAuctionTickets->SetText(isUnique ? "-" : "+" + std::to_string(alpaca_sale::TicketsFor(*alpaca)));
    m_sellButton->SetNotYet(IsBusy(*alpaca));
}

void UI_AuctionHousePanel::OnSellButtonClick() {
    if (!m_selected) return;
    if (IsBusy(*m_selected)) return TellInPanel("CannotSellBusyAlpacas");
    const auto sold = [panel = Ref<UI_AuctionHousePanel>(this)] {
        if (panel) panel->m_selected = nullptr;
        Bus::TriggerEvent(EventName::UpdateUI);
    };
    alpaca_sale::Ask(m_selected, sold, &AuctionTicketButtonRect->object());
}

// --- The new one

void UI_AuctionAnimationPanel::init(const Shared<Alpaca>& alpaca) {
    m_alpaca = alpaca;
    m_stage->SetAlpaca(alpaca);
    m_name->SetText(alpaca->Name);
    m_rarityCard->SetRarity(alpaca->ItemRarity());
    m_light->SetColor(Mix(RarityCard::ColorOf(alpaca->ItemRarity()), Color(1, 1, 1), 0.45f));
    for (const auto& later : {m_burst, m_rain, m_ConfirmButton, m_paper, Ref(&m_rarityCard->object())})
        later->SetActive(false);
    BePatient();
    StopAll();
    Start(Present());
}

/// Going once, going twice, sold!
Routine UI_AuctionAnimationPanel::Present() {
    constexpr float Raised = 38, Behind = 760;
    Object& alpaca = m_stage->object();
    const Vec3 place = alpaca.Position();
    alpaca.SetPosition(place + Vec3(Behind, 0, 0));
    m_hammer->SetActive(true);
    m_hammer->SetScale(Vec3(1));
    m_hammer->SetRotationZ(Raised);
    for (int blow = 0; blow < 3; ++blow) {
        co_await Wait(0.28f);
        Tween::Sequence()
            .Append(Tween::Turn(*m_hammer, 0, 0.08f).Ease(Ease::InQuad))
            .Append(Tween::Turn(*m_hammer, Raised, 0.2f));
        PlaySound(SoundType::UI_Click_Nr2);
    }
    co_await Wait(0.25f);
    BePatient();
    Tween::Scale(*m_hammer, 0.01f, 0.2f);
    m_curtain->Open();
    PlaySound(SoundType::Alpaca_AuctionReveal);
    co_await Wait(0.35f);
    Tween::Jump(alpaca, place, 60, 0.75f, 3);
    co_await Seconds(0.8f);
    m_burst->SetActive(true);
    m_rain->SetActive(true);
    feel::Squash(alpaca);
    PopUp(*m_paper);
    Stamp(m_rarityCard->object(), 0.25f);
    PlaySound(SoundType::Alpaca_Reaction_Sound);
    PopUp(*m_ConfirmButton, 0.45f);
}

void UI_AuctionAnimationPanel::Hidden() {
    Moment::Hidden();
    const auto alpaca = std::exchange(m_alpaca, nullptr);
    if (alpaca && !IsTaught()) {  // on the farm, and not on the map from which he came
        GoToFarm();
        Bus::TriggerEventGeneric(EventName::ZoomToAlpaca, {EventArgSpec(alpaca)});
    }
    Tell(Trigger::CLOSEAUCTIONANIMATIONPANEL);
    Bus::TriggerEvent(EventName::UpdateAlpacaCount);
}

}  // namespace tundrel

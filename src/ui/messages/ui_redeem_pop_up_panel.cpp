/*
 * Shows a waiting parcel of goods, or a whole farm, and hands it over or drops it according to the
 * answer. The event leads through MayBeAnswered to Init, which fills the widgets, and only then is
 * the panel opened; the button lands in SubmitNews, which branches on the stored news type. Goods
 * are read from RedeemParcel::Waiting(), while a farm comes from the save offered in
 * FirebaseManager or, failing that, from the parcel. Hidden reads Redeeming to tell a taken farm
 * from a refused one, so that flag has to be settled before the panel closes.
 */
#include "ui/messages/ui_redeem_pop_up_panel.h"

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/rect.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/ui_input_controller.h"
#include "game/game_data_manager.h"
#include "items/golden_booths.h"
#include "items/inventory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "online/firebase_manager.h"
#include "online/redeem_modul.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "scenes/scene_management.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/farm/fly_home.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_RedeemPopUpPanel>()
                       .Call<&UI_RedeemPopUpPanel::SubmitNews>()
                       .Call<&UI_RedeemPopUpPanel::ScreenCancel>();

/// Over a talk or a lesson no tap would reach it.
bool MayBeAnswered(const UI_Director& ui) {
    return !ui.IsOnTransmissionCooldown() && !ui.IsShown(ui.DialogUIPanel) &&
           UIInputControllerBehaviour::LockedAllowedUIElement.empty();
}

const PanelEvent<UI_Director> opens(EventName::OpenRedeemPopUpPanel, [](UI_Director& ui, const EventArgs& args) {
    if (!MayBeAnswered(ui)) return;  // the news comes again
    ui.RedeemPopupPanel->Init(args.Value<NewsElement>(0));
    ui.Open(ui.RedeemPopupPanel);
});

// Fills the waiting parcel and then goes through the real event, so MayBeAnswered applies here
// too. Claiming books the goods just as for any other parcel.
const PanelExample example("RedeemPopup", [] {
    RedeemParcel::Waiting() = RedeemModul{50, "0#5|5|7#2", "example", RedeemModul::Empty};
    Bus::TriggerEventGeneric(EventName::OpenRedeemPopUpPanel,
                             {EventArgSpec(NewsElement{NewsType::GotRedeemCodeDiamond, {}})});
});

// Offers the player his own current save as the other farm, so the choice can be shown without a
// second phone; just the level reckoned from 5000 XP may differ.
const PanelExample twoFarms("RedeemPopup-Farms", [] {
    FirebaseManager::Instance->offeredSave = FileBasedPrefs::GetFileToString();
    FirebaseManager::Instance->offeredXP = 5000;
    Bus::TriggerEventGeneric(EventName::OpenRedeemPopUpPanel,
                             {EventArgSpec(NewsElement{NewsType::GotRedeemCodeSaveGame, {}})});
});

// Kept out of the table below because a booth is made by ItemFactory and not as a plain resource
// or premium item.
constexpr int GoldenBooth = 1;

/// The player's own farm, as he has left it on another phone.
const std::string* FarmInCloud() {
    // The pointer leads into FirebaseManager's own string, so it must not be used once the offered
    // save has been dropped.
    const auto client = FirebaseManager::Instance;
    return client && client->offeredSave ? &*client->offeredSave : nullptr;
}

std::string LevelInWords(int level) { return LocaHelper::GetSingleWord("Level") + " " + std::to_string(level); }

struct Code {
    int code;
    const char* type;
    bool isPremium;
};
// isPremium decides whether a code becomes a PremiumItem or a ResourceItem, and with that how it
// is booked in GetItemsByCode.
constexpr Code codes[] = {{0, goods::Tickets, false},   {2, goods::Fabric, false}, {3, goods::Key, false},
                          {4, goods::Pigment, false},   {5, goods::Berry, true},   {6, goods::AlpacaVoucher, true},
                          {7, goods::SkinVoucher, true}};

}  // namespace

UI_RedeemPopUpPanel::Items UI_RedeemPopUpPanel::GetItemsByCode(const RedeemModul& parcel, bool addToInventory) {
    constexpr auto Me = InventoryOwner::Me;
    Items items;
    for (const auto& [code, count] : parcel.Items()) {
        if (code == GoldenBooth) {
            const std::string booth(GoldenBooths[0]);
            items.push_back(ItemFactory::Instance->GetLootboxItem(
                booth, addToInventory, 0, -1, addToInventory ? Me : InventoryOwner::TradingObjects, true));
            continue;
        }
        // A code without a row adds nothing and raises no error. Code 0 with a count of 5 gives
        // one ResourceItem of five Tickets, whereas code 5 gives a PremiumItem of Berry.
        for (const auto& [known, type, isPremium] : codes) {
            if (known != code) continue;
            if (isPremium)
                items.push_back(addToInventory ? PremiumItem::Create(0, 1, type, int(count), true, Me)
                                               : std::make_shared<PremiumItem>(1, type, int(count), Me));
            else
                items.push_back(std::make_shared<ResourceItem>(count, type, Me));
            // The ResourceItem above is just for the returned list, so the amount has to be booked
            // here. Premium goods are left out, as they went through PremiumItem::Create instead.
            if (addToInventory && !isPremium)
                BaseRessourcesManager::Instance->AddResource(ResourceItem(count, type, Me));
        }
    }
    return items;
}

// Books the goods but leaves the parcel waiting: the caller must settle it, or a second call gives
// everything again. The diamonds are not in the returned list. Saving follows the booking so that
// the new items are included.
UI_RedeemPopUpPanel::Items UI_RedeemPopUpPanel::HandOver(const RedeemModul& parcel) {
    if (parcel.Gems > 0) BaseRessourcesManager::Instance->AddPremiumCoins(parcel.Gems, false);
    const auto items = GetItemsByCode(parcel, true);
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    return items;
}

// The panel is used again for each news, so all texts and flags are set afresh. The plain texts
// come first because AskForFarm overwrites three of them when there is a choice between two farms.
void UI_RedeemPopUpPanel::Init(const NewsElement& news) {
    m_newsElement = news;
    Redeeming = false;
    const auto& parcel = RedeemParcel::Waiting();
    m_submitButtonText->SetText(LocaHelper::GetSingleWord("Claim"));
    m_titleText->SetText(LocaHelper::GetSingleWord("RedeemHeader"));
    m_bodyText->SetText("");
    Items items;
    if (parcel && news.newsType == NewsType::GotRedeemCodeDiamond) {
        if (parcel->Gems != 0)
            items.push_back(
                std::make_shared<ResourceItem>(uint(parcel->Gems), "PremiumCoin", InventoryOwner::TradingObjects));
        for (const auto& item : GetItemsByCode(*parcel, false)) items.push_back(item);
    } else if (news.newsType == NewsType::GotRedeemCodeSaveGame) {
        m_bodyText->SetText(LocaHelper::GetPhrase("YouGotANewSaveGame"));
    }
    // A farm from a parcel has no counterpart to compare with, so it keeps the plain text and the
    // level fields of the choice stay hidden.
    const bool isChoice = news.newsType == NewsType::GotRedeemCodeSaveGame && FarmInCloud();
    m_here->SetActive(isChoice);
    m_levelOnline->object().SetActive(isChoice);
    if (isChoice) AskForFarm();
    // Has to follow AskForFarm, which may still fill the body text; an empty one hides its whole
    // frame.
    m_bodyText->object().Parent()->SetActive(!m_bodyText->GetText().empty());
    reward_pickMaterial->object().SetActive(!items.empty());
    constexpr std::size_t InARow = 4;
    constexpr float OneRow = 146, More = 276;
    // The diamonds count as one entry: with three kinds of goods that makes four and the height
    // stays 146, with a fourth kind it is five and becomes 276.
    reward_pickMaterial->object().Get<Rect>()->SetHeight(items.size() > InARow ? More : OneRow);
    reward_pickMaterial->Init(
        items,
        [](const Shared<Item>& item) { Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)}); },
        false);
}

/// The one of the cloud is another one, but not always the one that he wants.
void UI_RedeemPopUpPanel::AskForFarm() {
    m_titleText->SetText(LocaHelper::GetFeedbackMessageHeader("NewerSaveFileSync"));
    m_bodyText->SetText(LocaHelper::GetFeedbackMessageText("NewerSaveFileSync"));
    m_submitButtonText->SetText(LocaHelper::GetSingleWord("Online"));
    m_levelHere->SetText(LevelInWords(GamedataHandler::GetPlayerLevel().Level));
    // FirebaseManager::Instance needs no check here, since Init calls this only when FarmInCloud()
    // found a save. The level of the other farm is worked out from its XP, without loading it.
    m_levelOnline->SetText(LevelInWords(GamedataHandler::LevelWith(int(FirebaseManager::Instance->offeredXP)).Level));
}

void UI_RedeemPopUpPanel::Shown() {
    UIInputControllerBehaviour::DisableCameraMovement = true;
    if (StartupNewsRoller::Instance) StartupNewsRoller::Instance->Told();
    PlaySound(SoundType::ItemReward_Popup);
}

void UI_RedeemPopUpPanel::Hidden() {
    UIInputControllerBehaviour::DisableCameraMovement = false;
    // Redeeming is set by ClaimSaveGame alone, so closing the panel in any other way counts as a
    // refusal of the farm.
    const bool isRefused = !Redeeming && !world::IsTearingDown();  // who leaves the game has not answered
    if (m_newsElement.newsType == NewsType::GotRedeemCodeSaveGame && isRefused) DropSaveGame();
    // Comes after the drop, so that the next news no longer meets the refused farm.
    Bus::TriggerEvent(EventName::TriggerNextNews);
}

void UI_RedeemPopUpPanel::SubmitNews() {
    if (m_newsElement.newsType == NewsType::GotRedeemCodeSaveGame) return ClaimSaveGame();
    ClaimGoods();
    ScreenCancel();
}

void UI_RedeemPopUpPanel::ClaimGoods() {
    // A copy, because the parcel is settled below while its contents are still being used. With a
    // cloud farm still undecided nothing is booked, as the goods would go into a farm that may be
    // replaced.
    const auto parcel = RedeemParcel::Waiting();
    if (!parcel || !parcel->HasGoods() || FarmInCloud()) return;  // it comes again once he has chosen his farm
    const auto items = HandOver(*parcel);
    const Vec3 from = m_submitButtonText->object().WorldPosition();
    if (parcel->Gems > 0) FlyHome(from, "PremiumCoin", 6);
    // Resources pass 6 to FlyHome and other items 1; empty entries are skipped.
    for (const auto& item : items)
        if (item) FlyHome(from, item->ItemTypeName(), Cast<ResourceItem>(item) ? 6 : 1);
    // Settled only after HandOver has booked the goods, and before the data is submitted.
    RedeemParcel::SettleGoods();
    if (const auto client = FirebaseManager::Instance) client->SubmitDataToFirebase(false);
    PlaySound(SoundType::ItemCollect_Generic);
}

/// The player's own farm gives way only to one that can be read.
void UI_RedeemPopUpPanel::ClaimSaveGame() {
    const auto& parcel = RedeemParcel::Waiting();
    const std::string* farm = FarmInCloud();
    // The cloud's farm goes first; the parcel's is considered only if there is none.
    if (!farm && parcel && parcel->HasSaveGame()) farm = &parcel->SaveGame;
    // Must be known before CloseAllPanels, because Hidden would otherwise take the farm for
    // refused and drop it. One that can't be read leaves this false and is dropped that way.
    Redeeming = farm && FileBasedPrefs::GetFileFromString(*farm);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    if (!farm) return;
    // Told after the panels are closed, or the message would be closed along with them.
    if (!Redeeming) return TellInPanel("BrokenSaveGame");
    GameDataManager::Instance->IsDownloadScreen = true;
    SceneManagement::Instance->SwitchToLoading();  // while one farm takes the place of the other
    // Handed over as a copy, since farm points into the very save or parcel that DropSaveGame
    // clears. That call stays last, after the new farm has been saved.
    FirebaseManager::Instance->ApplySave(std::string(*farm));
    FileBasedPrefs::SaveSafely();
    DropSaveGame();
}

/// That of another phone is shown first; a farm from a parcel comes after it.
void UI_RedeemPopUpPanel::DropSaveGame() {
    // One call drops one farm. If both are waiting, the first call removes the cloud's and the
    // parcel's stays until the next.
    if (FarmInCloud())
        FirebaseManager::Instance->DropOfferedSave();
    else
        RedeemParcel::DropSaveGame();
}

}  // namespace tundrel

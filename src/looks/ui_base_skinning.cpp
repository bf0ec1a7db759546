#include "looks/ui_base_skinning.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/memory_manager.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/openings.h"
#include "engine/app/system.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/controls.h"
#include "engine/ui/rect.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "looks/office_gate.h"
#include "online/firebase_manager.h"
#include "scenes/play_sound.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_BaseSkinning>("UI_BaseSkinning")
                       .Call<&UI_BaseSkinning::OnSubmitButtonClick>("OnSubmitButtonClick")
                       .Call<&UI_BaseSkinning::OnBuyButtonClick>("OnBuyButtonClick")
                       .Call<&UI_BaseSkinning::OnBuyVoucherButtonClick>("OnBuyVoucherButtonClick")
                       .Call<&UI_BaseSkinning::OnCancelButtonClick>("OnCancelButtonClick");

const PanelEvent<UI_Director> opens(EventName::OpenBaseSkinningUI, [](UI_Director& ui) {
    if (OfficeAllows(opens::BaseSkinning.office)) ui.Open(ui.BaseSkinningUIPanel);
});
/// The farm has its own look, or tries on another.
void ShowExample(const std::string& category, bool isAnother) {
    ExampleRoom("Office", 3)->ChangeLevel(3);
    Bus::TriggerEvent(EventName::OpenBaseSkinningUI);
    auto& wardrobe = *UI_Director::Get().BaseSkinningUIPanel->object().Get<UI_BaseSkinning>();
    wardrobe.setSkinsButtons(category);
    if (isAnother) wardrobe.spawnedSkinButtons.back()->PressableButton->Click();
}
constexpr float ViewArrives = 1.2f;
const PanelExample examples[] = {{"BaseSkinning", [] { ShowExample("house", false); }, ViewArrives},
                                 {"BaseSkinning-Barn", [] { ShowExample("barn", true); }, ViewArrives},
                                 {"BaseSkinning-Gate", [] { ShowExample("gate", true); }, ViewArrives}};

constexpr const char* Voucher = goods::SkinVoucher;

int Vouchers() { return Inventory::Instance().GetCountByType(Voucher); }

std::string CostText(int cost) { return cost == 0 ? LocaHelper::GetSingleWord("Free") : std::to_string(cost); }

}  // namespace

void UI_BaseSkinning::Created() {
    for (const auto& tab : spawnedCategoryButtons)
        tab->object().Get<Toggle>()->OnChange.Add([this, category = tab->Category()](bool on) {
            if (on && category != m_lastselectedCategory) setSkinsButtons(category);
        });
}

void UI_BaseSkinning::Shown() {
    pressedSame = 0;
    skinningSave = SkinningSave::Load();
    const auto categories = Inventory::Instance().GetAllSkinCategories();
    for (const auto& tab : spawnedCategoryButtons)
        tab->object().SetActive(std::ranges::count(categories, tab->Category()) > 0);
    StyleFactory::Instance->ActivateChanging();
    StyleFactory::Instance->IsInBaseSkinning = true;
    isInteractionLocked = false;
    const bool isKnown = std::ranges::count(categories, m_lastselectedCategory) > 0;
    if (!categories.empty()) setSkinsButtons(isKnown && !IsTaught() ? m_lastselectedCategory : categories.front());

    Bus::TriggerEventGeneric(EventName::HideInGameUI, {EventArg{.valueBool = false}});
    BaseGridSystem::Instance->DisableAllItemsViews(true, true, false);
    ProcessManager::Instance->DisableViews();
    Report("skinning_open");
}

/// However it was closed, the farm takes off what was only tried on.
void UI_BaseSkinning::Hidden() {
    if (const auto looks = StyleFactory::Instance) {
        looks->CancelStyling();
        looks->IsInBaseSkinning = false;
    }
    for (const auto& button : std::exchange(spawnedSkinButtons, {}))
        if (button) button->object().Destroy();
    if (const auto sound = AudioManager::Instance) sound->SetMusicVolume(1);
    if (!BaseGridSystem::Instance) return;  // the farm is left altogether
    Bus::TriggerEventGeneric(EventName::HideInGameUI, {EventArg{.valueBool = true}});
    BaseGridSystem::Instance->EnableAllItemView(false);
    if (const auto jobs = ProcessManager::Instance) jobs->EnableViews();
}

void UI_BaseSkinning::OnCancelButtonClick() {
    if (isInteractionLocked) return;
    m_lastselectedSkin.clear();
    UIPanel::ScreenCancel();
}

// --- What there is to choose from

void UI_BaseSkinning::setSkinsButtons(const std::string& category) {
    if (isInteractionLocked) return;
    auto& looks = *StyleFactory::Instance;
    looks.CancelStyling();
    looks.ActivateChanging();
    if (category != m_lastselectedCategory) m_lastselectedSkin.clear();
    m_lastselectedCategory = category;
    for (const auto& tab : spawnedCategoryButtons) {
        tab->object().Get<Toggle>()->SetOn(tab->Category() == category);
        tab->SelectCategory(tab->Category() == category);
    }
    for (const auto& button : std::exchange(spawnedSkinButtons, {})) button->object().Destroy();
    for (const auto& [part, skin] : GamedataHandler::GetAllSkinning(category)) {
        constexpr int EverybodyHasIt = -1;
        if (GamedataHandler::SkinningCost(category, skin) == EverybodyHasIt && !skinningSave.Owns(skin))
            skinningSave.Unlock(skin);
        const auto button = Template("panels/BaseSkin").Copy(m_skins.Get()).Get<BaseSkinningButton>();
        button->PressableButton->OnClick.Add([this, category, skin] { SelectButton(category, skin); });
        button->object().SetName(skin);
        button->InitIcon(category, skin);
        spawnedSkinButtons.push_back(button);
    }
    constexpr float Buttons = 426, Margin = 32, Look = 146, Friend = 200;
    const float taken = Buttons + Margin + Look * float(spawnedSkinButtons.size());
    m_friend->SetActive(object().Get<Rect>()->Width() - taken > Friend);
    std::string shown = m_lastselectedSkin;
    if (shown.empty())
        for (const auto& button : spawnedSkinButtons)
            if (looks.IsSelected(category, button->m_skin)) shown = button->m_skin;
    SelectButton(category, shown);
    Tell(Trigger::SELECTSKINNINGCATEGORY);
}

void UI_BaseSkinning::SelectButton(const std::string& category, const std::string& skin) {
    if (isInteractionLocked) return;
    const bool isSame = category == m_lastselectedCategory && skin == m_lastselectedSkin;
    pressedSame = isSame ? pressedSame + 1 : 0;
    m_lastselectedCategory = category;
    m_lastselectedSkin = skin;
    CheckBundle(category, skin);
    if (m_missingStyle.empty() && pressedSame <= 1)
        Bus::TriggerEventGeneric(EventName::SetBaseSkin,
                                 {EventArg{.valueString = category}, EventArg{.valueString = skin}});
    ShowSkinButtons();
    ShowPrices();
    updateConfirmButtonText();
    Tell(Trigger::SELECTSKINNINGSTYLE);
}

void UI_BaseSkinning::CheckBundle(const std::string& category, const std::string& skin) {
    m_missingStyle.clear();
    if (FirebaseManager::CheckStyleBundle(skin, category, true)) return;
    m_missingStyle = skin;
    if (MemoryManager::GetLowDiskSpace())
        TellInPanel("DiscFull");
    else if (!app::IsOnline())
        TellInPanel("GoOnlineToDownload");
}

void UI_BaseSkinning::Frame() {
    const bool isDownloading = !m_missingStyle.empty();
    DownloadIcon->SetActive(isDownloading);
    CloseButton->SetInteractable(!isInteractionLocked);
    if (!isDownloading) {
        checkDownloadStart = false;
        return;
    }
    if (!checkDownloadStart && app::IsOnline()) {
        checkDownloadStart = true;
        FirebaseManager::CheckOnDemandBundles(GameDataManager::Instance->GetRequiredAssetsByStyle(false),
                                              FirebaseManager::StyleSkinUpdate);
    }
    if (!FirebaseManager::CheckStyleBundle(m_missingStyle, m_lastselectedCategory, true)) return;
    Bus::TriggerEventGeneric(EventName::SetBaseSkin, {EventArg{.valueString = m_lastselectedCategory},
                                                      EventArg{.valueString = std::exchange(m_missingStyle, {})}});
}

// --- What it costs

void UI_BaseSkinning::ShowSkinButtons() {
    for (const auto& button : spawnedSkinButtons) {
        const bool isOwned = skinningSave.Owns(button->m_skin);
        const int cost = GamedataHandler::SkinningCost(button->m_category, button->m_skin);
        button->m_skinCost->SetActive(!isOwned);
        button->m_skinCost->Find("Icon")->SetActive(cost > 0);
        button->m_skinCost->Find("Amount")->Get<Text>()->SetText(CostText(cost));
        button->OwnedIcon->SetActive(isOwned);
        const bool isTapped = button->m_skin == m_lastselectedSkin;
        button->SetState(isTapped  ? BaseSkinningButton::Selected
                         : isOwned ? BaseSkinningButton::Owned
                                   : BaseSkinningButton::NotOwned);
    }
}

void UI_BaseSkinning::ShowPrices() {
    const int diamonds = GamedataHandler::SkinningCost(m_lastselectedCategory, m_lastselectedSkin);
    const int vouchers = GamedataHandler::SkinningVoucherCostCost(m_lastselectedCategory, m_lastselectedSkin);
    ShowCost(*DiamondCost, CostText(diamonds), BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins >= diamonds);
    ShowCost(*SkinVoucherCost, std::to_string(vouchers), Vouchers() >= vouchers);
    const bool isOwned = skinningSave.Owns(m_lastselectedSkin);
    BuyButton->object().SetActive(!isOwned);
    BuyVoucherButton->object().SetActive(!isOwned);
    SubmitButton->object().SetActive(isOwned);
}

void UI_BaseSkinning::updateConfirmButtonText() {
    const bool isWorn = StyleFactory::Instance->GetCurrentSelectedSkind(m_lastselectedCategory) == m_lastselectedSkin;
    SubmitButtonText->SetText(LocaHelper::GetSingleWord(isWorn ? "Selected" : "Select"));
    SubmitButton->SetNotYet(isWorn);
}

// --- Choosing and buying

void UI_BaseSkinning::OnSubmitButtonClick() {
    if (isInteractionLocked || !skinningSave.Owns(m_lastselectedSkin)) return;
    StyleFactory::Instance->Choose(m_lastselectedCategory, m_lastselectedSkin);
    updateConfirmButtonText();
}

std::string UI_BaseSkinning::NameOfChosen() const {
    return LocaHelper::GetBaseSkinningCategory(m_lastselectedCategory);
}

void UI_BaseSkinning::OnBuyButtonClick() {
    const std::string skin = m_lastselectedSkin;
    const int cost = GamedataHandler::SkinningCost(m_lastselectedCategory, skin);
    if (isInteractionLocked || skinningSave.Owns(skin)) return;
    if (BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins < cost)
        return OpenPremiumShop({ShopLayer::Diamonds}, "Base Skinning Redirect");
    const auto unlock = [this, skin, cost] {
        if (skin != m_lastselectedSkin || skinningSave.Owns(skin)) return;  // answered twice
        if (!ProcessManager::Instance->CheckCostByCoin(cost)) return;
        if (cost > 0)
            Report("skin_purchase", {{"skin_name", skin},
                                     {"diamonds_used", cost},
                                     {"diamonds_final", BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins}});
        Unlock();
    };
    cost == 0 ? unlock() : AskToProceed(NameOfChosen(), cost, unlock);
}

void UI_BaseSkinning::OnBuyVoucherButtonClick() {
    const std::string skin = m_lastselectedSkin;
    const int cost = GamedataHandler::SkinningVoucherCostCost(m_lastselectedCategory, skin);
    if (isInteractionLocked || skinningSave.Owns(skin)) return;
    if (Vouchers() < cost) return TellInPanel("NotEnoughVoucher");
    const auto unlock = [this, skin, cost] {
        if (skin != m_lastselectedSkin || skinningSave.Owns(skin) || Vouchers() < cost) return;
        if (cost > 0) Inventory::Instance().ReduceCount(Voucher, cost, true, 1, -1, InventoryOwner::Me);
        Unlock();
    };
    cost == 0 ? unlock() : AskToProceed(NameOfChosen(), cost, unlock, Voucher);
}

void UI_BaseSkinning::Unlock() {
    skinningSave.Unlock(m_lastselectedSkin);
    StyleFactory::Instance->Choose(m_lastselectedCategory, m_lastselectedSkin);
    SelectButton(m_lastselectedCategory, m_lastselectedSkin);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    if (IsTaught()) Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{.valueBool = false}});
    Start(PurchaseSkinAnimation());
}

Routine UI_BaseSkinning::PurchaseSkinAnimation() {
    constexpr float Celebration = 3.5f;
    isInteractionLocked = true;
    UnlockAnimation->SetActive(true);
    AudioManager::Instance->SetMusicVolume(0.2f);
    PlaySound(SoundType::Style_Unlock);
    co_await Seconds(Celebration);
    UnlockAnimation->SetActive(false);
    isInteractionLocked = false;
    AudioManager::Instance->SetMusicVolume(1);
    Tell(Trigger::PRESSBUYSKIN);
}

}  // namespace tundrel

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/report.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "economy/progress_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/most_alpacas.h"
#include "scenes/play_sound.h"
#include "ui/characters/widgets/speaker_stage.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const PanelEvent<UI_Director> opens(EventName::OpenCertificatePanel, &UI_Director::CertificatePanel);
constexpr const char* Certificate_KEY = "ACTK";

int Bought() { return ProgressManager::Instance->GetRawValue(Certificate_KEY).AllTimeCollectedAmount(); }

/// A certificate beyond that would give nothing.
bool CanFarmGrow() { return Inventory::Instance().GetAlpacaSize() < MostAlpacas; }

const PanelExample example("Certificate", [] {
    BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins = 240;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, Certificate_KEY, 2 - Bought());
    Bus::TriggerEvent(EventName::OpenCertificatePanel);
});

}  // namespace

/// A certificate on the wall: it hangs there already, is the next one, or has its place only.
class UI_CertificatesButton : public Component {
public:
    enum State { NotYet, Owned, Current };
    void InitButton(State state) {
        NotOwnedPanel->SetActive(state == NotYet);
        OwnedPanel->SetActive(state == Owned);
        CurrentPanel->SetActive(state == Current);
        constexpr float Pale = 0.32f;  // it can be seen where it will hang
        for (const auto& part : m_diploma->GetAllInChildren<Image>(true)) part->SetAlpha(state == NotYet ? Pale : 1);
        ShowCost(*DiamondCostText, std::to_string(DiamondCost),
                 BaseRessourcesManager::Instance->CanPurchaseWithPremium(DiamondCost));
        m_laterCostText->SetText(std::to_string(DiamondCost));
    }
    int Price() const { return DiamondCost; }
    Object& Diploma() const { return *m_diploma; }
    Button& Buy() const { return *CurrentPanel->GetInChildren<Button>(true); }

private:
    int DiamondCost = 0;
    Ref<Object> NotOwnedPanel, OwnedPanel, CurrentPanel, m_diploma;
    Ref<Text> DiamondCostText, m_laterCostText;
    BOOST_DESCRIBE_CLASS(UI_CertificatesButton, (Component), (), (),
                         (DiamondCost, NotOwnedPanel, OwnedPanel, CurrentPanel, m_diploma, DiamondCostText,
                          m_laterCostText))
};

/// Each certificate allows the farm one more alpaca. They are earned one after the other, as at school.
class UI_CertificatesUI : public UIPanel {
public:
    void ClickedOnBuy(int buttonID);

private:
    void Created() override;
    void Shown() override;
    void updateButtons();
    void Earn(int buttonID);
    void Hang(Object& diploma);

    std::vector<Ref<UI_CertificatesButton>> uI_CertificatesButtons;  // in the order in which they are earned
    Ref<Object> CertAnimation, m_noMorePlaces;
    Ref<SpeakerStage> m_examiner;
    BOOST_DESCRIBE_CLASS(UI_CertificatesUI, (UIPanel), (), (),
                         (uI_CertificatesButtons, CertAnimation, m_noMorePlaces, m_examiner))
};

static const KnownType<UI_CertificatesButton> knownButton;
static const KnownType<UI_CertificatesUI> known;

void UI_CertificatesUI::Created() {
    for (int i = 0; i < int(uI_CertificatesButtons.size()); ++i)
        uI_CertificatesButtons[std::size_t(i)]->Buy().OnClick.Add([this, i] { ClickedOnBuy(i); });
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_CertificatesUI::updateButtons);
}

void UI_CertificatesUI::Shown() {
    CertAnimation->SetActive(false);
    m_examiner->Show("CharactersGranny");
    updateButtons();
    ShowHud(false);
}

void UI_CertificatesUI::updateButtons() {
    const int bought = Bought();
    const bool isWorthIt = CanFarmGrow();
    for (int i = 0; i < int(uI_CertificatesButtons.size()); ++i) {
        const bool isNext = i == bought && isWorthIt;
        uI_CertificatesButtons[std::size_t(i)]->InitButton(i < bought ? UI_CertificatesButton::Owned
                                                           : isNext   ? UI_CertificatesButton::Current
                                                                      : UI_CertificatesButton::NotYet);
    }
    m_noMorePlaces->SetActive(!isWorthIt && bought < int(uI_CertificatesButtons.size()));
}

void UI_CertificatesUI::ClickedOnBuy(int buttonID) {
    if (buttonID != Bought()) return;
    const int price = uI_CertificatesButtons.at(std::size_t(buttonID))->Price();
    if (!BaseRessourcesManager::Instance->CanPurchaseWithPremium(price))
        return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Certificate");
    const std::string name = texts::Get(std::string("Shop/Certificate/") + std::to_string(buttonID + 1));
    AskToProceed(name + "\n" + texts::Get("Phrases/CertificateHelpsUntil"), price,
                 [this, buttonID] { Earn(buttonID); });
}

void UI_CertificatesUI::Earn(int buttonID) {
    const auto& button = *uI_CertificatesButtons.at(std::size_t(buttonID));
    auto& purse = *BaseRessourcesManager::Instance;
    if (buttonID != Bought() || !CanFarmGrow()) return;
    if (!purse.Purchase_WithPremium(button.Price())) return;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, Certificate_KEY, 1);
    Bus::TriggerEvent(EventName::UpdateUI);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    updateButtons();
    Report("prem_alpacacertificate_purchase",
           {{"diamonds_used", button.Price()}, {"diamonds_final", purse.PlayerPurse().PremiumCoins}});
    PlaySound(SoundType::Style_Unlock);
    m_examiner->Cheer();
    Hang(button.Diploma());
}

/// On the wall with two blows of a hammer, in paper rain.
void UI_CertificatesUI::Hang(Object& diploma) {
    constexpr float Blow = 0.12f;
    CertAnimation->SetActive(false);
    CertAnimation->SetActive(true);
    diploma.SetRotationZ(0);
    Tween::Sequence()
        .Append(Tween::Turn(diploma, 5, Blow))
        .Append(Tween::Turn(diploma, -8, Blow))
        .Append(Tween::Turn(diploma, 0, Blow));
}

}  // namespace tundrel

#include "world/hikes/hike_alpaca_selection.h"

#include "core/tell_player.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "world/hikes/ui_hike.h"

namespace tundrel {

using namespace engine;

bool HikeAlpacaSelection::CanSpareSomebody() {
    constexpr std::size_t FewestOnTheFarm = 3;
    if (Inventory::Instance().GetAlpacas(true, InventoryOwner::Me).size() >= FewestOnTheFarm) return true;
    TellInPanel("NoAlpacaForHikeAvailable");
    return false;
}

void HikeAlpacaSelection::ShowWhoCouldGo() {
    selectedAlpaca = nullptr;
    m_startHikeButton->SetInteractable(false);
    m_selectAlpacaPanel->SetActive(true);
    clearSpawnedElements_AlpacaSelection();
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me)) {
        if (alpaca->IsBusy(true, true)) continue;
        Object& row = SelectButton_Alpaca->Copy(m_alpacaListContentParent.Get());
        row.SetActive(true);
        m_buttons.push_back(row.Get<UIAlpacaHikeButton>());
        m_buttons.back()->SetupButton(alpaca, [this, i = int(m_alpacas.size())] { onAlpacaButtonClick(i); });
        m_alpacas.push_back(alpaca);
    }
}

void HikeAlpacaSelection::onAlpacaButtonClick(int idx) {
    m_startHikeButton->SetInteractable(true);
    selectedAlpaca = m_alpacas[std::size_t(idx)];
    if (m_selectedButton) m_selectedButton->DeselectButton();
    m_selectedButton = m_buttons[std::size_t(idx)];
    m_selectedButton->SelectButton();
}

void HikeAlpacaSelection::clearSpawnedElements_AlpacaSelection() {
    for (const auto& button : m_buttons) button->object().Destroy();
    m_buttons.clear();
    m_alpacas.clear();
    m_selectedButton = nullptr;
}

}  // namespace tundrel

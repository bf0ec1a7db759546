#include "ui/farm/ui_farm_info_popup.h"

#include <cmath>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "farm/characters/base_happiness_manager.h"
#include "items/inventory.h"
#include "items/kinds/pet.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<UI_FarmInfoPopup>().Call<&UI_FarmInfoPopup::OnPetButtonClick>();

void UI_FarmInfoPopup::Shown() {
    updateBaseHappiness();
    setPetBonus();
    ShowLevel();
}

static std::string More(int percent) { return LocaHelper::GetPhrase("Percent", "+" + std::to_string(percent)); }

void UI_FarmInfoPopup::updateBaseHappiness() {
    constexpr Color Active = Color::Hex(0x5B3129), Inactive = Color::Hex(0x5D8546);
    constexpr float Small = 0.8f, Pale = 0.5f;
    const auto happiness = BaseHappinessManager::Instance;
    if (!happiness) return;
    const auto now = std::size_t(happiness->CurrentHappinessState());
    for (std::size_t i = 0; i < m_faces.size(); ++i) {
        m_HappinessPercentageBrackets[i]->SetColor(i == now ? Active : Inactive);
        m_HappinessPercentageBrackets[i]->SetText(More(BaseHappinessManager::HAPPINESS_INCREASE * int(i)));
        m_faces[i]->SetAlpha(i == now ? 1 : Pale);
        m_faces[i]->object().SetScale(Vec3(i == now ? 1 : Small));
    }
    const float width = m_happinessBar->Width();
    m_happinessBar_indicator->SetPosition({happiness->BaseHappiness() * width - width / 2, 0});
    const int percent = int(std::lround(happiness->GetProductionImprovePercentage()));
    productionImprovePercentageText->SetText(More(percent));
}

void UI_FarmInfoPopup::setPetBonus() {
    const auto pets = Inventory::Instance().GetPets(InventoryOwner::Me).size();
    m_hasNoPetInfoText->SetActive(pets < 1);
    m_petBonusText_value->object().SetActive(pets > 0);
    m_petBonusText_value->SetText(More(BaseHappinessManager::PET_HAPPINESS_INCREASE * int(pets)));
}

void UI_FarmInfoPopup::ShowLevel() {
    const auto& level = GamedataHandler::GetPlayerLevel();
    m_level->SetText(std::to_string(level.Level));
    m_points->updateFillAmount(int(level.currentXP), int(level.NextLVLXP), true);
    m_points->object().Get<ProgressBar>()->SetText(BaseRessourcesManager::RessourceFormating(level.currentXP) + " / " +
                                                   BaseRessourcesManager::RessourceFormating(level.NextLVLXP));
}

void UI_FarmInfoPopup::OnPetButtonClick() {
    Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    OpenPremiumShop({ShopLayer::Pets, ShopLayer::Diamonds}, "Pet Info Redirect");
}

}  // namespace tundrel

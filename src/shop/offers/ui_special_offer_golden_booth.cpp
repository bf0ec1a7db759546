#include "shop/offers/ui_special_offer_golden_booth.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/base_room.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/built_pictures.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "scenes/object_pooler.h"
#include "shop/offers/ui_special_offer_panel.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_SpecialOffer_GoldenBooth>().Call<&UI_SpecialOffer_GoldenBooth::StartButton>();

/// The farm goes to its showcase, and there it stands.
void Reveal() {
    const auto showcase = BaseRoom::Of(Booth::GetShowcase());
    if (!showcase || !showcase->selectionBehaviour) return;
    const Vec3 middle = showcase->selectionBehaviour->CenterOfBorder(*showcase);
    const std::function<void()> sparkle = [middle] {
        constexpr float RevealSeconds = 3.5f;
        if (const auto pool = ObjectPooler::instance)
            pool->SpawnFromPool("FX_RoomFinish", middle, Quat(1, 0, 0, 0), RevealSeconds);
    };
    LookAt(middle + Vec3(0, 0, -6), sparkle);
}

}  // namespace

void UI_SpecialOffer_GoldenBooth::Created() {
    m_explain->OnClick.Add([this] { onBoothButtonClick(); });
}

void UI_SpecialOffer_GoldenBooth::init() {
    m_boothItem = offer_packs::GoldenBooth::Preview();
    const auto& item = *m_boothItem;
    const std::string built = BuiltPicture(item.ItemTypeName());
    m_wall->SetSprite(BuiltBack(built));
    m_counter->SetSprite(built + "-front");
    m_stats->Show(item.CombatStats());
    constexpr int Most = 4;  // in a row; of more, none stands alone in the second
    const int values = int(item.CombatStats().size());
    m_stats->object().Get<Grid>()->Columns = values > Most ? (values + 1) / 2 : Most;
    PowerText->SetText("+" +
                       BaseRessourcesManager::RessourceFormating(offer_packs::GoldenBooth::PowerGain(m_boothItem)));
}

std::string UI_SpecialOffer_GoldenBooth::Title() const { return LocaHelper::GetItemName(m_boothItem->ItemTypeName()); }

std::optional<std::int64_t> UI_SpecialOffer_GoldenBooth::EndingTime() const {
    return SpecialOfferManager::Instance->GetGoldenBoothTimeStamp();
}

void UI_SpecialOffer_GoldenBooth::StartButton() { HandOut(&Reveal); }

void UI_SpecialOffer_GoldenBooth::onBoothButtonClick() {
    Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(Shared<Item>(m_boothItem))});
}

}  // namespace tundrel

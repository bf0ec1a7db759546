#include "ui/trading/booth/ui_booth_showcase_panel.h"

#include <algorithm>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_BoothShowcasePanel> known;

static const PanelEvent<UI_Director> opens(EventName::OpenBoothShowCaseUI, [](UI_Director& ui) {
    ui.Open(ui.BoothShowCasePanel);
    Tell(HintStep::OPENBOOTHSHOWCASE);
});

static const PanelExample example("BoothShowCase", [] {
    const auto showcase = BaseRoom::Of(Booth::GetShowcase());
    for (const Shared<Character>& who : {Shared<Character>(ExampleAlpaca()), Shared<Character>(ExampleWorker())})
        if (showcase) showcase->SetDynamicToRoom(who, true, Vec3(0), nullptr);
    Bus::TriggerEvent(EventName::OpenBoothShowCaseUI);
});

namespace {

/// Places that open with a higher level of the showcase, the next ones first.
std::vector<std::pair<uint, BoothShowcaseEntity::EntityType>> LaterPlaces() {
    using EntityType = BoothShowcaseEntity::EntityType;
    std::vector<std::pair<uint, EntityType>> later;
    const auto showcase = Booth::GetShowcase();
    const auto room = BaseRoom::Of(showcase);
    if (!room) return later;
    const auto add = [&](const auto& slots, EntityType type) {
        for (const auto& slot : slots)
            if (slot->LevelDependency > showcase->Level()) later.emplace_back(slot->LevelDependency, type);
    };
    add(room->AlpacaSlots, EntityType::Alpaca);
    add(room->workerSlots, EntityType::Worker);
    std::ranges::sort(later);
    return later;
}

}  // namespace

void UI_BoothShowcasePanel::init() {
    using EntityType = BoothShowcaseEntity::EntityType;
    const auto team = BoothTable::OfPlayer();
    std::size_t next = 0;
    int power = 0;
    const auto card = [&]() -> BoothShowcaseEntity& {
        auto& entity = *m_showcaseEntities.at(next++);
        entity.object().SetActive(true);
        return entity;
    };
    const auto show = [&](const auto& member) {
        auto& entity = card();
        entity.init(member);
        power += entity.CombatPower;
    };
    if (team->Booth) show(team->Booth);
    for (const Shared<Item> worker : team->Worker) show(worker);
    for (const Shared<Item> alpaca : team->Alpacas) show(alpaca);
    for (int i = int(team->Alpacas.size()); i < Booth::GetMaxAlpacaSlots(); ++i) card().initEmpty(EntityType::Alpaca);
    for (int i = int(team->Worker.size()); i < Booth::GetMaxWorkerSlots(); ++i) card().initEmpty(EntityType::Worker);
    for (const auto& [level, type] : LaterPlaces())
        if (next < m_showcaseEntities.size()) card().initLocked(type, level);
    while (next < m_showcaseEntities.size()) m_showcaseEntities[next++]->object().SetActive(false);
    if (team->Booth) m_booth->Show(*team, team->Booth->IsGolden());
    playerBoothPowerEstimate->SetText(BaseRessourcesManager::RessourceFormating(power));
}

void UI_BoothShowcasePanel::Shown() {
    Bus::StartListening(EventName::ScreenCancel, this, &UI_BoothShowcasePanel::init);
    Bus::StartListening(EventName::UpdateUI, this, &UI_BoothShowcasePanel::init);
    init();
    ShowHud(false);
}

void UI_BoothShowcasePanel::Hidden() {
    Bus::StopListening(EventName::ScreenCancel, this, &UI_BoothShowcasePanel::init);
    Bus::StopListening(EventName::UpdateUI, this, &UI_BoothShowcasePanel::init);
}

/// The stage is as large as the drawer leaves room for, and whoever goes along finds room on it.
void UI_BoothShowcasePanel::LateFrame() {
    constexpr float Drawer = 284, Ground = 318, Height = 300, Width = 1250, Floor = 14, Least = 1.5f;
    constexpr float Booth = 0.63f, FullBooth = 1.02f;
    const float scale = std::max(Least, (object().Get<Rect>()->Height() - Drawer) / (Height - Floor));
    const bool isFull = m_booth->object().Find("Third")->IsActiveSelf();
    m_booth->object().SetScale(Vec3(isFull ? std::min(Booth * scale, FullBooth) : Booth * scale));
    if (m_room->object().Scale().x == scale) return;
    m_room->object().SetScale(Vec3(scale));
    m_room->SetPosition({-Width / 2 * scale, Ground - Floor * scale});
}

}  // namespace tundrel

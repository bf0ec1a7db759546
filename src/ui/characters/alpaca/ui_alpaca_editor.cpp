#include "ui/characters/alpaca/ui_alpaca_editor.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/newcomers.h"
#include "farm/edit/preview_render_manager.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/framework/cost_text.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_AlpacaEditor>("UI_AlpacaEditor")
                       .Call<&UI_AlpacaEditor::OnRevertButtonClick>("OnRevertButtonClick")
                       .Call<&UI_AlpacaEditor::BuyAndApplyReskin>("BuyAndApplyReskin");

const PanelEvent<UI_Director> opens(EventName::OpenAlpacaEditingPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.closeUIPanelInstant();
    ui.AlpacaEditingPanel->InitEditor(args);
    ui.Open(ui.AlpacaEditingPanel);
});

const PanelExample example("AlpacaEditing", [] {
    const auto alpaca = ExampleAlpaca();
    ChangeCounter("ColorPigment", 64);
    Bus::TriggerEventGeneric(EventName::OpenAlpacaEditingPanel, {EventArgSpec(alpaca)});
});

constexpr const char* Pigment = "ColorPigment";
constexpr int Palette = 4;  // the one that players choose from

const std::vector<SkinColorSet>& Colours() { return ItemFactory::Instance->data.possibleSkinableColors; }

}  // namespace

int UI_AlpacaEditor::getCostPerTier(int tier) {
    constexpr int m_costsPerTier[] = {5, 10, 25, 100};
    return tier >= 0 && tier < int(std::size(m_costsPerTier)) ? m_costsPerTier[tier] : 0;
}

// --- Looks

UI_AlpacaEditor::Pair UI_AlpacaEditor::ColourOf(const LookStats& look, int slot) {
    return slot == 0 ? Pair{look.C0, look.C0T} : slot == 1 ? Pair{look.C1, look.C1T} : Pair{look.C2, look.C2T};
}

void UI_AlpacaEditor::SetColour(LookStats& look, int slot, Pair colour) {
    (slot == 0 ? look.C0 : slot == 1 ? look.C1 : look.C2) = colour.first;
    (slot == 0 ? look.C0T : slot == 1 ? look.C1T : look.C2T) = colour.second;
}

/// Which of its colours most of the wool has: its gradient says so. What is left is for hair and pattern.
int UI_AlpacaEditor::WoolSlot(const LookStats& look) {
    constexpr int ByGradient[] = {0, 1, 0, 1, 0, 2, 1, 0};
    const auto& data = ItemFactory::Instance->data;
    const auto& table = look.GTY ? data.ThreeColorGradientTexturesIndicies : data.TwoColorGradientTexturesIndicies;
    const std::size_t gradient = std::size_t(std::max(0, look.G));
    if (gradient >= table.size()) return 0;
    const auto slice = std::size_t(table[gradient]);
    return slice < std::size(ByGradient) ? ByGradient[slice] : 0;
}

int UI_AlpacaEditor::Cost() const {
    int cost = 0;
    for (int slot = 0; slot < Slots; ++slot) {
        const auto now = ColourOf(m_look, slot);
        if (now != ColourOf(m_origin, slot) && now.second == Palette)
            cost += getCostPerTier(Colours().at(std::size_t(now.first)).Tier);
    }
    return cost;
}

// --- Choosing

void UI_AlpacaEditor::Created() {
    for (int slot = 0; slot < int(m_alpacaColorButtons.size()); ++slot)
        m_alpacaColorButtons[std::size_t(slot)]->Get<Button>()->OnClick.Add(
            [this, slot] { onAlpacaColorButtonClick(slot); });
    MakePalette();
    Bus::StartListening(EventName::UpdateUI, this, &UI_AlpacaEditor::UpdateRessource);
}

/// There are more pigments than a moment ago.
void UI_AlpacaEditor::UpdateRessource() {
    if (m_alpaca) ShowChoice();
}

void UI_AlpacaEditor::MakePalette() {
    for (int i = 0; i < int(Colours().size()); ++i) {
        const auto& colour = Colours()[std::size_t(i)];
        Object& button = Template("panels/ColourPick").Copy(m_palette.Get());
        button.Find("Colour")->Get<Image>()->SetColor(colour.Color);
        button.Find("Price")->Get<Text>()->SetText(std::to_string(getCostPerTier(colour.Tier)));
        button.Get<Button>()->OnClick.Add([this, i] { onavailableAlpacaColorButtonClick(i); });
        m_availableAlpacaColorButtons.emplace_back(&button);
    }
}

void UI_AlpacaEditor::InitEditor(const EventArgs& args) {
    originAlpaca = args.Value<Shared<Alpaca>>(0);
    m_origin = m_look = Inventory::Instance().GetLookStat(uint(originAlpaca->GetStatID()));
    m_alpaca = std::make_shared<Alpaca>(originAlpaca->Level(), originAlpaca->ItemTypeName(),
                                        originAlpaca->GetCustomView(), InventoryOwner::TradingObjects);
    m_slot = 0;
    m_alpacaName->SetText(originAlpaca->Name);
    Report("alpaca_editor_pop_up_open");
    if (object().IsActive()) Shown();
}

void UI_AlpacaEditor::Shown() {
    if (!m_alpaca) return;
    Bus::TriggerEventGeneric(EventName::RenderDynamicAlpacaToUI, {EventArgSpec(m_alpaca)});
    ShowChoice();
}

void UI_AlpacaEditor::onAlpacaColorButtonClick(int slot) {
    m_slot = slot;
    ShowChoice();
}

void UI_AlpacaEditor::onavailableAlpacaColorButtonClick(int colour) {
    Try(m_slot, IsWorn(colour) ? ColourOf(m_origin, m_slot) : Pair{colour, Palette});
}

/// It may have come from another palette than the one that players choose from; painting the same over it is for free.
bool UI_AlpacaEditor::IsWorn(int colour) const {
    const auto [index, palette] = ColourOf(m_origin, m_slot);
    if (palette == Palette) return index == colour;
    return Colours()[std::size_t(colour)].Color == ItemFactory::Instance->GetColor(*originAlpaca, m_slot);
}

void UI_AlpacaEditor::OnRevertButtonClick() { Try(m_slot, ColourOf(m_origin, m_slot)); }

void UI_AlpacaEditor::Try(int slot, Pair colour) {
    if (ColourOf(m_look, slot) == colour) return;
    SetColour(m_look, slot, colour);
    m_look.UID = uint(-1);
    m_alpaca->SetStats(Customview{Inventory::Instance().AddLookStat(m_look)});
    Bus::TriggerEventGeneric(EventName::RenderDynamicAlpacaToUI, {EventArgSpec(m_alpaca, {.valueBool = true})});
    ShowChoice();
}

void UI_AlpacaEditor::ShowChoice() {
    const int colours = m_look.HasThreeColors() ? 3 : 2, wool = WoolSlot(m_look);
    for (int slot = 0; slot < int(m_alpacaColorButtons.size()); ++slot) {
        Object& button = *m_alpacaColorButtons[std::size_t(slot)];
        button.SetActive(slot < colours);
        button.Find("Colour")->Get<Image>()->SetColor(ItemFactory::Instance->GetColor(*m_alpaca, slot));
        button.Find("Ring")->SetActive(slot == m_slot);
        const char* part = slot == wool ? "Fleece" : slot == 1 ? "Hair" : "Pattern";
        const bool isSecond = slot == 2 && wool == 1;  // the first one has a pattern, too
        button.Find("Words")->Get<Text>()->SetText(LocaHelper::GetSingleWord(part) + (isSecond ? " 2" : ""));
    }
    const auto now = ColourOf(m_look, m_slot), before = ColourOf(m_origin, m_slot);
    for (int i = 0; i < int(m_availableAlpacaColorButtons.size()); ++i) {
        Object& button = *m_availableAlpacaColorButtons[std::size_t(i)];
        button.Find("Ring")->SetActive(now == Pair{i, Palette} || (now == before && IsWorn(i)));
        button.Find("PricePanel")->SetActive(!IsWorn(i));
    }
    const int cost = Cost();
    ShowCost(*m_CostText, std::to_string(cost), CounterAmount(Pigment) >= cost);
    const bool isSame = m_look == m_origin || cost == 0;
    m_buy->SetNotYet(isSame);
    m_buy->object().Find("Cost")->SetActive(!isSame);
    m_buyWords->SetText(isSame ? LocaHelper::GetPhrase("PickAColour") : LocaHelper::GetSingleWord("Paint"));
}

// --- Painting

void UI_AlpacaEditor::BuyAndApplyReskin() {
    constexpr int FewMissing = 40;
    const int cost = Cost(), held = CounterAmount(Pigment);
    if (cost == 0) return TellPlayer(LocaHelper::GetSingleWord("NoChanges"));
    if (held < cost)
        return Bus::TriggerEventGeneric(EventName::OpenPremiumSpecific,
                                        {EventArg{.valueString = Pigment, .valueBool = cost - held > FewMissing}});
    ChangeCounter(Pigment, -cost);
    originAlpaca->SetStats(*m_alpaca->GetCustomView());
    m_origin = m_look;
    Inventory::Instance().SaveInventory(true);
    PlaySound(SoundType::Alpaca_GrowUpSymbolClick);
    if (PreviewRenderManager::instance) PreviewRenderManager::instance->UpdateID(originAlpaca->UniqueID, true);

    const auto body = originAlpaca->GetSpawnedMesh();
    const auto model = body ? body->GetInChildren<AlpacaModel>(true) : nullptr;
    if (!model) return ScreenCancel();
    model->SetStatsToMaterial(originAlpaca->GetCustomView()->GetFullLook(), originAlpaca, false);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    HopInView(*body);
}

}  // namespace tundrel

#include "ui/characters/alpaca/ui_alpaca_editor.h"

#include <map>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "engine/base/strings.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/newcomers.h"
#include "farm/edit/preview_render_manager.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/wool_colour.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_AlpacaEditor>()
                       .Call<&UI_AlpacaEditor::OnRevertButtonClick>()
                       .Call<&UI_AlpacaEditor::BuyAndApplyReskin>();

const PanelEvent<UI_Director> opens(EventName::OpenAlpacaEditingPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.closeUIPanelInstant();
    ui.AlpacaEditingPanel->InitEditor(args);
    ui.Open(ui.AlpacaEditingPanel);
});

const PanelExample example("AlpacaEditing", [] {
    const auto alpaca = ExampleAlpaca();
    ChangeCounter(goods::Pigment, 64);
    Bus::TriggerEventGeneric(EventName::OpenAlpacaEditingPanel, {EventArgSpec(alpaca)});
});

using goods::Pigment;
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

/// A shelf for each price, four tins high.
void UI_AlpacaEditor::MakePalette() {
    constexpr int Rows = 4;
    std::map<int, std::vector<int>> byPrice;
    for (int i = 0; i < int(Colours().size()); ++i)
        byPrice[getCostPerTier(Colours()[std::size_t(i)].Tier)].push_back(i);
    m_availableAlpacaColorButtons.resize(Colours().size());
    for (const auto& [price, colours] : byPrice) {
        Object& shelf = Template("panels/PaintShelf").Copy(m_palette.Get());
        const int count = int(colours.size()), columns = (count + Rows - 1) / Rows;
        shelf.Get<LayoutItem>()->Weight = float(columns);
        shelf.Find("Price")->Get<Text>()->SetText(std::to_string(price));
        const auto tins = shelf.Find("Tins");
        tins->Get<Grid>()->Columns = columns;
        for (const int i : colours) {
            Object& button = Template("panels/ColourPick").Copy(tins.Get());
            button.SetName("Tin" + std::to_string(i));
            button.Find("Colour")->Get<Image>()->SetColor(Colours()[std::size_t(i)].Color);
            button.Find("Hair")->Get<Image>()->SetColor(Colours()[std::size_t(i)].Color);
            button.Get<Button>()->OnClick.Add([this, i] { onavailableAlpacaColorButtonClick(i); });
            m_availableAlpacaColorButtons[std::size_t(i)] = &button;
        }
        if (count == columns * Rows) continue;
        const auto mug = shelf.Find("Mug");  // where tins are missing
        mug->SetParent(tins.Get(), false);
        mug->SetActive(true);
    }
}

void UI_AlpacaEditor::InitEditor(const EventArgs& args) {
    originAlpaca = args.Value<Shared<Alpaca>>(0);
    m_origin = Inventory::Instance().GetLookStat(uint(originAlpaca->GetStatID()));
    m_slot = WoolSlot(m_origin.GTY, m_origin.G);
    constexpr int Hair = 1;
    if (const auto grown = ItemFactory::Instance->GrownHair(FullLookOf(m_origin)); grown && m_slot != Hair)
        SetColour(m_origin, Hair, {*grown, Palette});  // it stays when the fleece is painted
    m_look = m_origin;
    m_alpaca = std::make_shared<Alpaca>(originAlpaca->Level(), originAlpaca->ItemTypeName(),
                                        originAlpaca->GetCustomView(), InventoryOwner::TradingObjects);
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
    m_alpaca->SetStats(Cost() == 0 ? *originAlpaca->GetCustomView()
                                   : Customview{Inventory::Instance().AddLookStat(m_look)});
    Bus::TriggerEventGeneric(EventName::RenderDynamicAlpacaToUI, {EventArgSpec(m_alpaca, {.valueBool = true})});
    ShowChoice();
}

Color UI_AlpacaEditor::TriedOn(int slot) const {
    const auto [index, palette] = ColourOf(m_look, slot);
    return palette == Palette ? Colours().at(std::size_t(index)).Color
                              : ItemFactory::Instance->GetColor(*m_alpaca, slot);
}

void UI_AlpacaEditor::ShowChoice() {
    const int colours = m_look.HasThreeColors() ? 3 : 2, wool = WoolSlot(m_look.GTY, m_look.G);
    for (int slot = 0; slot < int(m_alpacaColorButtons.size()); ++slot) {
        Object& button = *m_alpacaColorButtons[std::size_t(slot)];
        button.SetActive(slot < colours);
        if (slot == wool) button.SetIndex(0);
        const char* part = slot == wool ? "Fleece" : slot == 1 ? "Hair" : "Pattern";
        const auto colour = TriedOn(slot);
        const auto shape = button.Find("Colour")->Get<Image>();
        shape->SetSprite("paint-" + Lower(part));
        shape->SetColor(colour);
        if (slot == m_slot) m_bucketColour->SetColor(colour);
        button.Find("Ring")->SetActive(slot == m_slot);
        button.Find("Paper")->Get<Image>()->SetColor(Color::Hex(slot == m_slot ? 0xF8D077 : 0xFAE4C3));
        const bool isSecond = slot == 2 && wool == 1;  // the first one has a pattern, too
        button.Find("Words")->Get<Text>()->SetText(LocaHelper::GetSingleWord(part) + (isSecond ? " 2" : ""));
    }
    ShowTins();
    const int cost = Cost();
    ShowCost(*m_CostText, std::to_string(cost), CounterAmount(Pigment) >= cost);
    const bool isSame = m_look == m_origin || cost == 0;
    m_buy->SetNotYet(isSame);
    m_buy->object().Find("Cost")->SetActive(!isSame);
    m_buyWords->SetText(isSame ? LocaHelper::GetPhrase("PickAColour") : LocaHelper::GetSingleWord("Paint"));
}

/// The brush flies to the chosen one, and she feels it.
void UI_AlpacaEditor::ShowTins() {
    constexpr float Flight = 0.2f;
    const auto now = ColourOf(m_look, m_slot), before = ColourOf(m_origin, m_slot);
    Ref<Object> from, to;
    for (int i = 0; i < int(m_availableAlpacaColorButtons.size()); ++i) {
        Object& tin = *m_availableAlpacaColorButtons[std::size_t(i)];
        const bool isChosen = now == Pair{i, Palette} || (now == before && IsWorn(i));
        const auto brush = tin.Find("Brush");
        if (brush->IsActiveSelf() != isChosen) (isChosen ? to : from) = brush;
        brush->SetActive(isChosen);
        tin.Find("Ring")->SetActive(isChosen);
        tin.Find("Tick")->SetActive(IsWorn(i));
    }
    if (!from || !to) return;
    Tween::KillAll(*to);
    to->SetWorldPosition(from->WorldPosition());
    Tween::Move(*to, Vec3(0), Flight).RealTime().OnEnd([this] {  // the middle of its tin
        feel::Squash(*m_stage, 0.4f).RealTime();
    });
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

/*
 * Builds a row of reward cells by copying a hidden template, and animates their numbers. Show
 * replaces the cells and keeps each one together with its line; CountExtras and Double walk those
 * kept cells later, so they work on what the latest Show put there. Double runs when the
 * UnlockByAd event arrives. The counting changes displayed numbers, not the items.
 */
#include "ui/trading/reward_row.h"

#include <string>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/overflow.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "items/interfaces.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "ui/messages/ui_message_panel.h"

namespace tundrel {

using namespace engine;

static const KnownType<RewardRow> known;

namespace {

// For a resource the level is the amount, and that test comes first. Other items count by their
// stack, and what can't be stacked counts as 1.
int AmountOf(const Item& item) {
    if (dynamic_cast<const ResourceItem*>(&item)) return int(item.Level());
    const auto* stack = dynamic_cast<const IStackable*>(&item);
    return stack ? stack->GetStackSize() : 1;
}

// The rarity is used directly as an index, so the frames must stay in the order of the rarity
// values, 0 to 4. An item without rarity gets the common frame.
const char* FrameOf(const Item& item) {
    constexpr const char* Frames[] = {"kit-frame-common", "kit-frame-uncommon", "kit-frame-rare", "kit-frame-epic",
                                      "kit-frame-legendary"};
    const auto* rare = dynamic_cast<const IRarity*>(&item);
    return Frames[rare ? int(rare->ItemRarity()) : 0];
}

// The text is set even for 1, while "Many" is hidden, so a number that counts up from 1 appears as
// soon as it passes it.
void ShowAmount(Object& cell, int amount) {
    cell.Find("Many")->SetActive(amount > 1);
    cell.Find("Amount")->Get<Text>()->SetText(BaseRessourcesManager::RessourceFormating(amount));
}

}  // namespace

void RewardRow::Created() { Bus::StartListening(EventName::UnlockByAd, this, &RewardRow::Double); }

void RewardRow::Show(const std::vector<RewardLine>& lines, bool popsUp) {
    constexpr float Apart = 0.08f, Grow = 0.25f;
    for (const auto& cell : m_cells) cell.object->Destroy();
    m_cells.clear();
    // With m_most at 6, six lines keep scale 1 and seven shrink the whole row to 0.85.
    object().SetScale(Vec3(int(lines.size()) > m_most ? m_smaller : 1));
    for (const auto& line : lines) {
        Object& cell = m_item->Copy(&object());
        m_cells.push_back({&cell, line});
        cell.SetActive(true);
        cell.Find("Thing")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(line.Item->ItemTypeName()));
        cell.Find("Frame")->Get<Image>()->SetSprite(FrameOf(*line.Item));
        cell.Find("Film")->SetActive(line.canDouble);
        ShowAmount(cell, AmountOf(*line.Item));
        const auto& type = line.Item->ItemTypeName();
        // A row that pops up asks what was lost already; a quiet one asks what this amount would
        // lose.
        const int lost = popsUp ? Overflow::Lost(type) : Overflow::WouldLose(type, AmountOf(*line.Item));
        cell.Find("TooMuch")->SetActive(lost > 0);
        // The handler copies the item and the loss, since the caller's lines may be gone by the
        // time of the tap.
        cell.Get<Button>()->OnClick.Add([item = line.Item, lost] {
            if (lost > 0) return UI_MessagePanel::ShowNoRoom(Overflow::Words({{item->ItemTypeName(), lost}}));
            Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
        });
        if (!popsUp) continue;
        cell.SetScale(Vec3(0));
        // The cell is already in m_cells, so the first one waits 0.08 s and the third 0.24 s.
        Tween::Scale(cell, 1, Grow).Ease(Ease::OutBack).Delay(Apart * float(m_cells.size())).RealTime();
    }
}

// The number runs evenly for 0.5 s, cut to whole numbers, while the cell swells to 1.15 and is
// back at 1 after 0.4 s.
void RewardRow::CountTo(Object& cell, int from, int to) {
    constexpr float Duration = 0.5f;
    const auto show = [](Object& counted, float amount) { ShowAmount(counted, int(amount)); };
    Tween::Of(cell, [from](Object&) { return float(from); }, show, float(to), Duration).Ease(Ease::Linear);
    Tween::Sequence().Append(Tween::Scale(cell, 1.15f, 0.15f)).Append(Tween::Scale(cell, 1, 0.25f));
}

void RewardRow::CountExtras() {
    for (const auto& [cell, line] : m_cells)
        if (line.extra != 0) CountTo(*cell, AmountOf(*line.Item), AmountOf(*line.Item) + line.extra);
}

/// The film was watched to its end.
void RewardRow::Double() {
    for (const auto& [cell, line] : m_cells) {
        if (!line.canDouble) continue;
        cell->Find("Film")->SetActive(false);
        // The extras are doubled too: 10 with 3 extra counts from 13 to 26. The line itself stays
        // unchanged, so the same event again would show 13 to 26 once more, not 52.
        const int once = AmountOf(*line.Item) + line.extra;
        CountTo(*cell, once, 2 * once);
    }
}

}  // namespace tundrel

/*
 * Fills the sheet for one member of the line-up and turns presses on its controls into edits of
 * that member. The sheet keeps only the row number; the data live in the draft of
 * Tool_BoothSettingCreator and are looked up through Member() at each use. An edit writes into the
 * member and then calls Changed on the editor, which comes back through InitBoothElement to redraw
 * the sheet. The flag given to Changed tells whether the pictures must be built anew or only the
 * texts and numbers. InitBoothElement has to run before any button can work, since RowID starts at
 * -1.
 */
#include "tools/tool_booth_section_element.h"

#include <algorithm>
#include <set>
#include <string>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "tools/line_up_rules.h"
#include "tools/tool_booth_setting_creator.h"
#include "tools/tool_item_element.h"
#include "tools/tool_scene.h"
#include "tools/tool_value_element.h"
#include "ui/trading/booth/booth_spawn.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<Tool_BoothSectionElement>()
                              .Call<&Tool_BoothSectionElement::AddElementButton>()
                              .Call<&Tool_BoothSectionElement::DeleteObject>()
                              .Call<&Tool_BoothSectionElement::ChangeCustomViewRandom>()
                              .Call<&Tool_BoothSectionElement::RandomName>();

static Tool_BoothSettingCreator& Editor() { return *Tool_BoothSettingCreator::Instance; }

/// A worker has few places for wares, each for another type. What finds none is not in the match.
static std::string NotWorn(const EquippableSpawnElement& member) {
    if (member.TradingElementType != TradingElementType::Worker) return "";
    // The throwaway worker is there only to learn how many slots this combat level gives. With 3
    // slots and the wares A, A and B there are 2 types, so 2 are worn; that differs from the 3
    // carried, and the text becomes "wears only 2".
    Worker worker(1, member.TypeName, {}, InventoryOwner::TradingObjects, false);  // in no inventory
    worker.ResizeEquipment(member.skillLevel.CombatLevel);
    std::set<std::string> types;
    for (const auto& ware : member.equipedSpawnElements) types.insert(ware.TypeName);
    const std::size_t worn = std::min(worker.Equipment().EquipSlots.size(), types.size());
    return worn == member.equipedSpawnElements.size() ? "" : "wears only " + std::to_string(worn);
}

void Tool_BoothSectionElement::Created() {
    ViewName->OnEnd.Add(*this, [this](const std::string&) { ChangedName(); });
    ReynholmToggle->OnChange.Add(*this, [this](bool on) { ChangedReynholmSet(on); });
}

// Throws std::out_of_range for a row that is gone, and for -1, which turns into a huge index. The
// reference points into a vector, so it must not be kept across a call that adds or removes
// members.
EquippableSpawnElement& Tool_BoothSectionElement::Member() const { return Editor().LineUp().at(std::size_t(RowID)); }

void Tool_BoothSectionElement::InitBoothElement(int rowID, bool RenderImage) {
    RowID = rowID;
    const auto& member = Member();
    const bool isWorker = member.TradingElementType == TradingElementType::Worker;
    const bool isAlpaca = member.TradingElementType == TradingElementType::Alpaca;
    const bool isSomebody = isWorker || isAlpaca;
    for (const auto& button : {DeleteButton, NameDice, LookDice}) button->SetActive(isSomebody);
    ViewName->object().SetActive(isSomebody);
    ViewName->SetText(member.Name);
    ItemName->SetText(member.TypeName);
    m_reynholm->SetActive(isWorker);
    // Should SetOn raise OnChange, the flag makes ChangedReynholmSet return at once. Without it,
    // merely showing a worker could mark the draft as changed and start another redraw from within
    // this one.
    m_isFilling = true;
    ReynholmToggle->SetOn(member.Reynholm);
    m_isFilling = false;
    ElementPower->SetText("Power : " + std::to_string(PowerOf(member)));
    m_notWorn->SetText(NotWorn(member));
    ShowSkillAndLevel();
    ShowPieces(RenderImage);
    if (RenderImage) ShowPicture();
}

void Tool_BoothSectionElement::ShowPicture() {
    const auto type = Member().TradingElementType;
    m_booth->SetActive(type == TradingElementType::Booth);
    m_alpaca->object().SetActive(type == TradingElementType::Alpaca);
    m_human->object().SetActive(type == TradingElementType::Worker);
    // ThingOf gives null for the booth, which is then drawn from the whole table of things. For an
    // alpaca or a worker just one of the two casts succeeds.
    const auto who = Editor().ThingOf(RowID);
    if (const auto alpaca = Cast<Alpaca>(who)) m_alpaca->SetAlpaca(alpaca);
    if (const auto worker = Cast<Worker>(who)) m_human->SetHuman(worker);
    if (!who) m_booth->Get<BoothSpawn>()->Show(Editor().Things(), false);
}

// --- Skill and level

void Tool_BoothSectionElement::ShowSkillAndLevel() {
    using State = Tool_ValueElement::State;
    const auto& member = Member();
    const bool learns = member.TradingElementType != TradingElementType::Booth;
    m_skill->object().SetActive(learns);
    m_level->object().SetActive(learns);
    if (!learns) return;
    const auto skill = SkillOf(member);
    m_skill->Show("Trade:" + std::to_string(skill.Value), skill.IsFull ? State::Full : State::Free,
                  [this, skill](int direction) {
                      // The skill is a copy from the last redraw, while member and multiplier are
                      // read at the press. The copy stays current because Changed leads back here
                      // and hands over a new callback.
                      ChangeSkill(Member(), skill.After(direction, Editor().GetPickMulti()));
                      Editor().Changed(false);
                  });
    m_level->Show("Lvl:" + std::to_string(member.ItemLevel),
                  member.ItemLevel >= MAX_ITEM_LEVEL ? State::Full : State::Free, [this](int direction) {
                      // Fetched again, not captured: the line-up may have moved in memory since
                      // the sheet was drawn.
                      auto& member = Member();
                      ChangeSkill(member, member.skillLevel.CombatLevel);
                      member.ItemLevel = NextLevel(member.ItemLevel, direction);
                      Editor().Changed(false);
                  });
}

// --- What belongs to it

/// The stats of an alpaca are its own; others have them from what they carry.
void Tool_BoothSectionElement::ShowPieces(bool RenderImage) {
    // Copies are reused and only the difference is made or destroyed. Going from a worker with 3
    // wares to an alpaca destroys two and leaves one, which gets index -1, meaning the member
    // itself and not something it carries.
    constexpr std::size_t Most = 4;
    const auto& member = Member();
    const bool isAlpaca = member.TradingElementType == TradingElementType::Alpaca;
    const std::size_t count = isAlpaca ? 1 : member.equipedSpawnElements.size();
    for (; m_pieces.size() > count; m_pieces.pop_back()) m_pieces.back()->object().Destroy();
    while (m_pieces.size() < count) {
        auto& copy = m_piece->object().Copy(m_piece->object().Parent());
        copy.SetName("Piece" + std::to_string(m_pieces.size()));
        copy.SetActive(true);
        m_pieces.push_back(copy.Get<Tool_ItemElement>());
    }
    for (std::size_t i = 0; i < count; ++i) m_pieces[i]->InitItem(RowID, isAlpaca ? -1 : int(i), RenderImage);
    AddButton->SetActive(!isAlpaca && count < Most);
    // New copies are put behind the button, so it is moved to the end again after they are made.
    AddButton->SetIndex(AddButton->Parent()->ChildCount());
}

// The range check also turns away the -1 of an alpaca's own entry. Later pieces move down by one,
// and the redraw started by Changed gives the elements their new indices.
void Tool_BoothSectionElement::DeletePiece(int index) {
    auto& pieces = Member().equipedSpawnElements;
    if (index < 0 || index >= int(pieces.size())) return;
    pieces.erase(pieces.begin() + index);
    Editor().Changed(true);
}

void Tool_BoothSectionElement::AddElementButton() {
    const bool isBooth = Member().TradingElementType == TradingElementType::Booth;
    // Sends the row along with the wanted type, unlike the buttons for new members, which send -1
    // as the row.
    Bus::TriggerIdValueEvent(EventName::ToolOpen, RowID,
                             int(isBooth ? TradingElementType::Deco : TradingElementType::Wares));
}

void Tool_BoothSectionElement::DeleteObject() { Editor().RemoveElement(RowID); }

// --- Name and look

void Tool_BoothSectionElement::ChangedName() {
    auto& name = Member().Name;
    const std::string text = ViewName->GetText();
    // Leaving the field without an edit ends here, so it does not mark the draft as changed. The
    // SetText calls of the sheet are harmless for the same reason: they write the name the member
    // already has.
    if (text == name) return;
    if (!KVRUtils::IsLongEnoughName(text)) {
        ViewName->SetText(name);
        return ToolScene::Refuse("A name has three letters or more, not \"" + text + "\". It stays " + name + ".");
    }
    // The name must be stored before Changed, because the redraw fills the field from the member.
    name = text;
    Editor().Changed(false);
}

void Tool_BoothSectionElement::RandomName() {
    auto& member = Member();
    // A worker's name follows the gender of the present look; with a gender other than 0 or 1 the
    // name stays as it is.
    const int gender = member.HumanSkinning.Gender;
    if (member.TradingElementType == TradingElementType::Alpaca)
        member.Name = DynamicManager::PickRandomNameForAlpaca();
    else if (gender == 0 || gender == 1)
        member.Name = DynamicManager::PickRandomNameForWorker(gender);
    Editor().Changed(false);
}

void Tool_BoothSectionElement::ChangeCustomViewRandom() {
    auto& member = Member();
    // An alpaca's look depends on its rarity, a worker's on the Reynholm flag. Pictures are
    // rebuilt afterwards, as the change can be seen.
    if (member.TradingElementType == TradingElementType::Alpaca)
        member.lookStats = Tool_ItemElement::RollLook(member.Rarity);
    else
        member.HumanSkinning =
            ItemFactory::GetRandomHumanLook(member.Reynholm ? HumanType::ReynholmEmployee : HumanType::Employee);
    Editor().Changed(true);
}

void Tool_BoothSectionElement::ChangedReynholmSet(bool on) {
    if (m_isFilling) return;
    Member().Reynholm = on;
    Editor().Changed(true);
}

}  // namespace tundrel

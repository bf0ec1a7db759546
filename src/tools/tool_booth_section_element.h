#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/text_input.h"
#include "items/line_up.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

class Tool_ItemElement;
class Tool_ValueElement;

/// The chosen row of the team: the booth, a worker or an alpaca, with all that belongs to it.
class Tool_BoothSectionElement : public engine::Component {
public:
    int RowID = -1;

    void InitBoothElement(int rowID, bool RenderImage);
    void DeletePiece(int index);

    // What its buttons do
    void AddElementButton();
    void DeleteObject();
    void ChangeCustomViewRandom();
    void RandomName();

private:
    void Created() override;
    EquippableSpawnElement& Member() const;
    void ShowPicture();
    void ShowSkillAndLevel();
    void ShowPieces(bool RenderImage);
    void ChangedName();
    void ChangedReynholmSet(bool on);

    std::vector<engine::Ref<Tool_ItemElement>> m_pieces;
    bool m_isFilling = false;  // code, not the designer, changes the controls

    engine::Ref<Tool_ItemElement> m_piece;  // hidden: all are copies of it
    engine::Ref<engine::Text> ItemName, ElementPower, m_notWorn;
    engine::Ref<engine::TextInput> ViewName;
    engine::Ref<engine::Toggle> ReynholmToggle;
    engine::Ref<engine::Object> AddButton, DeleteButton, NameDice, LookDice, m_reynholm, m_booth;
    engine::Ref<AlpacaUIRendererBehavior> m_alpaca;
    engine::Ref<HumanUIRendererBehavior> m_human;
    engine::Ref<Tool_ValueElement> m_skill, m_level;

    BOOST_DESCRIBE_CLASS(Tool_BoothSectionElement, (engine::Component), (), (),
                         (m_piece, ItemName, ElementPower, m_notWorn, ViewName, ReynholmToggle, AddButton, DeleteButton,
                          NameDice, LookDice, m_reynholm, m_booth, m_alpaca, m_human, m_skill, m_level))
};

}  // namespace tundrel

#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "items/booth_table.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

class Tool_BoothSectionElement;

/// The editor of the rivals: the markets of an area, and who stands behind the other booth of the chosen one. What the
/// designer changes is a draft. Once it is saved, the next match plays it, and so does the next build.
class Tool_BoothSettingCreator : public engine::Component {
public:
    static inline engine::Ref<Tool_BoothSettingCreator> Instance;

    // The chosen market
    int BiomIndex = 0, SelectedMissionIndex = 0;
    TradingSequence& Mission();
    std::vector<EquippableSpawnElement>& LineUp() { return Mission().EnemyTraidingSet.spawnElements; }
    EquippableSpawnElement* Member(int rowID);  ///< none once that row is gone
    engine::Shared<Item> ThingOf(int rowID);    ///< what is painted of an alpaca or a worker
    const BoothTable& Things() const { return m_things; }

    void ChangeMissionIndex(int changedIndex);
    void SwitchToLeft() { SwitchBiom(-1); }
    void SwitchToRight() { SwitchBiom(1); }
    void Save();
    std::string Unsaved() const;  ///< the markets whose drafts would be lost: "1-1 3-5"

    // Its team
    void OpenSettings();
    void AddAlpacaButton();
    void AddWorkerButton();
    void AddElement(EquippableSpawnElement member);
    void RemoveElement(int rowID);
    void ChooseRow(int rowID);
    void Changed(bool isSeen);  ///< the draft; its pictures are painted anew if one can see it

    // How far one press on plus or minus goes
    void PickLess() { ChangeMultiplierPick(-1); }
    void PickMore() { ChangeMultiplierPick(1); }
    void ChangeMultiplierPick(int change);
    int GetPickMulti() const { return pickMultiValues[pickMultiIndex]; }

private:
    struct Draft {
        TradingSequence mission;
        bool isChanged = false;
    };

    void Created() override;
    void Shown() override;
    void Hidden() override;
    void SwitchBiom(int by);
    void InitWindow();
    void UpdateSwitchButton();
    void ShowMissions();
    void ShowMission();
    void ShowTeam(bool isPaintedAnew);
    void ShowRows();
    void ShowFaces();
    void UpdateStats();
    void ClearThings();
    Draft& CurrentDraft();

    static constexpr int pickMultiValues[] = {1, 2, 3, 5, 10, 20, 50, 100, 500, 1000};
    int pickMultiIndex = 0;
    std::map<std::pair<int, int>, Draft> m_drafts;  // by area and market: what was looked at
    BoothTable m_things;                            // behind the pictures; never saved, and gone with them
    std::vector<engine::Ref<engine::Object>> m_rows;
    int m_chosenRow = 0;

    engine::Ref<engine::RecyclingList> m_missions;
    engine::Ref<engine::Object> m_row;  // hidden: all rows are copies of it
    engine::Ref<Tool_BoothSectionElement> m_sheet;
    engine::Ref<engine::Text> pickMultiText, GSText, PowerText, MissionName, ObjectTrend, CustomerTrend,
        RequiredCustomer, MissionTime, HumanHealth, EnemyLevel, PickedBiom, TrendEntertainment, TrendEco, TrendPrestige;
    engine::Ref<engine::Button> LeftButton, RightButton, SaveButton;

    BOOST_DESCRIBE_CLASS(Tool_BoothSettingCreator, (engine::Component), (), (),
                         (m_missions, m_row, m_sheet, pickMultiText, GSText, PowerText, MissionName, ObjectTrend,
                          CustomerTrend, RequiredCustomer, MissionTime, HumanHealth, EnemyLevel, PickedBiom,
                          TrendEntertainment, TrendEco, TrendPrestige, LeftButton, RightButton, SaveButton))
};

}  // namespace tundrel

#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/text_input.h"
#include "items/line_up.h"

namespace tundrel {

class NumberField;

// What a designer fills in for somebody or something new

class Tool_AlpacaAddUI : public engine::Component {
public:
    EquippableSpawnElement GetSpawnElement() const;

private:
    void Created() override;
    void Shown() override;
    void OnValueChange();

    engine::Ref<NumberField> InputLevel;
    engine::Ref<engine::TextInput> InputViewName;
    engine::Ref<engine::Dropdown> InputRarity, InputSpecialAbility;
    engine::Ref<engine::Text> AbilityText;
    BOOST_DESCRIBE_CLASS(Tool_AlpacaAddUI, (engine::Component), (), (),
                         (InputLevel, InputViewName, InputRarity, InputSpecialAbility, AbilityText))
};

class Tool_WorkerAddUI : public engine::Component {
public:
    EquippableSpawnElement GetSpawnElement() const;

private:
    void Shown() override;

    engine::Ref<NumberField> InputLevel;
    engine::Ref<engine::TextInput> InputViewName;
    engine::Ref<engine::Toggle> m_reynholm;
    BOOST_DESCRIBE_CLASS(Tool_WorkerAddUI, (engine::Component), (), (), (InputLevel, InputViewName, m_reynholm))
};

/// A ware for a worker, or a decoration for the booth.
class Tool_ProductAddUI : public engine::Component {
public:
    SpawnElement GetSpawnElement() const;  ///< without a type when there is none to choose

private:
    void Created() override;
    void Shown() override;
    void SelectItemOptions();

    bool m_isDecoration = false;
    engine::Ref<NumberField> InputLevel;
    engine::Ref<engine::Dropdown> InputTypeName, InputRarity, BiomPreselection;
    BOOST_DESCRIBE_CLASS(Tool_ProductAddUI, (engine::Component), (), (),
                         (m_isDecoration, InputLevel, InputTypeName, InputRarity, BiomPreselection))
};

/// The market itself: what is written here is in the draft at once.
class Tool_MissionUI : public engine::Component {
public:
    void PickValuesFromExel();  ///< from the balance table

private:
    void Created() override;
    void Shown() override;
    void ChangedValue();

    bool m_isFilling = false;  // code, not the designer, changes the controls
    engine::Ref<engine::TextInput> InputMissionName;
    engine::Ref<engine::Dropdown> InputObjectTrend, InputCustomerTrend;
    engine::Ref<NumberField> InputRequiredCustomer, InputHumanHealth, InputEnemyLevel;
    engine::Ref<engine::Text> InputMissionTime;
    BOOST_DESCRIBE_CLASS(Tool_MissionUI, (engine::Component), (), (),
                         (InputMissionName, InputObjectTrend, InputCustomerTrend, InputRequiredCustomer,
                          InputHumanHealth, InputEnemyLevel, InputMissionTime))
};

/// Opens when somebody asks for something new, or for the settings of the market.
class Tool_AddWindow : public engine::Component {
public:
    void CloseWindow();  ///< adds what was filled in
    void Cancel();

private:
    void Created() override;
    void OpenWindow(int ID, int Value);
    void AddPiece(SpawnElement piece) const;

    int RowID = -1;
    TradingElementType tradingElementType{};
    engine::Ref<engine::Object> m_window;  // hidden until it is asked for
    engine::Ref<Tool_AlpacaAddUI> m_alpacaAdd;
    engine::Ref<Tool_WorkerAddUI> m_workerAdd;
    engine::Ref<Tool_ProductAddUI> m_decoAdd, m_productAdd;
    engine::Ref<Tool_MissionUI> m_missionSettings;
    BOOST_DESCRIBE_CLASS(Tool_AddWindow, (engine::Component), (), (),
                         (m_window, m_alpacaAdd, m_workerAdd, m_decoAdd, m_productAdd, m_missionSettings))
};

}  // namespace tundrel

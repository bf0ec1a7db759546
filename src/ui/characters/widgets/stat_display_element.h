#pragma once

#include <string>
#include <vector>

#include "data/combat_stat.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// How a stat compares with that of another thing.
enum class StatComparison : int { Same, Better, Worse, New };

/// One stat: its picture, value and name. In a comparison also the old value and an arrow.
class StatDisplayElement : public engine::Component {
public:
    void setStat(StatType statType, int statValue);
    void CompareStats(int oldValue, StatComparison comparison);
    /// Counts up from what it still shows, with "+3" beside it. The next one may begin so much later.
    void Grow();
    static constexpr float Apart = 0.35f;
    void OnInfoButtonClick();  ///< explains it

    static std::string GetCombatStatText(StatType statType, bool shortenedVersion);

    StatType m_statType = StatType::None;
    int m_lastValue = 0;

private:
    friend class StatList;
    void ShowBefore(int value);

    int m_shown = 0;  // less than its value until it has grown
    engine::Tween m_grows;
    engine::Ref<engine::Text> m_statNameText, m_statValueText, m_oldValueText, m_gainText;
    engine::Ref<engine::Image> m_statIcon, m_compareImage;
    engine::Ref<engine::Object> m_before;  // seen only in a comparison

    BOOST_DESCRIBE_CLASS(StatDisplayElement, (engine::Component), (), (),
                         (m_statNameText, m_statValueText, m_oldValueText, m_gainText, m_statIcon, m_compareImage,
                          m_before))
};

/// All stats of somebody or something, in their usual order. In two columns a `Gap` fills the place that is left over.
class StatList : public engine::Component {
public:
    void Show(const std::vector<CombatStat>& stats);
    /// What would change; a stat that only one of both has counts as 0 for the other.
    void Compare(const std::vector<CombatStat>& now, const std::vector<CombatStat>& then);
    /// Those that are better now still show what they were: the caller lets one after the other grow.
    std::vector<engine::Ref<StatDisplayElement>> ShowBeforeGrowing(const std::vector<CombatStat>& before,
                                                                   const std::vector<CombatStat>& now);

    std::vector<engine::Ref<StatDisplayElement>> m_statDisplayElements;

private:
    StatDisplayElement& Element(std::size_t index, StatType stat);  ///< named by its stat
    void EndAt(std::size_t index);

    std::string m_element;  // the layout of one
    engine::Ref<engine::Object> m_gap;
    BOOST_DESCRIBE_CLASS(StatList, (engine::Component), (), (), (m_element, m_gap))
};

}  // namespace tundrel

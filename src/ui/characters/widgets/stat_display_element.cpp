#include "ui/characters/widgets/stat_display_element.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "items/combat_stats.h"
#include "ui/characters/widgets/explain.h"

namespace tundrel {

using namespace engine;

static const auto element = KnownType<StatDisplayElement>().Call<&StatDisplayElement::OnInfoButtonClick>();
static const KnownType<StatList> list;

// --- One

std::string StatDisplayElement::GetCombatStatText(StatType statType, bool shortenedVersion) {
    if (statType == StatType::None) return "";
    return shortenedVersion ? LocaHelper::GetShortenedStatName(NameOf(statType))
                            : LocaHelper::GetStatName(NameOf(statType));
}

void StatDisplayElement::setStat(StatType statType, int statValue) {
    if (m_grows) m_grows.Complete();
    m_statType = statType;
    m_lastValue = statValue;
    m_statNameText->SetText(GetCombatStatText(statType, true));
    ShowBefore(statValue);
    m_statIcon->SetSprite("stat-" + NameOf(statType));
    if (m_gainText) m_gainText->object().SetActive(false);
    if (m_compareImage) CompareStats(statValue, StatComparison::Same);  // it may have shown another one before
}

void StatDisplayElement::CompareStats(int oldValue, StatComparison comparison) {
    constexpr auto Moss = Color::Hex(0x5D8546), Brick = Color::Hex(0xC94B3B), Cocoa = Color::Hex(0x5B3129);
    const bool isBetter = comparison == StatComparison::Better || comparison == StatComparison::New;
    const bool isWorse = comparison == StatComparison::Worse;
    m_statValueText->SetColor(isBetter ? Moss : isWorse ? Brick : Cocoa);
    if (m_before) m_before->SetActive(comparison == StatComparison::Better || isWorse);
    if (m_oldValueText) m_oldValueText->SetText(BaseRessourcesManager::RessourceFormating(oldValue));
    if (!m_compareImage) return;
    m_compareImage->object().SetActive(isBetter || isWorse);
    m_compareImage->SetSprite(isWorse ? "icon-down" : "icon-up");
}

void StatDisplayElement::ShowBefore(int value) {
    m_shown = value;
    m_statValueText->SetText(BaseRessourcesManager::RessourceFormating(value));
}

/// The paper below it lights up with it.
void StatDisplayElement::Grow() {
    if (m_shown == m_lastValue) return;
    constexpr float Counts = 0.3f, Stays = 0.45f, Fades = 0.25f;
    constexpr auto Honey = Color::Hex(0xF8D077);
    if (m_gainText) {
        m_gainText->object().SetActive(true);
        m_gainText->SetText("+" + BaseRessourcesManager::RessourceFormating(m_lastValue - m_shown));
    }
    feel::Squash(object()).RealTime();
    m_grows = Tween::Sequence()
                  .Append(Tween::Of(*this, &StatDisplayElement::m_shown, &StatDisplayElement::ShowBefore, m_lastValue,
                                    Counts))
                  .Interval(Stays);
    if (const auto paper = object().Get<Image>()) {
        const Color plain = paper->GetColor();
        m_grows.Insert(0, Tween::Tint(*paper, Honey, 0.06f)).Append(Tween::Tint(*paper, plain, Fades));
    }
    m_grows.RealTime().OnEnd([this] {
        if (m_gainText) m_gainText->object().SetActive(false);
    });
}

void StatDisplayElement::OnInfoButtonClick() {
    Explain(*object().Get<Rect>(), LocaHelper::GetStatName(NameOf(m_statType)),
            LocaHelper::GetStatDescription(NameOf(m_statType)));
}

// --- All

StatDisplayElement& StatList::Element(std::size_t index, StatType stat) {
    while (m_statDisplayElements.size() <= index)
        m_statDisplayElements.push_back(Template(m_element).Copy(&object()).Get<StatDisplayElement>());
    auto& element = *m_statDisplayElements[index];
    element.object().SetName(NameOf(stat));
    element.object().SetActive(true);
    return element;
}

void StatList::EndAt(std::size_t index) {
    for (std::size_t i = index; i < m_statDisplayElements.size(); ++i)
        m_statDisplayElements[i]->object().SetActive(false);
    if (m_gap) {
        m_gap->SetActive(false);
        m_gap->SetIndex(object().ChildCount());
        m_gap->SetActive(std::ranges::count_if(object().Children(), &Object::IsActiveSelf) % 2 == 1);
    }
    object().SetActive(index != 0);
}

void StatList::Show(const std::vector<CombatStat>& stats) {
    std::size_t shown = 0;
    for (const auto& stat : CombatStatContainer::GetSortedCombatStats(stats))
        Element(shown++, stat.Key).setStat(stat.Key, stat.Value);
    EndAt(shown);
}

static int ValueIn(const std::vector<CombatStat>& stats, StatType key) {
    const auto found = std::ranges::find(stats, key, &CombatStat::Key);
    return found == stats.end() ? 0 : found->Value;
}

void StatList::Compare(const std::vector<CombatStat>& now, const std::vector<CombatStat>& then) {
    CombatStatContainer both;
    both.AddCombatStat(now);
    both.AddCombatStat(then);
    auto sorted = CombatStatContainer::GetSortedCombatStats(both.combatStats);
    const auto stays = [&](const CombatStat& stat) { return ValueIn(then, stat.Key) != 0; };
    std::ranges::stable_partition(sorted, stays);  // what is lost comes last
    std::size_t shown = 0;
    for (const auto& stat : sorted) {
        const int before = ValueIn(now, stat.Key), after = ValueIn(then, stat.Key);
        auto& element = Element(shown++, stat.Key);
        element.setStat(stat.Key, after);
        element.CompareStats(before, after == before  ? StatComparison::Same
                                     : before == 0    ? StatComparison::New
                                     : after > before ? StatComparison::Better
                                                      : StatComparison::Worse);
    }
    EndAt(shown);
}

std::vector<Ref<StatDisplayElement>> StatList::ShowBeforeGrowing(const std::vector<CombatStat>& before,
                                                                 const std::vector<CombatStat>& now) {
    auto sorted = CombatStatContainer::GetSortedCombatStats(now);
    const auto wasThere = [&](const CombatStat& stat) { return ValueIn(before, stat.Key) != 0; };
    std::ranges::stable_partition(sorted, wasThere);  // nothing else moves for what is new
    std::vector<Ref<StatDisplayElement>> grown;
    std::size_t shown = 0;
    for (const auto& stat : sorted) {
        auto& element = Element(shown++, stat.Key);
        element.setStat(stat.Key, stat.Value);
        const int was = ValueIn(before, stat.Key);
        if (stat.Value <= was) continue;
        element.ShowBefore(was);
        grown.emplace_back(&element);
    }
    EndAt(shown);
    return grown;
}

}  // namespace tundrel

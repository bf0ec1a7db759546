/*
 * Shows one of several box models for a lootbox type given by name, and plays the sounds that go
 * with it. One table ties each name to a model, two sounds and, for ranked league chests, a colour
 * index; the switch of models and both sound methods look there. A name that the table lacks plays
 * nothing and leaves all boxes hidden. The switch also picks the animator that SetInstantFinish
 * triggers, so it comes before it.
 */
#include "scenes/views/lootbox_animated_object_behavior.h"

#include <algorithm>
#include <string_view>

#include "engine/scene/type.h"
#include "scenes/audio_manager.h"
#include "scenes/play_sound.h"

namespace tundrel {

static const engine::KnownType<LootboxAnimatedObjectBehavior> known;

struct LootboxAnimatedObjectBehavior::Presentation {
    std::string_view type;
    // A pointer to the member, not to an object, so that one constant table serves all instances.
    // Null means that there are sounds but no model.
    engine::Ref<engine::Object> LootboxAnimatedObjectBehavior::* model;
    SoundType buildUp, reveal;
    // An index into m_LeagueBoxMaterials; -1 leaves the colours alone.
    int leagueMaterial = -1;
};

// Goes through the table for an exact match and returns null if there is none. The table is
// static, so the pointer stays valid after the call.
const LootboxAnimatedObjectBehavior::Presentation* LootboxAnimatedObjectBehavior::Find(const std::string& typeName) {
    using Box = LootboxAnimatedObjectBehavior;
    using enum SoundType;
    // The four league chests share one model and differ in the last number, which counts from 0:
    // LeagueChest_3 has 2.
    static constexpr Presentation All[] = {
        {"Mystery Box", &Box::m_mysteryBoxObj, Lootbox_Open_BuildUp_Quality_2, Lootbox_Open_Reveal_2},
        {"Splendid Box", &Box::m_splendidBoxObj, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3},
        {"VIP Chest", &Box::m_VIPBoxObj, Lootbox_Open_BuildUp_Quality_4, Lootbox_Open_Reveal_4},
        {"Effort Box", &Box::m_EffortBoxObj, Lootbox_Open_BuildUp_Quality_1, Lootbox_Open_Reveal_1},
        {"Present", &Box::m_PresentBoxObj, Lootbox_Open_BuildUp_Quality_1, Lootbox_Open_Reveal_1},
        {"Market Crate", &Box::m_MarketCrateObj, Lootbox_Open_BuildUp_Quality_1, Lootbox_Open_Reveal_1},
        {"Supply Crate", &Box::m_supplyCrateObj, Lootbox_Open_BuildUp_Quality_1, Lootbox_Open_Reveal_1},
        {"LeagueChest_1", &Box::m_LeagueBoxObj, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3, 0},
        {"LeagueChest_2", &Box::m_LeagueBoxObj, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3, 1},
        {"LeagueChest_3", &Box::m_LeagueBoxObj, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3, 2},
        {"LeagueChest_4", &Box::m_LeagueBoxObj, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3, 3},
        {"LeagueChest", nullptr, Lootbox_Open_BuildUp_Quality_3, Lootbox_Open_Reveal_3}};
    const auto* found = std::ranges::find(All, typeName, &Presentation::type);
    return found == std::end(All) ? nullptr : found;
}

void LootboxAnimatedObjectBehavior::switchLootboxAnimation(const std::string& typeName) {
    // All are hidden first, so at most one is left showing whatever was there before.
    for (const auto& box : {m_mysteryBoxObj, m_supplyCrateObj, m_splendidBoxObj, m_VIPBoxObj, m_MarketCrateObj,
                            m_EffortBoxObj, m_PresentBoxObj, m_LeagueBoxObj})
        if (box) box->SetActive(false);
    const auto* presentation = Find(typeName);
    if (!presentation || !presentation->model) return;
    const auto& box = this->*presentation->model;
    box->SetActive(true);
    if (presentation->leagueMaterial != -1) setLeagueBoxMaterial(presentation->leagueMaterial);
    // The animator sits on the first child of the box, not on the box itself.
    m_animator = box->Child(0).Get<engine::Animator>();
}

void LootboxAnimatedObjectBehavior::setLeagueBoxMaterial(int index) {
    if (m_LeagueBoxMaterials.empty()) return;
    // An index outside the list falls back to the first colour: with four colours, 4 and -1 both
    // give 0.
    const bool exists = index >= 0 && index < int(m_LeagueBoxMaterials.size());
    for (const auto& part : m_LeagueBoxMeshes) part->Tint = m_LeagueBoxMaterials[exists ? std::size_t(index) : 0];
}

void LootboxAnimatedObjectBehavior::playLootboxSpecificSound_BuildUp(const std::string& typeName) {
    const auto* presentation = Find(typeName);
    if (presentation && AudioManager::Instance) AudioManager::Instance->PlaySFXLongplay(presentation->buildUp);
}

void LootboxAnimatedObjectBehavior::playLootboxSpecificSound_Reveal(const std::string& typeName) {
    const auto* presentation = Find(typeName);
    if (presentation) PlaySound(presentation->reveal);
}

void LootboxAnimatedObjectBehavior::SetInstantFinish(bool fast) {
    if (m_animator) m_animator->SetTrigger(fast ? "InterruptFast" : "Interrupt");
}

}  // namespace tundrel

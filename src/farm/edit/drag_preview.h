#pragma once

#include <optional>
#include <string>

#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/feel.h"
#include "farm/characters/gestures.h"
#include "scenes/unseen.h"

namespace tundrel {

class Building;
class Character;

/// Who is carried hangs below the finger, and a sign over him tells what he would change in the room under it. Where he
/// stood is a gap in the paper.
class DragPreview : public engine::Component {
public:
    void InitPreview(const engine::Shared<Character>& character);
    void ChangePreview(bool possible, const engine::Shared<Character>& character,
                       const engine::Shared<Building>& hoveredBuilding);

    /// Who is carried, or has just been, is seen there and not where he is; none when that is one place.
    static engine::Ref<engine::Object> PictureOf(const engine::Object& figure);

    /// Let go: he falls onto that place and is glad; that he is still on his way, on his own feet, isn't seen.
    /// Without a place he falls back into his gap. After this call it goes by itself.
    void LetGo(std::optional<engine::Vec3> place);
    void EndFor(const Character& character);  ///< at once, if it shows him

    /// What the sign says: "Power", "Time", "Wool" or a resource, and how much more or less of it.
    struct Change {
        std::string itemTypeName, productionText;
        bool isPositiv = true;

        bool operator==(const Change&) const = default;
    };
    /// None where he changes nothing.
    static std::optional<Change> ChangeOf(const engine::Shared<Character>& character, const Building& room);

private:
    void Frame() override;
    void Destroyed() override;
    void Act(const char* clip, bool on);
    void BeGlad();
    void StandAmongTheOthers();
    engine::Routine WaitForHim();
    void TurnToHisWork() const;
    void TellGain();
    void SetProductionState(const std::optional<Change>& change);
    engine::Routine UpdatePower(engine::Shared<Character> character, engine::Shared<Building> showcase);

    engine::Color PossibleColor, NegativColor, IncreaseColor, DecreaseColor;
    engine::Ref<engine::Object> FigureSpawn, ProductionIncreaseObject;
    engine::Ref<engine::WorldText> ProductionText;
    engine::Ref<engine::SpriteRenderer> ProductionSprite;
    std::optional<Change> m_shown;
    engine::Shared<Character> m_character;
    PaperGap m_gap;             // where he stood
    Unseen m_walker;            // he himself, on his way
    engine::Vec3 m_hangsAt{0};  // a little behind the finger
    engine::feel::Hang m_swing;
    float m_age = 0;
    bool m_isCarried = false;
    int m_valueDiff = 0;  // power won by a drop here

    BOOST_DESCRIBE_CLASS(DragPreview, (engine::Component), (), (),
                         (PossibleColor, NegativColor, IncreaseColor, DecreaseColor, FigureSpawn,
                          ProductionIncreaseObject, ProductionText, ProductionSprite))
};

}  // namespace tundrel

#pragma once

#include <optional>
#include <string>

#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"

namespace tundrel {

class Building;
class Character;

/// Who is carried hangs below the finger, and a sign over him tells what he would change in the room under it.
class DragPreview : public engine::Component {
public:
    void InitPreview(const engine::Shared<Character>& character);
    void ChangePreview(bool possible, const engine::Shared<Character>& character,
                       const engine::Shared<Building>& hoveredBuilding);

    /// What the sign says: "Power", "Time", "Wool" or a resource, and how much more or less of it.
    struct Change {
        std::string itemTypeName, productionText;
        bool isPositiv = true;

        bool operator==(const Change&) const = default;
    };
    /// None where he changes nothing.
    static std::optional<Change> ChangeOf(const engine::Shared<Character>& character, const Building& room);

private:
    void Destroyed() override;
    void SetProductionState(const std::optional<Change>& change);
    engine::Routine UpdatePower(engine::Shared<Character> character, engine::Shared<Building> showcase);

    engine::Color PossibleColor, NegativColor, IncreaseColor, DecreaseColor;
    engine::Ref<engine::Object> FigureSpawn, ProductionIncreaseObject;
    engine::Ref<engine::WorldText> ProductionText;
    engine::Ref<engine::SpriteRenderer> ProductionSprite;
    std::optional<Change> m_shown;
    int m_valueDiff = 0;  // power won by a drop here; told when he is let go

    BOOST_DESCRIBE_CLASS(DragPreview, (engine::Component), (), (),
                         (PossibleColor, NegativColor, IncreaseColor, DecreaseColor, FigureSpawn,
                          ProductionIncreaseObject, ProductionText, ProductionSprite))
};

}  // namespace tundrel

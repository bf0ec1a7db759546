#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/object.h"
#include "farm/grid/outline.h"
#include "farm/scene/houses.h"

namespace engine {
class SpriteRenderer;
}

namespace tundrel {

/// What a look has to know of a farm, be it the own one or one that is visited.
struct FarmPlan {
    std::vector<RoomPlace> rooms;  // without the meadows
    Outline outline;
};

float LeftEnd(const FarmPlan& farm);  ///< of its outermost room
float RightEnd(const FarmPlan& farm);

/// One part of the farm in one look: the top of the template that the look's bundle holds. Its scenery is always there;
/// other pieces are put where the rooms want them.
class StyleItem : public engine::Component {
public:
    /// From now on every piece that the look has drawn takes the place of the standard one.
    void Wear(const std::string& look);
    void Style(const FarmPlan& farm);  ///< puts all pieces anew

    /// It comes in the place of another look, and is there after so many seconds.
    float Arrive();
    void StepBack();  ///< behind the one that arrives

protected:
    virtual void Build(const FarmPlan& farm) = 0;
    virtual bool IsScenery() const { return false; }  ///< it fades in; all else pops up, from the gate outwards

    /// "HBeachSkin-roof-left", or "roof-left" if this look has none; "" when nobody has drawn it.
    std::string Piece(const std::string& name) const;
    /// A copy of a hidden part of the template, moved by so much.
    engine::Object& Put(const engine::Object& part, engine::Vec3 by = engine::Vec3(0), bool isMirrored = false);
    /// An empty object for pieces that pop up together.
    engine::Object& PutGroup(engine::Vec3 place);

private:
    std::string m_look;
    std::vector<engine::Ref<engine::Object>> spawnedObjects;

    BOOST_DESCRIBE_CLASS(StyleItem, (engine::Component), (), (), ())
};

/// What is high up.
class WeatherStyle : public StyleItem {
    void Build(const FarmPlan&) override {}
    bool IsScenery() const override { return true; }

    BOOST_DESCRIBE_CLASS(WeatherStyle, (StyleItem), (), (), ())
};

/// The country, and something where the farm ends on both sides.
class EnviromentStyle : public StyleItem {
    void Build(const FarmPlan& farm) override;
    bool IsScenery() const override { return true; }

    engine::Ref<engine::Object> m_left, m_right;
    BOOST_DESCRIBE_CLASS(EnviromentStyle, (StyleItem), (), (), (m_left, m_right))
};

/// The gate, and the fence along all free ground.
class GateStyle : public StyleItem {
    void Build(const FarmPlan& farm) override;

    engine::Ref<engine::Object> m_gate, m_fence, m_end;
    BOOST_DESCRIBE_CLASS(GateStyle, (StyleItem), (), (), (m_gate, m_fence, m_end))
};

/// What grows and stands on the ground.
class GardenStyle : public StyleItem {
    void Build(const FarmPlan& farm) override;
    void PutBed(engine::Vec3 place);

    engine::Ref<engine::Object> m_yard, m_leftEnd, m_rightEnd, m_meadow, m_border, m_beds, m_plants;
    BOOST_DESCRIBE_CLASS(GardenStyle, (StyleItem), (), (),
                         (m_yard, m_leftEnd, m_rightEnd, m_meadow, m_border, m_beds, m_plants))
};

/// Walls, feet and roofs round all rooms of one house. Both are built of the same pieces; those of the barn have its
/// name in front.
class ShellStyle : public StyleItem {
protected:
    explicit ShellStyle(bool isBarn) : m_isBarn(isBarn) {}
    virtual void Adorn(const FarmPlan& farm, const std::vector<RoofRun>& roofs) = 0;
    engine::SpriteRenderer& PutPiece(const std::string& name, engine::Vec2 place, int order);

private:
    void Build(const FarmPlan& farm) override;
    void BuildFrame(const RoomPlace& room, const std::vector<RoomPlace>& rooms);
    void BuildFoot(const RoofRun& run);
    void BuildRoof(const RoofRun& run);
    bool HasPiece(const std::string& name) const { return !Piece(m_isBarn ? "barn-" + name : name).empty(); }

    const bool m_isBarn;
    std::map<int, engine::Ref<engine::Object>> m_columns;
};

class HouseStyle : public ShellStyle {
public:
    HouseStyle() : ShellStyle(false) {}

private:
    void Adorn(const FarmPlan& farm, const std::vector<RoofRun>& roofs) override;

    engine::Ref<engine::Object> m_entrance;
    BOOST_DESCRIBE_CLASS(HouseStyle, (StyleItem), (), (), (m_entrance))
};

class BarnStyle : public ShellStyle {
public:
    BarnStyle() : ShellStyle(true) {}

private:
    void Adorn(const FarmPlan& farm, const std::vector<RoofRun>& roofs) override;
};

}  // namespace tundrel

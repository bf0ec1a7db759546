#pragma once

#include <string>
#include <vector>

#include "tutorials/step.h"

namespace tundrel {

/// Shows a row's targets to the player and lets only them through: asks in each frame where they are, tells the overlay
/// when that has changed, and writes the gate anew. Nobody else touches the gate while a lesson runs.
class Pointing {
public:
    /// False: there is something to do, and it can't be shown just now.
    bool Update(const Step& step, bool isTalking, int sentence);
    /// What is to be pressed, and is in this frame, or the room that somebody is dropped on, by its name; else empty.
    std::string Touched() const;
    static void Clear();  ///< all ways are open again, and nothing is pointed at

private:
    struct Light {
        engine::Ref<engine::Object> thing;
        PresettedSetting form{};
        bool isToPress = false;
        bool operator==(const Light&) const = default;
    };
    struct Shown {
        std::vector<Light> lights;
        engine::Ref<engine::Object> onFarm;  // an arrow over it is enough
        engine::Ref<engine::Object> carried, room;
        std::vector<engine::Vec3> place;  // that is free for him there
        bool operator==(const Shown&) const = default;
    };

    void PointAt(const Step::Pointer& pointer, bool isToPress);
    bool Show(const Target& target, PresettedSetting form, bool isToPress);
    void ShowTheWay(const Target& target);
    void ShowCarrying(const Step::Carrying& carrying);
    using Things = std::vector<engine::Ref<engine::Object>>;
    static Things OnFarm(const Target& target);
    bool LeadTo(const Things& things);  // false: no better view is to be had
    void Beckon(engine::Object& figure);
    bool MayMoveView(const Things& things);
    void Tell() const;

    Shown m_shown, m_now;
    engine::Ref<engine::Object> m_meant;  // of several who may be carried
    bool m_isOnTheWay = false;            // the row leads the view itself
    bool m_isCarrying = false;
    double m_mayLeadAt = 0;  // the view is on its way until then
    Things m_clear;          // the view has found its place for them,
    double m_standsAt = 0;   // for good from then on
};

}  // namespace tundrel

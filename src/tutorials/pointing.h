#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/math.h"
#include "engine/ui/rect.h"
#include "tutorials/step.h"

namespace tundrel {

/// Shows a row's targets to the player and lets only them through: asks in each frame where they are, tells the overlay
/// when that has changed, and writes the gate anew. Nobody else touches the gate while a lesson runs.
class Pointing {
public:
    Pointing() = default;
    Pointing(const Pointing&) = delete;
    ~Pointing();

    void Update(const Step& step, bool isTalking, int sentence);

private:
    struct Light {
        engine::Ref<engine::Rect> element;
        PresettedSetting form{};
        bool hasArrow = false;
        bool operator==(const Light&) const = default;
    };
    struct Shown {
        std::vector<Light> lights;
        engine::Ref<engine::Object> arrow;    // over a thing of the farm
        std::optional<engine::Vec3> arrowAt;  // where nothing stands yet
        engine::Ref<engine::Object> from, to;  // the hand carries somebody
        bool operator==(const Shown&) const = default;
    };

    void PointAt(const Step::Pointer& pointer, Shown& shown);
    void ShowTheWay(const Target& target, Shown& shown);
    void ShowCarrying(const Step::Carrying& carrying, Shown& shown);
    void Add(const Target& target, const Sight& sight, Shown& shown, PresettedSetting form, bool hasArrow);
    engine::Ref<engine::Rect> SpotOver(const engine::Box& area);
    void LeadTo(std::vector<engine::Vec3> places);
    void Tell(const Shown& shown);

    Shown m_shown;
    std::array<engine::Ref<engine::Rect>, 3> m_spots;  // lie over what is no element
    std::size_t m_usedSpots = 0;
    engine::Vec3 m_handFrom{0}, m_handTo{0}, m_tip{0};
    double m_mayLeadAt = 0;    // the view is on its way until then
    double m_isHiddenSince = 0;
    bool m_isHidden = false;  // by a panel that has nothing to do with the lesson
};

}  // namespace tundrel

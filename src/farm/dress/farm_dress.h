#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "farm/dress/style_item.h"

namespace tundrel {

/// What one sees of a farm but its rooms: for each part of it the look that it wears. It fetches a look's bundle, and
/// lets go of it with the look.
class FarmDress : public engine::Component {
public:
    /// One look for one part. The one that was asked for last is shown as soon as it is there; one that still has to be
    /// downloaded leaves the farm as it is, or in the standard look.
    void Wear(const std::string& category, const std::string& skin);
    /// The farm stands, or its rooms have changed.
    void Fit(FarmPlan farm);
    /// All that is on this device is put on.
    bool IsDressed() const;

private:
    using Hold = std::shared_ptr<const std::string>;  // a bundle stays open until the last of these is gone
    struct Part {
        std::string wished, shown;  // what was asked for last, and what is there
        bool isComing = false;
        engine::RoutineHandle change;
        engine::Ref<StyleItem> item;
        Hold bundle;
    };
    engine::Routine Change(std::string category, std::string skin);
    engine::Routine PutOn(std::string category, std::string skin);
    engine::Routine TakeOff(engine::Ref<StyleItem> item, Hold bundle, float after);

    std::map<std::string, Part> m_parts;  // by category
    std::optional<FarmPlan> m_farm;

    BOOST_DESCRIBE_CLASS(FarmDress, (engine::Component), (), (), ())
};

}  // namespace tundrel

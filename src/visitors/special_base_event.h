#pragma once

#include <string>

#include "engine/render/camera.h"

namespace tundrel {

class EventArgs;

/// Something special that waits on the farm until the player answers it. SpecialEventManager keeps it.
class SpecialBaseEvent : public engine::Component {
public:
    virtual std::string GetSerializedType() const = 0;
    virtual std::string GetSerializedInformation() const = 0;
    virtual void SetEventDeSerializedInformation(const std::string& information) = 0;  ///< as it was saved; it begins
    virtual void InitSpecialEvent(bool Created) = 0;                     ///< begins; false: it was here before
    virtual bool CheckEventClick(const engine::Camera& mainCamera) = 0;  ///< true: the tap was meant for it
    virtual void EventAction() = 0;                                      ///< the player says yes
    virtual void ReleaseEvent() = 0;                                     ///< it leaves the farm
    virtual void TriggerEventState(const EventArgs& answer) = 0;
    virtual void Show(bool on) = 0;  ///< nobody is seen while the farm is rebuilt

    BOOST_DESCRIBE_CLASS(SpecialBaseEvent, (engine::Component), (), (), ())
};

}  // namespace tundrel

#pragma once

#include "engine/scene/object.h"
#include "engine/ui/text.h"
#include "farm/jobs/job_table.h"

namespace tundrel {

/// The tickets of the bus rush or of the talent show, as the panel before it shows them: they come back one by one.
class ModeTickets {
public:
    explicit constexpr ModeTickets(ExternalProcess counter) : m_counter(counter) {}

    void Begin() const;  ///< who is here for the first time has all of them
    int Count() const;
    bool IsFull() const;
    void TakeOne() const;
    void Refill() const;  ///< in the shop, unless there is no room for more

    /// When the next one comes, and the button for more while there is room.
    void ShowNext(engine::Text& time, engine::Object& more) const;

private:
    ExternalProcess m_counter;
};

}  // namespace tundrel

#pragma once

#include <optional>
#include <vector>

#include "engine/scene/calls.h"
#include "engine/scene/object.h"
#include "farm/jobs/crafting_jobs.h"

namespace tundrel {

/// What is in work, one thing after the other: on the kit's washing line, or on a bench. Each fills up from below.
class UI_CraftingQueue : public engine::Component {
public:
    engine::Calls<int> OnTap;  ///< on a thing, by its place

    void Show(const CraftingJobs& jobs);
    engine::Object& IconAt(int index) const { return *m_jobs.at(std::size_t(index))->Find("Icon"); }
    int Places() const { return int(m_jobs.size()); }

private:
    void Created() override;
    void Frame() override;
    void ShowTime(int index);

    std::optional<CraftingJobs> m_shown;
    std::vector<engine::Ref<engine::Object>> m_jobs;
    BOOST_DESCRIBE_CLASS(UI_CraftingQueue, (engine::Component), (), (), (m_jobs))
};

}  // namespace tundrel

#include "framework/panel_example.h"

#include <map>

#include "framework/panel_navigator.h"

namespace tundrel {

/// Filled while the process starts, by files in any order.
static std::map<std::string, const PanelExample*>& All() {
    static std::map<std::string, const PanelExample*> all;
    return all;
}

PanelExample::PanelExample(std::string panel, std::function<void()> open, float seconds)
    : Open(std::move(open)), Seconds(seconds) {
    All()[std::move(panel)] = this;
}

const PanelExample* PanelExample::Find(const std::string& panel) {
    const auto found = All().find(panel);
    return found == All().end() ? nullptr : found->second;
}

std::vector<std::string> PanelExample::Names() {
    std::vector<std::string> names;
    for (const auto& [name, example] : All()) names.push_back(name);
    return names;
}

void PanelExample::Then(std::function<void()> open) {
    constexpr float UntilItHasCome = 0.4f;
    PanelNavigator::Instance->After(UntilItHasCome, std::move(open));
}

}  // namespace tundrel

#include "core/save_owners.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/log.h"

namespace tundrel {

namespace {

struct Owner {
    std::string key;
    engine::Ref<engine::Component> component;
    SaveOwners::Reset reset;
};
std::vector<Owner> s_owners;

}  // namespace

void SaveOwners::Register(std::string_view key, engine::Component* owner, Reset reset) {
    std::erase_if(s_owners, [&](auto& known) { return !known.component || known.key == key; });
    s_owners.push_back({std::string(key), owner, std::move(reset)});
}

bool SaveOwners::Call(std::string_view key, bool resetData) {
    const auto found = std::ranges::find_if(s_owners, [&](auto& owner) { return owner.key == key && owner.component; });
    if (found == s_owners.end()) return false;
    const Reset reset = found->reset;  // it may register anew
    engine::Guarded("a record of the save changed", [&] { reset(resetData); });
    return true;
}

}  // namespace tundrel

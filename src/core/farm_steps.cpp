#include "core/farm_steps.h"

#include <algorithm>
#include <vector>

#include "engine/base/log.h"

namespace tundrel {

namespace {

struct Share {
    FarmStep step;
    engine::Ref<engine::Component> owner;
    std::function<void()> call;
};
std::vector<Share> s_shares;

}  // namespace

void FarmSteps::Join(FarmStep step, engine::Component* owner, std::function<void()> call) {
    std::erase_if(s_shares, [](auto& share) { return !share.owner; });
    s_shares.push_back({step, owner, std::move(call)});
}

void FarmSteps::Take(FarmStep step) {
    for (const auto& share : std::vector(s_shares))  // some may join or go meanwhile
        if (share.step == step && share.owner) engine::Guarded("the farm changes", share.call);
}

}  // namespace tundrel

#include "ui/framework/panel_motion.h"

#include "ui/framework/ui_panel.h"

namespace tundrel::panel_motion {

using namespace engine;

constexpr float InSeconds = 0.28f;

namespace {

struct Part {
    const char* name;
    Vec3 from;
};
constexpr Part Parts[] = {
    {"Purse", {0, 100, 0}}, {"Drawer", {0, -560, 0}}, {"Low", {0, -240, 0}}, {"Sheet", {640, 0, 0}}};

}  // namespace

/// Buttons work from the first frame on, wherever they are by then.
std::vector<Tween> Enter(UIPanel& panel) {
    std::vector<Tween> motions;
    for (const auto& part : Parts) {
        const auto paper = panel.object().Find(part.name);
        if (!paper || !paper->IsActive()) continue;
        const Vec3 home = paper->Position();
        paper->SetPosition(home + part.from);
        motions.push_back(Tween::Move(*paper, home, InSeconds).Ease(Ease::OutBack).RealTime());
    }
    if (const auto card = panel.object().Find("Card"); card && card->IsActive()) {
        card->SetScale(Vec3(0.8f));
        motions.push_back(Tween::Scale(*card, 1, InSeconds).Ease(Ease::OutBack).RealTime());
    }
    return motions;
}

}  // namespace tundrel::panel_motion

#include <limits>

#include "engine/scene/animator.h"
#include "framework/panel_event.h"
#include "ui/ui_director.h"

// The sheets of cloud between two views lie over all panels, but are none of them: nobody closes them.
namespace tundrel {

static const PanelEvent<UI_Director> blends(EventName::SwitchBlendPanel, [](UI_Director& ui, int state) {
    auto& clouds = ui.Find("Blend").object();
    if (state == 0) clouds.SetActive(false);
    if (state == 1 || state == 3) {
        clouds.Find("Flight")->Get<engine::Animator>()->SetController(state == 1 ? "balloon-out" : "balloon-home");
        clouds.SetIndex(std::numeric_limits<int>::max());
        clouds.SetActive(true);
    }
    if (state == 2)
        for (const auto& part : clouds.GetAllInChildren<engine::Animator>()) part->SetTrigger("Open");
});

}  // namespace tundrel

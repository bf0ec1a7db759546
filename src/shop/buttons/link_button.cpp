#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "shop/ui_shop_layer_group.h"

namespace tundrel {

/// Leads to another panel: the looks of the farm have a room of their own.
class UI_PremiumShop_Link : public UI_PremiumShop_Button {
public:
    void InitButton() override {}
    PremiumState CheckPremiumState() const override {
        return HasLearned(Lesson::BaseSkinning) && DynamicManager::Instance ? PremiumState::Activ
                                                                            : PremiumState::Disabled;
    }
    void OnPremiumButtonDone();

private:
    std::string LinkSet;
    BOOST_DESCRIBE_CLASS(UI_PremiumShop_Link, (UI_PremiumShop_Button), (), (), (LinkSet))
};

static const auto known = engine::KnownType<UI_PremiumShop_Link>().Call<&UI_PremiumShop_Link::OnPremiumButtonDone>();

void UI_PremiumShop_Link::OnPremiumButtonDone() {
    Tell(HintStep::CLOSEPANEL);
    if (LinkSet != "BaseSkinning") return;
    Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    Bus::TriggerEvent(EventName::OpenBaseSkinningUI);
}

}  // namespace tundrel

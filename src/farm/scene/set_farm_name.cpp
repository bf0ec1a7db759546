#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "farm/scene/farm_scene.h"
#include "online/farm_name.h"
#include "online/online_manager.h"

namespace tundrel {

namespace {

/// A sign that says what the farm is called.
class SetFarmName : public engine::Component {
    void Started() override {
        Write();
        Bus::StartIDListening(EventName::AnimateIngameUI, this, &SetFarmName::ComeBack);
    }
    /// The player may have changed the name on a panel.
    void ComeBack(int isBack) {
        if (isBack) Write();
    }
    void Write() {
        const auto& visited = OnlineManager::Instance->m_FarmSetup.onlinePlayerSave;
        const bool isVisit = visited && !FarmScene::Instance;
        FarmNameMesh->SetText(isVisit ? FarmNameOnSigns(visited->FarmName) : FarmNameOnSigns());
    }

    engine::Ref<engine::Text> FarmNameMesh;

    BOOST_DESCRIBE_CLASS(SetFarmName, (engine::Component), (), (), (FarmNameMesh))
};

const engine::KnownType<SetFarmName> known;

}  // namespace

}  // namespace tundrel

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "meta/style_factory.h"

namespace tundrel {

namespace {

/// A sign that says what the farm is called.
class SetFarmName : public engine::Component {
    void Started() override {
        Write();
        KVREventManager::StartIDListening(EventName::AnimateIngameUI, this, &SetFarmName::ComeBack);
    }
    /// The player may have changed the name on a panel.
    void ComeBack(int isBack) {
        if (isBack) Write();
    }
    void Write() { FarmNameMesh->SetText(StyleFactory::GetFarmName()); }

    engine::Ref<engine::Text> FarmNameMesh;

    BOOST_DESCRIBE_CLASS(SetFarmName, (engine::Component), (), (), (FarmNameMesh))
};

const engine::KnownType<SetFarmName> known("SetFarmName");

}  // namespace

}  // namespace tundrel

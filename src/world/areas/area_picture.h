#pragma once

#include <string>
#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

class OverWorldCamera;
class Ribbon;

/// What a land looks like: light, hills and ground that pass by at their own pace, the road, and what goes on at the
/// markets. It is the main object of the bundle that has the drawings.
class AreaPicture : public engine::Component {
public:
    /// A thread of wool leads to the market that comes next, and a visitor waits there. As many markets as there are:
    /// all are won. -1: nobody has come here yet.
    void ShowWay(int nextMarket);

private:
    void Created() override;
    void LateFrame() override;
    void AddLayer(const std::string& drawing, int order, float pace);
    void AddRoad();
    void AddScenes(int nextMarket);
    void BringVisitor(int nextMarket);
    void StandUp(engine::Object& scene);
    void MoveOne();

    struct Layer {
        engine::Ref<engine::Object> object;
        float pace;  // 1 stays with the screen, 0 with the ground
    };
    std::string m_area;  // "AreaMap1"
    std::vector<Layer> m_layers;
    std::vector<engine::Ref<engine::Object>> m_scenes;
    engine::Ref<OverWorldCamera> m_camera;
    engine::Ref<Ribbon> m_thread, m_threadShadow;

    BOOST_DESCRIBE_CLASS(AreaPicture, (engine::Component), (), (), (m_area))
};

}  // namespace tundrel

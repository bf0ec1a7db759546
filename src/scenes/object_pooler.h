#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/camera.h"
#include "engine/scene/object.h"

namespace tundrel {

/// Ready-made copies of the short effects: showing one makes no object. Whoever asks gets the next copy in turn, even
/// if it is still in use. Effects stand in the world; one that flies over the panels has a canvas of its own.
class ObjectPooler : public engine::Component {
public:
    /// In layouts "tag:template:size", such as "FX_Dollar:effects/dollar:5".
    struct Pool {
        std::string tag, prefab;
        int size = 1;
    };
    static engine::Ref<ObjectPooler> instance;

    /// None, and a warning, when there is no pool of that tag. After the given seconds it is switched off; -1 is never.
    engine::Ref<engine::Object> SpawnFromPool(const std::string& tag, engine::Vec3 position,
                                              engine::Quat rotation = engine::Quat(1, 0, 0, 0),
                                              float deactivateTimer = -1, bool useUnscaled = false);
    void WarmUpPools(engine::Vec3 position);  ///< shows one of each
    /// Effects whose tags begin so stand still, and so does their time, until this is taken back.
    void Hold(std::string_view tags, bool on);

    /// Turns points of the screen into places of the interface, where collected things fly: world -> screen by the
    /// camera that shows the thing, screen -> world by this one.
    const engine::Ref<engine::Camera>& uiCamera() const { return m_uiCamera; }

private:
    void Created() override;
    void Started() override;

    struct Queue {
        const Pool* pool;
        std::vector<engine::Ref<engine::Object>> copies;
        std::vector<engine::RoutineHandle> switchesOff;  // of each copy: its present turn only
        std::size_t next = 0;
        bool isHeld = false;
    };
    engine::Object& MakeCopy(const Pool& pool, std::size_t index);
    engine::Routine SwitchOff(engine::Ref<engine::Object> copy, const Queue& queue, float seconds, bool useUnscaled);

    std::vector<Pool> m_pools;
    std::map<std::string, Queue> m_poolDictionary;
    engine::Ref<engine::Camera> m_uiCamera;

    BOOST_DESCRIBE_CLASS(ObjectPooler, (engine::Component), (), (), (m_pools))
};
bool FromText(std::string_view text, ObjectPooler::Pool& pool);

/// Shows one of its objects and hides the others.
class RandomEnable : public engine::Component {
public:
    void SetState(int index);  ///< out of range hides all

private:
    std::vector<engine::Ref<engine::Object>> Objects;

    BOOST_DESCRIBE_CLASS(RandomEnable, (engine::Component), (), (), (Objects))
};

}  // namespace tundrel

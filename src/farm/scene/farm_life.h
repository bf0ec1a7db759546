#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/scene/tween.h"
#include "farm/scene/houses.h"
#include "farm/scene/resident.h"

namespace tundrel {

class Character;
class CharacterModel;

/// Brings everybody who lives on the farm to the screen and finds them a room to be in.
class FarmLife : public engine::Component {
public:
    void MoveIn(const std::vector<RoomPlace>& rooms);
    int Moved() const { return int(m_views->size()); }

private:
    void Show(const engine::Shared<Character>& character, const RoomPlace& room, const std::vector<std::string>& poses,
              int neighbours);

    std::shared_ptr<std::vector<engine::Ref<engine::Object>>> m_views =
        std::make_shared<std::vector<engine::Ref<engine::Object>>>();
    BOOST_DESCRIBE_CLASS(FarmLife, (engine::Component), (), (), ())
};

/// What somebody does all day in his room, at his own pace: stands about, walks a little, has a bite, or works.
class DailyRound : public Resident {
public:
    float Left = 0, Right = 0;  // as far as he goes
    std::vector<std::string> Poses;
    bool IsWorking = false;  // most of the time in a pose, hardly ever on his feet
    std::vector<std::string> Voices{"hum_happy", "hum_curious", "hum_cheeky"};  // one of them answers

    void Begin();
    void Answer() override;  ///< a hop, and a happy face or a wave

private:
    engine::Routine Live();
    engine::Routine WalkTo(float x);
    engine::Routine Greet();
    bool IsFree(float x) const;  ///< nobody stands there, or he comes no nearer to them
    void StopWalking();
    void SetPose(const std::string& pose, bool on);

    static std::vector<engine::Ref<DailyRound>> s_everybody;

    engine::Ref<CharacterModel> m_model;
    engine::RoutineHandle m_greeting;
    engine::Tween m_hop;
    bool m_isWalking = false;
    BOOST_DESCRIBE_CLASS(DailyRound, (Resident), (Left, Right, Poses, IsWorking, Voices), (), ())
};

}  // namespace tundrel

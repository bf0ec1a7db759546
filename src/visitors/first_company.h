#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "farm/scene/resident.h"
#include "items/kinds/worker.h"

namespace tundrel {

class Alpaca;
class RoomSlot;

/// So that no farm looks deserted: Otto minds the office until somebody works there, and Sam waves in front of it.
/// Both are only drawn, nobody counts them. Newcomers at the gate hop in turn.
class FirstCompany : public engine::Component {
public:
    engine::Ref<engine::Object> Sam() const;  ///< none before he has come

private:
    void Frame() override;
    void MoveIn();
    void StandAt(const RoomSlot& desk);
    void CheerUpNewcomers();

    engine::Shared<Alpaca> m_otto;
    engine::Shared<Worker> m_sam;
    float m_untilNext = 3;  // seconds
    std::size_t m_turn = 0;

    BOOST_DESCRIBE_CLASS(FirstCompany, (engine::Component), (), (), ())
};

/// Stands on the farm without belonging to it, and greets whoever taps him.
class Friend : public Resident {
public:
    engine::Shared<Worker> Who;
    void Answer() override;
    engine::Shared<Character> Guest() const override { return IsOut ? nullptr : Who; }
    void RunToCheer(std::vector<engine::Vec3> way, float seconds) override;
    bool IsOut = false;

private:
    void Hidden() override { IsOut = false; }  // his run ends with it

    BOOST_DESCRIBE_CLASS(Friend, (Resident), (), (), ())
};

}  // namespace tundrel

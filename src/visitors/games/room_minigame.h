#pragma once

#include <string>

#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/back_button.h"
#include "scenes/sound_type.h"
#include "visitors/games/first_try.h"

namespace tundrel {

class Building;
class Worker;

/// A little game that a room offers. What it brings is the player's in the moment in which it is finished; the
/// button only lets it fly home. The phone's back button, which a finger soon meets, asks before it ends one that has
/// begun.
class RoomMinigame : public UIPanel, public AnswersBack {
protected:
    struct Prize {
        std::string resource;  ///< its item type
        std::string activity;  ///< what the makers call the game
        std::string task;      ///< a phrase: what comes first
        SoundType sound{};
    };
    explicit RoomMinigame(Prize prize) : m_prize(std::move(prize)) {}

    void Begin();            ///< a new game, with nothing done yet
    bool IsPlaying() const;  ///< a paid one never goes on
    void Finish();           ///< all is done: the button can be pressed
    void Claim();
    void ShowReward(int soFar);
    FirstTry& Hand() { return *m_firstTry; }  ///< shows the way until the game has brought something
    /// Who works in the room is at hand. Where nobody does, somebody else from the farm comes.
    static engine::Shared<Worker> HelperIn(const Building& room);
    virtual int Reward() const = 0;
    virtual int Pay(int amount);  ///< into the purse; gives what has found room
    void Hidden() override;

private:
    bool AnswerBack() override;
    void Collect();
    void Tell(bool isComplete) const;

    Prize m_prize;
    bool m_isPlayed = false;
    bool isCompleted = false;  // and paid, but not collected yet
    int m_soFar = 0;

    engine::Ref<engine::Button> ClaimButton;
    engine::Ref<engine::Text> m_rewardText, m_claimLabel;
    engine::Ref<engine::Object> m_feast;
    engine::Ref<FirstTry> m_firstTry;
    BOOST_DESCRIBE_CLASS(RoomMinigame, (UIPanel), (), (),
                         (ClaimButton, m_rewardText, m_claimLabel, m_feast, m_firstTry))
};

}  // namespace tundrel

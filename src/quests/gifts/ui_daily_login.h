#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "quests/gifts/daily_reward.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// A day of the week and what it brings.
class DailyRewardButton : public engine::Component {
public:
    void SetState(DailyReward reward, int day, bool isTaken);
    void Drop(float delay);  ///< onto the line
    void SetAlpaca();
    void TickOff();  ///< where its present was
    void Promise();  ///< it is the next one
    engine::Rect& Picture() const { return *MainImage->object().Get<engine::Rect>(); }

private:
    engine::Ref<engine::Text> TitleText, CountText, NameText;  // the last one for today only
    engine::Ref<engine::Image> MainImage;
    engine::Ref<engine::Object> Checkmark, m_paper;
    engine::Ref<engine::Button> m_collect;  // today only
    engine::Ref<AlpacaUIRendererBehavior> m_alpaca;

    BOOST_DESCRIBE_CLASS(DailyRewardButton, (engine::Component), (), (),
                         (TitleText, CountText, NameText, MainImage, Checkmark, m_paper, m_collect, m_alpaca))
};

/// A present a day: seven hang on the line, and today's is the one to take.
class UI_DailyLogin : public UIPanel {
public:
    void ClaimReward(int clickedButton);
    void ClaimToday();

private:
    void Shown() override;
    void Take(int today, const std::string& itemType);
    engine::Routine HandOver(engine::Ref<DailyRewardButton> day, std::string itemType);

    std::vector<engine::Ref<DailyRewardButton>> rewardButtons;
    engine::Ref<engine::Object> m_day, m_today, m_week;  // the looks of a day; where they hang
    engine::Ref<CharacterStage> m_onlooker;              // on the roof
    bool m_isTaken = false;

    BOOST_DESCRIBE_CLASS(UI_DailyLogin, (UIPanel), (), (), (m_day, m_today, m_week, m_onlooker))
};

}  // namespace tundrel

#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/characters/stories/wish.h"
#include "framework/subject_light.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

/// Somebody says what he would like to do, and the player lets him or not.
class UI_EmergingStory : public UIPanel {
public:
    void init(EmergingStoryType type, const engine::Shared<Character>& somebody, std::function<void()> submitAction);
    void OnSubmitButtonClick();
    void OnCancelButtonClick() { ScreenCancel(); }

private:
    void Hidden() override { m_submitAction = nullptr; }
    void ShowWhereTo(const Wish& wish, const Character& somebody);

    std::function<void()> m_submitAction;

    engine::Ref<engine::Text> NameText, StoryText, m_skillText, m_submitText;
    engine::Ref<engine::Image> m_skillImage, m_room;
    engine::Ref<SpeakerStage> m_HumanImg;
    engine::Ref<AlpacaUIRendererBehavior> m_alpacaImg;
    engine::Ref<SubjectLight> m_light;

    BOOST_DESCRIBE_CLASS(UI_EmergingStory, (UIPanel), (), (),
                         (NameText, StoryText, m_skillText, m_submitText, m_skillImage, m_room, m_HumanImg, m_alpacaImg,
                          m_light))
};

}  // namespace tundrel

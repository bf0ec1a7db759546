#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/back_button.h"
#include "framework/subject_light.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

class EventArgs;

/// What somebody has to say: sentences between "##", each of which may be the key of a text.
struct Dialog {
    std::string CharacterName;  ///< the key of the speaker's name; "Characters/Sam" also tells how he looks
    std::string LocaKey;
    std::string name;  ///< for those who look for a missing text
    tundrel::Mood Mood = tundrel::Mood::Friendly;
    engine::Shared<Worker> Helper;                        ///< speaks under his own name, and looks as he does
    std::vector<engine::Ref<engine::Object>> About = {};  ///< stands in the light meanwhile
};

/// Talk. Letters run; a tap shows all of the sentence, the next one goes on, and after the last one it is over.
class UIDialogPanel : public UIPanel, public AnswersBack {
public:
    static constexpr float TEXT_SPEED = 1.0f / 60;  ///< seconds for each letter, whatever the time scale

    void StartDialog(const EventArgs& args);
    void DisplayNextSentence();
    void InstantFinishSentence();
    void EndDialog();
    bool AnswerBack() override;
    void LeaveLight() { m_isBright = true; }  ///< what lies below stays as bright as it is

    /// Writes it so that what follows the first sentence, mostly the joke, has a row of its own.
    static void Write(engine::Text& paper, const std::string& words);
    /// Puts names in the places {FARMNAME} and {EMPLOYEENAME}; what players typed stays plain text.
    static std::string CheckMarkUp(std::string text);

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    engine::Routine typeSentenceSequence();
    void GoOn();
    void SentenceIsThere();
    void ShowSpeaker(const Dialog& dialog);
    void StandOn(bool isLeft);
    void LeaveLightFree();
    void ShowTheGround(bool on);

    std::deque<std::string> m_sentences;  // still to come
    std::string m_currentSentence;
    std::function<void()> m_endDialogEvent;
    std::function<void(int left)> m_dialogStepAction;
    bool m_sentenceIsRunning = false;
    std::string m_dialogLocaKey, m_speaker;
    double m_dialogStartTime = 0;

    engine::Ref<engine::Text> nameText, dialogText;
    engine::Ref<engine::Object> continueIndicatorImg;
    engine::Ref<engine::Image> Ribbon;
    engine::Ref<SubjectLight> Light;
    engine::Ref<SpeakerStage> Stage;
    engine::Ref<engine::Rect> m_low, m_paper;
    engine::Ref<engine::Object> m_cutLeft, m_cutRight;
    std::optional<engine::Box> m_lit;  // what a lesson showed in the last picture
    bool m_belongsLeft = false, m_showsGround = false, m_isBright = false;

    BOOST_DESCRIBE_CLASS(UIDialogPanel, (UIPanel), (), (),
                         (nameText, dialogText, continueIndicatorImg, Ribbon, Light, Stage, m_low, m_paper, m_cutLeft,
                          m_cutRight))
};

}  // namespace tundrel

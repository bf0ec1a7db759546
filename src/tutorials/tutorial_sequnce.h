#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "tutorials/pointing.h"
#include "tutorials/step.h"

namespace tundrel {

class EventArgs;

/// The lesson that runs: it begins a row, hears what the player does, and goes on. What it shows, forbids and listens
/// to ends with it.
class TutorialSequnce : public engine::Component {
public:
    void PreStart(const Tutorial& tutorial) { m_tutorial = &tutorial; }
    const Tutorial& Plan() const { return *m_tutorial; }
    bool ChooseWhom();    ///< false: there is nobody whom it could be about
    void Begin(int row);  ///< behind the last one it ends
    void FinishTutorial();

    int SequenceIndex = 0;  ///< the row
    const engine::Shared<Character>& Chosen() const { return m_chosen; }

    // For the words of a row
    void Play(engine::Routine scene);
    void Arrived(int row);
    void SendEventIDAndIncrement();

private:
    void Created() override;
    void Frame() override;
    void LateFrame() override;
    void CheckNextStep(const EventArgs& args);
    void OnSentence();
    void BeginRow();
    void GoOn();
    bool LeadsOn();                               // something is so that the row waits for
    void Try(const std::function<void()>& part);  // a row that fails gives way to the next one
    std::string Where() const;
    bool OnlyWaits() const;
    bool IsInVain();
    void LetGo(const char* why);
    void OnMatchOver();
    void OpenWhatWaits();
    engine::Routine PlayToItsEnd(engine::Routine scene, int row);

    const Tutorial* m_tutorial = nullptr;
    engine::Shared<Character> m_chosen;
    Step m_step;
    Pointing m_pointing;
    int m_next = NoRow;  // to begin, once what is said just now has been heard
    bool m_isBeginning = false, m_isEnding = false, m_runs = false;
    int m_sentence = 0;
    float m_untilTalk = 0;
    float m_unseen = 0;  // seconds for which nothing shows what is to be done
    float m_waited = 0;  // seconds for which there is nothing to do
    struct Tries {
        int count = 0;
        double next = 0;  // from then on another touch counts
    };
    std::map<std::string, Tries> m_tries;  // of the row, by what was touched
    int m_eventCounter = 0;
    static constexpr int NoRow = -1;
};

}  // namespace tundrel

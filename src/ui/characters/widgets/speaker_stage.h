#pragma once

#include <string>

#include "engine/render/rig.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// How somebody says something.
enum class Mood { Friendly, Excited, Worried, Cross };

/// Colours, size and tool of somebody who speaks under a name of his own; his clothes are a library of the rig.
struct Speaker : engine::Component {
    engine::Color Skin, Hair;
    std::string Tool;
    float Size = 1;  ///< of a drawn unit on a screen that is 1280 wide

    BOOST_DESCRIBE_CLASS(Speaker, (engine::Component), (Skin, Hair, Tool, Size), (), ())

private:
    void Created() override;
};

/// Whoever speaks stands behind the paper, as large as a friend across the table. His mouth moves while he talks.
class SpeakerStage : public CharacterStage {
public:
    void Show(const std::string& type);
    void Show(const engine::Shared<Worker>& worker);
    void SetMood(Mood mood);
    void Talk(bool on) { m_talks = on; }

private:
    void Dress(float size);
    void Frame() override;
    void SetMouth(const char* label);

    Mood m_mood = Mood::Friendly;
    bool m_talks = false;
    const char* m_mouth = nullptr;
    engine::Ref<engine::Rig> m_rig;

    BOOST_DESCRIBE_CLASS(SpeakerStage, (CharacterStage), (), (), ())
};

}  // namespace tundrel

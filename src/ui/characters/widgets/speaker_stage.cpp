#include "ui/characters/widgets/speaker_stage.h"

#include "engine/base/clock.h"
#include "engine/render/rig.h"
#include "engine/scene/type.h"
#include "engine/ui/rect.h"
#include "farm/characters/human_model.h"
#include "items/kinds/worker.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<Speaker> knownSpeaker("Speaker");
const KnownType<SpeakerStage> knownStage("SpeakerStage");

struct Face {
    const char *mouth, *brows;
};
Face Of(Mood mood) {
    switch (mood) {
        case Mood::Excited:
            return {"Say_Ah", "Brow_Raised"};
        case Mood::Worried:
            return {"Say_Worried", "Brow_Worried"};
        case Mood::Cross:
            return {"Say_Cross", "Brow_Bold"};
        default:
            return {"Say_Smile", "Brow_Friendly"};
    }
}

}  // namespace

void Speaker::Created() {
    auto& rig = *object().Get<Rig>();
    const auto tint = [&](std::initializer_list<const char*> parts, Color color) {
        for (const char* name : parts)
            if (auto* part = rig.FindPart(name)) part->Tint = color;
    };
    tint({"Face", "Nose", "Lids", "HandLeft", "HandRight"}, Skin);
    tint({"Hair", "HairBG", "Beard", "EyeBrowLeft", "EyeBrowRight"}, Hair);
    if (Tool.empty()) return;
    rig.SetLabel("ToolLeft", "Tool", Name(Tool));
    rig.FindPart("ToolLeft")->Visible = true;
}

void SpeakerStage::Show(const std::string& type) {
    Bring(type, [this](Object& figure) {
        const auto speaker = figure.GetInChildren<Speaker>(true);
        Dress(speaker ? speaker->Size : 1);
    });
}

void SpeakerStage::Show(const Shared<Worker>& worker) {
    Bring(std::string(Worker::WORKER), [this, worker](Object& figure) {
        constexpr float AsLargeAsOthers = 1.1f;
        figure.SetScale(Vec3(1));
        figure.GetInChildren<HumanModel>(true)->SkinHuman(worker, HumanType::Employee);
        Dress(AsLargeAsOthers);
    });
}

void SpeakerStage::Dress(float size) {
    constexpr float Unit = 250, HiddenByPaper = 222;  // drawn units: of the rig's unit, and above the feet
    See(HiddenByPaper / Unit, object().Get<Rect>()->Height() / (Unit * size));
    m_rig = Figure()->GetInChildren<Rig>(true);
    if (!m_rig->FindPart("ToolLeft")->Visible) m_rig->SetLabel("HandLeft", "Hand", "Hand_Open");
    m_mouth = nullptr;
    SetMood(m_mood);
}

void SpeakerStage::SetMood(Mood mood) {
    m_mood = mood;
    if (!m_rig) return;
    for (const char* brow : {"EyeBrowLeft", "EyeBrowRight"}) m_rig->SetLabel(brow, Of(mood).brows);
    m_mouth = nullptr;
    if (const auto moves = Moves()) moves->SetInt("Speaks", int(mood) + 1);
}

void SpeakerStage::SetMouth(const char* label) {
    if (m_mouth == label) return;
    m_mouth = label;
    m_rig->SetLabel("Mouth", "Mouth", label);
}

void SpeakerStage::Frame() {
    if (!m_rig) return;
    const char* mouth = Of(m_mood).mouth;
    constexpr const char* Talking[] = {"Say_Ah", "Say_Oh", "Say_Ah", "Say_Smile", "Say_Oh"};
    constexpr double Each = 0.09;
    if (m_talks) mouth = Talking[std::size_t(clock::UnscaledNow() / Each) % std::size(Talking)];
    SetMouth(mouth);
}

}  // namespace tundrel

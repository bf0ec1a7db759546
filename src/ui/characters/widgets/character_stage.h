#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/shared.h"
#include "engine/render/camera.h"
#include "engine/scene/animator.h"
#include "engine/ui/events.h"
#include "scenes/sound_type.h"

namespace tundrel {

class Alpaca;
class EventArgs;
class Item;
struct LookStats;
class Worker;

/// Somebody before a camera of his own, alive and larger than on the farm; the RawImage beside it shows him. Whoever is
/// tapped there is happy. It is empty until its panel raises the event for that kind of character.
class CharacterStage : public engine::Component, public engine::PointerTarget {
public:
    void disableCamera();
    void Cheer();                          ///< whoever stands there is happy
    void Do(const std::string& movement);  ///< all the time; nothing: stands there
    /// On the shelf of a sheet, or on the grass when there is none.
    void StandOn(bool shelf);
    void TurnRight();  ///< to the sheet beside it, until it is left
    /// Where a bone is on the screen just now, or something so far from it.
    engine::Vec3 PlaceOf(engine::Name bone, engine::Vec2 offset = {}) const;
    /// Whoever has put something else on looks at it.
    void Admire(const char* movement);

    bool Takes(engine::PointerEvent::Kind kind) const override { return kind == engine::PointerEvent::Kind::Click; }
    void OnPointer(const engine::PointerEvent& event) override;

protected:
    /// Copies the figure of this type onto the stage and has it dressed. It comes in a later frame: then only the one
    /// who was asked for last.
    void Bring(const std::string& type, std::function<void(engine::Object& figure)> dress);
    engine::Object* Figure() const { return m_figure.Get(); }
    engine::Ref<engine::Animator> Moves() const;
    void See(float from, float height);  ///< only this part of the figure
    void SeeHead();                      ///< all of it, whatever is worn there, and what finds room below
    SoundType m_voice = SoundType::Alpaca_Reaction_Sound;
    float m_height = 3;  // of what is seen
    float m_width = 0;   // that is seen at least: on narrow stages the figure gets smaller

    void LateFrame() override;
    void Hidden() override { disableCamera(); }
    void Destroyed() override;

private:
    engine::Object& Root();
    void FitFrame();
    void ChooseDetail() const;

    float m_floor = -0.12f;  // what is lower is not seen
    float m_air = -1;        // over the head; 0 or more: the stage shows its head, and not always its feet
    std::string m_does;      // all the time: a parameter of his movements, such as "IsHappy"
    bool m_looksRight = false;
    std::optional<float> m_usualHeight;  // of what is seen, where the stage is wide enough
    engine::Vec2 m_frame{0};             // so large it was when he was fitted into it
    int m_request = 0;
    engine::Ref<engine::Object> m_root, m_figure;
    engine::Ref<engine::Camera> m_camera;

    BOOST_DESCRIBE_CLASS(CharacterStage, (engine::Component), (), (m_height, m_width), (m_floor, m_air, m_does))
};

class AlpacaUIRendererBehavior : public CharacterStage {
public:
    void SetAlpaca(const engine::Shared<Alpaca>& alpaca, std::function<void()> afterLoad = {});
    void SetLook(const LookStats& look);  ///< somebody of another farm
    void SetWalkSpeed(float speed);       ///< on the spot; 0 stands
    uint Wears() const;                   ///< the outfit that is seen; 0 without one
    /// Before the mirror: somebody who looks like this alpaca and has the outfit on.
    static engine::Shared<Alpaca> Wearing(const Alpaca& alpaca, const Item& outfit);

private:
    void Created() override;
    void setAlpaca(const EventArgs& args);
    void TriggerBonbonAnimation(int streak);
    void Dress() const;

    bool AssignEvents = true;  // off: its panel calls it
    engine::Shared<Alpaca> m_alpaca;
    BOOST_DESCRIBE_CLASS(AlpacaUIRendererBehavior, (CharacterStage), (), (), (AssignEvents))
};

class HumanUIRendererBehavior : public CharacterStage {
public:
    void SetHuman(const engine::Shared<Worker>& worker);
    /// Somebody like this worker who tries something on, in the place of what it would replace.
    static engine::Shared<Worker> Wearing(const Worker& worker, const Item& product, const Item* replaced);

private:
    void Created() override;
    void setHuman(const EventArgs& args);

    bool AssignEvents = true;  // off: its panel calls it
    engine::Shared<Worker> m_worker;
    BOOST_DESCRIBE_CLASS(HumanUIRendererBehavior, (CharacterStage), (), (), (AssignEvents))
};

class PetUIRenderer : public CharacterStage {
public:
    void SetPet(const std::string& type);

private:
    void Created() override;
    void setPet(const EventArgs& args);
    BOOST_DESCRIBE_CLASS(PetUIRenderer, (CharacterStage), (), (), ())
};

}  // namespace tundrel

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/name.h"
#include "engine/scene/animated.h"
#include "engine/scene/component.h"

/// Animation controllers say when a figure plays which clip. assets/animators/*.xml:
///
///     <animator>
///       <state name="Buy" on="Buy"/>                      played once when the trigger is set
///       <state name="IsLying" while="IsLying"/>           played as long as the condition holds; the first one wins
///       <state name="Walk" while="Speed > 0.05, !IsTired" speed="Speed" fade="0.2"/>
///       <state name="Idle"/>                              what is played when nothing else is
///     </animator>
///
/// A state plays the clip of its own name or `clip="..."`, at `speed`: a number, or a parameter. Further attributes:
/// `then="State"` follows a state that was played through, `hold="true"` stays at its end instead. For anything longer
/// a state lists its own ways out: `<to state="Open" on="Tap" when="Count >= 3" at="end"/>`.
/// A clip that loops ends in every round.
///
/// `<poses while="IsLying, IsEating" fade="0.3"/>` stands for a state of each name, with the clip and the condition of
/// that name; so does `<poses on="...">` for triggers.
///
/// Several `<layer>` elements play side by side, later ones on top. `<value name="Speed" is="1"/>` gives a parameter
/// another start than 0. `<animator like="alpaca">` has all that the other has; states named again get other clips.
///
/// A controller may bring clips of its own for the objects below its component. Keys are `seconds:value`:
///
///     <clip name="Open" length="0.5">
///       <move object="Door" keys="0:0,0 0.5:-1.2,0"/>     added to the place it has; <turn> in degrees, <scale> too
///       <set object="Door" field="Image.color" keys="0:#FFFFFF 0.5:#FFFFFF00"/>
///       <show object="Star" keys="0:false 0.4:true"/>
///       <call name="AnimationComplete" at="0.5"/>         an operation of the components beside or above the figure
///     </clip>
namespace engine {

struct Controller;
class ObjectFigure;

class Animator : public Component {
public:
    Animator();
    ~Animator() override;

    // Parameters. Names that the controller does not use are ignored. Each is a number; true is 1.
    void SetFloat(Name name, float value);
    void SetInt(Name name, int value) { SetFloat(name, float(value)); }
    void SetBool(Name name, bool on) { SetFloat(name, on ? 1.0f : 0.0f); }
    void SetTrigger(Name name) { SetFloat(name, 1); }  ///< stays set until a state takes it
    void ClearTrigger(Name name) { SetFloat(name, 0); }
    float GetFloat(Name name) const;
    int GetInt(Name name) const { return int(GetFloat(name)); }
    bool GetBool(Name name) const { return GetFloat(name) != 0; }

    /// Begins a state at a share of its clip, from 0 to 1. It stays until the parameters choose another than now; from
    /// the one without a condition they lead on at once. Layer -1 is the first that has it.
    void Play(Name state, int layer = -1, float from = 0);
    Name State(int layer = 0) const;
    float StateTime(int layer = 0) const;  ///< how much of its clip is played; goes on beyond 1
    bool HasEnded(int layer = 0) const { return StateTime(layer) >= 1; }

    void SetController(const std::string& name);
    const std::string& GetController() const { return m_controller; }

    float Speed = 1;  ///< 0 freezes
    /// Hidden, it goes back to its start unless this is set. What is set while it is hidden holds for the next showing.
    bool KeepsState = false;
    bool RealTime = false;  ///< whatever the time scale

private:
    struct Layer {
        int state = -1;
        double time = 0;     // seconds in its clip
        double last = 0;     // the same in the last frame
        double called = -1;  // up to here its events were called
        int before = -1;     // the state that fades out
        double beforeTime = 0;
        float faded = 0;         // share of the way from there
        float fade = 0;          // seconds for all of it
        int chosen = -1;         // by the parameters, when they were last asked
        int playedAgainst = -1;  // began by Play, while this one was chosen
    };

    void Shown() override;
    void Hidden() override;
    void LateFrame() override;

    bool Ready();
    void FindFigure();
    const Layer& LayerNow(int layer) const;
    void Advance(int index, float seconds);
    void CallEvents(int index);
    void Call(Name operation);
    void Choose(int index);
    double SinceEnd(int index) const;
    void Enter(int index, int state, float fade);
    void Pose();
    Name ClipOf(int layer, int state) const;
    Animated* FigureOf(Name clip) const;
    float Length(int layer, int state) const;
    float SpeedOf(int layer, int state) const;

    std::string m_controller;
    std::shared_ptr<const Controller> m_plan;
    std::vector<float> m_values;
    std::vector<Layer> m_layers;
    std::unique_ptr<ObjectFigure> m_objects;
    Ref<Animated> m_figure;

    BOOST_DESCRIBE_CLASS(Animator, (Component), (Speed, KeepsState, RealTime), (), (m_controller, m_figure))
};

namespace animators {
/// Throws std::runtime_error with the line of the first thing that does not fit.
void Add(const std::string& name, std::string_view xml);
std::shared_ptr<const Controller> Find(const std::string& name);  ///< none when there is no such controller
}  // namespace animators

}  // namespace engine

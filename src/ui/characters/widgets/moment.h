#pragma once

#include <string>

#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// A feast: something waits to come out, comes out, and goes where it belongs. The music steps back for it, and a tap
/// hurries whatever is being waited for.
class Moment : public UIPanel {
public:
    // How things behave that can hardly wait. Strength is from 0 to 1
    static engine::Tween PopUp(engine::Object& thing, float delay = 0);
    static engine::Tween Stamp(engine::Object& thing, float delay = 0);  ///< comes from the front and sits
    static engine::Tween Flash(engine::Image& light);                    ///< over everything, but all is still seen

    void Hurry() { m_isHurried = true; }                ///< as a tap does
    static void ShowItsEnd(const std::string& layout);  ///< for examples: as if somebody tapped all the time

protected:
    void Shown() override;
    void Hidden() override;
    void Frame() override;

    engine::Routine Wait(float seconds);  ///< or until the player taps
    /// Who goes by himself waits for it: a message that has opened above him would be closed in his place.
    engine::Wait UntilOnTop() const;
    bool WasHurried() const { return m_isHurried; }
    void BePatient() { m_isHurried = false; }

private:
    bool m_isHurried = false;
    BOOST_DESCRIBE_CLASS(Moment, (UIPanel), (), (), ())
};

}  // namespace tundrel

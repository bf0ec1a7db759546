/*
 * Two components for trying out shared widgets: one sends fixed values to a progress bar when
 * number keys are pressed and counts the calls that come back, the other fills two character
 * images when it starts. Their classes are local to this code, so the KnownType constants at the
 * end are what names them to the engine.
 */
#include <string>

#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "tools/ui_progress_bar_behavior.h"
#include "ui/characters/widgets/character_stage.h"

// Shared widgets, to be tried out by hand.
namespace tundrel {

using namespace engine;

namespace {

/// Each number key moves the bar in another way.
class TMPDebugScript : public Component {
    void Frame() override {
        using Bar = UI_ProgressBarBehavior;
        // Both bar methods have to share one signature to fit this table. The rows include the
        // edges: 350 and 960 exceed the 300, key 8 takes 50 away, and keys 6 and 7 pass 0 as the
        // most.
        constexpr struct {
            const char* key;
            void (Bar::*call)(float, float, bool, Bar::OnFull);
            float value, most;
        } Keys[] = {{"1", &Bar::SetBarValue, 10, 300},
                    {"2", &Bar::AddBarValueIncremental, 10, 300},
                    {"3", &Bar::SetBarValue, 300, 300},
                    {"4", &Bar::SetBarValue, 350, 300},
                    {"5", &Bar::SetBarValue, 960, 300},
                    {"6", &Bar::SetBarValue, 10, 0},
                    {"8", &Bar::AddBarValueIncremental, -50, 300},
                    {"7", &Bar::SetBarValue, 960, 0},
                    {"9", &Bar::SetBarValue, 0, 300}};
        // The callback holds this component and raises the count each time the bar calls it.
        for (const auto& [key, call, value, most] : Keys)
            if (input::WasPressed(key)) ((*bar).*call)(value, most, true, [this] { Count(); });
    }
    void Count() { m_count->SetText(std::to_string(++a)); }

    int a = 0;  // full bars so far
    Ref<UI_ProgressBarBehavior> bar;
    Ref<Text> m_count;
    BOOST_DESCRIBE_CLASS(TMPDebugScript, (Component), (), (), (bar, m_count))
};

/// The plainest alpaca and the plainest worker there are.
class Debug_Tool_Control : public Component {
    void Started() override {
        alpacaImg->SetAlpaca(std::make_shared<Alpaca>(1, std::string(Alpaca::BABY_KEY), Customview{}, Me));
        humanImg->SetHuman(std::make_shared<Worker>(1, std::string(Worker::WORKER), HumanSkinning{}, Me, false));
    }

    static constexpr auto Me = InventoryOwner::Me;  // in no inventory
    Ref<AlpacaUIRendererBehavior> alpacaImg;
    Ref<HumanUIRendererBehavior> humanImg;
    BOOST_DESCRIBE_CLASS(Debug_Tool_Control, (Component), (), (), (alpacaImg, humanImg))
};

// Nothing reads these two constants; constructing them is what matters.
const KnownType<TMPDebugScript> knownScript;
const KnownType<Debug_Tool_Control> knownControl;

}  // namespace

}  // namespace tundrel

#pragma once

#include <optional>
#include <vector>

#include "engine/render/device.h"
#include "scenes/paper_sheet.h"
#include "scenes/unseen.h"

namespace tundrel {

class PaintedFarm;
struct StoryHero;

/// The first story, a book of paper that lies on a blanket. The cover opens by itself, all pages at a tap; a tap before
/// everything stands lets it stand at once. The phone's back button is a tap, too.
class IntroAnimationClickBehavior : public engine::Component {
public:
    bool AnimationIsCompleted = false;  ///< the last page was tapped
    bool HasArrived = false;

    void Begin(std::vector<StoryHero> heroes);
    void FlyIntoPage(float seconds) { Start(Fly(seconds)); }  ///< into the farm that is painted on the last one
    void GiveWay(float seconds);                              ///< to the farm itself

private:
    void Created() override;
    void Resumed() override;
    engine::Routine Tell();
    engine::Routine Open();
    engine::Routine Turn(engine::Ref<engine::Object> from, engine::Ref<engine::Object> to);
    engine::Routine StandUp(engine::Ref<engine::Object> page);
    engine::Routine WaitForTap();
    engine::Routine Fly(float seconds);

    PaintedFarm& Farm() const;

    engine::Ref<engine::Object> m_cover, m_book, m_pages, m_corner;
    std::optional<engine::device::Cover> m_blanket;  // nothing else is seen
    std::vector<Unseen> m_inTheBook;                 // whose sheets are still to be seen

    BOOST_DESCRIBE_CLASS(IntroAnimationClickBehavior, (engine::Component), (), (), (m_cover, m_book, m_pages, m_corner))
};

}  // namespace tundrel

#pragma once

#include <optional>
#include <vector>

#include "engine/ui/image.h"
#include "framework/pointers.h"

namespace tundrel {

class EventArgs;
class LitFigures;
class PlaceOnMap;

/// Points at things, for lessons and hints: the light (SetTutorialUIHint), an arrow on the farm (SetTutorialArrow) and
/// the hand that shows where to carry somebody (SetTutorialHand). Each has a request of its own, and the last one wins.
/// All of them follow what they point at and cover none of it; arrows and hand wait while somebody talks.
///
/// It lies among the panels: over the one that holds its target, and below those that have opened since.
class UI_Tutorial : public engine::Component {
public:
    static inline engine::Ref<UI_Tutorial> Instance;

    /// An element over a thing of the world, wherever that goes: for the light to fall on.
    engine::Ref<engine::Rect> Over(engine::Object& thing);
    /// May a talk darken what lies behind it? Not while a light shows what it is about.
    bool CheckActiveUIState() const;
    /// All that stays lit while somebody talks, seen from the lower left corner; none if nothing does.
    std::optional<engine::Box> LitInTalk() const;
    bool PointsInto(const engine::Object& part) const;  ///< is something in it lit?
    void StopHandAnimationSequence() { m_hand.isShown = false; }

private:
    void Created() override;
    void Frame() override;
    void LateFrame() override;

    void setUIHint(const EventArgs& args);
    void setArrowPosition(const EventArgs& args);
    void setHandPositions(const EventArgs& args);

    void TakePlace();
    void NoticeTouch(const std::vector<pointing::Light>& lights);
    float LiftedSinceTouch() const;
    std::vector<pointing::Light> FarmArrowLight() const;
    void Darken(const std::vector<pointing::Light>& lights);
    engine::Ref<engine::Object> FigureIn(std::size_t light) const;
    void ShowArrows(const std::vector<pointing::Light>& lights);
    std::vector<engine::Box> Bubbles() const;
    void ShowWorldArrow();
    void ShowHand(const std::vector<pointing::Light>& lights);
    void Tap(const pointing::Light& light);
    void Carry(const engine::Box& from, const engine::Box& to);
    void PutHand(engine::Vec2 tip, float turn, float scale);

    std::vector<pointing::Light> FindLights() const;
    std::vector<engine::Box> ToRead() const;
    bool IsOwnSize() const;
    bool IsOnCard() const { return m_hint.PresettedSetting == PresettedSetting::AuctionPreview; }
    bool IsFarmSeen() const;
    bool IsHandSeen() const;
    engine::Vec2 Sheet() const;
    std::optional<engine::Box> AreaOf(const engine::Object& thing) const;
    engine::Box WithItsName(const engine::Rect& element, const engine::Box& area, float reach) const;
    engine::Box WithItsPaper(const engine::Rect& element, const engine::Box& area) const;
    engine::Ref<engine::Object> ThingBelow(const engine::Rect& element) const;
    engine::Ref<PlaceOnMap> PlaceBelow(const engine::Rect& element) const;
    std::optional<engine::Vec2> PlaceOf(engine::Vec3 point) const;

    CutoutHintOption m_hint;
    bool m_isLit = false;
    double m_litSince = 0;
    float m_darkness = 0;      // 0 to 1: how far evening has fallen
    double m_tappedAt = -10;   // the finger that shows how
    double m_touchedAt = -10;  // the player, where it leads nowhere

    struct WorldArrow {
        bool isShown = false, follows = false;
        engine::Vec3 place{0};
        engine::Ref<engine::Object> whom;
        float larger = 0;
    } m_worldArrow;
    struct Hand {
        bool isShown = false;
        std::vector<engine::Vec3> way;
        engine::Ref<engine::Object> from, to;  // instead of its ends
        double since = 0;
        float larger = 0;
    } m_hand;
    struct Anchor {
        engine::Ref<engine::Object> thing;
        engine::Ref<engine::Rect> element;
    };
    std::vector<Anchor> m_anchors;
    std::vector<engine::Ref<engine::Object>> m_visitors;  // of the map that the light falls on
    void DropUnusedAnchors();

    engine::Ref<engine::Image> m_dark, m_finger;
    engine::Ref<LitFigures> m_figures;
    std::vector<engine::Ref<HintArrowBehavior>> m_arrows;
    engine::Ref<HintArrowBehavior> m_farmArrow;
    engine::Ref<MoveAlongBezierCurve> m_way;

    BOOST_DESCRIBE_CLASS(UI_Tutorial, (engine::Component), (), (),
                         (m_dark, m_finger, m_figures, m_arrows, m_farmArrow, m_way))
};

}  // namespace tundrel

#pragma once

#include "engine/scene/object.h"
#include "engine/ui/button.h"
#include "engine/ui/events.h"

namespace tundrel {

/// Every screen that opens over the game. Its navigator shows and hides it; it asks to be closed through the event bus.
class UIPanel : public engine::Component, public engine::PointerTarget {
public:
    virtual void ScreenCancel();
    bool IsStacking() const { return m_isStacking; }      ///< the panel beneath stays visible
    bool IsFullscreen() const { return m_isFullscreen; }  ///< hides what stands in the farm's world
    bool GoesOn() const { return m_goesOn; }  ///< in the same picture as the panel before it, so neither moves

    bool Takes(engine::PointerEvent::Kind kind) const override;
    void OnPointer(const engine::PointerEvent& event) override;

protected:
    bool m_isPointerWithinPanel = false;
    bool m_isStacking = false;
    bool m_isFullscreen = false;
    bool m_goesOn = false;

    BOOST_DESCRIBE_CLASS(UIPanel, (), (), (m_isStacking, m_isFullscreen, m_goesOn), ())
};

/// Lies behind a panel's content: a tap beside the content closes the panel.
class UIPanel_BackgroundControl : public engine::Component, public engine::PointerTarget {
public:
    engine::Calls<> OnClick;
    void enableOnClickScreenCancel(bool enabled) { OnclickScreenCancel = enabled; }

    bool Takes(engine::PointerEvent::Kind kind) const override { return kind == engine::PointerEvent::Kind::Down; }
    void OnPointer(const engine::PointerEvent& event) override;

private:
    bool OnclickScreenCancel = true;
    BOOST_DESCRIBE_CLASS(UIPanel_BackgroundControl, (), (), (), (OnclickScreenCancel))
};

/// Tells of taps on a panel's content.
class UIPanel_ForegroundControl : public engine::Component, public engine::PointerTarget {
public:
    bool Takes(engine::PointerEvent::Kind kind) const override { return kind == engine::PointerEvent::Kind::Down; }
    void OnPointer(const engine::PointerEvent& event) override;

private:
    BOOST_DESCRIBE_CLASS(UIPanel_ForegroundControl, (), (), (), ())
};

/// Makes the button beside it close the panel, as long as it is shown.
class UICloseButton : public engine::Component {
public:
    void OnClick();

private:
    void Shown() override;
    void Hidden() override;

    int m_handler = 0;
    BOOST_DESCRIBE_CLASS(UICloseButton, (), (), (), ())
};

/// Knows whether the pointer is over its element.
class UI_OutsideContentHandler : public engine::Component, public engine::PointerTarget {
public:
    bool withinContent = false;

    bool Takes(engine::PointerEvent::Kind kind) const override;
    void OnPointer(const engine::PointerEvent& event) override;

private:
    BOOST_DESCRIBE_CLASS(UI_OutsideContentHandler, (), (), (), ())
};

}  // namespace tundrel

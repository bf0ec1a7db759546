#pragma once

#include <concepts>
#include <functional>

#include "core/event_bus.h"
#include "framework/panel_navigator.h"

namespace tundrel {

/// What the navigators do when an event is raised. Each line stands in the file of the panel that it opens, so that the
/// table grows with the panels.
class PanelEvents {
public:
    static void ListenFor(PanelNavigator& navigator);  ///< to all events that are meant for its kind

protected:
    enum class Kind { Plain, Id, Args };
    using Handler = std::function<void(PanelNavigator&, int id, const EventArgs* args)>;
    PanelEvents(EventName name, Kind kind, std::function<bool(PanelNavigator&)> isMeant, Handler handler);
    PanelEvents(const PanelEvents&) = delete;

private:
    void OnPlain() { Handle(0, nullptr); }
    void OnId(int id) { Handle(id, nullptr); }
    void OnArgs(const EventArgs& args) { Handle(0, &args); }
    void Handle(int id, const EventArgs* args);

    EventName m_name;
    Kind m_kind;
    std::function<bool(PanelNavigator&)> m_isMeant;
    Handler m_handler;
};

/// One such line. The farm's navigator is UI_Director; what comes with the event is what the call takes:
///
///     const PanelEvent<UI_Director> opens(EventName::OpenSettingsUI, &UI_Director::SettingsUIPanel);
///     const PanelEvent<UI_Director> crafts(EventName::OpenCraftingUI, [](UI_Director& ui, const EventArgs& args) {
///         ui.Open(ui.CraftingUIPanel);
///         ui.CraftingUIPanel->init(args.Value<Shared<Building>>(0));
///     });
template <std::derived_from<PanelNavigator> Navigator>
class PanelEvent : PanelEvents {
public:
    template <class Call>
    PanelEvent(EventName name, Call call) : PanelEvents(name, KindOf<Call>(), &IsMeant, Wrap(std::move(call))) {}
    template <class Panel>
    PanelEvent(EventName name, PanelRef<Panel> Navigator::* panel)
        : PanelEvent(name, [panel](Navigator& navigator) { navigator.Open(navigator.*panel); }) {}

private:
    static bool IsMeant(PanelNavigator& navigator) { return dynamic_cast<Navigator*>(&navigator); }
    template <class Call>
    static constexpr Kind KindOf() {
        if constexpr (std::invocable<Call, Navigator&>)
            return Kind::Plain;
        else
            return std::invocable<Call, Navigator&, const EventArgs&> ? Kind::Args : Kind::Id;
    }
    template <class Call>
    static Handler Wrap(Call call) {
        return [call = std::move(call)](PanelNavigator& any, int id, const EventArgs* args) {
            auto& navigator = dynamic_cast<Navigator&>(any);
            if constexpr (KindOf<Call>() == Kind::Plain)
                std::invoke(call, navigator);
            else if constexpr (KindOf<Call>() == Kind::Args)
                std::invoke(call, navigator, *args);
            else
                std::invoke(call, navigator, id);
        };
    }
};

}  // namespace tundrel

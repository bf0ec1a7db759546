#include "framework/panel_event.h"

#include <vector>

namespace tundrel {

/// Filled while the process starts, by files in any order.
static std::vector<PanelEvents*>& All() {
    static std::vector<PanelEvents*> all;
    return all;
}

PanelEvents::PanelEvents(EventName name, Kind kind, std::function<bool(PanelNavigator&)> isMeant, Handler handler)
    : m_name(name), m_kind(kind), m_isMeant(std::move(isMeant)), m_handler(std::move(handler)) {
    All().push_back(this);
}

void PanelEvents::ListenFor(PanelNavigator& navigator) {
    for (PanelEvents* event : All()) {
        if (!event->m_isMeant(navigator)) continue;
        switch (event->m_kind) {
            case Kind::Plain:
                Bus::StartListening(event->m_name, event, &PanelEvents::OnPlain);
                break;
            case Kind::Id:
                Bus::StartIDListening(event->m_name, event, &PanelEvents::OnId);
                break;
            case Kind::Args:
                Bus::StartListeningGeneric(event->m_name, event, &PanelEvents::OnArgs);
                break;
        }
    }
}

/// The listeners last as long as the scene; its navigator may go earlier.
void PanelEvents::Handle(int id, const EventArgs* args) {
    const auto navigator = PanelNavigator::Instance;
    if (navigator && m_isMeant(*navigator)) m_handler(*navigator, id, args);
}

}  // namespace tundrel

#include "engine/services/phone.h"

#include "engine/app/system.h"
#include "engine/input/pointer.h"

namespace engine {

Request<Answer<bool>> LocalNotifications::AskPermission() {
    return m_line.Ask<bool>([state = m_state] {
        state->isGranted = state->answer;
        return Answer<bool>::Done(state->answer);
    });
}

void LocalNotifications::SetAnswer(bool granted) { *m_state = {.isGranted = false, .answer = granted}; }

void LocalShareSheet::Share(const std::string&, const std::string& subject, const std::string& text) {
    m_shared = subject + "\n" + text;
    input::SetClipboard(m_shared);
}

Request<Answer<bool>> LocalWebView::Show(const std::string& address) {
    const bool isShown = app::OpenUrl(address);
    return m_line.Ask<bool>(
        [isShown] { return isShown ? Answer<bool>::Done(true) : Answer<bool>::Failed("the page can't be shown"); });
}

Request<Answer<std::string>> LocalWeb::Get(const std::string& address) {
    return m_line.Ask<std::string>([pages = m_pages, address] {
        auto page = pages->find(address);
        return page == pages->end() ? Answer<std::string>::Failed("no connection")
                                    : Answer<std::string>::Done(page->second);
    });
}

}  // namespace engine

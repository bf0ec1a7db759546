#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/services/line.h"

/// What phones offer to all of their apps.
namespace engine {

/// Reminders that come while the game is closed.
class Notifications {
public:
    struct Channel {
        std::string id;
        std::string name;
        std::string description;
    };
    struct Reminder {
        std::string channel;
        std::string title;
        std::string text;
        std::int64_t at = 0;      ///< local ticks
        std::int64_t repeat = 0;  ///< ticks; 0 comes once
        std::string smallIcon;
        std::string largeIcon;
    };
    virtual ~Notifications() = default;
    virtual bool NeedsPermission() const = 0;
    virtual Request<Answer<bool>> AskPermission() = 0;  ///< true: granted
    virtual void Register(const Channel& channel) = 0;
    virtual void Schedule(const Reminder& reminder) = 0;
    virtual void CancelAll() = 0;  ///< those that wait and those that are shown
};

/// Hands a text to another app of the player's choice.
class ShareSheet {
public:
    virtual ~ShareSheet() = default;
    virtual void Share(const std::string& title, const std::string& subject, const std::string& text) = 0;
};

/// A page of the web over the game. Done when the player closes it.
class WebView {
public:
    virtual ~WebView() = default;
    virtual Request<Answer<bool>> Show(const std::string& address) = 0;
};

/// Asks a web service for a text.
class Web {
public:
    virtual ~Web() = default;
    virtual Request<Answer<std::string>> Get(const std::string& address) = 0;
};

class LocalNotifications : public Notifications {
public:
    bool NeedsPermission() const override { return !m_state->isGranted; }
    Request<Answer<bool>> AskPermission() override;
    void Register(const Channel& channel) override { m_channels.push_back(channel); }
    void Schedule(const Reminder& reminder) override { m_reminders.push_back(reminder); }
    void CancelAll() override { m_reminders.clear(); }

    void SetAnswer(bool granted);  ///< what the player says when he is asked
    const std::vector<Channel>& Channels() const { return m_channels; }
    const std::vector<Reminder>& Reminders() const { return m_reminders; }

private:
    struct State {
        bool isGranted = true;
        bool answer = true;
    };
    Line m_line;
    std::shared_ptr<State> m_state = std::make_shared<State>();
    std::vector<Channel> m_channels;
    std::vector<Reminder> m_reminders;
};

/// Puts the text on the clipboard, where there is no such sheet.
class LocalShareSheet : public ShareSheet {
public:
    void Share(const std::string& title, const std::string& subject, const std::string& text) override;
    const std::string& Shared() const { return m_shared; }

private:
    std::string m_shared;
};

/// Shows the page in the system's browser.
class LocalWebView : public WebView {
public:
    Request<Answer<bool>> Show(const std::string& address) override;

private:
    Line m_line;
};

/// Knows the pages that it was given; all others are out of reach.
class LocalWeb : public Web {
public:
    Request<Answer<std::string>> Get(const std::string& address) override;
    void SetPage(const std::string& address, const std::string& text) { (*m_pages)[address] = text; }
    Line& GetLine() { return m_line; }

private:
    Line m_line;
    std::shared_ptr<std::map<std::string, std::string>> m_pages =
        std::make_shared<std::map<std::string, std::string>>();
};

}  // namespace engine

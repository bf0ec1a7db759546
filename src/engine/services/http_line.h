#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/scene/world.h"

namespace engine {

/// The way to a server of our own. Whatever goes over it is done one after the other, on a thread of its own, so that
/// answers come in the order of the questions, and the frame never waits. Who ends the line gives it a second to send
/// what waits, but hears no answer any more.
class HttpLine {
public:
    struct Server {
        std::string address;      ///< "https://farm.example"; plain http only on this machine
        std::string authorities;  ///< a PEM file of those who may sign for it; empty: whom this system trusts
    };
    static void Check(const std::string& address);  ///< throws std::invalid_argument for one that it may not use
    explicit HttpLine(const Server& server);
    ~HttpLine();

    /// What is to be done in the next frame, with the answer.
    using Finish = std::function<void()>;
    using Work = std::function<Finish()>;
    void Do(Work work);
    void DoSoon(Work work);  ///< with the next work, or after ten seconds; only the last one counts

    // What work may call.

    struct Reply {
        int status = 0;  ///< 0: no connection
        std::string body;
        bool IsDone() const { return status == 200; }
    };
    /// Asks until it is answered, and gives up after a few tries. The server does nothing twice for that.
    Reply Ask(const std::string& question, const std::string& body, const std::string& secret);
    bool Pause(double seconds);  ///< false when the line ends

    /// Has the game itself decide in its next frame; none when it has ended.
    template <class T>
    std::optional<T> AskGame(std::function<T()> call) {
        auto turn = std::make_shared<Turn<T>>();
        turn->gate = m_gate;
        // However it ends, also forgotten with the frame: the line goes on.
        world::Post([held = std::shared_ptr<Turn<T>>(turn.get(), [turn](auto*) { turn->End(); }),
                     call = std::move(call)] { held->answer = call(); });
        std::unique_lock lock(m_gate->mutex);
        m_gate->news.wait(lock, [&] { return turn->isOver || m_gate->isClosed; });
        return turn->isOver ? std::move(turn->answer) : std::nullopt;
    }

private:
    struct Gate {
        std::mutex mutex;
        std::condition_variable news;
        bool isClosed = false;
    };
    template <class T>
    struct Turn {
        std::shared_ptr<Gate> gate;
        std::optional<T> answer;
        bool isOver = false;
        void End() {
            const std::lock_guard lock(gate->mutex);
            isOver = true;
            gate->news.notify_all();
        }
    };
    struct Wire;

    void Run();

    const std::shared_ptr<Gate> m_gate = std::make_shared<Gate>();
    std::deque<Work> m_waiting;
    bool m_isIdle = false;
    Work m_soon;
    std::chrono::steady_clock::time_point m_due;
    std::unique_ptr<Wire> m_wire;
    std::thread m_thread;
};

}  // namespace engine

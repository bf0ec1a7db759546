#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

#include "server/api.h"

struct MHD_Daemon;

namespace tundrel::server {

/// Takes questions over HTTP, and has them answered by workers with a database connection each. One in four only
/// reads: a disk that is slow to write holds up nobody who looks at something. Who keeps a line without saying anything
/// loses it.
class HttpServer {
public:
    struct Settings {
        std::string host = "127.0.0.1";
        int port = 8520;          ///< 0 takes any free one
        std::string certificate;  ///< PEM, with its key; needed where others than this machine can ask
        std::string key;
        std::string database;
        int workers = 24;               ///< many writes share one turn of the disk
        bool isBehindBalancer = false;  ///< which names the player's address in "X-Forwarded-For"
        int patience = 10;              ///< seconds for a small question to arrive; large ones have more
    };
    /// Throws when it can't open its door.
    HttpServer(const Settings& settings, const Api& api);
    ~HttpServer();  ///< finishes what it has begun

    int Port() const;

private:
    struct Visit;
    struct Gate;  // to the library
    class Lines;
    struct Queue {
        std::deque<Visit*> waiting;
        std::condition_variable news;
    };
    void Work(Queue& queue);
    bool Hand(Visit* visit, Queue& queue);  ///< false when there are too many

    const Settings m_settings;
    const Api& m_api;
    std::mutex m_mutex;
    Queue m_readers, m_writers;
    bool m_isEnding = false;
    std::vector<std::thread> m_workers;
    std::unique_ptr<Lines> m_lines;
    MHD_Daemon* m_daemon = nullptr;
};

}  // namespace tundrel::server

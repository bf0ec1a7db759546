#include "server/http_server.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <sys/socket.h>

#include <chrono>
#include <list>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace tundrel::server {
namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr std::size_t MostWaiting = 5000;
constexpr unsigned MostLines = 20'000;
constexpr unsigned MostLinesOfOne = 4000;  // address: a mobile network hides many players behind one
constexpr std::size_t LargestOfStrangers = 64 << 10;

void Send(MHD_Connection* connection, const Reply& reply) {
    auto* response =
        MHD_create_response_from_buffer(reply.body.size(), const_cast<char*>(reply.body.data()), MHD_RESPMEM_MUST_COPY);
    if (!response) return;
    if (reply.status == 503) MHD_add_response_header(response, "Retry-After", "1");
    MHD_queue_response(connection, unsigned(reply.status), response);
    MHD_destroy_response(response);
}

std::string Header(MHD_Connection* connection, const char* name) {
    const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
    return value ? value : "";
}

sockaddr_in Address(const std::string& host, int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    if (inet_pton(AF_INET, host.c_str(), &address.sin_addr) != 1) throw std::invalid_argument(host + " is no address");
    return address;
}

}  // namespace

/// The open lines, and how long each may keep silent: thousands of silent ones would shut everybody out.
class HttpServer::Lines {
public:
    static constexpr auto BetweenQuestions = 120s;

    explicit Lines(std::chrono::seconds patience) : m_patience(patience), m_watch([this] { Watch(); }) {}
    ~Lines() {
        {
            const std::lock_guard lock(m_mutex);
            m_isEnding = true;
        }
        m_news.notify_all();
        m_watch.join();
    }

    /// Called by the library when a line opens, and before it closes.
    static void Change(void* self, MHD_Connection* connection, void** memory, MHD_ConnectionNotificationCode code) {
        auto& lines = *static_cast<Lines*>(self);
        const std::lock_guard lock(lines.m_mutex);
        if (code == MHD_CONNECTION_NOTIFY_STARTED) {
            const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
            *memory = &*lines.m_all.insert(lines.m_all.end(), {socket, Clock::now() + lines.m_patience, {}});
            lines.m_all.back().self = std::prev(lines.m_all.end());
        } else {
            lines.m_all.erase(static_cast<Line*>(*memory)->self);
        }
    }

    void Give(MHD_Connection* connection, std::chrono::seconds time) {
        const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT);
        const std::lock_guard lock(m_mutex);
        static_cast<Line*>(info->socket_context)->due = Clock::now() + time;
    }
    /// As long as so many bytes take on a slow phone.
    void GiveFor(MHD_Connection* connection, std::size_t bytes) {
        constexpr std::size_t PerSecond = 50'000;
        Give(connection, m_patience + std::chrono::seconds(bytes / PerSecond));
    }

private:
    struct Line {
        int socket;
        Clock::time_point due;
        std::list<Line>::iterator self;
    };

    void Watch() {
        std::unique_lock lock(m_mutex);
        while (!m_news.wait_for(lock, 500ms, [this] { return m_isEnding; }))
            for (auto& line : m_all)
                if (line.due < Clock::now()) {
                    shutdown(line.socket, SHUT_RDWR);  // the library hears of it, and closes it
                    line.due = Clock::time_point::max();
                }
    }

    const std::chrono::seconds m_patience;
    std::mutex m_mutex;
    std::condition_variable m_news;
    std::list<Line> m_all;
    bool m_isEnding = false;
    std::thread m_watch;  // the last: it needs the others
};

/// From the first line of a question to the last byte of its answer.
struct HttpServer::Visit {
    MHD_Connection* connection;
    Question question;
    std::size_t size = 0;  // of the body, as announced
    std::size_t heard = 0;
    bool isTurnedAway = false;  // his reply is known before the body has come
    bool isAsked = false;
    Reply reply;

    void TurnAway(Reply why) {
        isTurnedAway = true;
        reply = std::move(why);
        question.body = {};
    }
    void ReadHeaders(bool isBehindBalancer);
};

void HttpServer::Visit::ReadHeaders(bool isBehindBalancer) {
    constexpr std::string_view Bearer = "Bearer ";
    const std::string secret = Header(connection, "Authorization"), key = Header(connection, "Idempotency-Key"),
                      forwarded = Header(connection, "X-Forwarded-For");
    if (secret.starts_with(Bearer)) question.secret = secret.substr(Bearer.size());
    question.run = key.substr(0, key.find('/'));
    question.number =
        engine::ToNumber<std::int64_t>(std::string_view(key).substr(std::min(key.size(), question.run.size() + 1)))
            .value_or(0);
    size = engine::ToNumber<std::size_t>(Header(connection, "Content-Length")).value_or(0);
    if (isBehindBalancer) {
        question.sender = engine::Trim(forwarded.substr(forwarded.rfind(',') + 1));
    } else if (auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)) {
        char text[INET_ADDRSTRLEN] = "";
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(info->client_addr)->sin_addr, text, sizeof(text));
        question.sender = text;
    }
}

struct HttpServer::Gate {
    /// Called when the headers are there, again after a look at who he is, for each piece of the body, at its end, and
    /// once more with the answer.
    static MHD_Result Take(void* self, MHD_Connection* connection, const char* address, const char* method, const char*,
                           const char* bytes, std::size_t* size, void** memory) {
        auto& server = *static_cast<HttpServer*>(self);
        auto*& visit = reinterpret_cast<Visit*&>(*memory);
        if (!visit) {
            visit = new Visit{connection, {}};
            visit->question.name = std::string_view(address).substr(1);
            visit->ReadHeaders(server.m_settings.isBehindBalancer);
            server.m_lines->GiveFor(connection, std::min(visit->size, Api::LargestBody("write")));
            if (visit->size > LargestOfStrangers && !server.Hand(visit, server.m_readers))
                visit->TurnAway({503, "later"});
            return MHD_YES;
        }
        Question& question = visit->question;
        if (*size > 0) {
            visit->heard += *size;
            if (!visit->isTurnedAway && visit->heard > Api::LargestBody(question.name))
                visit->TurnAway({413, "this is too much"});
            if (!visit->isTurnedAway) question.body.append(bytes, *size);
            *size = 0;
            return MHD_YES;
        }
        if (visit->heard < visit->size) return MHD_YES;
        if (!std::exchange(visit->isAsked, true) && !visit->isTurnedAway) {
            const bool isHealth = std::string_view(method) == "GET" && question.name == "health";
            if (std::string_view(method) != "POST" && !isHealth)
                visit->reply = {405, "POST a question"};
            else if (server.Hand(visit, Api::Writes(question.name) ? server.m_writers : server.m_readers))
                return MHD_YES;
            else
                visit->reply = {503, "later"};
        }
        server.m_lines->GiveFor(connection, visit->reply.body.size());
        Send(connection, visit->reply);
        return MHD_YES;
    }

    static void End(void* self, MHD_Connection* connection, void** memory, MHD_RequestTerminationCode) {
        delete static_cast<Visit*>(*memory);
        *memory = nullptr;
        static_cast<HttpServer*>(self)->m_lines->Give(connection, Lines::BetweenQuestions);
    }
};

bool HttpServer::Hand(Visit* visit, Queue& queue) {
    const std::lock_guard lock(m_mutex);
    if (m_isEnding || queue.waiting.size() >= MostWaiting) return false;
    MHD_suspend_connection(visit->connection);
    queue.waiting.push_back(visit);
    queue.news.notify_one();
    return true;
}

void HttpServer::Work(Queue& queue) {
    Sql sql(m_settings.database);
    std::unique_lock lock(m_mutex);
    while (true) {
        queue.news.wait(lock, [&] { return m_isEnding || !queue.waiting.empty(); });
        if (queue.waiting.empty()) return;
        Visit* visit = queue.waiting.front();
        queue.waiting.pop_front();
        lock.unlock();
        if (visit->isAsked)
            visit->reply = m_api.Answer(sql, visit->question);
        else if (auto refusal = m_api.Refuse(sql, visit->question))
            visit->TurnAway(std::move(*refusal));
        MHD_resume_connection(visit->connection);
        lock.lock();
    }
}

HttpServer::HttpServer(const Settings& settings, const Api& api) : m_settings(settings), m_api(api) {
    const sockaddr_in address = Address(settings.host, settings.port);
    const bool isOpen = settings.host.starts_with("127.");
    if (!isOpen && settings.certificate.empty())
        throw std::invalid_argument("players of other machines need an encrypted connection: give a certificate");
    const unsigned flags = MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME |
                           (settings.certificate.empty() ? 0u : unsigned(MHD_USE_TLS));
    m_lines = std::make_unique<Lines>(std::chrono::seconds(settings.patience));
    std::vector<MHD_OptionItem> options = {
        {MHD_OPTION_SOCK_ADDR, 0, const_cast<sockaddr_in*>(&address)},
        {MHD_OPTION_NOTIFY_COMPLETED, reinterpret_cast<std::intptr_t>(&Gate::End), this},
        {MHD_OPTION_NOTIFY_CONNECTION, reinterpret_cast<std::intptr_t>(&Lines::Change), m_lines.get()},
        {MHD_OPTION_THREAD_POOL_SIZE, 4, nullptr},
        {MHD_OPTION_CONNECTION_LIMIT, MostLines, nullptr},
        {MHD_OPTION_LISTEN_BACKLOG_SIZE, 1024, nullptr},
    };
    if (!settings.isBehindBalancer) options.push_back({MHD_OPTION_PER_IP_CONNECTION_LIMIT, MostLinesOfOne, nullptr});
    if (!settings.certificate.empty()) {
        options.push_back({MHD_OPTION_HTTPS_MEM_CERT, 0, const_cast<char*>(settings.certificate.c_str())});
        options.push_back({MHD_OPTION_HTTPS_MEM_KEY, 0, const_cast<char*>(settings.key.c_str())});
    }
    options.push_back({MHD_OPTION_END, 0, nullptr});
    m_daemon = MHD_start_daemon(flags, std::uint16_t(settings.port), nullptr, nullptr, &Gate::Take, this,
                                MHD_OPTION_ARRAY, options.data(), MHD_OPTION_END);
    if (!m_daemon) throw std::runtime_error("port " + std::to_string(settings.port) + " can't be opened");
    for (int i = 0; i < settings.workers; ++i)
        m_workers.emplace_back([this, &queue = i % 4 ? m_writers : m_readers] { Work(queue); });
}

HttpServer::~HttpServer() {
    {
        const std::lock_guard lock(m_mutex);
        m_isEnding = true;
    }
    m_readers.news.notify_all();
    m_writers.news.notify_all();
    for (auto& worker : m_workers) worker.join();
    MHD_stop_daemon(m_daemon);
}

int HttpServer::Port() const { return MHD_get_daemon_info(m_daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }

}  // namespace tundrel::server

#include "server/http_server.h"

#include <arpa/inet.h>
#include <microhttpd.h>

#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace tundrel::server {
namespace {

constexpr std::size_t MostWaiting = 5000;
constexpr unsigned SecondsToStay = 120;  // of a silent connection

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

/// From the first line of a question to the last byte of its answer.
struct HttpServer::Visit {
    MHD_Connection* connection;
    Question question;
    bool isTooLarge = false;
    bool isAsked = false;
    Reply reply;
};

struct HttpServer::Gate {
    /// Called when the headers are there, for each piece of the body, at its end, and once more with the answer.
    static MHD_Result Take(void* self, MHD_Connection* connection, const char* address, const char* method, const char*,
                           const char* bytes, std::size_t* size, void** memory) {
        auto& server = *static_cast<HttpServer*>(self);
        auto*& visit = reinterpret_cast<Visit*&>(*memory);
        if (!visit) {
            visit = new Visit{connection, {}};
            visit->question.name = std::string_view(address).substr(1);
            return MHD_YES;
        }
        Question& question = visit->question;
        if (*size > 0) {
            visit->isTooLarge |= question.body.size() + *size > Api::LargestBody;
            if (!visit->isTooLarge) question.body.append(bytes, *size);
            *size = 0;
            return MHD_YES;
        }
        if (visit->isAsked) {
            Send(connection, visit->reply);
            return MHD_YES;
        }
        visit->isAsked = true;
        const bool isHealth = std::string_view(method) == "GET" && question.name == "health";
        if (std::string_view(method) != "POST" && !isHealth)
            Send(connection, {405, "POST a question"});
        else if (visit->isTooLarge)
            Send(connection, {413, "this is too much"});
        else
            server.Hand(visit);
        return MHD_YES;
    }

    static void End(void*, MHD_Connection*, void** memory, MHD_RequestTerminationCode) {
        delete static_cast<Visit*>(*memory);
        *memory = nullptr;
    }
};

void HttpServer::Hand(Visit* visit) {
    Question& question = visit->question;
    const std::string secret = Header(visit->connection, "Authorization"),
                      forwarded = Header(visit->connection, "X-Forwarded-For");
    constexpr std::string_view Bearer = "Bearer ";
    if (secret.starts_with(Bearer)) question.secret = secret.substr(Bearer.size());
    const std::string key = Header(visit->connection, "Idempotency-Key");
    question.run = key.substr(0, key.find('/'));
    question.number =
        engine::ToNumber<std::int64_t>(std::string_view(key).substr(std::min(key.size(), question.run.size() + 1)))
            .value_or(0);
    if (m_settings.isBehindBalancer) {
        question.sender = engine::Trim(forwarded.substr(forwarded.rfind(',') + 1));
    } else if (auto* info = MHD_get_connection_info(visit->connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)) {
        char text[INET_ADDRSTRLEN] = "";
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(info->client_addr)->sin_addr, text, sizeof(text));
        question.sender = text;
    }
    Queue& queue = Api::Writes(question.name) ? m_writers : m_readers;
    const std::lock_guard lock(m_mutex);
    if (m_isEnding || queue.waiting.size() >= MostWaiting) return Send(visit->connection, {503, "later"});
    MHD_suspend_connection(visit->connection);
    queue.waiting.push_back(visit);
    queue.news.notify_one();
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
        visit->reply = m_api.Answer(sql, visit->question);
        MHD_resume_connection(visit->connection);
        lock.lock();
    }
}

HttpServer::HttpServer(const Settings& settings, const Api& api) : m_settings(settings), m_api(api) {
    const sockaddr_in address = Address(settings.host, settings.port);
    const bool isOpen = settings.host.starts_with("127.");
    if (!isOpen && settings.certificate.empty())
        throw std::invalid_argument("players of other machines need an encrypted connection: give a certificate");
    const unsigned flags = MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_ERROR_LOG |
                           (settings.certificate.empty() ? 0u : unsigned(MHD_USE_TLS));
    std::vector<MHD_OptionItem> options = {
        {MHD_OPTION_SOCK_ADDR, 0, const_cast<sockaddr_in*>(&address)},
        {MHD_OPTION_NOTIFY_COMPLETED, reinterpret_cast<std::intptr_t>(&Gate::End), nullptr},
        {MHD_OPTION_THREAD_POOL_SIZE, 4, nullptr},
        {MHD_OPTION_CONNECTION_LIMIT, 20'000, nullptr},
        {MHD_OPTION_CONNECTION_TIMEOUT, SecondsToStay, nullptr},
        {MHD_OPTION_LISTEN_BACKLOG_SIZE, 1024, nullptr},
    };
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

#include "engine/services/http_line.h"

#include <curl/curl.h>

#include <atomic>
#include <random>

#include "engine/base/log.h"

namespace engine {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr std::size_t LargestReply = 16 << 20;

bool IsAllowed(const std::string& address) {
    if (address.starts_with("https://")) return true;
    for (const std::string own : {"http://127.0.0.1", "http://localhost", "http://[::1]"})
        if (address == own || address.starts_with(own + ":") || address.starts_with(own + "/")) return true;
    return false;
}

std::string RandomText() {
    std::random_device chance;
    std::string text;
    for (int i = 0; i < 4; ++i) text += std::to_string(chance());
    return text;
}

}  // namespace

/// One lasting connection.
struct HttpLine::Wire {
    const Server server;
    const std::string run = RandomText();
    int questions = 0;
    std::atomic<bool> isDown = false;  // the last question found no connection
    std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> all{curl_multi_init(), curl_multi_cleanup};
    std::unique_ptr<CURL, void (*)(CURL*)> one{curl_easy_init(), curl_easy_cleanup};

    static std::size_t Hear(char* bytes, std::size_t, std::size_t size, void* into) {
        auto& text = *static_cast<std::string*>(into);
        if (text.size() + size > LargestReply) return 0;
        text.append(bytes, size);
        return size;
    }

    Reply Try(const std::string& question, const std::string& body, const std::vector<std::string>& headers,
              const std::function<bool()>& isClosed) {
        Reply reply;
        const std::string address = server.address + "/" + question;
        curl_slist* list = nullptr;
        for (auto& header : headers) list = curl_slist_append(list, header.c_str());
        const std::unique_ptr<curl_slist, void (*)(curl_slist*)> held(list, curl_slist_free_all);

        CURL* call = one.get();
        curl_easy_setopt(call, CURLOPT_URL, address.c_str());
        curl_easy_setopt(call, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(call, CURLOPT_HTTPHEADER, list);
        curl_easy_setopt(call, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        curl_easy_setopt(call, CURLOPT_POSTFIELDS, body.data());
        curl_easy_setopt(call, CURLOPT_WRITEFUNCTION, &Hear);
        curl_easy_setopt(call, CURLOPT_WRITEDATA, &reply.body);
        curl_easy_setopt(call, CURLOPT_CONNECTTIMEOUT, 5L);
        curl_easy_setopt(call, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(call, CURLOPT_LOW_SPEED_TIME, 10L);
        curl_easy_setopt(call, CURLOPT_NOSIGNAL, 1L);
        if (!server.authorities.empty()) curl_easy_setopt(call, CURLOPT_CAINFO, server.authorities.c_str());

        curl_multi_add_handle(all.get(), call);
        CURLcode result = CURLE_ABORTED_BY_CALLBACK;
        for (int running = 1; running && !isClosed();) {
            if (curl_multi_perform(all.get(), &running) != CURLM_OK) break;
            if (running) curl_multi_poll(all.get(), nullptr, 0, 1000, nullptr);
        }
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(all.get(), &left))
            if (message->msg == CURLMSG_DONE) result = message->data.result;
        curl_multi_remove_handle(all.get(), call);

        long status = 0;
        if (result == CURLE_OK) curl_easy_getinfo(call, CURLINFO_RESPONSE_CODE, &status);
        reply.status = int(status);
        if (result != CURLE_OK) reply.body = curl_easy_strerror(result);
        return reply;
    }
};

void HttpLine::Check(const std::string& address) {
    if (!IsAllowed(address))
        throw std::invalid_argument("a server of another machine needs an address with https, not " + address);
}

HttpLine::HttpLine(const Server& server) {
    Check(server.address);
    static const auto isReady = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (isReady != CURLE_OK) throw std::runtime_error("there is no way to the net");
    m_wire = std::make_unique<Wire>(server);
    m_thread = std::thread([this] { Run(); });
}

HttpLine::~HttpLine() {
    {
        std::unique_lock lock(m_gate->mutex);
        m_due = Clock::now();
        m_gate->news.notify_all();
        if (!m_wire->isDown)
            m_gate->news.wait_for(lock, 1s, [this] { return m_isIdle && m_waiting.empty() && !m_soon; });
        m_gate->isClosed = true;
        m_gate->news.notify_all();
    }
    curl_multi_wakeup(m_wire->all.get());
    m_thread.join();
}

void HttpLine::Do(Work work) {
    const std::lock_guard lock(m_gate->mutex);
    m_waiting.push_back(std::move(work));
    m_gate->news.notify_all();
}

void HttpLine::DoSoon(Work work) {
    const std::lock_guard lock(m_gate->mutex);
    if (!m_soon) m_due = Clock::now() + 10s;
    m_soon = std::move(work);
    m_gate->news.notify_all();
}

void HttpLine::Run() {
    std::unique_lock lock(m_gate->mutex);
    while (!m_gate->isClosed) {
        if (m_soon && (!m_waiting.empty() || Clock::now() >= m_due)) {
            m_waiting.push_back(std::move(m_soon));
            m_soon = nullptr;
        }
        if (m_waiting.empty()) {
            m_isIdle = true;
            m_gate->news.notify_all();
            m_soon ? (void)m_gate->news.wait_until(lock, m_due) : m_gate->news.wait(lock);
            m_isIdle = false;
            continue;
        }
        Work work = std::move(m_waiting.front());
        m_waiting.pop_front();
        lock.unlock();
        Finish finish;
        Guarded("a question to the server", [&] { finish = work(); });
        // The work may hold what belongs to the main thread, so it ends there.
        world::Post([gate = std::weak_ptr(m_gate), work = std::move(work), finish = std::move(finish)] {
            if (auto open = gate.lock(); open && !open->isClosed && finish) finish();
        });
        lock.lock();
    }
}

bool HttpLine::Pause(double seconds) {
    std::unique_lock lock(m_gate->mutex);
    return !m_gate->news.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return m_gate->isClosed; });
}

HttpLine::Reply HttpLine::Ask(const std::string& question, const std::string& body, const std::string& secret) {
    const std::vector<std::string> headers = {
        "Content-Type: application/json",
        "Expect:", secret.empty() ? "Authorization:" : "Authorization: Bearer " + secret,
        // The same for each try, so that the server knows them for one.
        "Idempotency-Key: " + m_wire->run + "/" + std::to_string(++m_wire->questions)};
    const auto isClosed = [&] {
        const std::lock_guard lock(m_gate->mutex);
        return m_gate->isClosed;
    };
    const auto start = Clock::now();
    for (const double pause : {0.2, 1.0, 0.0}) {
        Reply reply = m_wire->Try(question, body, headers, isClosed);
        const bool isLost = reply.status == 0 || reply.status >= 502;
        const bool isHopeless = pause == 0 || m_wire->isDown || Clock::now() - start > 10s;
        if (!isLost || isHopeless || !Pause(pause)) {
            m_wire->isDown = isLost;
            return reply;
        }
    }
    return {};
}

}  // namespace engine

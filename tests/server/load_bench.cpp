#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "engine/services/value.h"
#include "support/far_side.h"

using engine::Value;

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr int Phones = 5000, Threads = 4;
constexpr double Pause = 10;    // seconds between two questions of a player
constexpr double Warming = 20;  // until all have signed in
constexpr double Measured = 30;

/// One phone with its own connection, and what its player does: he wins matches, looks at the league, and now and then
/// his farm is saved.
class Phone {
public:
    Phone(int number, int port) : m_number(number), m_chance(unsigned(number)) {
        m_socket = socket(AF_INET, SOCK_STREAM, 0);
        const int on = 1;
        setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(std::uint16_t(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        if (connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof(address)) != 0)
            throw std::runtime_error("no connection");
        m_due = Clock::now() + std::chrono::duration_cast<Clock::duration>(Seconds(Wait(Warming - 5)));
    }
    ~Phone() { close(m_socket); }

    int Socket() const { return m_socket; }
    bool IsDue(Clock::time_point now) const { return !m_isWaiting && now >= m_due; }

    void Ask() {
        const std::string group = "FarmersLeague/A/" + std::to_string(m_number / 50 + 1);
        if (m_id.empty())
            Send("enter", "{}");
        else if (m_step % 20 == 1)
            Send("write", R"({"values":[{"path":"PlayerRating/)" + m_id +
                              R"(","value":{"PlayedTime":"60","PlayerXP":"5"}},)" + R"({"path":"PlayerSaves/)" + m_id +
                              R"(","value":{"uid":")" + m_id + R"(","savefile":")" + std::string(60'000, 'x') +
                              "\"}}]}");
        else if (m_step % 4 == 2)
            Send("write", R"({"values":[{"path":")" + group + "/Player/" + m_id +
                              R"(","value":{"FarmName":"Red Barn","Score":)" + std::to_string(m_step) + "}}]}");
        else if (m_step % 4 == 3)
            Send("read", R"({"path":"FarmersLeague/Info"})");
        else
            Send("read", R"({"path":")" + group + "/Player\"}");
        ++m_step;
    }

    /// The seconds that a whole answer took; 0 when there is more to come.
    double Hear() {
        char bytes[65536];
        const auto size = recv(m_socket, bytes, sizeof(bytes), MSG_DONTWAIT);
        if (size <= 0) throw std::runtime_error("the connection broke");
        m_heard.append(bytes, std::size_t(size));
        const auto head = m_heard.find("\r\n\r\n");
        const auto length = m_heard.find("Content-Length: ");
        if (head == m_heard.npos || m_heard.size() < head + 4 + std::stoul(m_heard.substr(length + 16, 12))) return 0;
        if (!m_heard.starts_with("HTTP/1.1 200")) throw std::runtime_error(m_heard);
        if (m_id.empty()) m_id = Value::FromJson(m_heard.substr(head + 4)).value_or(Value())["id"].Text();
        m_heard.clear();
        m_isWaiting = false;
        m_due = m_asked + std::chrono::duration_cast<Clock::duration>(Seconds(Wait(2 * Pause)));
        return Seconds(Clock::now() - m_asked).count();
    }

private:
    double Wait(double most) { return std::uniform_real_distribution<>(0, most)(m_chance); }

    void Send(const std::string& question, const std::string& body) {
        const std::string text =
            "POST /" + question + " HTTP/1.1\r\nHost: farm\r\nAuthorization: Bearer a phone of many, number " +
            std::to_string(100'000 + m_number) + "\r\nIdempotency-Key: load/" + std::to_string(m_step + 1) +
            "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        m_asked = Clock::now();
        m_isWaiting = true;
        for (std::size_t sent = 0; sent < text.size();) {
            const auto size = send(m_socket, text.data() + sent, text.size() - sent, 0);
            if (size <= 0) throw std::runtime_error("the connection broke");
            sent += std::size_t(size);
        }
    }

    int m_number;
    std::minstd_rand m_chance;
    int m_socket;
    std::string m_id, m_heard;
    int m_step = 0;
    bool m_isWaiting = false;
    Clock::time_point m_due, m_asked;
};

std::vector<double> Play(int first, int count, int port, Clock::time_point start) {
    std::vector<std::unique_ptr<Phone>> phones;
    const int events = epoll_create1(0);
    for (int i = 0; i < count; ++i) {
        phones.push_back(std::make_unique<Phone>(first + i, port));
        epoll_event event{EPOLLIN, {.ptr = phones.back().get()}};
        epoll_ctl(events, EPOLL_CTL_ADD, phones.back()->Socket(), &event);
    }
    std::vector<double> times;
    while (true) {
        const auto now = Clock::now();
        if (Seconds(now - start).count() > Warming + Measured) break;
        for (auto& phone : phones)
            if (phone->IsDue(now)) phone->Ask();
        epoll_event news[256];
        const int ready = epoll_wait(events, news, 256, 1);
        for (int i = 0; i < ready; ++i)
            if (const double time = static_cast<Phone*>(news[i].data.ptr)->Hear();
                time > 0 && Seconds(now - start).count() > Warming)
                times.push_back(time * 1000);
    }
    close(events);
    return times;
}

/// The goal is an answer within 50 ms for 99 of 100 questions of 5,000 players.
void PlayersOnOneServer(benchmark::State& state) {
    auto& server = FarSideProcess::Get();
    std::vector<double> times;
    for (auto _ : state) {
        std::vector<std::vector<double>> heard(Threads);
        std::vector<std::thread> threads;
        const auto start = Clock::now();
        for (int i = 0; i < Threads; ++i)
            threads.emplace_back(
                [&, i] { heard[std::size_t(i)] = Play(i * Phones / Threads, Phones / Threads, server.Port(), start); });
        for (auto& thread : threads) thread.join();
        for (auto& some : heard) times.insert(times.end(), some.begin(), some.end());
    }
    std::ranges::sort(times);
    const auto share = [&](double part) {
        return times.empty() ? 0 : times[std::size_t(part * double(times.size() - 1))];
    };
    state.counters["questions/s"] = double(times.size()) / Measured;
    state.counters["half_ms"] = share(0.5);
    state.counters["99%_ms"] = share(0.99);
    state.counters["longest_ms"] = share(1);
}
BENCHMARK(PlayersOnOneServer)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace

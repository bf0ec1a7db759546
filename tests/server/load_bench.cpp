#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "engine/base/strings.h"
#include "engine/services/value.h"
#include "support/far_side.h"

using engine::Value;

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

/// One phone with its own connection, and what its player does: he wins matches, looks at the league, and now and then
/// his farm is saved. When the line breaks he asks again.
class Phone {
public:
    Phone(int number, int port, int news, double warming)
        : m_number(number), m_port(port), m_news(news), m_chance(unsigned(number)) {
        PauseUpTo(warming);
    }
    ~Phone() { Break(); }

    const std::string& Id() const { return m_id; }
    int ConfirmedScore() const { return m_confirmed; }

    void AskWhenDue() {
        if (Clock::now() < m_due) return;
        if (m_isWaiting) Break();  // for too long
        if (m_question.empty()) Decide();
        if (m_socket < 0 && !Connect()) return;
        m_isWaiting = true;
        m_asked = Clock::now();
        m_due = m_asked + std::chrono::seconds(20);
        for (std::size_t sent = 0; sent < m_question.size();) {
            const auto size = send(m_socket, m_question.data() + sent, m_question.size() - sent, MSG_NOSIGNAL);
            if (size <= 0) return Break();
            sent += std::size_t(size);
        }
    }

    /// The milliseconds that a good answer took; 0 when there is more to come.
    double Hear() {
        char bytes[65536];
        const auto size = recv(m_socket, bytes, sizeof(bytes), MSG_DONTWAIT);
        if (size <= 0) return Break(), 0;
        m_heard.append(bytes, std::size_t(size));
        const auto head = m_heard.find("\r\n\r\n"), length = m_heard.find("Content-Length: ");
        if (head == m_heard.npos || m_heard.size() < head + 4 + std::stoul(m_heard.substr(length + 16, 12))) return 0;
        const std::string answer = std::exchange(m_heard, {});
        if (answer.starts_with("HTTP/1.1 503")) return Break(), 0;
        if (m_league == Joining && answer.starts_with("HTTP/1.1 403")) return Join(m_bracket + 1), 0;  // it was full
        if (!answer.starts_with("HTTP/1.1 200")) throw std::runtime_error(answer);
        const Value said = Value::FromJson(answer.substr(head + 4)).value_or(Value());
        if (m_id.empty()) m_id = said["id"].Text();
        if (m_league == Looking) return Join(std::max(1, int(said["value"].Whole()))), 0;
        if (m_league == Joining) m_league = Playing;
        m_confirmed = m_score;
        m_question.clear();
        m_isWaiting = false;
        PauseUpTo(20);
        return Seconds(Clock::now() - m_asked).count() * 1000;
    }

private:
    void PauseUpTo(double seconds) {
        const Seconds pause(std::uniform_real_distribution<>(0, seconds)(m_chance));
        m_due = Clock::now() + std::chrono::duration_cast<Clock::duration>(pause);
    }

    bool Connect() {
        m_socket = socket(AF_INET, SOCK_STREAM, 0);
        const int on = 1;
        setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(std::uint16_t(m_port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        epoll_event event{EPOLLIN, {.ptr = this}};
        if (connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof(address)) == 0 &&
            epoll_ctl(m_news, EPOLL_CTL_ADD, m_socket, &event) == 0)
            return true;
        return Break(), false;
    }

    /// The question stays, and goes out again.
    void Break() {
        if (m_socket >= 0) close(m_socket);
        m_socket = -1;
        m_isWaiting = false;
        m_heard.clear();
        PauseUpTo(2);
    }

    /// In the bracket that was filled last, or the next one.
    void Join(int bracket) {
        m_bracket = bracket;
        m_league = Joining;
        m_question.clear();
        m_isWaiting = false;
        PauseUpTo(0.1);
    }

    void Decide() {
        const std::string group = "FarmersLeague/A/" + std::to_string(m_bracket);
        const int step = m_step++;
        if (m_id.empty()) return Say("enter", "{}");
        if (step == 1) return Say("read", R"({"path":"FarmersLeague/Info"})");  // the first one begins the period
        if (m_league == Outside) {
            m_league = Looking;
            return Say("read", R"({"path":"FarmersLeague/A/LastJoined"})");
        }
        if (m_league == Joining) {
            Value all;
            all.Set("values/0/path", group + "/PlayerCount");
            all.Set("values/0/value", 1);
            return Say("write", all.ToJson());
        }
        if (step % 20 == 1) {
            Value rating, save, all;
            rating.Set("PlayerXP", std::to_string(step));
            save.Set("savefile", std::string(60'000, 'x'));
            all.Set("values/0/path", "PlayerRating/" + m_id);
            all.Set("values/0/value", rating);
            all.Set("values/1/path", "PlayerSaves/" + m_id);
            all.Set("values/1/value", save);
            return Say("write", all.ToJson());
        }
        if (step % 4 == 2) {
            Value row, all;
            row.Set("FarmName", "Red Barn");
            row.Set("Score", m_score = step);
            all.Set("values/0/path", group + "/Player/" + m_id);
            all.Set("values/0/value", row);
            return Say("write", all.ToJson());
        }
        Say("read", R"({"path":")" + (step % 4 == 3 ? "FarmersLeague/Info" : group + "/Player") + "\"}");
    }

    void Say(const std::string& question, const std::string& body) {
        const std::string number = std::to_string(m_number + 100'000);
        m_question = "POST /" + question + " HTTP/1.1\r\nHost: farm\r\nX-Forwarded-For: phone " + number +
                     "\r\nAuthorization: Bearer the secret of a phone of many, number " + number +
                     "\r\nIdempotency-Key: load/" + std::to_string(m_step) +
                     "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

    int m_number, m_port, m_news;
    std::minstd_rand m_chance;
    int m_socket = -1;
    std::string m_id, m_question, m_heard;
    int m_step = 0, m_score = 0, m_confirmed = 0;
    enum { Outside, Looking, Joining, Playing } m_league = Outside;
    int m_bracket = 1;
    bool m_isWaiting = false;
    Clock::time_point m_due, m_asked;
};

struct Crowd {
    static constexpr int Threads = 4;
    int phones, port;
    double warming, measured;  // seconds; in the first ones all sign in
    std::vector<double> times;
    std::vector<std::pair<std::string, int>> scores;  // that the server has confirmed

    void Play() {
        std::vector<Crowd> parts(Threads, *this);
        std::vector<std::thread> threads;
        for (int i = 0; i < Threads; ++i)
            threads.emplace_back([&, i] { parts[std::size_t(i)].PlayPart(i * phones / Threads, phones / Threads); });
        for (auto& thread : threads) thread.join();
        for (auto& part : parts) {
            times.insert(times.end(), part.times.begin(), part.times.end());
            scores.insert(scores.end(), part.scores.begin(), part.scores.end());
        }
        std::ranges::sort(times);
    }
    double Share(double part) const { return times.empty() ? 0 : times[std::size_t(part * double(times.size() - 1))]; }

private:
    void PlayPart(int first, int count) {
        const int news = epoll_create1(0);
        std::vector<std::unique_ptr<Phone>> all;
        for (int i = 0; i < count; ++i) all.push_back(std::make_unique<Phone>(first + i, port, news, warming * 0.8));
        const auto start = Clock::now();
        auto looked = start;
        for (auto now = start; Seconds(now - start).count() < warming + measured; now = Clock::now()) {
            if (now - looked > std::chrono::milliseconds(10)) {
                for (auto& phone : all) phone->AskWhenDue();
                looked = now;
            }
            epoll_event heard[256];
            const int ready = epoll_wait(news, heard, 256, 10);
            for (int i = 0; i < ready; ++i)
                if (const double time = static_cast<Phone*>(heard[i].data.ptr)->Hear();
                    time > 0 && Seconds(now - start).count() > warming)
                    times.push_back(time);
        }
        for (auto& phone : all) scores.emplace_back(phone->Id(), phone->ConfirmedScore());
        all.clear();
        close(news);
    }
};

/// The goal is an answer within 50 ms for 99 of 100 questions of 5,000 players.
void PlayersOnOneServer(benchmark::State& state) {
    FarSideProcess::s_outlivesPowerCuts = true;
    const auto server = FarSideProcess::Get().Another({"--balancer"});
    Crowd crowd{5000, server->port, 20, 30, {}, {}};
    for (auto _ : state) crowd.Play();
    state.counters["questions/s"] = double(crowd.times.size()) / crowd.measured;
    state.counters["half_ms"] = crowd.Share(0.5);
    state.counters["99%_ms"] = crowd.Share(0.99);
    state.counters["longest_ms"] = crowd.Share(1);
}
BENCHMARK(PlayersOnOneServer)->Iterations(1)->Unit(benchmark::kSecond);

/// Server and database are killed again and again. What was confirmed must be there at the end.
void PlayersThroughBreaks(benchmark::State& state) {
    auto& process = FarSideProcess::Get();
    Crowd crowd{500, 0, 5, 55, {}, {}};
    auto server = process.Another({"--balancer"});
    crowd.port = server->port;
    for (auto _ : state) {
        std::thread players([&] { crowd.Play(); });
        for (int i = 0; i < 10; ++i) {
            std::this_thread::sleep_for(std::chrono::seconds(5));
            i % 2 ? process.KillDatabase() : server->Kill();
            i % 2 ? process.StartDatabase() : (void)(server = process.Another({"--balancer"}, crowd.port));
        }
        players.join();
    }
    const std::string rows = process.Ask("SELECT string_agg(account || '/' || score, ' ') FROM league");
    std::map<std::string, int> stored;
    for (auto row : engine::SplitWords(rows, ' '))
        stored[std::string(row.substr(0, row.find('/')))] = std::stoi(std::string(row.substr(row.find('/') + 1)));
    const auto lost =
        std::ranges::count_if(crowd.scores, [&](auto& score) { return stored[score.first] < score.second; });
    state.counters["answers"] = double(crowd.times.size());
    state.counters["lost"] = double(lost);
    if (lost > 0 || crowd.times.empty()) state.SkipWithError("confirmed scores are lost");
}
BENCHMARK(PlayersThroughBreaks)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace

#include "engine/services/partners.h"

#include <random>

#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace engine {

Request<Answer<bool>> LocalPublisher::Start() {
    return m_line.Ask<bool>([state = m_state] {
        state->isReady = true;
        return Answer<bool>::Done(true);
    });
}

LocalPublisher::Ledger LocalPublisher::Read(const State& state) {
    return json::Read<Ledger>(LoadFile(state.file)).value_or(Ledger{});
}

bool LocalPublisher::Write(const State& state, const Ledger& ledger) {
    return StoreFile(state.file, json::Write(ledger));
}

Request<Answer<bool>> LocalPublisher::Buy(const std::string& pack) {
    return m_line.Ask<bool>([state = m_state, pack] {
        Ledger ledger = Read(*state);
        const auto id = std::to_string(++ledger.count) + "-" + std::to_string(std::random_device{}());
        ledger.open.push_back({id, pack});  // no other phone's payment has the same one
        return Write(*state, ledger) ? Answer<bool>::Done(true) : Answer<bool>::Failed("no room for the receipt");
    });
}

std::vector<Publisher::Payment> LocalPublisher::Payments() const { return Read(*m_state).open; }

void LocalPublisher::Settle(const std::string& id) {
    Ledger ledger = Read(*m_state);
    if (std::erase_if(ledger.open, [&](const Payment& payment) { return payment.id == id; })) Write(*m_state, ledger);
}

void LocalPublisher::LevelEnded(int level, bool isWon) {
    m_told.push_back((isWon ? "won " : "lost ") + std::to_string(level));
}

void LocalAttribution::Log(const std::string& event, const Values& values) {
    std::string line = event;
    for (auto& [name, value] : values) line += " " + name + "=" + value;
    log::Info("told to others: " + line);
}

Request<Answer<bool>> LocalSignIn::Start() {
    return m_line.Ask<bool>([state = m_state] { return Answer<bool>::Done(state->isSupported); });
}

Request<Answer<SignInProvider::State>> LocalSignIn::Check(const std::string& userId) {
    return m_line.Ask<State>([state = m_state, userId] {
        return Answer<State>::Done(state->userId == userId ? State::Authorized : State::NotFound);
    });
}

Request<Answer<SignInProvider::Identity>> LocalSignIn::LogIn(const std::string& nonce) {
    return m_line.Ask<Identity>([state = m_state, nonce] {
        if (state->userId.empty()) return Answer<Identity>::Cancelled();
        state->isLoggedIn = true;
        return Answer<Identity>::Done({state->userId, {state->provider, "token of " + state->userId, nonce, "code"}});
    });
}

void LocalSignIn::SetPlayer(const std::string& userId) {
    m_state->isSupported = true;
    m_state->userId = userId;
}

}  // namespace engine

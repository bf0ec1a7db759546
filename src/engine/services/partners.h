#pragma once

#include <boost/describe/class.hpp>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/calls.h"
#include "engine/services/backend.h"

/// Services of others that the game only reports to or signs in with.
namespace engine {

/// The publisher's own service.
class Publisher {
public:
    virtual ~Publisher() = default;
    virtual Request<Answer<bool>> Start() = 0;
    virtual bool IsReady() const = 0;
    virtual std::string GameId() const = 0;  ///< empty before it is ready
    virtual bool IsStoreOpen() const = 0;    ///< can packs be had?
    /// As the store writes it, in the player's own money; empty when it asks for nothing.
    virtual std::string PriceOf(const std::string& pack) const = 0;

    /// A pack that the player has paid for. The same id is the same payment, on every phone that hears of it.
    struct Payment {
        std::string id;
        std::string pack;
        BOOST_DESCRIBE_CLASS(Payment, (), (id, pack), (), ())
    };
    /// The player is asked to pay; Cancelled when he thinks better of it. What he gets for it follows from Payments.
    virtual Request<Answer<bool>> Buy(const std::string& pack) = 0;
    /// All that was paid for and not yet settled, also before a restart. Some payments come days after the question:
    /// whoever hands out packs looks here now and then.
    virtual std::vector<Payment> Payments() const = 0;
    /// What was paid for lies safely in the player's save, and so does the id: the payment comes no more.
    virtual void Settle(const std::string& id) = 0;

    virtual void ShowPrivacyPolicy() = 0;
    virtual void AskForReview() = 0;  ///< whether the player does it is his own affair
    virtual void LevelStarted(int level) = 0;
    virtual void LevelEnded(int level, bool isWon) = 0;
};

/// Tells where players come from.
class Attribution {
public:
    using Values = std::vector<std::pair<std::string, std::string>>;
    virtual ~Attribution() = default;
    virtual std::string UserId() const = 0;
    virtual void Log(const std::string& event, const Values& values) = 0;
};

/// An account elsewhere that players can tie their farm to.
class SignInProvider {
public:
    enum class State { Unknown, Authorized, Revoked, NotFound, Transferred };

    virtual ~SignInProvider() = default;
    virtual bool IsSupported() const = 0;  ///< on this kind of device
    virtual Request<Answer<bool>> Start() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual Request<Answer<State>> Check(const std::string& userId) = 0;
    struct Identity {
        std::string userId;
        Credential credential;
    };
    /// `nonce` is what the service signs; Cancelled when the player thinks better of it.
    virtual Request<Answer<Identity>> LogIn(const std::string& nonce) = 0;
    virtual void LogOut() = 0;

    Calls<> OnRevoked;      ///< the player has taken the permission back, outside of the game
    Calls<bool> OnCovered;  ///< true when a page of the service comes to lie over the game, false when it goes
};

/// Takes no money: every pack counts as paid.
class LocalPublisher : public Publisher {
public:
    /// Payments are kept in a file.
    explicit LocalPublisher(std::filesystem::path payments) : m_state(std::make_shared<State>()) {
        m_state->file = std::move(payments);
    }
    Request<Answer<bool>> Start() override;
    bool IsReady() const override { return m_state->isReady; }
    std::string GameId() const override { return IsReady() ? "local" : ""; }
    bool IsStoreOpen() const override { return IsReady(); }
    std::string PriceOf(const std::string&) const override { return {}; }
    Request<Answer<bool>> Buy(const std::string& pack) override;
    std::vector<Payment> Payments() const override;
    void Settle(const std::string& id) override;
    void ShowPrivacyPolicy() override { m_told.emplace_back("privacy policy"); }
    void AskForReview() override { m_told.emplace_back("review"); }
    void LevelStarted(int level) override { m_told.push_back("started " + std::to_string(level)); }
    void LevelEnded(int level, bool isWon) override;
    const std::vector<std::string>& Told() const { return m_told; }
    Line& GetLine() { return m_line; }

private:
    struct State {
        bool isReady = false;
        std::filesystem::path file;
    };
    struct Ledger {
        int count = 0;  // of all payments ever
        std::vector<Payment> open;
        BOOST_DESCRIBE_CLASS(Ledger, (), (count, open), (), ())
    };
    static Ledger Read(const State& state);
    static bool Write(const State& state, const Ledger& ledger);

    Line m_line;
    std::shared_ptr<State> m_state;
    std::vector<std::string> m_told;
};

/// Nobody counts here: what would be told to others stands in the log.
class LocalAttribution : public Attribution {
public:
    std::string UserId() const override { return "local"; }
    void Log(const std::string& event, const Values& values) override;
};

/// Supported only when a test says so: nobody can sign in elsewhere without a network.
class LocalSignIn : public SignInProvider {
public:
    explicit LocalSignIn(std::string provider) : m_state(std::make_shared<Account>(Account{std::move(provider)})) {}
    bool IsSupported() const override { return m_state->isSupported; }
    Request<Answer<bool>> Start() override;
    bool IsLoggedIn() const override { return m_state->isLoggedIn; }
    Request<Answer<State>> Check(const std::string& userId) override;
    Request<Answer<Identity>> LogIn(const std::string& nonce) override;
    void LogOut() override { m_state->isLoggedIn = false; }

    /// Who holds the device; an empty name is a player who cancels.
    void SetPlayer(const std::string& userId);
    Line& GetLine() { return m_line; }

private:
    struct Account {
        std::string provider;
        std::string userId;
        bool isSupported = false;
        bool isLoggedIn = false;
    };
    Line m_line;
    std::shared_ptr<Account> m_state;
};

}  // namespace engine

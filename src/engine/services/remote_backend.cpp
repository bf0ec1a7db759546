#include "engine/services/remote_backend.h"

#include <algorithm>
#include <fstream>
#include <random>

#include "engine/base/clock.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

/// What a device keeps of its user. The secret is what it signs in with, and stays between it and the server.
struct Login {
    std::string id;
    std::vector<std::string> providers;
    std::string secret;
    BOOST_DESCRIBE_CLASS(Login, (), (id, providers, secret), (), ())
};

/// A server may know somebody again whom it had forgotten, and a guest has no other key to his farm than his secret.
struct Memory : Login {
    std::vector<Login> refused;  // the latest first
    BOOST_DESCRIBE_CLASS(Memory, (Login), (refused), (), ())
};

std::string MakeSecret() {
    constexpr std::string_view Digits = "0123456789abcdef";
    std::random_device chance;
    std::string secret(64, ' ');
    for (char& digit : secret) digit = Digits[chance() % Digits.size()];
    return secret;
}

Value Record(std::initializer_list<std::pair<const char*, Value>> fields) {
    Value record;
    for (auto& [name, value] : fields) record.Set(name, value);
    return record;
}

Value Record(const Credential& credential) {
    return Record({{"provider", credential.provider}, {"token", credential.token}, {"nonce", credential.nonce}});
}

std::string Why(const HttpLine::Reply& reply) {
    return reply.status ? std::to_string(reply.status) + " " + reply.body.substr(0, 200) : "no connection";
}

/// Something else than our server may have answered, such as the sign-in page of a hotel.
Answer<Value> Read(const HttpLine::Reply& reply) {
    const auto value = reply.IsDone() ? Value::FromJson(reply.body) : std::nullopt;
    return value ? Answer<Value>::Done(*value) : Answer<Value>::Failed(Why(reply));
}

constexpr int Unknown = 401, Taken = 409;  // to the server

std::optional<Login> LoginOf(const HttpLine::Reply& reply, const std::string& secret) {
    const Value account = Read(reply).value;
    if (!account["id"]) return std::nullopt;
    Login login{account["id"].Text(), {}, secret};
    for (auto& [place, provider] : account["providers"].GetChildren()) login.providers.push_back(provider.Text());
    return login;
}

/// What it says when it tells the time: no clock is a century off.
std::int64_t OffsetOf(std::int64_t serverMs) {
    constexpr std::int64_t TicksTo1970 = 621'355'968'000'000'000, TicksPerMs = 10'000, Century = 3'155'760'000'000;
    const std::int64_t ownMs = (clock::UtcTicks() - TicksTo1970) / TicksPerMs;
    return std::clamp(serverMs, ownMs - Century, ownMs + Century) - ownMs;
}

}  // namespace

/// All five services of one player's device.
struct RemoteBackend::Client : Accounts,
                               Database,
                               FileStore,
                               RemoteConfig,
                               Analytics,
                               std::enable_shared_from_this<Client> {
    fs::path memory;
    Memory login;
    std::map<std::string, Value> known;  // from its last transaction there: the first guess of the next one
    Value fetched;
    std::vector<Value> events;  // that the server has not heard yet
    std::int64_t lastEvent = 0;
    std::unique_ptr<HttpLine> line, downloads;

    /// Asks one question; `read` makes the answer of a good reply, in a later frame.
    template <class T>
    Request<Answer<T>> Ask(std::string question, Value body, std::function<Answer<T>(const Value&)> read) {
        auto request = Request<Answer<T>>::Make();
        line->Do([=, this, self = shared_from_this(), line = line.get(), secret = login.secret]() -> HttpLine::Finish {
            const auto reply = line->Ask(question, body.ToJson(), secret);
            return [=, this, status = reply.status, answer = engine::Read(reply)] {
                if (status == Unknown && !secret.empty() && secret == login.secret) SetAside();
                request.Deliver(answer.IsDone() ? read(answer.value) : Answer<T>::Failed(answer.error));
            };
        });
        return request;
    }

    std::optional<User> Current() const override {
        return login.id.empty() ? std::nullopt : std::optional(User{login.id, login.providers});
    }

    void Remember(const Login& who) { Store({who, {}}); }

    void Store(const Memory& next) {
        login = next;
        if (memory.empty()) return;
        StoreFile(memory, json::Write(login));
        std::error_code ignored;
        fs::permissions(memory, fs::perms::owner_read | fs::perms::owner_write, ignored);
    }

    /// The server doesn't know him now.
    void SetAside() {
        constexpr std::size_t Most = 5;
        Memory next{{}, login.refused};
        next.refused.insert(next.refused.begin(), login);
        next.refused.resize(std::min(Most, next.refused.size()));
        Store(next);
    }

    /// On the line: whom of these the server knows again, or how it failed.
    static HttpLine::Reply Return(HttpLine& line, const std::vector<Login>& refused, std::optional<Login>& back) {
        HttpLine::Reply reply{Unknown, {}};
        for (auto& who : refused) {
            reply = line.Ask("enter", R"({"again":true})", who.secret);
            back = LoginOf(reply, who.secret);
            if (back || reply.status != Unknown) break;
        }
        return reply;
    }

    /// A new secret comes with a new user; the old one stays as long as he does.
    Request<Result> AskAccount(const char* question, const Value& body, const std::string& secret,
                               std::optional<Credential> credential = {}) {
        auto request = Request<Result>::Make();
        line->Do([=, this, self = shared_from_this(), line = line.get()]() -> HttpLine::Finish {
            const auto reply = line->Ask(question, body.ToJson(), secret);
            return [=, this] {
                const auto entered = LoginOf(reply, secret);
                if (!entered) {
                    const auto updated = reply.status == Taken ? credential : std::nullopt;
                    return request.Deliver({Answer<User>::Failed(Why(reply)), updated});
                }
                Remember(*entered);
                request.Deliver({Answer<User>::Done(*Current()), {}});
            };
        });
        return request;
    }

    /// As somebody new only when he is nobody whom the server has ever known.
    Request<Result> SignInAnonymously() override {
        auto request = Request<Result>::Make();
        line->Do(
            [=, this, self = shared_from_this(), line = line.get(), refused = login.refused]() -> HttpLine::Finish {
                std::optional<Login> entered;
                auto reply = Return(*line, refused, entered);
                const bool isNew = !entered && reply.status == Unknown;
                if (isNew) {
                    const std::string secret = MakeSecret();
                    reply = line->Ask("enter", "{}", secret);
                    entered = LoginOf(reply, secret);
                }
                return [=, this] {
                    if (!entered) return request.Deliver({Answer<User>::Failed(Why(reply)), {}});
                    Store({*entered, isNew ? refused : std::vector<Login>()});
                    request.Deliver({Answer<User>::Done(*Current()), {}});
                };
            });
        return request;
    }
    Request<Result> SignIn(const Credential& credential) override {
        return AskAccount("enter", Record(credential), MakeSecret());
    }
    Request<Result> Link(const Credential& credential) override {
        return AskAccount("link", Record(credential), login.secret, credential);
    }

    void SignOut() override {
        line->Do([line = line.get(), secret = login.secret]() -> HttpLine::Finish {
            line->Ask("leave", "{}", secret);
            return {};
        });
        Forget();
    }

    void Forget() {
        login = {};
        std::error_code ignored;
        if (!memory.empty()) fs::remove(memory, ignored);
    }

    Request<Answer<Value>> Read(const std::string& path) override {
        if (path == ".info/serverTimeOffset")
            return Ask<Value>("time", {},
                              [](const Value& reply) { return Answer<Value>::Done(OffsetOf(reply["ms"].Whole())); });
        return Ask<Value>("read", Record({{"path", path}}),
                          [](const Value& reply) { return Answer<Value>::Done(reply["value"]); });
    }

    static Value WriteOf(const std::map<std::string, Value>& values, const std::optional<Known>& known) {
        Value body;
        int place = 0;
        for (auto& [path, value] : values)
            body.Set("values/" + std::to_string(place++), Record({{"path", path}, {"value", value}}));
        if (known) body.Set("known", Record({{"path", known->path}, {"value", known->value}}));
        return body;
    }

    Request<Answer<bool>> Update(const std::string& path, std::map<std::string, Value> values,
                                 std::optional<Known> known) override {
        std::map<std::string, Value> all;
        for (auto& [place, value] : values) all[path.empty() ? place : path + "/" + place] = std::move(value);
        return Ask<bool>("write", WriteOf(all, known),
                         [](const Value& reply) { return Answer<bool>::Done(!reply["isWrong"].Flag()); });
    }

    /// Where many change the same value at once, those who were wrong again and again wait for the others.
    static bool GiveWay(HttpLine& line, int wrong) {
        constexpr double Step = 0.05, Longest = 2;  // seconds
        const double chance = std::random_device()() / double(std::random_device::max());
        return line.Pause(chance * std::min(Longest, Step * wrong * wrong));
    }

    Request<Answer<Committed>> Change(const std::string& path, Handler handler) override {
        auto request = Request<Answer<Committed>>::Make();
        /// Whoever gave the handler may be gone, so only the game itself calls it.
        struct Guess {
            Value seen;
            std::optional<Value> next;
        };
        const auto decide = [request, handler = std::make_shared<Handler>(std::move(handler))](const Value& seen) {
            return request.IsAbandoned() ? std::nullopt : std::optional(Guess{seen, (*handler)(seen)});
        };
        const auto change = [=, this, line = line.get(), secret = login.secret]() -> Answer<Committed> {
            auto guess = line->AskGame<std::optional<Guess>>([=, this] { return decide(known[path]); });
            for (int wrong = 0; guess && *guess; ++wrong) {
                const auto& [seen, next] = **guess;
                // What the server has just said needs no second question.
                const bool isSure = wrong > 0 && (!next || *next == seen);
                if (isSure) return Answer<Committed>::Done({next.has_value(), seen});
                if (wrong > 1 && !GiveWay(*line, wrong)) break;
                std::map<std::string, Value> values;
                if (next && *next != seen) values[path] = *next;
                const auto answer =
                    engine::Read(next ? line->Ask("write", WriteOf(values, Known{path, seen}).ToJson(), secret)
                                      : line->Ask("read", Record({{"path", path}}).ToJson(), secret));
                if (!answer.IsDone()) return Answer<Committed>::Failed(answer.error);
                if (!next) return Answer<Committed>::Done({false, answer.value["value"]});
                if (!answer.value["isWrong"].Flag()) return Answer<Committed>::Done({true, *next});
                guess = line->AskGame<std::optional<Guess>>([=] { return decide(answer.value["value"]); });
            }
            return Answer<Committed>::Cancelled();
        };
        line->Do([=, this, self = shared_from_this()]() -> HttpLine::Finish {
            return [this, path, request, found = change()] {
                if (found.IsDone()) known[path] = found.value.value;
                request.Deliver(found);
            };
        });
        return request;
    }

    Request<Answer<bool>> Download(const std::string& remote, const fs::path& target,
                                   std::function<void(const Progress&)> progress) override {
        auto request = Request<Answer<bool>>::Make();
        using Tell = std::function<void(const Progress&)>;
        const auto tell = [request, listener = std::make_shared<Tell>(std::move(progress))](const Progress& now) {
            world::Post([=] {
                request.Report(float(now.bytes) / float(std::max<std::int64_t>(now.total, 1)));
                if (*listener && !request.IsAbandoned()) (*listener)(now);
            });
        };
        const std::string name = remote.substr(remote.rfind('/') + 1);
        downloads->Do([=, line = downloads.get()]() -> HttpLine::Finish {
            return [request, answer = Fetch(*line, name, target, tell)] { request.Deliver(answer); };
        });
        return request;
    }

    /// Into a file beside the target, which takes its name when it is whole.
    static Answer<bool> Fetch(HttpLine& line, const std::string& name, const fs::path& target,
                              const std::function<void(const Progress&)>& tell) {
        const auto file = engine::Read(line.Ask("file", Record({{"name", name}}).ToJson(), {}));
        if (!file.IsDone()) return Answer<bool>::Failed(file.error);
        const std::int64_t size = file.value["size"].Whole();
        const fs::path half = target.string() + ".half";
        struct Removed {
            const fs::path& file;
            ~Removed() {
                std::error_code ignored;
                fs::remove(file, ignored);
            }
        } removed{half};
        std::error_code error;
        fs::create_directories(target.parent_path(), error);
        std::ofstream out(half, std::ios::binary);
        std::int64_t bytes = 0;
        for (std::int64_t part = 0; part < file.value["parts"].Whole(); ++part) {
            const auto piece = line.Ask("part", Record({{"name", name}, {"part", part}}).ToJson(), {});
            if (!piece.IsDone()) return Answer<bool>::Failed(Why(piece));
            out.write(piece.body.data(), std::streamsize(piece.body.size()));
            tell({bytes += std::int64_t(piece.body.size()), size});
        }
        out.close();
        if (bytes != size) return Answer<bool>::Failed("the file came in pieces that don't fit");
        if (out) fs::rename(half, target, error);
        return out && !error ? Answer<bool>::Done(true) : Answer<bool>::Failed("the file can't be written");
    }

    Request<Answer<bool>> Fetch() override {
        return Ask<bool>("settings", {}, [this, self = shared_from_this()](const Value& reply) {
            fetched = reply;
            return Answer<bool>::Done(true);
        });
    }

    const Value& Get(const std::string& key) const override { return fetched[key]; }

    void Log(const std::string& event, const std::vector<Parameter>& parameters) override {
        Value values;
        for (auto& [name, value] : parameters)
            std::visit([&, &name = name](auto& plain) { values.Set(name, plain); }, value);
        Tell(event, std::move(values));
    }

    void SetUserProperty(const std::string& name, const std::string& value) override {
        Tell("user_property", Record({{name.c_str(), value}}));
    }

    void Tell(const std::string& event, Value parameters) {
        constexpr std::size_t Kept = 500;
        if (events.size() >= Kept) events.erase(events.begin(), events.begin() + Kept / 2);
        events.push_back(Record({{"number", ++lastEvent}, {"name", event}, {"parameters", std::move(parameters)}}));
        SendEvents();
    }

    /// The oldest ones. What gets lost goes again with the next ones: the server knows them by their numbers.
    void SendEvents() {
        constexpr std::size_t AtOnce = 50;
        if (events.empty() || login.secret.empty()) return;
        Value some;
        const std::size_t count = std::min(AtOnce, events.size());
        for (std::size_t i = 0; i < count; ++i) some.Set("events/" + std::to_string(i), events[i]);
        const std::int64_t last = events[count - 1]["number"].Whole();
        line->DoSoon(
            [=, this, self = shared_from_this(), line = line.get(), secret = login.secret]() -> HttpLine::Finish {
                if (!line->Ask("events", some.ToJson(), secret).IsDone()) return {};
                return [this, last] {
                    std::erase_if(events, [&](const Value& event) { return event["number"].Whole() <= last; });
                    SendEvents();
                };
            });
    }
};

RemoteBackend::RemoteBackend(const HttpLine::Server& server, fs::path memory) : m_client(std::make_shared<Client>()) {
    m_client->line = std::make_unique<HttpLine>(server);
    m_client->downloads = std::make_unique<HttpLine>(server);
    m_client->memory = std::move(memory);
    if (m_client->memory.empty()) return;
    const std::string kept = LoadFile(m_client->memory);
    if (!kept.empty()) m_client->login = json::Read<Memory>(kept).value_or(Memory());
}

/// Questions on their way hold the client, and so their line.
RemoteBackend::~RemoteBackend() {
    m_client->line.reset();
    m_client->downloads.reset();
}

/// Nothing is needed but the line: whether the server can be reached shows when it is asked. A guest who had to begin
/// anew gets his old account back, if the server knows it again.
Request<Answer<bool>> RemoteBackend::Start() {
    auto request = Request<Answer<bool>>::Make();
    const auto& login = m_client->login;
    if (login.refused.empty() || !login.providers.empty()) {
        world::Post([request] { request.Deliver(Answer<bool>::Done(true)); });
        return request;
    }
    m_client->line->Do(
        [request, client = m_client, line = m_client->line.get(), refused = login.refused]() -> HttpLine::Finish {
            std::optional<Login> back;
            Client::Return(*line, refused, back);
            return [=] {
                if (back) client->Remember(*back);
                request.Deliver(Answer<bool>::Done(true));
            };
        });
    return request;
}

Accounts& RemoteBackend::GetAccounts() { return *m_client; }
Database& RemoteBackend::GetDatabase() { return *m_client; }
FileStore& RemoteBackend::GetFiles() { return *m_client; }
RemoteConfig& RemoteBackend::GetConfig() { return *m_client; }
Analytics& RemoteBackend::GetAnalytics() { return *m_client; }

}  // namespace engine

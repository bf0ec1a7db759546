#include "engine/services/local_backend.h"

#include <algorithm>
#include <sstream>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/data/sha256.h"
#include "engine/scene/world.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

/// The token itself is kept nowhere.
std::string KeyOf(const Credential& credential) { return Sha256(credential.provider + " " + credential.token); }

}  // namespace

std::shared_ptr<LocalServer> LocalServer::Stored(const fs::path& file) {
    auto server = std::make_shared<LocalServer>();
    server->m_file = file;
    const Value all = Value::FromJson(LoadFile(file)).value_or(Value());
    server->data = all["data"];
    server->nextUser = std::max(1, int(all["nextUser"].Whole(1)));
    for (auto& [id, providers] : all["users"].GetChildren()) {
        User& user = server->users[id];
        user.id = id;
        for (auto& [name, isLinked] : providers.GetChildren())
            if (name != "anonymous" && isLinked.Flag()) user.providers.push_back(name);
    }
    for (auto& [credential, id] : all["owners"].GetChildren()) server->owners[credential] = id.Text();
    return server;
}

void LocalServer::Save() {
    if (m_file.empty()) return;
    Value all;
    all.Set("data", data);
    all.Set("nextUser", nextUser);
    for (auto& [id, user] : users) {
        all.Set("users/" + id + "/anonymous", user.providers.empty());
        for (const std::string& provider : user.providers) all.Set("users/" + id + "/" + provider, true);
    }
    for (auto& [credential, id] : owners) all.Set("owners/" + credential, id);
    m_writer.Write(
        m_file, [all = std::move(all)] { return all.ToJson(); },
        [](const std::string& failure) {
            if (!failure.empty()) world::Post([failure] { log::Error("the local backend: " + failure); });
        });
}

DataNow LocalServer::Now() const {
    return {clock::UtcTicks() + clockOffset * clock::TicksPerSecond / 1000,
            [this](const std::string& path) { return data.At(path); }};
}

void LocalServer::DoTasks(const std::string& path) {
    const DataNow now = Now();
    for (const auto& [job, place] : rules.FindTasks(path))
        for (auto& [written, value] : job->work(place, data.At(place), now)) data.Set(written, value);
}

bool LocalServer::IsTooOften(const std::string& player, const DataRule& rule) {
    auto& writes = m_writes[player + " " + rule.path];
    if (const auto hour = clock::UtcTicks() / clock::TicksPerSecond / 3600; writes.hour != hour) writes = {hour};
    return ++writes.count > rule.perHour;
}

Answer<Value> LocalServer::Read(const std::string& player, const std::string& path) {
    if (!rules.MayRead(player, path)) return Answer<Value>::Failed("this is not to be read: " + path);
    DoTasks(path);
    return Answer<Value>::Done(data.At(path));
}

Answer<bool> LocalServer::Write(const std::string& player, const std::map<std::string, Value>& values,
                                const std::optional<Database::Known>& known) {
    for (auto& [path, value] : values) DoTasks(path);
    if (known && !rules.MayRead(player, known->path))
        return Answer<bool>::Failed("this is not to be read: " + known->path);
    if (known && data.At(known->path) != known->value) return Answer<bool>::Done(false);
    const auto verdict = rules.Judge(player, values, Now());
    if (!verdict.refusal.empty()) return Answer<bool>::Failed(verdict.refusal);
    for (auto* rule : verdict.rules)
        if (IsTooOften(player, *rule)) return Answer<bool>::Failed("too often");
    for (auto& [path, value] : values) data.Set(path, value);
    for (auto& [path, value] : verdict.more) data.Set(path, value);
    Save();
    return Answer<bool>::Done(true);
}

/// All five services of one player's device. Answers that arrive after its end do nothing.
struct LocalBackend::Client : Accounts,
                              Database,
                              FileStore,
                              RemoteConfig,
                              Analytics,
                              std::enable_shared_from_this<Client> {
    std::shared_ptr<LocalServer> server;
    fs::path memory;
    Line line;
    std::optional<User> user;
    std::map<std::string, Value> known;  // from its last transaction there: the first guess of the next one
    std::map<std::string, Value> fetched;
    std::vector<std::string> events;  // the latest ones

    void Note(std::string event) {
        constexpr std::size_t Kept = 500;
        if (events.size() >= Kept) events.erase(events.begin(), events.begin() + Kept / 2);
        events.push_back(std::move(event));
    }

    std::optional<User> Current() const override { return user; }
    std::string Id() const { return user ? user->id : ""; }

    Result Enter(const std::string& id) {
        user = server->users.at(id);
        if (!memory.empty()) StoreFile(memory, id);
        return {Answer<User>::Done(*user), {}};
    }

    Request<Result> AskAccount(std::function<Result()> work) {
        auto request = Request<Result>::Make();
        line.Send([request, work = std::move(work)](const Line::Way& way) {
            Result result{{way.state, {}, way.error}, {}};
            if (way.IsDone() && !Guarded("an account", [&] { result = work(); }))
                result = {Answer<User>::Failed("the service broke down"), {}};
            if (way.isAnswerLost) result = {Answer<User>::Failed("the connection broke"), {}};
            request.Deliver(result);
        });
        return request;
    }

    std::string NewUser() {
        const std::string id = "farmer" + std::to_string(server->nextUser++);
        server->users[id].id = id;
        server->Save();
        return id;
    }

    Request<Result> SignInAnonymously() override {
        return AskAccount([self = shared_from_this()] { return self->Enter(self->NewUser()); });
    }

    Request<Result> SignIn(const Credential& credential) override {
        return AskAccount([self = shared_from_this(), credential] {
            std::string& owner = self->server->owners[KeyOf(credential)];
            if (!self->server->users.contains(owner)) {
                owner = self->NewUser();
                self->server->users[owner].providers.push_back(credential.provider);
                self->server->Save();
            }
            return self->Enter(owner);
        });
    }

    Request<Result> Link(const Credential& credential) override {
        return AskAccount([self = shared_from_this(), credential]() -> Result {
            if (!self->user) return {Answer<User>::Failed("nobody is signed in"), {}};
            std::string& owner = self->server->owners[KeyOf(credential)];
            auto& providers = self->server->users[self->user->id].providers;
            const bool isFriend = owner.empty() && std::ranges::count(providers, credential.provider) != 0;
            if (isFriend || (!owner.empty() && owner != self->user->id))
                return {Answer<User>::Failed("the credential belongs to somebody else"), credential};
            if (owner.empty()) providers.push_back(credential.provider);
            owner = self->user->id;
            self->server->Save();
            return self->Enter(owner);
        });
    }

    void SignOut() override {
        user.reset();
        std::error_code ignored;
        if (!memory.empty()) fs::remove(memory, ignored);
    }

    Request<Answer<Value>> Read(const std::string& path) override {
        return line.Ask<Value>([self = shared_from_this(), path] {
            if (path == ".info/serverTimeOffset") return Answer<Value>::Done(self->server->clockOffset);
            return self->server->Read(self->Id(), path);
        });
    }

    Request<Answer<bool>> Update(const std::string& path, std::map<std::string, Value> values,
                                 std::optional<Known> known) override {
        std::map<std::string, Value> all;
        for (auto& [place, value] : values) all[path.empty() ? place : path + "/" + place] = std::move(value);
        return line.Ask<bool>([self = shared_from_this(), all = std::move(all), known = std::move(known)] {
            return self->server->Write(self->Id(), all, known);
        });
    }

    Request<Answer<Committed>> Change(const std::string& path, Handler handler) override {
        auto request = Request<Answer<Committed>>::Make();
        auto work = [self = shared_from_this(), path, handler = std::move(handler), request] {
            if (request.IsAbandoned()) return Answer<Committed>::Cancelled();
            const Value guess = self->known[path];
            std::optional<Value> next = handler(guess);
            const auto current = self->server->Read(self->Id(), path);
            if (!current.IsDone()) return Answer<Committed>::Failed(current.error);
            if (next && guess != current.value) next = handler(current.value);
            if (next && *next != current.value)
                if (const auto written = self->server->Write(self->Id(), {{path, *next}}); !written.IsDone())
                    return Answer<Committed>::Failed(written.error);
            self->known[path] = self->server->data.At(path);
            return Answer<Committed>::Done({next.has_value(), self->known[path]});
        };
        return line.Ask<Committed>(std::move(work), request);
    }

    /// Only files that lie in the server's folder, whatever the name says.
    std::optional<fs::path> FindFile(const std::string& remote) const {
        const std::string name = remote.substr(remote.rfind('/') + 1);
        std::error_code error;
        for (auto& file : fs::directory_iterator(server->files, error))
            if (file.path().filename() == name && file.is_regular_file()) return file.path();
        return std::nullopt;
    }

    Request<Answer<bool>> Download(const std::string& remote, const fs::path& target,
                                   std::function<void(const Progress&)> progress) override {
        auto request = Request<Answer<bool>>::Make();
        auto tell = [request, progress = std::move(progress)](std::size_t bytes, std::size_t total) {
            request.Report(float(bytes) / float(std::max<std::size_t>(total, 1)));
            if (progress && !request.IsAbandoned()) progress({std::int64_t(bytes), std::int64_t(total)});
        };
        // With a slow line the game sees it half done for a while.
        if (auto file = FindFile(remote)) world::Post([tell, size = fs::file_size(*file)] { tell(size / 2, size); });
        auto work = [self = shared_from_this(), remote, target, tell] {
            auto file = self->FindFile(remote);
            if (!file) return Answer<bool>::Failed("there is no such file");
            const std::string bytes = ReadFile(*file);
            if (!StoreFile(target, bytes)) return Answer<bool>::Failed("the file can't be written");
            tell(bytes.size(), bytes.size());
            return Answer<bool>::Done(true);
        };
        return line.Ask<bool>(std::move(work), request);
    }

    Request<Answer<bool>> Fetch() override {
        return line.Ask<bool>([self = shared_from_this()] {
            self->fetched = self->server->config;
            return Answer<bool>::Done(true);
        });
    }

    const Value& Get(const std::string& key) const override {
        static const Value none;
        auto found = fetched.find(key);
        return found == fetched.end() ? none : found->second;
    }

    void Log(const std::string& event, const std::vector<Parameter>& parameters) override {
        std::ostringstream text;
        text << event;
        for (auto& [name, value] : parameters)
            std::visit([&, &name = name](auto& plain) { text << " " << name << "=" << plain; }, value);
        Note(text.str());
    }

    void SetUserProperty(const std::string& name, const std::string& value) override {
        Note("user " + name + "=" + value);
    }
};

LocalBackend::LocalBackend(std::shared_ptr<LocalServer> server, fs::path memory)
    : m_client(std::make_shared<Client>()) {
    m_client->server = std::move(server);
    m_client->memory = std::move(memory);
    if (m_client->memory.empty()) return;
    auto& users = m_client->server->users;
    if (auto known = users.find(LoadFile(m_client->memory)); known != users.end()) m_client->user = known->second;
}

/// Questions on their way hold the client, and so their line.
LocalBackend::~LocalBackend() { m_client->line = {}; }

Request<Answer<bool>> LocalBackend::Start() {
    return m_client->line.Ask<bool>([] { return Answer<bool>::Done(true); });
}

Accounts& LocalBackend::GetAccounts() { return *m_client; }
Database& LocalBackend::GetDatabase() { return *m_client; }
FileStore& LocalBackend::GetFiles() { return *m_client; }
RemoteConfig& LocalBackend::GetConfig() { return *m_client; }
Analytics& LocalBackend::GetAnalytics() { return *m_client; }
Line& LocalBackend::GetLine() { return m_client->line; }
std::vector<std::string> LocalBackend::LoggedEvents() const { return m_client->events; }

}  // namespace engine

#include "server/api.h"

#include <algorithm>
#include <array>

#include "engine/base/log.h"
#include "engine/data/sha256.h"
#include "server/files.h"
#include "server/providers.h"

namespace tundrel::server {

using engine::DataRules;
using engine::Value;

namespace {

struct Turned : std::runtime_error {
    Turned(int status, const std::string& why) : std::runtime_error(why), status(status) {}
    int status;
};

/// Somebody else has changed a value that the player went by.
struct IsWrong {
    Value value;
};

Value ToValue(const Account& account) {
    Value value;
    value.Set("id", account.id);
    for (auto& provider : account.providers)
        value.Set("providers/" + std::to_string(value["providers"].GetChildren().size()), provider);
    return value;
}

}  // namespace

/// One question and all that it takes to answer it.
struct Api::Work {
    const Api& api;
    Sql& sql;
    const Question& question;
    const Value asked;
    Accounts accounts{sql};
    Tree tree{sql};

    std::string Player() {
        if (auto player = accounts.Find(question.secret)) return *player;
        throw Turned(401, "nobody is signed in");
    }

    void Limit(const std::string& who, const std::string& what, int perHour) {
        const auto count = sql.Alone([&] { return accounts.Count(who, what); });
        if (count > perHour) throw Turned(429, "too often");
    }

    std::int64_t Now() {  // ms
        return std::stoll(sql.Ask("SELECT floor(extract(epoch FROM now()) * 1000)::bigint::text")[0][0]);
    }

    /// The server's own work at a place. Most times there is none, which one look tells.
    void DoTasks(const std::string& path) {
        constexpr std::int64_t TicksTo1970 = 621'355'968'000'000'000, TicksPerMs = 10'000;
        for (const auto& [job, place] : api.m_rules.FindTasks(path)) {
            const auto find = [&, &job = job, &place = place] {
                const engine::DataJob::Now now{TicksTo1970 + Now() * TicksPerMs,
                                               [&](const std::string& other) { return tree.Read(other); }};
                return job->work(place, tree.Read(place), now);
            };
            if (find().empty()) continue;
            sql.Alone([&] {
                for (auto& [written, value] : find()) tree.Write(written, value);
                return true;
            });
        }
    }

    Value Read() {
        const std::string player = Player(), path = asked["path"].Text();
        if (!api.m_rules.MayRead(player, path)) throw Refused("this is not to be read: " + path);
        DoTasks(path);
        Value answer;
        answer.Set("value", tree.Read(path));
        return answer;
    }

    Value Write() {
        const std::string player = Player();
        if (question.run.empty() || question.number < 1) throw Turned(400, "which write is this?");
        for (auto& [place, one] : asked["values"].GetChildren()) DoTasks(one["path"].Text());
        try {
            sql.Alone([&] {
                if (!accounts.IsNew(question.secret, question.run, question.number)) return false;
                Compare(player);
                CheckRecords(player);
                for (auto& [place, one] : asked["values"].GetChildren()) tree.Write(one["path"].Text(), one["value"]);
                return true;
            });
            return {};
        } catch (const IsWrong& wrong) {
            Value answer;
            answer.Set("isWrong", true);
            answer.Set("value", wrong.value);
            return answer;
        }
    }

    void Compare(const std::string& player) {
        const Value& known = asked["known"];
        if (!known) return;
        const std::string path = known["path"].Text();
        if (!api.m_rules.MayRead(player, path)) throw Refused("this is not to be read: " + path);
        if (Value current = tree.Read(path); current != known["value"]) throw IsWrong{std::move(current)};
    }

    /// Rules speak of whole records, players may write a part of one.
    void CheckRecords(const std::string& player) {
        if (api.m_rules.All().empty()) return;
        struct Record {
            const engine::DataRule* rule;
            Value now, next;
        };
        std::map<std::string, Record> records;
        for (auto& [place, one] : asked["values"].GetChildren()) {
            const std::string path = one["path"].Text();
            const auto found = api.m_rules.FindRecord(player, path);
            if (!found) throw Refused("this is not to be written: " + path);
            auto at = records.find(found->path);
            if (at == records.end()) {
                // A whole save is not worth reading only to be replaced.
                const bool isReplaced = found->below.empty() && found->rule->writes == engine::DataRule::How::Freely;
                const Value now = isReplaced ? Value() : tree.Read(found->path);
                at = records.emplace(found->path, Record{found->rule, now, now}).first;
            }
            at->second.next.Set(found->below, one["value"]);
        }
        for (auto& [path, record] : records) {
            const std::string refusal = DataRules::Refuse(*record.rule, record.now, record.next);
            if (!refusal.empty()) throw Refused(refusal);
            if (accounts.Count(player, record.rule->path) > record.rule->perHour) throw Turned(429, "too often");
        }
    }

    Identity WhoVouches() {
        const auto identity =
            Providers(sql).Check(asked["provider"].Text(), asked["token"].Text(), asked["nonce"].Text());
        if (!identity) throw Refused("this token proves nothing");
        return *identity;
    }

    Value Enter() {
        constexpr std::size_t Shortest = 32;
        if (question.secret.size() < Shortest) throw Refused("a secret is longer");
        Limit("at " + engine::Sha256(question.sender), "enter", api.m_limits.enterPerHour);
        return ToValue(asked["provider"] ? accounts.Enter(question.secret, WhoVouches())
                                         : accounts.EnterAsNobody(question.secret));
    }

    Value Link() {
        const std::string player = Player();
        const auto account = accounts.Link(player, WhoVouches());
        if (!account) throw Turned(409, "this belongs to another account");
        return ToValue(*account);
    }

    Value Leave() {
        accounts.Leave(question.secret);
        return {};
    }

    /// For the balancer, which sends nobody to a server without a database.
    Value Health() {
        sql.Ask("SELECT 1");
        return {};
    }

    Value Time() {
        Value answer;
        answer.Set("ms", Now());
        return answer;
    }

    Value Settings() {
        Value answer;
        for (auto& row : sql.Ask("SELECT name, value FROM settings")) answer.Set(row[0], *Value::FromJson(row[1]));
        return answer;
    }

    Value File() {
        const auto file = Files(sql).Find(asked["name"].Text());
        if (!file) throw Turned(404, "there is no such file");
        Value answer;
        answer.Set("size", file->size);
        answer.Set("sum", file->sum);
        answer.Set("parts", file->parts);
        return answer;
    }

    Value Events() {
        constexpr std::size_t Most = 100, Longest = 8192;
        const std::string player = Player();
        Limit(player, "events", api.m_limits.eventsPerHour);
        const auto& events = asked["events"].GetChildren();
        if (events.size() > Most) throw Refused("too many events");
        for (auto& [place, event] : events) {
            const std::string parameters = event["parameters"].ToJson();
            if (parameters.size() <= Longest)
                sql.Ask(
                    "INSERT INTO events (account, run, number, name, parameters) VALUES ($1, $2, $3::bigint, $4, $5)"
                    " ON CONFLICT DO NOTHING",
                    {player, question.run, event["number"].Text(), event["name"].Text(), parameters});
        }
        return {};
    }
};

bool Api::Writes(std::string_view question) {
    constexpr std::array Those{"write", "enter", "link", "leave", "events"};
    return std::ranges::find(Those, question) != Those.end();
}

Reply Api::Answer(Sql& sql, const Question& question) const {
    static const std::map<std::string, Value (Work::*)()> duties = {
        {"read", &Work::Read},     {"write", &Work::Write},   {"enter", &Work::Enter},       {"link", &Work::Link},
        {"leave", &Work::Leave},   {"time", &Work::Time},     {"settings", &Work::Settings}, {"file", &Work::File},
        {"events", &Work::Events}, {"health", &Work::Health},
    };
    try {
        const auto asked = Value::FromJson(question.body.empty() ? "{}" : question.body);
        if (!asked) throw Turned(400, "this is no record");
        if (question.name == "part") {
            auto bytes = Files(sql).ReadPart((*asked)["name"].Text(), (*asked)["part"].Whole());
            return bytes ? Reply{200, std::move(*bytes)} : Reply{404, "there is no such part"};
        }
        const auto duty = duties.find(question.name);
        if (duty == duties.end()) throw Turned(404, "there is no such question");
        Work work{*this, sql, question, *asked};
        const Value answer = (work.*duty->second)();
        return {200, answer ? answer.ToJson() : "{}"};
    } catch (const Turned& turned) {
        return {turned.status, turned.what()};
    } catch (const Refused& refused) {
        return {403, refused.what()};
    } catch (const Unavailable& error) {
        engine::log::Warning(std::string("the database: ") + error.what());
        return {503, "later"};
    } catch (const std::exception& error) {
        engine::log::Error("/" + question.name + ": " + error.what());
        return {500, "this went wrong"};
    }
}

}  // namespace tundrel::server

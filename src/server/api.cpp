/*
 * Turns a named question from a game into one Reply. Answer finds its Duty in a table, checks
 * size, run and login, parses the body, and has a Work made for this question do the rest. The
 * parts of Work share one Sql, and the data rules decide what a player may read or write. Refusals
 * are thrown from any depth up to Guard, which turns them into a status. IsWrong is different:
 * Write catches it and answers with status 200 and the current value.
 */
#include "server/api.h"

#include <algorithm>
#include <functional>

#include "engine/base/log.h"
#include "engine/data/sha256.h"
#include "engine/services/backend.h"
#include "server/files.h"
#include "server/providers.h"
#include "server/standings.h"
#include "server/streets.h"

namespace tundrel::server {

using engine::DataRules;
using engine::Value;

namespace {

// Guard sends both parts to the player: the status, and the text as the body.
struct Turned : std::runtime_error {
    Turned(int status, const std::string& why) : std::runtime_error(why), status(status) {}
    int status;
};

/// Somebody else has changed a value that the player went by.
struct IsWrong {
    // What is there now. The struct is no std::exception, so Guard would not catch it: Compare and
    // Judge have to be called inside the try of Write.
    Value value;
};

Value ToValue(const Account& account) {
    Value value;
    value.Set("id", account.id);
    // The number of children so far is the next key: providers/0, then providers/1.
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
    const std::string player;  // empty where anybody may ask
    const std::int64_t now;    // in ms since 1970; 0 where it doesn't matter
    const Value asked;
    Accounts accounts{sql};
    Tree tree{sql};
    // Members are built in the order in which they stand, so tree has to come before standings,
    // which takes it.
    Standings standings{sql, tree};
    Streets streets{sql};

    // Counts first and compares after, so the limit itself still passes: with 600, the 601st in an
    // hour is turned away.
    void Limit(const std::string& who, const std::string& what, int perHour) {
        if (accounts.Count(who, {what})[what] > perHour) throw Turned(429, "too often");
    }

    /// Each minute of the hour has a tally of its own. Once a flood has used it up, the first few of each
    /// second are let in all the same.
    void LimitNewcomers() {
        const std::string who = "at " + engine::Sha256(question.sender);
        // At 125 seconds into the hour the tally is "enter 2", and once that is over its limit,
        // "enter 2:5" counts for that second. The names come back each hour, but Count starts them
        // afresh then.
        const auto second = Clock() / 1000 % 3600;
        const std::string minute = "enter " + std::to_string(second / 60);
        if (accounts.Count(who, {minute})[minute] > api.m_limits.newPerMinute)
            Limit(who, minute + ":" + std::to_string(second % 60), api.m_limits.newPerSecond);
    }

    // Asks the database rather than using now, which is 0 for questions that need no login.
    std::int64_t Clock() {
        return std::stoll(sql.Ask("SELECT floor(extract(epoch FROM now()) * 1000)::bigint::text")[0][0]);
    }

    // The rules count time in ticks: a now of 1000 ms gives TicksTo1970 plus 10'000'000. The
    // lookup refers to this Work, so the result must not outlive it.
    engine::DataNow Now() {
        constexpr std::int64_t TicksTo1970 = 621'355'968'000'000'000, TicksPerMs = 10'000;
        return {TicksTo1970 + now * TicksPerMs, [&](const std::string& path) { return Find(path); }};
    }

    /// As this player sees it.
    Value Find(const std::string& path) {
        if (Streets::Has(path)) return streets.Read(player, path);
        return Standings::Has(path) ? standings.Read(path) : tree.Read(path);
    }
    // Chooses by the same tests in the same order as Find, so that a value is read back from where
    // it was written.
    void Store(const std::string& path, const Value& value) {
        if (Streets::Has(path)) return streets.Write(player, path, value);
        Standings::Has(path) ? standings.Write(path, value) : tree.Write(path, value);
    }

    /// The server's own work at a place. Most times there is none, which one look tells.
    void DoTasks(const std::string& path) {
        for (const auto& [job, place] : api.m_rules.FindTasks(path)) {
            const auto find = [&, &job = job, &place = place] { return job->work(place, Find(place), Now()); };
            // This look takes no hold, which keeps the usual case cheap.
            if (find().empty()) continue;
            sql.Holding(place, [&] {
                // The job is worked out anew inside the hold. If another request has done it
                // meanwhile, it comes back empty and nothing is stored twice.
                for (auto& [written, value] : find()) Store(written, value);
                return true;
            });
        }
    }

    Value Read() {
        const std::string path = asked["path"].Text();
        // Asked before the tasks, so that a refused reader sets no work going. The tasks come
        // before Find, so that the answer shows what they did.
        if (!api.m_rules.MayRead(player, path)) throw Refused("this is not to be read: " + path);
        DoTasks(path);
        Value answer;
        answer.Set("value", Find(path));
        return answer;
    }

    Value Write() {
        constexpr std::size_t Most = 100;  // of values, each as large as the rules allow
        // Without a run and a number, a repeated write could not be told from a new one. Numbers
        // start at 1, as 0 is the default of Question.
        if (question.run.empty() || question.number < 1) throw Turned(400, "which write is this?");
        if (asked["values"].GetChildren().size() > Most) throw Refused("too much at once");
        engine::DataChanges values;
        for (auto& [place, one] : asked["values"].GetChildren()) values[one["path"].Text()] = one["value"];
        // Done before the player's own hold, because DoTasks takes holds of its own.
        for (auto& [path, value] : values) DoTasks(path);
        const auto joined = api.m_rules.FindJoined(player, values);
        try {
            const bool isLate = sql.Holding(player, [&] {
                // A repeat stores nothing and gets the same empty answer as the first. If it joins
                // something it still counts as late, since the first commit may not have waited
                // for the disk.
                if (!accounts.IsNew(question.secret, question.run, question.number)) return joined.has_value();
                auto verdict = Judge(values, joined);
                CountWrites(verdict.rules);
                const bool isShared = joined && !verdict.more.empty();
                if (isShared) {
                    // The first judgement was made without this hold, so that a refused write
                    // doesn't keep others waiting. Somebody may have joined since, so the verdict
                    // is made again under it, and that is the one that gets stored.
                    sql.Hold(*joined);
                    // The commit then returns before its log is on disk, which keeps the shared
                    // hold short. Note commits afterwards in the ordinary way, and that flushes
                    // the log up to its own record, this write included, before the player has his
                    // answer.
                    sql.Tell("SET LOCAL synchronous_commit = off");
                    verdict = Judge(values, joined);
                }
                // The player's own values go first, then those that the rules add.
                for (const auto* changes : std::initializer_list<const engine::DataChanges*>{&values, &verdict.more})
                    for (auto& [path, value] : *changes) Store(path, value);
                return isShared;
            });
            // While he waits for the disk, others are let in.
            if (isLate) accounts.Note(question.secret);
            return {};
        } catch (const IsWrong& wrong) {
            Value answer;
            answer.Set("isWrong", true);
            answer.Set("value", wrong.value);
            return answer;
        }
    }

    /// Who asks to be let in may be wrong about how many there are, as long as there is room.
    engine::DataRules::Verdict Judge(const engine::DataChanges& values, const std::optional<std::string>& joined) {
        // When the known value is the joined place itself, a stale one doesn't matter yet. If the
        // player knows of 7, there are 8 and the rules still agree, he is let in.
        if (!joined || asked["known"]["path"].Text() != *joined) Compare();
        auto verdict = api.m_rules.Judge(player, values, Now());
        if (verdict.refusal.empty()) return verdict;
        // After a refusal the known value is compared after all. If it was stale, the player gets
        // the current one and can try again; otherwise the refusal stands.
        Compare();
        throw Refused(verdict.refusal);
    }

    // Tallies go by the path of the rule, so all values under one rule share its limit, and a rule
    // that is listed twice counts twice.
    void CountWrites(const std::vector<const engine::DataRule*>& rules) {
        std::vector<std::string> places;
        for (auto* rule : rules) places.push_back(rule->path);
        if (places.empty()) return;
        auto counts = accounts.Count(player, places);
        for (auto* rule : rules)
            if (counts[rule->path] > rule->perHour) throw Turned(429, "too often");
    }

    void Compare() {
        const Value& known = asked["known"];
        // A write that names no known value is not compared with anything.
        if (!known) return;
        const std::string path = known["path"].Text();
        // IsWrong carries the current value to the player, so he must be allowed to read it.
        if (!api.m_rules.MayRead(player, path)) throw Refused("this is not to be read: " + path);
        if (Value current = Find(path); current != known["value"]) throw IsWrong{std::move(current)};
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
        const bool isKnown = accounts.Find(question.secret).has_value();
        // Who says that he was here before gets 401 for an unknown secret, rather than a new,
        // empty account.
        if (asked["again"].Flag() && !isKnown) throw Turned(401, "nobody was here with this");
        // A known device that signs in again without a provider doesn't count as a newcomer.
        if (!isKnown || asked["provider"]) LimitNewcomers();
        return ToValue(asked["provider"] ? accounts.Enter(question.secret, WhoVouches())
                                         : accounts.EnterAsNobody(question.secret));
    }

    Value Link() {
        const auto account = accounts.Link(player, WhoVouches());
        // Link gives none if the identity has another account, or this account another identity
        // from that provider.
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
        answer.Set("ms", Clock());
        return answer;
    }

    Value Settings() {
        Value answer;
        for (auto& row : sql.Ask("SELECT name, value FROM settings")) answer.Set(row[0], ReadRow(row[0], row[1]));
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

    /// What is no event is passed over: the game would only tell it again.
    Value Events() {
        constexpr std::size_t Most = 100, LongestName = 64, Longest = 2048;
        const auto& events = asked["events"].GetChildren();
        if (events.size() > Most) throw Refused("too many events");
        Value heard;
        for (auto& [place, event] : events) {
            const std::string name = event["name"].Text(), parameters = event["parameters"].ToJson();
            // Checked one by one, so that a bad event doesn't cost the good ones beside it.
            if (name.size() > LongestName || !engine::Database::IsName(name) || parameters.size() > Longest) continue;
            Value row;
            row.Set("number", event["number"].Whole());
            row.Set("name", name);
            row.Set("parameters", parameters);
            heard.Set(place, row);
        }
        // With nothing left this is an empty record, from which json_each makes no rows.
        const std::string all = heard ? heard.ToJson() : "{}";
        return sql.Holding(player, [&] {
            // Counts questions, not events: one with 100 events adds 1.
            Limit(player, "events", api.m_limits.eventsPerHour);
            sql.Tell(
                "INSERT INTO events (account, run, number, name, parameters) SELECT $1, $2, number, name, parameters"
                " FROM json_each($3::json), json_to_record(value) AS event (number bigint, name text, parameters text)"
                " ON CONFLICT DO NOTHING",
                {player, question.run, all});
            return Value();
        });
    }

    /// Its answer is the bytes themselves.
    Reply Part() {
        // Returns a Reply and not a Value, since bytes are no record. That is why its entry in the
        // table has no work and Answer calls it directly.
        auto bytes = Files(sql).ReadPart(asked["name"].Text(), asked["part"].Whole());
        return bytes ? Reply{200, std::move(*bytes)} : Reply{404, "there is no such part"};
    }
};

struct Api::Duty {
    std::string_view name;
    std::function<Value(Work&)> work;
    // For players, Answer looks up the login first and fills in player and now; for the others
    // they stay empty and 0.
    bool isForPlayers, writes;
    std::size_t largest = 16 << 10;  // bytes
};

const Api::Duty* Api::FindDuty(std::string_view question) {
    constexpr std::size_t Save = 8 << 20;  // the largest one, with a mark before each quote
    // Static, as callers keep pointers into it. Entries without a size of their own take the
    // default of 16 << 10, which is 16384 bytes.
    static const Duty duties[] = {
        {"read", &Work::Read, true, false},
        {"write", &Work::Write, true, true, Save},
        {"enter", &Work::Enter, false, true},
        {"link", &Work::Link, true, true},
        {"leave", &Work::Leave, false, true},
        {"time", &Work::Time, false, false},
        {"settings", &Work::Settings, false, false},
        {"file", &Work::File, false, false},
        {"part", {}, false, false},
        {"events", &Work::Events, true, true, 256 << 10},
        {"health", &Work::Health, false, false},
    };
    const auto duty = std::ranges::find(duties, question, &Duty::name);
    return duty == std::end(duties) ? nullptr : duty;
}

bool Api::Writes(std::string_view question) {
    const auto* duty = FindDuty(question);
    return duty && duty->writes;
}

std::size_t Api::LargestBody(std::string_view question) {
    const auto* duty = FindDuty(question);
    // An unknown question gets the default size, so that its body can still come in and Answer can
    // say 404.
    return duty ? duty->largest : Duty().largest;
}

/// Whatever goes wrong has an answer.
Reply Api::Guard(const Question& question, const std::function<Reply()>& answer) {
    // The order of the handlers matters: Turned is itself a std::exception and would end as a 500
    // if the general one stood first. The text of the last two is logged, while the player gets a
    // few general words.
    try {
        return answer();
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

std::optional<Reply> Api::Refuse(Sql& sql, const Question& question) const {
    const Reply reply = Guard(question, [&] {
        const bool isKnown = Accounts(sql).Find(question.secret).has_value();
        // An ordinary Reply has status 200 and stands for "let it come", which becomes none below.
        // Guard can also make this a 503 if the database is away.
        return isKnown ? Reply() : Reply{401, "nobody is signed in"};
    });
    return reply.status == 200 ? std::nullopt : std::optional(reply);
}

Reply Api::Answer(Sql& sql, const Question& question) const {
    constexpr std::size_t LongestRun = 64, MostValues = 20'000;
    return Guard(question, [&] {
        const auto* duty = FindDuty(question.name);
        if (!duty) throw Turned(404, "there is no such question");
        if (question.body.size() > duty->largest) throw Turned(413, "this is too much");
        if (question.run.size() > LongestRun) throw Turned(400, "this run has no name");
        Accounts::Caller caller{};
        if (duty->isForPlayers) {
            if (auto known = Accounts(sql).Find(question.secret)) caller = std::move(*known);
            // Both a missing login and an empty account end here, so the work of a player's duty
            // has a name to go by.
            if (caller.account.empty()) throw Turned(401, "nobody is signed in");
        }
        // An empty body counts as an empty record, which suits questions without parameters.
        // Parsing gets a limit on the number of values as well, since a small body can hold very
        // many.
        auto asked = Value::FromJson(question.body.empty() ? "{}" : question.body, MostValues);
        if (!asked) throw Turned(400, "this is no record");
        Work work{*this, sql, question, std::move(caller.account), caller.now, std::move(*asked)};
        if (!duty->work) return work.Part();
        const Value answer = duty->work(work);
        // An empty Value is sent as an empty record, so the game gets JSON in either case.
        return Reply{200, answer ? answer.ToJson() : "{}"};
    });
}

}  // namespace tundrel::server

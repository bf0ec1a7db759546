/*
 * Judges reads and writes against a table of rules whose patterns name records in the database.
 * NamesOf splits and checks a path, Match compares it name by name, and FindRecord cuts it into
 * the record and the place below. Judge gathers the changes by record, builds each record as it
 * would stand and asks Refuse and the rule's own judge; one refusal fails the whole set. With no
 * rules at all, MayRead and Judge let everything through.
 */
#include "engine/services/data_rules.h"

#include <algorithm>
#include <span>

#include "engine/base/strings.h"
#include "engine/services/backend.h"

namespace engine {
namespace {

using Names = std::vector<std::string_view>;

/// None for a path that nobody may ask for, such as one with a hostile name.
std::optional<Names> NamesOf(std::string_view path) {
    if (path.size() > DataRules::LongestPath) return std::nullopt;
    const Names names = SplitWords(path, '/');
    const bool areNames = std::ranges::all_of(names, [](auto name) { return Database::IsName(std::string(name)); });
    // The names are views into path, so they must not outlive it. An empty list is refused, which
    // keeps the root of the database out of reach.
    return names.empty() || !areNames ? std::nullopt : std::optional(names);
}

bool Fits(std::string_view pattern, std::string_view name, const std::string& player) {
    if (pattern == "*") return true;
    if (pattern == "$me") return name == player;
    if (pattern == "#") {
        const auto number = ToNumber<std::int32_t>(name);
        // Writing the number back must give the same name, so "7" passes but "07" does not, and
        // one number has only one name.
        return number && *number > 0 && std::to_string(*number) == name;
    }
    const auto names = Split(pattern, '|');
    return std::ranges::find(names, name) != names.end();
}

std::string Join(std::span<const std::string_view> names) {
    std::string path;
    for (auto name : names) path += (path.empty() ? "" : "/") + std::string(name);
    return path;
}

/// How many of the names the pattern stands for; 0 where they differ.
std::size_t Match(std::string_view pattern, const Names& names, const std::string& player) {
    const auto parts = SplitWords(pattern, '/');
    if (parts.size() > names.size()) return 0;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (!Fits(parts[i], names[i], player)) return 0;
    return parts.size();
}

std::string ForAll(std::string path) {
    if (const auto place = path.find("$me"); place != path.npos) path.replace(place, 3, "*");
    return path;
}

bool IsTime(const std::string& text) {
    constexpr std::string_view Form = "0000-00-00 00:00:00";
    return std::ranges::equal(text, Form, [](char letter, char form) {
        return form == '0' ? letter >= '0' && letter <= '9' : letter == form;
    });
}

bool Fits(const DataField& field, const Value& now, const Value& next) {
    const auto isUpTo = [&](std::int64_t number) { return number >= 0 && number <= field.most; };
    // Whatever does not come back equal from Whole is no whole number; a real -1 does, but isUpTo
    // refuses it.
    const bool isWhole = next == Value(next.Whole(-1));
    switch (field.kind) {
        case DataField::Kind::Text:
            return next.IsText() && next.Text().size() <= std::size_t(field.most);
        case DataField::Kind::Digits:
            return next.IsText() && isUpTo(ToNumber<std::int64_t>(next.Text()).value_or(-1));
        case DataField::Kind::Time:
            return next.IsText() && IsTime(next.Text());
        case DataField::Kind::Whole:
            return isWhole && isUpTo(next.Whole());
        case DataField::Kind::Count:
            // A count only grows: from 5 with a step of 3, just 6, 7 and 8 pass, if most allows
            // them.
            return isWhole && isUpTo(next.Whole()) && next.Whole() > now.Whole() &&
                   next.Whole() <= now.Whole() + field.step;
    }
    return false;
}

/// Why a whole record may not turn from one into the other; nothing if it may.
std::string Refuse(const DataRule& rule, const Value& now, const Value& next) {
    using How = DataRule::How;
    // Comes first, so that writing the same again passes even where a record is written once.
    if (next == now) return {};
    if (!next) return rule.writes == How::Freely || rule.writes == How::Removing ? "" : "this stays";
    if (rule.writes == How::Removing) return "only operators write this";
    if (rule.writes == How::Adding && now) return "this is written once";
    std::size_t known = 0;
    for (const DataField& field : rule.fields) {
        const Value& value = field.name.empty() ? next : next[field.name];
        const Value& before = field.name.empty() ? now : now[field.name];
        if (!value) continue;
        ++known;
        // An unchanged field is not checked again: a Count that stays at 5 would fail its own test
        // while another field changes.
        if (value != before && !Fits(field, before, value)) return "this is no " + rule.path + "/" + field.name;
    }
    const bool isOneValue = rule.fields.size() == 1 && rule.fields[0].name.empty();
    const std::size_t values = isOneValue ? 1 : next.GetChildren().size();
    // A child that no field names makes values larger than known: two known fields and a stranger
    // give 2 against 3. A record without any known field is refused too.
    return known == values && known > 0 ? "" : "this has more than " + rule.path;
}

}  // namespace

/// What a place belongs to.
struct DataRules::Record {
    const DataRule* rule;
    std::string path;
    std::string below;  // the place, seen from the record; empty: the record itself
};

bool DataRules::MayRead(const std::string& player, std::string_view path) const {
    if (m_rules.empty()) return true;
    const auto names = NamesOf(path);
    if (player.empty() || !names) return false;
    return std::ranges::any_of(m_rules, [&](const DataRule& rule) {
        if (rule.reads == DataRule::Who::Nobody) return false;
        // For Players the $me of the pattern becomes *, so "saves/$me" lets one player read the
        // save of another.
        const bool isForAll = rule.reads == DataRule::Who::Players;
        return Match(isForAll ? ForAll(rule.path) : rule.path, *names, player) > 0;
    });
}

std::optional<DataRules::Record> DataRules::FindRecord(const std::string& player, std::string_view path) const {
    const auto names = NamesOf(path);
    if (player.empty() || !names) return std::nullopt;
    // The first match wins, so the order of the rules counts. For player ann a rule "saves/$me"
    // cuts "saves/ann/coins" into "saves/ann" and "coins".
    for (const DataRule& rule : m_rules)
        if (rule.writes != DataRule::How::Never)
            if (const auto length = Match(rule.path, *names, player)) {
                const std::span all(*names);
                return Record{&rule, Join(all.first(length)), Join(all.subspan(length))};
            }
    return std::nullopt;
}

/// Rules speak of whole records, players may write a part of one.
DataRules::Verdict DataRules::Judge(const std::string& player, const DataChanges& values, const DataNow& now) const {
    Verdict verdict;
    if (m_rules.empty()) return verdict;
    std::map<std::string, std::pair<const DataRule*, DataWrite>> records;
    for (auto& [path, value] : values) {
        const auto found = FindRecord(player, path);
        if (!found) return {"this is not to be written: " + path};
        auto at = records.find(found->path);
        if (at == records.end()) {
            // A whole save is not worth reading only to be replaced.
            const bool isReplaced =
                found->below.empty() && found->rule->writes == DataRule::How::Freely && !found->rule->judge;
            // Both states of the record start equal; its changes then gather in next, so fields
            // not written keep their values and the record is read only once.
            const Value there = isReplaced ? Value() : now.read(found->path);
            at = records.emplace(found->path, std::pair(found->rule, DataWrite{player, found->path, there, there}))
                     .first;
        }
        at->second.second.next.Set(found->below, value);
    }
    int judged = 0;
    for (auto& [path, record] : records) {
        const auto& [rule, write] = record;
        if (std::string refusal = Refuse(*rule, write.now, write.next); !refusal.empty()) return {refusal};
        // A second record with a judge of its own fails the set before that judge runs, so
        // verdict.more is filled by one judge at most.
        if (rule->judge && ++judged > 1) return {"one thing at a time"};
        if (rule->judge)
            if (std::string refusal = rule->judge(write, now, verdict.more); !refusal.empty()) return {refusal};
        verdict.rules.push_back(rule);
    }
    return verdict;
}

std::optional<std::string> DataRules::FindJoined(const std::string& player, const DataChanges& values) const {
    for (auto& [path, value] : values)
        if (const auto found = FindRecord(player, path); found && found->rule->writes == DataRule::How::Joining)
            return found->path;
    return std::nullopt;
}

std::vector<DataRules::Task> DataRules::FindTasks(std::string_view path) const {
    std::vector<Task> tasks;
    const auto names = NamesOf(path);
    if (!names) return tasks;
    // All matching jobs count, not just the first as with rules. The player is empty here and no
    // valid name is, so $me matches nothing.
    for (const DataJob& job : m_jobs)
        if (const auto length = Match(job.path, *names, {}))
            tasks.push_back({&job, Join(std::span(*names).first(length))});
    return tasks;
}

}  // namespace engine

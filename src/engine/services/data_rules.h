#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/services/value.h"

/// What a far side goes by, as data: who may read and write which place, in which shape and how often, and the work
/// that it does by itself. Each far side asks the same rules, however it keeps the values.
namespace engine {

/// One value of a record.
struct DataField {
    enum class Kind {
        Text,    ///< at most `most` bytes
        Digits,  ///< a whole number from 0 to `most`, written as text
        Time,    ///< "yyyy-MM-dd HH:mm:ss"
        Whole,   ///< 0 to `most`
        Count    ///< grows with each write, by `step` at most, and never beyond `most`
    };
    std::string name;  ///< empty: the record is this one value
    Kind kind = Kind::Text;
    std::int64_t most = 0;
    std::int64_t step = 1;
};

struct DataRule {
    enum class Who { Nobody, Owner, Players };
    enum class How {
        Never,
        Freely,    ///< also to remove it
        Keeping,   ///< never to remove it
        Adding,    ///< where there is nothing yet
        Removing,  ///< what operators have put there
    };

    /// Names joined by "/". "A|B" is one of these, "#" a whole number from 1, "*" any name, and "$me" the id of the
    /// player who asks: only he writes there, and unless all players may read, only he reads.
    std::string path;
    Who reads = Who::Nobody;  ///< the place and all below it
    How writes = How::Never;  ///< the record that begins there, whole or some of its values
    std::vector<DataField> fields = {};
    int perHour = 0;  ///< so often may one player write records of this rule
};

/// Work of the far side itself, done before it answers any question about a place, in one step with the answer.
struct DataJob {
    struct Now {
        std::int64_t utcTicks;
        std::function<Value(const std::string& path)> read;  ///< other places
    };
    std::string path;  ///< as in a rule
    /// What to write, by full paths; nothing at most times. `path` is the place that was asked for.
    std::function<std::map<std::string, Value>(const std::string& path, const Value& value, const Now& now)> work;
};

/// Without any rule all is allowed.
class DataRules {
public:
    static constexpr std::size_t LongestName = 128, LongestPath = 512;

    DataRules() = default;
    DataRules(std::vector<DataRule> rules, std::vector<DataJob> jobs)
        : m_rules(std::move(rules)), m_jobs(std::move(jobs)) {}

    /// `player` is empty for somebody who is not signed in: he may do nothing.
    bool MayRead(const std::string& player, std::string_view path) const;

    /// The record that a place belongs to. None where the player writes nothing, whatever it is.
    struct Record {
        const DataRule* rule;
        std::string path;
        std::string below;  ///< the place, seen from the record; empty: the record itself
    };
    std::optional<Record> FindRecord(const std::string& player, std::string_view path) const;
    /// Why the whole record may not turn from `now` into `next`; nothing if it may.
    static std::string Refuse(const DataRule& rule, const Value& now, const Value& next);

    /// The work to do before a question about this path.
    struct Task {
        const DataJob* job;
        std::string path;  ///< where the job's own place lies
    };
    std::vector<Task> FindTasks(std::string_view path) const;

    const std::vector<DataRule>& All() const { return m_rules; }

private:
    std::vector<DataRule> m_rules;
    std::vector<DataJob> m_jobs;
};

}  // namespace engine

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

/// A moment on the far side.
struct DataNow {
    std::int64_t utcTicks;
    std::function<Value(const std::string& path)> read;  ///< what stands there
};
using DataChanges = std::map<std::string, Value>;  ///< by full paths; a value of none removes

/// What a player wants to make of a record.
struct DataWrite {
    std::string player, path;
    Value now, next;
};

struct DataRule {
    enum class Who { Nobody, Owner, Players };
    enum class How {
        Never,
        Freely,    ///< also to remove it
        Keeping,   ///< never to remove it
        Adding,    ///< where there is nothing yet
        Removing,  ///< what operators have put there
        Joining,   ///< a count that he raises to be let in; how many there are already he needn't know
    };

    /// Names joined by "/". "A|B" is one of these, "#" a whole number from 1, "*" any name, and "$me" the id of the
    /// player who asks: only he writes there, and unless all players may read, only he reads.
    std::string path;
    Who reads = Who::Nobody;  ///< the place and all below it
    How writes = How::Never;  ///< the record that begins there, whole or some of its values
    std::vector<DataField> fields = {};
    int perHour = 0;  ///< so often may one player write records of this rule
    /// Has the last word on what fits, and is asked also when nothing changes. It gives back why not, or adds to `more`
    /// what the far side writes along. One write holds one such record at most.
    std::function<std::string(const DataWrite&, const DataNow&, DataChanges& more)> judge = {};
};

/// Work of the far side itself, done before it answers any question about a place, in one step with the answer.
struct DataJob {
    std::string path;  ///< as in a rule
    /// What to write; nothing at most times. `path` is the place that was asked for.
    std::function<DataChanges(const std::string& path, const Value& value, const DataNow& now)> work;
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

    struct Verdict {
        std::string refusal;                 ///< empty: they may be written
        std::vector<const DataRule*> rules;  ///< one for each record, to be counted
        DataChanges more;                    ///< what the far side writes after them
    };
    /// On values that a player wants to write in one go.
    Verdict Judge(const std::string& player, const DataChanges& values, const DataNow& now) const;

    /// Where the player asks to be let in, if he does. Those who ask at the same place are to be judged one by one.
    std::optional<std::string> FindJoined(const std::string& player, const DataChanges& values) const;

    /// The work to do before a question about this path.
    struct Task {
        const DataJob* job;
        std::string path;  ///< where the job's own place lies
    };
    std::vector<Task> FindTasks(std::string_view path) const;

private:
    struct Record;
    std::optional<Record> FindRecord(const std::string& player, std::string_view path) const;

    std::vector<DataRule> m_rules;
    std::vector<DataJob> m_jobs;
};

}  // namespace engine

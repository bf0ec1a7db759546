#pragma once

#include "engine/services/data_rules.h"
#include "server/accounts.h"
#include "server/tree.h"

namespace tundrel::server {

/// A game's question: "POST /read" with a record in JSON, the secret of its device as "Authorization: Bearer", and as
/// "Idempotency-Key: RUN/NUMBER" what tells a question that is asked again from a new one.
struct Question {
    std::string name;
    std::string body;
    std::string secret;
    std::string sender;  ///< his address
    std::string run;     ///< of his game, which counts its questions
    std::int64_t number = 0;
};

struct Reply {
    int status = 200;
    std::string body = "{}";
};

/// Answers the questions of all players. It remembers nothing itself, so that any number of servers can work on one
/// database, and a question that is asked again after a lost answer does nothing twice.
///
///     read      {path}                                          {value}
///     write     {values: [{path, value}], known: {path, value}} {} or, when `known` was wrong, {isWrong, value}
///     enter     {provider, token, nonce}, {} for nobody, or     {id, providers}
///               {again: true} for who was here before
///     link      {provider, token, nonce}                        the same, or status 409: it is somebody else's
///     leave     {}                                              {}
///     time      {}                                              {ms}, since 1970
///     settings  {}                                              {name: value}
///     file      {name}                                          {size, sum, parts}
///     part      {name, part}                                    its bytes
///     events    {events: [{number, name, parameters}]}          {}
///
///     health    or GET /health: status 200 while it can answer
///
/// Who counts himself in somewhere may be wrong about how many there are, while there is room. Status 400 to 499: this
/// will never do; 503: ask again. Who asks what only players may is found out before his question is read.
class Api {
public:
    struct Limits {
        int newPerMinute = 300;   ///< from one address: mobile networks hide many players behind one
        int newPerSecond = 3;     ///< in a minute that has had as many
        int eventsPerHour = 600;  ///< questions with events
    };
    static std::size_t LargestBody(std::string_view question);

    explicit Api(engine::DataRules rules) : Api(std::move(rules), Limits()) {}
    Api(engine::DataRules rules, Limits limits) : m_rules(std::move(rules)), m_limits(limits) {}

    Reply Answer(Sql& sql, const Question& question) const;
    /// Why the body of a large question need not come.
    std::optional<Reply> Refuse(Sql& sql, const Question& question) const;
    static bool Writes(std::string_view question);

private:
    struct Work;
    struct Duty;
    static const Duty* FindDuty(std::string_view question);
    static Reply Guard(const Question& question, const std::function<Reply()>& answer);

    engine::DataRules m_rules;
    Limits m_limits;
};

}  // namespace tundrel::server

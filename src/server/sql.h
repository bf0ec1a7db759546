#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct pg_conn;
struct pg_result;

namespace tundrel::server {

/// The database can't be reached now; what was asked may be asked again.
struct Unavailable : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What was asked for is not allowed, or makes no sense.
struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// One connection to the database, made when it is first needed and again after a break. It speaks plain SQL, so that
/// any server of the same protocol will do.
class Sql {
public:
    /// `address` as libpq reads it: "host=/run/farm dbname=farm" or "postgresql://...". To other machines it is
    /// always encrypted.
    explicit Sql(std::string address);
    ~Sql();

    /// A value of a statement's $1, $2 ...: text, bytes, or nothing.
    struct Parameter {
        Parameter(std::string_view text) : value(text) {}
        Parameter(const std::string& text) : value(text) {}
        Parameter(const char* text) : value(text) {}
        Parameter(std::nullopt_t) {}
        static Parameter Bytes(std::string_view bytes);
        std::optional<std::string_view> value;
        bool isBytes = false;
    };
    /// Columns are texts or bytes: numbers and times are cast in the statement. Null reads as empty.
    using Rows = std::vector<std::vector<std::string>>;
    Rows Ask(const std::string& statement, const std::vector<Parameter>& parameters = {});
    /// What needs no answer, and so no waiting. It goes with the next thing that is asked, which fails if this does.
    void Tell(const std::string& statement, const std::vector<Parameter>& parameters = {});

    /// Runs the work in one transaction while nobody else holds this name, so that nothing changes that all change only
    /// while they hold it. When others come in between all the same it runs again, so it may touch nothing else.
    template <class Work>
    auto Holding(const std::string& name, Work&& work) {
        for (int attempt = 1;; ++attempt) {
            try {
                Tell("BEGIN ISOLATION LEVEL READ COMMITTED");
                Hold(name);
                auto result = work();
                Ask("COMMIT");
                return result;
            } catch (const Collision&) {
                GiveWay(attempt);
            } catch (...) {
                RollBack();
                throw;
            }
        }
    }
    void Hold(const std::string& name);  ///< inside Holding: another one, until its end

private:
    struct Collision : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    void Connect();
    [[noreturn]] void Break();
    bool IsInside() const;  ///< of a transaction
    std::string Prepare(const std::string& statement, const std::vector<unsigned>& types);
    Rows Hear();
    [[noreturn]] void Fail(const pg_result& failure);
    void RollBack() noexcept;
    void GiveWay(int attempt);  ///< throws Unavailable after too many

    std::string m_address;
    std::unique_ptr<pg_conn, void (*)(pg_conn*)> m_connection;
    std::unordered_map<std::string, std::string> m_prepared;  // names of statements, by their text
    std::size_t m_names = 0;
    int m_waiting = 0;  // answers
};

}  // namespace tundrel::server

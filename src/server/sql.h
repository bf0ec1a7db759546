#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct pg_conn;

namespace tundrel::server {

/// The database can't be reached now; what was asked may be asked again.
struct Unavailable : std::runtime_error {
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

    /// Runs the work in one transaction that sees and changes the database as if it were alone. When others came in
    /// between it runs again, so it may touch nothing else.
    template <class Work>
    auto Alone(Work&& work) {
        for (int attempt = 1;; ++attempt) {
            try {
                Ask("BEGIN ISOLATION LEVEL SERIALIZABLE");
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

private:
    struct Collision : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    void Connect();
    Rows AskOnce(const std::string& statement, const std::vector<Parameter>& parameters);
    void RollBack() noexcept;
    void GiveWay(int attempt);  ///< throws Unavailable after too many

    std::string m_address;
    std::unique_ptr<pg_conn, void (*)(pg_conn*)> m_connection;
};

}  // namespace tundrel::server

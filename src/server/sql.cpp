#include "server/sql.h"

#include <libpq-fe.h>

#include <chrono>
#include <random>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace tundrel::server {
namespace {

constexpr unsigned BytesType = 17, TextType = 25;  // of the protocol, like Binary
constexpr int Binary = 1;

bool IsThisMachine(const std::string& host) {
    return host.empty() || host[0] == '/' || host == "localhost" || host == "127.0.0.1" || host == "::1";
}

/// In "postgresql://anna:pa@ss@host/farm" the host would be "ss@host". No message may repeat that.
bool HasTornPassword(const std::string& address, const std::string& name, const std::string& value) {
    const bool isUri = address.starts_with("postgres://") || address.starts_with("postgresql://");
    return isUri && (name == "host" || name == "port" || name == "dbname") && value.find('@') != value.npos;
}

/// The settings of an address, each list ending with none, as libpq wants them.
struct Settings {
    std::vector<std::string> names, values;

    explicit Settings(const std::string& address) {
        constexpr const char* Unreadable =
            "the address of the database can't be read. In postgresql://... special letters of a password are written"
            " as %40 and the like, elsewhere it stands in 'quotes'";
        const std::unique_ptr<PQconninfoOption, void (*)(PQconninfoOption*)> options(
            PQconninfoParse(address.c_str(), nullptr), PQconninfoFree);
        if (!options) throw std::invalid_argument(Unreadable);
        std::string host, encryption;
        for (auto* option = options.get(); option->keyword; ++option) {
            const std::string name = option->keyword, value = option->val ? option->val : "";
            if (HasTornPassword(address, name, value)) throw std::invalid_argument(Unreadable);
            if (name == "host" || (name == "hostaddr" && !value.empty())) host = value;
            if (name == "sslmode") encryption = value;
            if (!value.empty()) Set(name, value);
        }
        if (!IsThisMachine(host) && !encryption.starts_with("verify")) Set("sslmode", "require");
        Set("connect_timeout", "3");
        Set("client_encoding", "UTF8");
    }
    void Set(const std::string& name, const std::string& value) {  // the last of a name counts
        names.push_back(name);
        values.push_back(value);
    }
    static std::vector<const char*> Pointers(const std::vector<std::string>& texts) {
        std::vector<const char*> pointers;
        for (auto& text : texts) pointers.push_back(text.c_str());
        pointers.push_back(nullptr);
        return pointers;
    }
};

}  // namespace

Sql::Parameter Sql::Parameter::Bytes(std::string_view bytes) {
    Parameter parameter(bytes);
    parameter.isBytes = true;
    return parameter;
}

Sql::Sql(std::string address) : m_address(std::move(address)), m_connection(nullptr, PQfinish) {}
Sql::~Sql() = default;

void Sql::Connect() {
    const Settings settings(m_address);
    m_prepared.clear();
    m_waiting = 0;
    m_connection.reset(
        PQconnectdbParams(Settings::Pointers(settings.names).data(), Settings::Pointers(settings.values).data(), 0));
    PQsetNoticeProcessor(m_connection.get(), [](void*, const char*) {}, nullptr);
    if (PQstatus(m_connection.get()) != CONNECTION_OK || !PQenterPipelineMode(m_connection.get())) Break();
    Tell("SET plan_cache_mode = force_generic_plan");  // else it thinks anew each time
}

void Sql::Break() {
    const std::string reason(engine::Trim(PQerrorMessage(m_connection.get())));
    m_connection.reset();
    throw Unavailable(reason);
}

bool Sql::IsInside() const {
    return m_connection && (m_waiting > 0 || PQtransactionStatus(m_connection.get()) != PQTRANS_IDLE);
}

/// A connection that broke while nobody used it is no reason to fail.
Sql::Rows Sql::Ask(const std::string& statement, const std::vector<Parameter>& parameters) {
    const bool isFresh = !m_connection, isInside = IsInside();
    try {
        Tell(statement, parameters);
        return Hear();
    } catch (const Unavailable&) {
        if (isFresh || isInside) throw;
    }
    Tell(statement, parameters);
    return Hear();
}

void Sql::Tell(const std::string& statement, const std::vector<Parameter>& parameters) {
    if (!m_connection) Connect();
    std::vector<Oid> types;
    std::vector<const char*> values;
    std::vector<int> sizes, formats;
    for (auto& parameter : parameters) {
        types.push_back(parameter.isBytes ? BytesType : TextType);
        values.push_back(parameter.value ? parameter.value->data() : nullptr);
        sizes.push_back(parameter.value ? int(parameter.value->size()) : 0);
        formats.push_back(Binary);  // texts too, which so need no mark at their end
    }
    const std::string name = Prepare(statement, types);
    if (!PQsendQueryPrepared(m_connection.get(), name.c_str(), int(parameters.size()), values.data(), sizes.data(),
                             formats.data(), Binary))
        Break();
    ++m_waiting;
}

/// The database thinks only once about how to do what it is told again and again.
std::string Sql::Prepare(const std::string& statement, const std::vector<unsigned>& types) {
    constexpr std::size_t Most = 200;
    if (const auto known = m_prepared.find(statement); known != m_prepared.end()) return known->second;
    const std::string name = m_prepared.size() < Most ? "statement " + std::to_string(++m_names) : "";
    if (!PQsendPrepare(m_connection.get(), name.c_str(), statement.c_str(), int(types.size()), types.data())) Break();
    ++m_waiting;
    if (!name.empty()) m_prepared.emplace(statement, name);
    return name;
}

/// The answer to the last thing that was told. What fails keeps all after it from being done.
Sql::Rows Sql::Hear() {
    using Result = std::unique_ptr<PGresult, void (*)(PGresult*)>;
    const auto next = [&] { return Result(PQgetResult(m_connection.get()), PQclear); };
    Result last(nullptr, PQclear), failure(nullptr, PQclear);
    PQpipelineSync(m_connection.get());
    for (; m_waiting > 0; --m_waiting)
        while (auto result = next()) {
            const auto status = PQresultStatus(result.get());
            const bool isDone = status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK;
            if (!isDone && !failure)
                failure = std::move(result);
            else
                last = std::move(result);
            if (PQstatus(m_connection.get()) == CONNECTION_BAD) break;
        }
    if (PQstatus(m_connection.get()) == CONNECTION_BAD) Break();
    while (next()) {
    }  // the mark at the end
    if (failure) Fail(*failure);

    Rows rows(std::size_t(PQntuples(last.get())));
    for (int row = 0; row < PQntuples(last.get()); ++row)
        for (int column = 0; column < PQnfields(last.get()); ++column)
            rows[std::size_t(row)].emplace_back(PQgetvalue(last.get(), row, column),
                                                std::size_t(PQgetlength(last.get(), row, column)));
    return rows;
}

/// Nobody knows now which statements this connection has ready: the next question begins a new one.
void Sql::Fail(const pg_result& failure) {
    const char* field = PQresultErrorField(&failure, PG_DIAG_SQLSTATE);
    const std::string code = field ? field : "", reason(engine::Trim(PQresultErrorMessage(&failure)));
    m_connection.reset();
    const bool isLost = code.empty() || code.starts_with("08") || code.starts_with("57P");
    if (isLost) throw Unavailable(reason);  // the line broke, or the database ends
    // Each waits for the other, a key that somebody else has just taken, and a table that can't be had now.
    if (code == "40P01" || code == "23505" || code == "55P03") throw Collision(reason);
    if (code.starts_with("22")) {  // a number too large, or letters that are none
        engine::log::Warning("the database refuses a value: " + reason);
        throw Refused("there is no such value");
    }
    throw std::runtime_error(reason);
}

void Sql::Hold(const std::string& name) { Tell("SELECT pg_advisory_xact_lock(hashtextextended($1, 0))", {name}); }

void Sql::RollBack() noexcept {
    try {
        if (IsInside()) Ask("ROLLBACK");
    } catch (...) {
        m_connection.reset();
    }
}

void Sql::GiveWay(int attempt) {
    constexpr int Enough = 30;
    RollBack();
    if (attempt >= Enough) throw Unavailable("too many want the same place");
    static thread_local std::minstd_rand chance(std::random_device{}());
    std::this_thread::sleep_for(std::chrono::microseconds(chance() % (500u * unsigned(std::min(attempt, 20)))));
}

}  // namespace tundrel::server

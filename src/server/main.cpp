#include <signal.h>
#include <sys/resource.h>

#include <charconv>
#include <chrono>
#include <iostream>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/data/files.h"
#include "online/redeem_modul.h"
#include "online/rules.h"
#include "server/chores.h"
#include "server/files.h"
#include "server/http_server.h"
#include "server/providers.h"
#include "server/tables.h"

using namespace tundrel;
using namespace tundrel::server;

namespace {

constexpr const char* Help = R"(tundrel_server [OPTION...] [COMMAND]
  --database ADDRESS   "host=/run/tundrel dbname=tundrel" or "postgresql://..."; else $TUNDREL_DATABASE
  --listen HOST:PORT   127.0.0.1:8520; port 0 takes any free one and prints it
  --certificate FILE --key FILE
                       PEM files, needed where other machines can ask
  --balancer           the player's address stands in X-Forwarded-For
  --workers N          answers at the same time, with a database connection each, and one more for chores; 24
  --patience N         seconds for a small question to arrive, then its line is closed; 10

Without a command it answers players until it is told to end. Operators say:
  gift PLAYER JSON     such as gift Q2x... '{"Gems":50,"ItemList":"empty","SaveGame":"empty"}'
  setting NAME JSON    what the games fetch, such as setting FarmersLeague true
  file FILE...         puts files where the games can download them
  provider NAME ISSUER AUDIENCE KEYS
                       who may vouch for players; KEYS is a JSON Web Key Set or its https address
)";

struct Options {
    HttpServer::Settings http;
    std::vector<std::string> command;
};

Options Read(const std::vector<std::string>& arguments) {
    Options options;
    if (const char* database = std::getenv("TUNDREL_DATABASE")) options.http.database = database;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        const auto value = [&] {
            if (i + 1 >= arguments.size()) throw std::invalid_argument(name + " wants a value");
            return arguments[++i];
        };
        const auto number = [&](int least) {
            const auto read = engine::ToNumber<int>(value());
            if (!read) throw std::invalid_argument(name + " wants a number");
            return std::max(least, *read);
        };
        if (name == "--database") {
            options.http.database = value();
        } else if (name == "--listen") {
            const std::string place = value();
            const auto colon = place.find(':');
            const char* end = place.data() + place.size();
            if (colon == place.npos || std::from_chars(place.data() + colon + 1, end, options.http.port).ptr != end)
                throw std::invalid_argument("--listen wants HOST:PORT");
            options.http.host = place.substr(0, colon);
        } else if (name == "--certificate") {
            options.http.certificate = engine::ReadFile(value());
        } else if (name == "--key") {
            options.http.key = engine::ReadFile(value());
        } else if (name == "--balancer") {
            options.http.isBehindBalancer = true;
        } else if (name == "--workers") {
            options.http.workers = number(2);
        } else if (name == "--patience") {
            options.http.patience = number(1);
        } else if (name.starts_with("--")) {
            throw std::invalid_argument("unknown option " + name.substr(0, name.find('=')) + "; --help lists all");
        } else {
            options.command.assign(arguments.begin() + std::ptrdiff_t(i), arguments.end());
            break;
        }
    }
    return options;
}

engine::Value ReadValue(const std::string& json) {
    if (auto value = engine::Value::FromJson(json)) return *value;
    throw std::invalid_argument("this is no JSON: " + json);
}

/// By it a phone tells two equal presents apart.
std::string NewDatumTime(Sql& sql) {
    return sql.Ask("SELECT date_trunc('second', now() AT TIME ZONE 'UTC')::text || ' ' || gen_random_uuid()")[0][0];
}

void Obey(Sql& sql, const std::vector<std::string>& command) {
    const std::string& name = command[0];
    if (name == "gift" && command.size() == 3 && IsAccount(command[1])) {
        auto gift = ReadValue(command[2]);
        if (!RedeemModul::Of(gift)) throw std::invalid_argument("There is nothing in this gift: " + command[2]);
        gift.Set("DatumTime", NewDatumTime(sql));
        const std::string place = "RedeemCode/New/" + command[1];
        sql.Holding(command[1], [&] {
            if (!Tree(sql).Read(place).IsNone())
                throw std::invalid_argument("The last gift hasn't been fetched yet, and there is room for one");
            Tree(sql).Write(place, gift);
            return true;
        });
    } else if (name == "setting" && command.size() == 3) {
        const auto value = ReadValue(command[2]);
        sql.Ask("INSERT INTO settings (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = $2",
                {command[1], value.ToJson()});
    } else if (name == "file" && command.size() > 1) {
        for (std::size_t i = 1; i < command.size(); ++i)
            Files(sql).Store(std::filesystem::path(command[i]).filename(), engine::ReadFile(command[i]));
    } else if (name == "provider" && command.size() == 5) {
        Providers(sql).Set(command[1], command[2], command[3], command[4]);
    } else {
        throw std::invalid_argument(Help);
    }
}

/// The database may be starting at this moment, or be away for hours. Operators hear of it after a minute.
void WaitForDatabase(Sql& sql, bool isServing) {
    using namespace std::chrono_literals;
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    auto told = start - 1min + 2s;  // it is often there in a moment
    bool isTold = false;
    for (auto pause = 50ms;; pause = std::min(pause * 5 / 4, 2000ms)) {
        try {
            MakeTables(sql);
            if (isTold) engine::log::Info("The database is there");
            return;
        } catch (const Unavailable& error) {
            if (!isServing && Clock::now() > start + 1min) throw;
            if (isServing && Clock::now() > told + 1min) {
                engine::log::Warning(std::string("waits for the database: ") + error.what());
                told = Clock::now();
                isTold = true;
            }
        }
        std::this_thread::sleep_for(pause);
    }
}

/// Each player's line counts as an open file.
void AllowManyLines() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

/// Until the process is asked to end.
void Serve(Sql& sql, const HttpServer::Settings& settings) {
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before there are threads, which follow it

    AllowManyLines();
    const Api api(FarSide{.countsLeague = false}.Rules());
    const HttpServer server(settings, api);
    std::cout << "Answers on port " << server.Port() << std::endl;  // for who has started it
    Chores chores(sql);
    constexpr timespec TenMinutes{600, 0}, Moment{0, 100'000'000};
    bool isMore = false;
    do {
        try {
            isMore = chores.DoSome();
        } catch (const std::exception& error) {
            isMore = false;
            engine::log::Error(std::string("chores: ") + error.what());
        }
    } while (sigtimedwait(&ends, nullptr, isMore ? &Moment : &TenMinutes) < 0);
}

}  // namespace

int main(int count, char** values) {
    bool isServing = false;
    try {
        const std::vector<std::string> arguments(values + 1, values + count);
        if (!arguments.empty() && (arguments[0] == "--help" || arguments[0] == "-h")) {
            std::cout << Help;
            return 0;
        }
        const Options options = Read(arguments);
        Sql sql(options.http.database);
        isServing = options.command.empty();
        if (isServing) engine::log::PrintTimes();
        WaitForDatabase(sql, isServing);
        isServing ? Serve(sql, options.http) : Obey(sql, options.command);
        return 0;
    } catch (const std::exception& error) {
        isServing ? engine::log::Error(error.what()) : void(std::cerr << error.what() << "\n");
        return 1;
    }
}

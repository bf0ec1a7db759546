#include "support/far_side.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "engine/data/encoding.h"
#include "engine/data/sha256.h"
#include "engine/services/value.h"

namespace fs = std::filesystem;
using engine::Value;

namespace {

const fs::path Programs = fs::read_symlink("/proc/self/exe").parent_path();  // build/test
const fs::path Sources = Programs.parent_path().parent_path();

/// It ends with this process, whatever ends this one.
int Run(const std::vector<std::string>& command, const fs::path& output) {
    const int child = fork();
    if (child != 0) return child;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::vector<char*> arguments;
    for (auto& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    if (freopen(output.c_str(), "a", stdout) && freopen((output.string() + ".errors").c_str(), "a", stderr))
        execvp(arguments[0], arguments.data());
    _exit(127);
}

void End(int& process, int signal) {
    if (process == 0) return;
    kill(process, signal);
    waitpid(process, nullptr, 0);
    process = 0;
}

std::string Read(const fs::path& file) {
    std::ifstream in(file);
    return {std::istreambuf_iterator(in), {}};
}

std::string Bytes(const std::string& digits) {
    std::string bytes;
    for (std::size_t i = 0; i + 1 < digits.size(); i += 2) bytes += char(std::stoi(digits.substr(i, 2), nullptr, 16));
    return bytes;
}

std::string ForAddresses(const std::string& bytes) {
    std::string text = engine::ToBase64(bytes);
    for (char& letter : text) letter = letter == '+' ? '-' : letter == '/' ? '_' : letter;
    return text.substr(0, text.find('='));
}

const std::string Key = "the key of those who vouch for players in tests.";

std::string Sign(const std::string& text, const std::string& key) {
    std::string inner(64, 0x36), outer(64, 0x5c);
    for (std::size_t i = 0; i < key.size(); ++i) inner[i] ^= key[i], outer[i] ^= key[i];
    return Bytes(engine::Sha256(outer + Bytes(engine::Sha256(inner + text))));
}

}  // namespace

FarSideProcess& FarSideProcess::Get() {
    static FarSideProcess process;
    return process;
}

FarSideProcess::FarSideProcess() {
    m_folder = fs::temp_directory_path() / "tundrel-server-XXXXXX";
    if (!mkdtemp(m_folder.data())) throw std::runtime_error("there is no room for a server");
    fs::permissions(m_folder, fs::perms(0755));  // the database is another user's
    StartDatabase();
    StartServer();
    const std::string keys = R"({"keys":[{"kty":"oct","alg":"HS256","k":")" + ForAddresses(Key) + "\"}]}";
    Tell({"provider", "apple.com", "tests", "tundrel", keys});
}

FarSideProcess::~FarSideProcess() {
    m_server.reset();
    End(m_database, SIGQUIT);
    std::error_code ignored;
    fs::remove_all(m_folder, ignored);
}

void FarSideProcess::StartDatabase() {
    const std::string safety = s_outlivesPowerCuts ? "fsync=on" : "fsync=off";
    m_database = Run({Sources / "tools/database", m_folder + "/database", "-c", safety}, m_folder + "/database.log");
}

void FarSideProcess::KillDatabase() { End(m_database, SIGQUIT); }
void FarSideProcess::StartServer() { m_server = Another({}, m_server->port); }
void FarSideProcess::Server::Kill() { End(process, SIGKILL); }
FarSideProcess::Server::~Server() { End(process, SIGTERM); }

std::unique_ptr<FarSideProcess::Server> FarSideProcess::Another(const std::vector<std::string>& options,
                                                                int port) const {
    auto server = Begin(options, port);
    WaitFor(*server);
    return server;
}

std::unique_ptr<FarSideProcess::Server> FarSideProcess::Begin(const std::vector<std::string>& options, int port) const {
    static int servers = 0;
    std::vector<std::string> command{Programs / "tundrel_server", "--database", Database(), "--listen",
                                     "127.0.0.1:" + std::to_string(port)};
    command.insert(command.end(), options.begin(), options.end());
    auto server = std::make_unique<Server>();
    server->output = m_folder + "/server" + std::to_string(++servers) + ".log";
    server->process = Run(command, server->output);
    return server;
}

void FarSideProcess::WaitFor(Server& server) const {
    for (int i = 0; i < 60000; ++i) {
        const std::string said = Read(server.output);
        if (said.ends_with("\n")) {
            server.port = std::stoi(said.substr(said.rfind(' ')));
            return;
        }
        if (waitpid(server.process, nullptr, WNOHANG) != 0) {
            server.process = 0;
            break;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    throw std::runtime_error("the server doesn't start: " + Read(server.output + ".errors") +
                             Read(m_folder + "/database.log.errors"));
}

void FarSideProcess::Tell(const std::vector<std::string>& command) const {
    std::vector<std::string> all{Programs / "tundrel_server", "--database", Database()};
    all.insert(all.end(), command.begin(), command.end());
    int result = 0;
    waitpid(Run(all, m_folder + "/operator.log"), &result, 0);
    if (result != 0) throw std::runtime_error(command[0] + ": " + Read(m_folder + "/operator.log.errors"));
}

std::string FarSideProcess::Ask(const std::string& statement, const std::string& database) const {
    const fs::path output = m_folder + "/answer";
    fs::remove(output);
    waitpid(Run({"psql", "-d", Database(database), "-qtAc", statement}, output), nullptr, 0);
    const std::string answer = Read(output);
    return answer.substr(0, answer.find('\n'));
}

engine::Credential FarSideProcess::SignIn(const std::string& player) { return Forge(player, {}); }

engine::Credential FarSideProcess::Forge(const std::string& player, const Value& changes, const std::string& key) {
    static int logins = 0;
    const std::string nonce = "nonce " + std::to_string(++logins);
    Value claims;
    claims.Set("iss", "tests");
    claims.Set("aud", "tundrel");
    claims.Set("sub", player);
    claims.Set("exp", std::time(nullptr) + 600);
    claims.Set("nonce", engine::Sha256(nonce));
    for (auto& [name, value] : changes.GetChildren()) claims.Set(name, value);
    const std::string text = ForAddresses(R"({"alg":"HS256"})") + "." + ForAddresses(claims.ToJson());
    return {"apple.com", text + "." + ForAddresses(Sign(text, key.empty() ? Key : key)), nonce, {}};
}

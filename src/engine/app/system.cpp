#include "engine/app/system.h"

#include <SDL.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/file.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <memory>
#include <stdexcept>
#include <system_error>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace engine::app {
namespace {

std::filesystem::path s_home;
Pretence s_pretence;
bool s_quitting = false;

const world::OnReset s_onReset([] {
    s_home.clear();
    s_pretence = {};
    s_quitting = false;
});

/// Asks again only when a second has passed, also on a clock that a test moves.
template <class Value>
class OncePerSecond {
public:
    template <class Ask>
    const Value& Get(Ask ask) {
        double now = clock::SinceStart();
        if (!m_value || now >= m_askedAt + 1 || now < m_askedAt) {
            m_value = ask();
            m_askedAt = now;
        }
        return *m_value;
    }

private:
    std::optional<Value> m_value;
    double m_askedAt = 0;
};

bool HasNetwork() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool found = false;
    for (ifaddrs* at = all; at; at = at->ifa_next) {
        constexpr unsigned Ready = IFF_UP | IFF_RUNNING;
        bool isInternet = at->ifa_addr && (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6);
        if (isInternet && (at->ifa_flags & Ready) == Ready && !(at->ifa_flags & IFF_LOOPBACK)) found = true;
    }
    freeifaddrs(all);
    return found;
}

}  // namespace

void ReturnLargeMemory() {
#ifdef M_MMAP_THRESHOLD
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    mallopt(M_ARENA_MAX, 2);  // what helpers leave free is for all
#endif
}

void ReturnFreeMemory() {
#ifdef M_MMAP_THRESHOLD
    malloc_trim(0);
#endif
}

std::filesystem::path PackageFolder() {
    // Never taken down: files are read beside the game, also while the process ends.
    static const auto& folder = *[] {
        // Phones have no such folder: their places count from the package itself.
        std::unique_ptr<char, void (*)(void*)> program(SDL_GetBasePath(), SDL_free);
        return new std::filesystem::path(program ? std::filesystem::path(program.get()) / "package" : "");
    }();
    return folder;
}

std::optional<std::string> ReadPackageFile(const std::filesystem::path& place) {
    const auto close = [](SDL_RWops* file) { SDL_RWclose(file); };
    const std::unique_ptr<SDL_RWops, decltype(close)> file(SDL_RWFromFile((PackageFolder() / place).c_str(), "rb"));
    const auto size = file ? SDL_RWsize(file.get()) : -1;
    if (size < 0) return std::nullopt;
    std::string bytes(std::size_t(size), '\0');
    if (SDL_RWread(file.get(), bytes.data(), 1, bytes.size()) != bytes.size()) return std::nullopt;
    return bytes;
}

std::filesystem::path HomeFolder() {
    if (s_home.empty()) {
        std::unique_ptr<char, void (*)(void*)> folder(SDL_GetPrefPath("Quillmere", "Tundrel"), SDL_free);
        if (!folder) throw std::runtime_error(std::string("No folder to keep the farm in: ") + SDL_GetError());
        s_home = folder.get();
    }
    return s_home;
}

void SetHomeFolder(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    s_home = std::filesystem::canonical(folder);
}

void ClaimHomeFolder() {
    const auto home = HomeFolder();
    static int claim = -1;  // never closed: it ends with the program, however that ends
    claim = open(home.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (claim < 0 || access(home.c_str(), W_OK) != 0)
        throw std::system_error(errno, std::generic_category(), "The farm can't be kept in " + home.string());
    if (flock(claim, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::system_error(EWOULDBLOCK, std::generic_category(),
                                "The farm in " + home.string() + " is open already");
}

const std::string& Version() {
    static const std::string version = TUNDREL_VERSION;
    return version;
}

const std::string& Identifier() {
    static const std::string identifier = "com.quillmere.tundrel";
    return identifier;
}

std::string Language() {
    if (!s_pretence.language.empty()) return s_pretence.language;
    static const std::string language = [] {
        static const std::pair<std::string_view, const char*> names[] = {
            {"de", "German"},    {"en", "English"},  {"es", "Spanish"},    {"fr", "French"},  {"it", "Italian"},
            {"nl", "Dutch"},     {"pl", "Polish"},   {"pt", "Portuguese"}, {"ru", "Russian"}, {"tr", "Turkish"},
            {"uk", "Ukrainian"}, {"ja", "Japanese"}, {"ko", "Korean"},     {"zh", "Chinese"},
        };
        std::unique_ptr<SDL_Locale, void (*)(void*)> wanted(SDL_GetPreferredLocales(), SDL_free);
        for (const SDL_Locale* locale = wanted.get(); locale && locale->language; ++locale)
            for (auto [code, name] : names)
                if (code == locale->language) return name;
        return "English";
    }();
    return language;
}

const Device& GetDevice() {
    static const Device device = [] {
        utsname system{};
        uname(&system);
        bool isPhone = SDL_IsTablet() || std::string_view(SDL_GetPlatform()) == "Android" ||
                       std::string_view(SDL_GetPlatform()) == "iOS";
        return Device{std::string(SDL_GetPlatform()) + " " + system.release, system.machine, system.nodename,
                      isPhone ? "Handheld" : "Desktop"};
    }();
    return device;
}

bool IsOnline() {
    if (s_pretence.online) return *s_pretence.online;
    static OncePerSecond<bool> answer;
    return answer.Get(HasNetwork);
}

std::int64_t FreeMegabytes() {
    if (s_pretence.freeMegabytes) return *s_pretence.freeMegabytes;
    static OncePerSecond<std::int64_t> answer;
    return answer.Get([]() -> std::int64_t {
        std::error_code error;
        auto space = std::filesystem::space(HomeFolder(), error);
        return error ? 0 : std::int64_t(space.available >> 20);
    });
}

bool OpenUrl(const std::string& url) {
    bool isKnown = false;
    for (std::string_view scheme : {"https://", "http://", "mailto:"}) isKnown = isKnown || url.starts_with(scheme);
    for (unsigned char letter : url) isKnown = isKnown && letter > ' ' && letter != 127;
    if (!isKnown) {
        log::Warning("No address to open: " + url);
        return false;
    }
    if (s_pretence.openUrl) return s_pretence.openUrl(url);
    return SDL_OpenURL(url.c_str()) == 0;
}

std::string EscapeUrl(const std::string& text) {
    constexpr char Digits[] = "0123456789ABCDEF";
    std::string escaped;
    for (unsigned char letter : text) {
        bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                       (letter >= 'a' && letter <= 'z') || letter == '-' || letter == '_' || letter == '.' ||
                       letter == '~';
        if (isPlain)
            escaped += char(letter);
        else
            escaped += {'%', Digits[letter >> 4], Digits[letter & 15]};
    }
    return escaped;
}

Pretence& Pretend() { return s_pretence; }

void Quit() { s_quitting = true; }
bool IsQuitting() { return s_quitting; }

}  // namespace engine::app

/*
 * Passes each log text to the living captures, to AddToFile if it is set and the text is a warning
 * or an error, and to stderr unless printing is off. Info, Warning and Error come down to Write,
 * and one mutex guards the switches and the chain of captures. LogThrown turns the exception being
 * handled into an error line, with its type made readable by ReadableName.
 */
#include "engine/base/log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <mutex>

#include "engine/base/error_file.h"

namespace engine::log {

namespace {
// Recursive, so that a thread already inside Write can log again without waiting for itself.
std::recursive_mutex s_mutex;  // writers of files and network answers log from their own threads
Capture* s_capture = nullptr;
bool s_printing = true;
bool s_printsTimes = false;
}  // namespace

void (*AddToFile)(const std::string& line) = nullptr;

/// What others have written must not look like an entry of its own.
static std::string Indented(const std::string& text) {
    // Control bytes other than tab and line end become '?', and a line end is followed by four
    // blanks. The cast keeps bytes from 0x80 on, so UTF-8 letters pass: as signed chars they would
    // be below ' '.
    std::string lines;
    for (const char letter : text) {
        const bool isPlain = static_cast<unsigned char>(letter) >= ' ' || letter == '\t' || letter == '\n';
        lines += isPlain ? letter : '?';
        if (letter == '\n') lines += "    ";
    }
    return lines;
}

static std::string Time() {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    char text[32];
    gmtime_r(&now, &parts);
    std::strftime(text, sizeof(text), "%Y-%m-%d %H:%M:%S UTC ", &parts);
    return text;
}

void Write(Level level, const std::string& text) {
    std::lock_guard lock(s_mutex);
    for (Capture* capture = s_capture; capture; capture = capture->m_outer) capture->m_lines.push_back({level, text});
    const std::string line = (level == Level::Error     ? "error: "
                              : level == Level::Warning ? "warning: "
                                                        : "") +
                             Indented(text);
    if (level != Level::Info && AddToFile) AddToFile(line);
    if (s_printing) std::fprintf(stderr, "%s%s\n", s_printsTimes ? Time().c_str() : "", line.c_str());
}

void Info(const std::string& text) { Write(Level::Info, text); }
void Warning(const std::string& text) { Write(Level::Warning, text); }
void Error(const std::string& text) { Write(Level::Error, text); }

void SetPrinting(bool on) {
    std::lock_guard lock(s_mutex);
    s_printing = on;
}

void PrintTimes() {
    std::lock_guard lock(s_mutex);
    s_printsTimes = true;
}

Capture::Capture() {
    std::lock_guard lock(s_mutex);
    m_outer = s_capture;
    s_capture = this;
}

// Puts back the capture that was current before, so nested captures have to end in reverse order.
Capture::~Capture() {
    std::lock_guard lock(s_mutex);
    s_capture = m_outer;
}

bool Capture::Has(const std::string& part) const {
    std::lock_guard lock(s_mutex);
    for (const Line& line : m_lines)
        if (line.text.find(part) != std::string::npos) return true;
    return false;
}

}  // namespace engine::log

namespace engine {

std::string ReadableName(const std::type_info& type) {
    int status = 0;
    // The result is malloc'ed, or null on failure; then the raw name serves, and free accepts the
    // null.
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = readable ? readable : type.name();
    std::free(readable);
    return name;
}

void LogThrown(const std::string& what, std::source_location place) {
    std::string reason = "something unknown";
    try {
        // Rethrows the current exception to learn its type; outside a catch block this would end
        // the program.
        throw;
    } catch (const std::exception& error) {
        reason = ReadableName(typeid(error)) + ": " + error.what();
    } catch (...) {
    }
    std::string file = place.file_name();
    // Without a '/' rfind gives npos, and npos + 1 is 0, so the name stays whole.
    log::Error(what + " failed with " + reason + " (" + file.substr(file.rfind('/') + 1) + ":" +
               std::to_string(place.line()) + ")");
}

}  // namespace engine

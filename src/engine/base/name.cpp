#include "engine/base/name.h"

#include <array>
#include <cstdint>
#include <deque>
#include <mutex>
#include <unordered_map>

namespace engine {
namespace {

struct Names {
    std::mutex lock;
    std::deque<std::string> texts{""};  // keeps its elements in place
    std::unordered_map<std::string_view, int> ids{{"", 0}};
};

Names& All() {
    static auto* names = new Names;  // outlives every static that holds a name
    return *names;
}

}  // namespace

Name::Name(std::string_view text) {
    Names& names = All();
    std::lock_guard guard(names.lock);
    if (auto known = names.ids.find(text); known != names.ids.end()) {
        m_id = known->second;
        return;
    }
    m_id = int(names.texts.size());
    names.ids.emplace(names.texts.emplace_back(text), m_id);
}

/// Mostly the words of the code itself, the same ones in every frame: those are known again by their place in memory.
Name::Name(const char* text) {
    struct Seen {
        const char* place;
        const std::string* text;
        int id;
    };
    static thread_local std::array<Seen, 1024> seen{};
    const auto place = reinterpret_cast<std::uintptr_t>(text);
    Seen& last = seen[(place ^ place >> 10) % seen.size()];
    if (last.place != text || *last.text != text) {
        const Name name{std::string_view(text)};
        last = {text, &name.Text(), name.Id()};
    }
    m_id = last.id;
}

const std::string& Name::Text() const {
    Names& names = All();
    std::lock_guard guard(names.lock);
    return names.texts[m_id];
}

}  // namespace engine

#include "engine/base/name.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace engine {
namespace {

struct Names {
    std::mutex lock;
    std::deque<std::string> texts{""};                          // keeps its elements in place
    std::unordered_map<std::string_view, int> ids{{"", 0}};
};

Names& All() {
    static auto* names = new Names;   // outlives every static that holds a name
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

const std::string& Name::Text() const {
    Names& names = All();
    std::lock_guard guard(names.lock);
    return names.texts[m_id];
}

}  // namespace engine

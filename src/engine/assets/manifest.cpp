/*
 * Turns the package's list into lookup tables, once, at the first Get. A line that begins with a
 * kind belongs to the bundle line last read before it; any other line starts a new bundle. Without
 * the list the tables stay empty and lookups find nothing.
 */
#include "engine/assets/manifest.h"

#include <algorithm>

#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace engine {

const Manifest& Manifest::Get() {
    static const Manifest manifest = [] {
        auto text = app::ReadPackageFile("manifest.txt");
        if (!text) log::Error("The game's package is missing: " + app::PackageFolder().string());
        return Manifest(text.value_or(""));
    }();
    return manifest;
}

Manifest::Manifest(std::string_view text) {
    std::string bundle;
    while (!text.empty()) {
        const auto end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        const auto blank = std::min(line.find(' '), line.size());  // names of bundles may have one, too
        // For a bundle called "big kit" only "big" is compared, which is no kind, so the whole
        // line becomes its name.
        const auto* found = std::ranges::find(archive::KindNames, line.substr(0, blank));
        if (found == std::end(archive::KindNames)) {
            bundle = line;
            m_bundles.emplace(line);
            continue;
        }
        const auto kind = int(found - std::begin(archive::KindNames));
        std::string name(line.substr(blank + 1));
        // emplace keeps the first owner: with sprites "kit/button" and later "menu/button", plain
        // "button" leads to the bundle of the first.
        if (kind != int(archive::Kind::Template)) m_owners[kind].emplace(name.substr(name.rfind('/') + 1), bundle);
        m_owners[kind].emplace(name, bundle);
        m_names[kind].push_back(std::move(name));
    }
}

std::string Manifest::Key(std::string_view name) {
    std::string key = Lower(name);
    if (key.ends_with(".kvr")) key.resize(key.size() - 4);
    return key;
}

std::optional<std::string> Manifest::FindBundle(std::string_view name) const {
    // Only the question is brought to small letters, so the list must hold bundle names that way
    // already.
    auto found = m_bundles.find(Key(name));
    if (found == m_bundles.end()) return std::nullopt;
    return *found;
}

const std::string* Manifest::BundleOf(archive::Kind kind, const std::string& name) const {
    auto found = m_owners[int(kind)].find(name);
    return found == m_owners[int(kind)].end() ? nullptr : &found->second;
}

}  // namespace engine

#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/archive.h"

namespace engine {

/// What lies in the package, as the asset build wrote it down: a line for each bundle, then one for each thing in it.
class Manifest {
public:
    static const Manifest& Get();
    explicit Manifest(std::string_view text);

    /// The bundle's own name for one in any case of letters, with or without ".kvr".
    std::optional<std::string> FindBundle(std::string_view name) const;
    /// The bundle that has a sprite, template, ... of this name; none if no bundle has. All but templates are also
    /// known by the last part of their name.
    const std::string* BundleOf(archive::Kind kind, const std::string& name) const;
    const std::vector<std::string>& Names(archive::Kind kind) const { return m_names[int(kind)]; }

    static std::string Key(std::string_view name);  ///< small letters, no ".kvr"

private:
    std::set<std::string, std::less<>> m_bundles;
    std::map<std::string, std::string> m_owners[archive::KindCount];
    std::vector<std::string> m_names[archive::KindCount];
};

}  // namespace engine

/*
 * Holds one replaceable loader function and asks it for assets; while none is set, Fetch returns
 * false.
 */
#include "engine/base/supply.h"

namespace engine::supply {
namespace {

// Made on first use, so static initialisers elsewhere can already set it.
std::function<bool(Kind, const std::string&)>& Source() {
    static std::function<bool(Kind, const std::string&)> source;
    return source;
}

}  // namespace

bool Fetch(Kind kind, const std::string& name) { return Source() && Source()(kind, name); }
void SetSource(std::function<bool(Kind, const std::string&)> source) { Source() = std::move(source); }

}  // namespace engine::supply

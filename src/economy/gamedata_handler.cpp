#include "economy/gamedata_handler.h"

#include "core/kvr_utils.h"

namespace tundrel {

std::string GamedataHandler::ConvertAmount(int amount) {
    if (amount < 1000) return std::to_string(amount);
    if (amount >= 1'000'000'000) return "1TR+";
    const int unit = amount < 1'000'000 ? 1000 : 1'000'000;
    const char* letter = unit == 1000 ? "k" : "M";
    const int whole = amount / unit, tenth = amount % unit / (unit / 10);
    if (tenth == 0 || whole >= 100) return std::to_string(whole) + letter;
    return KVRUtils::WithDecimals(float(whole) + float(tenth) / 10, 1) + letter;
}

}  // namespace tundrel

#include "ui/characters/items/trick_words.h"

#include <utility>

#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"

namespace tundrel {

std::string TrickWords(const std::string& type) {
    const auto power = GamedataHandler::GetUseableParameter(type);
    std::string words = LocaHelper::GetUseableDescription(type);
    for (const auto& [place, value] : {std::pair("#1#", power.Value1), std::pair("#2#", power.Value2)})
        if (const auto at = words.find(place); at != std::string::npos)
            words.replace(at, 3, KVRUtils::ConvertNumberToShortFormat(value));
    return words;
}

}  // namespace tundrel

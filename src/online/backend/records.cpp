/*
 * Changes the signed-in player in the save and turns ratings and whole saves into values for the
 * far side, reading ratings back as well.
 */
#include "online/backend/records.h"

#include "engine/base/strings.h"

namespace tundrel {

using engine::Value;

bool FirebaseSaveFile::SetPlayer(const std::string& id) {
    if (TokenID == id) return false;
    // With no earlier player on record, the league place is kept and simply goes to the new id.
    if (!TokenID.empty()) {
        SFLG.clear();
        SFLB = 0;
        LRTS = 0;
    }
    TokenID = id;
    return true;
}

Value FireRealDataRatingSet::ToDictionary() const {
    Value record;
    record.Set("PlayedTime", std::to_string(PlayedTime));
    record.Set("PlayerXP", std::to_string(PlayerXP));
    return record;
}

std::optional<FireRealDataRatingSet> FireRealDataRatingSet::Of(const Value& value) {
    const auto xp = engine::ToNumber<std::int64_t>(value["PlayerXP"].Text());
    const auto time = engine::ToNumber<std::int64_t>(value["PlayedTime"].Text());
    // Both numbers must be readable; a record with only one gives no rating rather than one with a
    // zero.
    if (!xp || !time) return std::nullopt;
    return FireRealDataRatingSet{*xp, *time};
}

Value FireRealDataPlayerSet::ToDictionary() const {
    Value record;
    record.Set("uid", uid);
    record.Set("farmname", farmname);
    record.Set("datumtime", datumtime);
    record.Set("savefile", savefile);
    return record;
}

}  // namespace tundrel

#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/services/value.h"

namespace tundrel {

/// A parcel from those who run the game: diamonds, things, or a whole farm.
struct RedeemModul {
    static constexpr const char* ClassName = "RedeemModul";
    static constexpr const char* Empty = "empty";  ///< stands where there are no things, or no farm

    int Gems = 0;
    std::string ItemList, DatumTime, SaveGame;

    bool HasGoods() const { return Gems != 0 || (!ItemList.empty() && ItemList != Empty); }
    bool HasSaveGame() const { return !SaveGame.empty() && SaveGame != Empty; }

    /// "0#5|7": a code and how many. What can't be read is left out.
    struct Entry {
        int code = 0;
        unsigned count = 1;
        bool operator==(const Entry&) const = default;
    };
    std::vector<Entry> Items() const;

    /// None if the player would find nothing in it. The server asks, too, before it takes one.
    static std::optional<RedeemModul> Of(const engine::Value& value) {
        if (value.GetChildren().empty()) return std::nullopt;
        auto parcel = engine::json::Read<RedeemModul>(value.ToJson());
        return parcel && parcel->Gems >= 0 && (parcel->HasGoods() || parcel->HasSaveGame()) ? parcel : std::nullopt;
    }

    BOOST_DESCRIBE_CLASS(RedeemModul, (), (Gems, ItemList, DatumTime, SaveGame), (), ())
};

/// The parcel that waits for the player. It lies in a file of its own until he has taken all of it, and nothing in it
/// is handed out twice, whenever the game ends in between.
struct RedeemParcel {
    static std::optional<RedeemModul>& Waiting();  ///< read when first asked for
    static bool SaveRedeemInFile();  ///< writes it, or removes the file when nothing is left; false without room
    static bool WasHandedOut(const RedeemModul& parcel);  ///< the last one
    /// From now on it waits; one that was handed out before does not. False if the next run would not know it.
    static bool Receive(const RedeemModul& parcel);

    /// What was in it has been handed out: it goes from the parcel, together with the save that holds it.
    static void SettleGoods();
    static void DropSaveGame();
    /// Somebody else plays here from now on. What was in it comes to its owner when he is back.
    static void KeepGoodsFor(const std::string& player);
};

}  // namespace tundrel

#pragma once

#include <boost/describe.hpp>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/date_time.h"
#include "engine/services/value.h"

/// What the phone keeps about the far side, and what both tell each other.
namespace tundrel {

/// A player of about the same level, whose farm can be visited.
struct NeighbourData {
    std::string ID;
    int PlayerLevel = 0;
    DateTime dateTime;  ///< when he was last seen; forgotten with the run
};
BOOST_DESCRIBE_STRUCT(NeighbourData, (), (ID, PlayerLevel))

struct NeighbourDataList {
    std::int64_t FetchTick = 0;  ///< game time of the last search; 0: search again
    std::vector<NeighbourData> neighbourDatas;
};
BOOST_DESCRIBE_STRUCT(NeighbourDataList, (), (FetchTick, neighbourDatas))

/// The client's own part of the save.
struct FirebaseSaveFile {
    std::string TokenID;  ///< of the player who was signed in last
    bool AcceptTOS = false;
    bool AskedForReview = false;
    int SelectedBracket = 0;         ///< 1 to 3: where neighbours look for him
    int LastPushedLevelBracket = 0;  ///< the level under which they find him
    int SelectedHighscoreBracket = 0;
    std::int64_t HighscoreEndingTimeStep = 0;
    NeighbourDataList neighbourData;
    bool FTD = false;
    int CTF = 0;
    std::string SFLG;
    int SFLB = 0;
    std::int64_t LRTS = 0;

    bool& FlagedToDelete() { return FTD; }
    enum TicketNotice { Unknown, Due, Settled };
    int& ConvertTicketFlag() { return CTF; }
    // The place in the farmers league, and when the period ends for which it was taken.
    std::string& SelectedFarmersLeagueGroup() { return SFLG; }
    int& SelectedFarmersLeagueBracket() { return SFLB; }
    std::int64_t& LastRegistratedTimeStamp() { return LRTS; }

    /// Another one's place in the league is no place for him. False if he was it already.
    bool SetPlayer(const std::string& id);

    // As last heard; not stored.
    std::string CurrentFetchedFarmersLeagueGroup;
    std::int64_t CurrentFetchedFarmersLeagueGroupTimeStamp = 0;
};
BOOST_DESCRIBE_STRUCT(FirebaseSaveFile, (),
                      (TokenID, AcceptTOS, AskedForReview, SelectedBracket, LastPushedLevelBracket,
                       SelectedHighscoreBracket, HighscoreEndingTimeStep, neighbourData, FTD, CTF, SFLG, SFLB, LRTS))

/// How far a farm has come: who has more experience is ahead, and of two equal ones who has played longer.
struct FireRealDataRatingSet {
    std::int64_t PlayerXP = 0;
    std::int64_t PlayedTime = 0;

    auto operator<=>(const FireRealDataRatingSet&) const = default;
    engine::Value ToDictionary() const;  ///< numbers are written as text
    static std::optional<FireRealDataRatingSet> Of(const engine::Value& value);
};
BOOST_DESCRIBE_STRUCT(FireRealDataRatingSet, (), (PlayerXP, PlayedTime))

/// The whole save, as it lies in the cloud.
struct FireRealDataPlayerSet {
    std::string uid, farmname, datumtime, savefile;
    engine::Value ToDictionary() const;
};

/// One row of the league's list.
struct FirebaseFarmersLeagueNode {
    std::string FarmName;
    int Score = 0;
    std::string FirebaseID;
    int Rank = 0;  ///< set by who shows it

    int GetCompareValue() const { return Score; }
    bool operator<(const FirebaseFarmersLeagueNode& other) const { return Score > other.Score; }  ///< the best first
};

struct FireConfigVersionSet {
    std::string VersionNumber;
};
BOOST_DESCRIBE_STRUCT(FireConfigVersionSet, (), (VersionNumber))

/// An event of the shop for diamonds.
struct FireConfigPremiumEvent {
    std::string EventName;
    int Year = 0, Month = 0, Day = 0, Hour = 0;
    float DurationHours = 0;
};
BOOST_DESCRIBE_STRUCT(FireConfigPremiumEvent, (), (EventName, Year, Month, Day, Hour, DurationHours))
struct FireConfigPremiumEventSet {
    std::vector<FireConfigPremiumEvent> fireConfigPremiumEvents;
};
BOOST_DESCRIBE_STRUCT(FireConfigPremiumEventSet, (), (fireConfigPremiumEvents))

}  // namespace tundrel

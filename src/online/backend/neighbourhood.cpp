/*
 * Keeps the player's entry in a directory sorted by bracket and level, uploads his farm, and looks
 * up and shows the farms of others. SelectBracket is the hub: without a bracket it starts
 * JoinBracket, which calls it again on success; with one it moves the entry to the current level,
 * refreshes its time and may start a search. The bracket, the last level and the neighbours found
 * lie in firebaseSaveFile, and changedID is set when they change.
 */
#include "online/backend/neighbourhood.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr int MAX_BRACKET_PLAYER_COUNT = 1000, MAX_BRACKET_COUNT = 3, MIN_PLAYERPUSH_LVL = 10;
constexpr int Max_Lookup_Level = 100;
constexpr std::size_t MaxAddedNeighbour = 10;

/// Ids that players type lead to no other place than the one they name.
bool IsPlayerId(const std::string& id) {
    // The id becomes part of a path, so one like "a/b" is refused. The letter is unsigned because
    // isalnum is undefined for negative values.
    return Database::IsName(id) && std::ranges::all_of(id, [](unsigned char letter) {
               return std::isalnum(letter) || letter == '-' || letter == '_';
           });
}

void TellNobodyIsThere() { TellInPanel("PlayerMissing"); }
void TellNobodyAnswers() { TellPlayer(LocaHelper::GetPhrase("FriendsAreOffline")); }

}  // namespace

// --- The own farm

void Neighbourhood::SubmitOnlineState() {
    if (!IsSignedIn() || !farmGallery) return;
    try {
        // GenerateOnlineSave may throw; then nothing is uploaded and the directory entry is left
        // as it was.
        Data().Update(Own("OnlineState"), {{"Data", farmGallery->GenerateOnlineSave()}});
    } catch (const std::exception& reason) {
        return log::Info(std::string("nobody sees the farm as it is now: ") + reason.what());
    }
    SelectBracket();
}

// Bracket 2 and level 14 give PlayerBrackets/2/Levels/14. It needs a chosen bracket, as 0 stands
// for none.
std::string Neighbourhood::Directory(int level) const {
    return "PlayerBrackets/" + std::to_string(firebaseSaveFile.SelectedBracket) + "/Levels/" + std::to_string(level);
}

void Neighbourhood::ResetNeighbour() {
    // Measured from 0, the last search is more than a week ago, so the next check lets a new one
    // through.
    firebaseSaveFile.neighbourData.FetchTick = 0;
    SelectBracket();
}

void Neighbourhood::SelectBracket() {
    if (!IsSignedIn()) return;
    if (firebaseSaveFile.SelectedBracket == 0) {
        // The number goes up before the attempt, so brackets 1, 2 and 3 are each tried at most
        // once by this object, one per call and never two at a time.
        if (!m_isJoining && lastTriedBracket < MAX_BRACKET_COUNT) Host().Start(JoinBracket(++lastTriedBracket));
        return;
    }
    const int currentLevel = int(GamedataHandler::GetPlayerLevel().Level);
    if (firebaseSaveFile.LastPushedLevelBracket != currentLevel) Host().Start(MoveEntry(currentLevel));
    // Below level 10 the player neither gets an entry nor searches, though MoveEntry above still
    // notes his level.
    if (currentLevel < MIN_PLAYERPUSH_LVL) return;
    Data().Update(Directory(currentLevel) + "/" + m_firebaseUser->id,
                  {{"DatumTime", UnbiasedTime::GetNetworkTime().ToText()}});
    FetchPlayerNeighbourhood();
}

/// A full one is left alone; the next call tries the next.
Routine Neighbourhood::JoinBracket(int bracket) {
    const Meanwhile joining(m_isJoining);
    // Works out the new count from the value it is given: 999 becomes 1000, while 1000 yields
    // nothing and so refuses the change. Copying the record first keeps its other fields.
    const auto count = [](const Value& info) -> std::optional<Value> {
        const auto players = info["PlayersCount"].Whole();
        if (players >= MAX_BRACKET_PLAYER_COUNT) return std::nullopt;
        Value next = info;
        next.Set("PlayersCount", players + 1);
        return next;
    };
    const auto answer = co_await Data().Change("PlayerBrackets/" + std::to_string(bracket) + "/BrackedInfo", count);
    if (!answer.IsDone() || !answer.value.committed) {
        log::Warning("there is no room among these neighbours: " + answer.error);
        co_return;
    }
    firebaseSaveFile.SelectedBracket = bracket;
    changedID = true;
    // Now that the bracket is set, this call goes on to the entry and the search instead of
    // joining again.
    SelectBracket();
}

Routine Neighbourhood::MoveEntry(int currentLevel) {
    const int old = firebaseSaveFile.LastPushedLevelBracket;
    // The old entry is removed before the new level is noted. If that fails, the old level stays
    // on record and the next SelectBracket tries again; otherwise the player would remain listed
    // under two levels.
    if (old != 0 && !(co_await Data().Update(Directory(old), {{m_firebaseUser->id, Value()}})).IsDone()) co_return;
    firebaseSaveFile.LastPushedLevelBracket = currentLevel;
    changedID = true;
}

// --- Those of others

void Neighbourhood::FetchPlayerNeighbourhood() {
    auto& last = firebaseSaveFile.neighbourData.FetchTick;
    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    // The absolute value also lets a search through when the stored time lies more than a week
    // ahead of the clock.
    if (fetchingNeighbour || std::abs(ToSeconds(now - last)) <= UnbiasedTime::SECS_PER_WEEK) return;
    // Set before the search starts, so one that gets its answers but finds nobody also waits a
    // week.
    last = now;
    changedID = true;
    Host().Start(LookUp(int(GamedataHandler::GetPlayerLevel().Level)));
}

/// Level by level in both directions, the nearest first, until ten are found or there are no more levels. Whoever lives
/// on the last levels that were read comes along.
Routine Neighbourhood::LookUp(int level) {
    const Meanwhile searching(fetchingNeighbour);
    std::vector<NeighbourData> found;
    bool isCutOff = false;
    const auto take = [&](const Answer<Value>& players, int at) {
        isCutOff |= !players.IsDone();
        for (auto& [id, entry] : players.value.GetChildren())
            if (!Is(id)) found.push_back({id, at, DateTime::FromText(entry["DatumTime"].Text()).value_or(DateTime())});
    };
    const auto isLevel = [](int number) { return number >= 1 && number <= Max_Lookup_Level; };

    // From level 10 the pairs are 10 and 11, 9 and 12, 8 and 13. A side that leaves 1 to 100 is
    // skipped while the other goes on. The count is checked only between pairs, so more than ten
    // can be found.
    for (int down = level, up = level + 1; found.size() < MaxAddedNeighbour && (isLevel(down) || isLevel(up));
         --down, ++up) {
        Request<Answer<Value>> below, above;  // both are asked before either is waited for
        if (isLevel(down)) below = Data().Read(Directory(down));
        if (isLevel(up)) above = Data().Read(Directory(up));
        if (below) take(co_await below, down);
        if (above) take(co_await above, up);
    }
    changedID = true;
    if (found.empty() && isCutOff) {  // those from before still live there, and the next search need not wait a week
        firebaseSaveFile.neighbourData.FetchTick = 0;
        co_return;
    }
    // Whatever was found replaces the old list, even if some reads failed. An empty result gets
    // here only if no read failed, and then it clears the list.
    firebaseSaveFile.neighbourData.neighbourDatas = found;
    if (farmGallery) farmGallery->AddEmptyFarmNeighbour(found);
}

void Neighbourhood::CheckOnlineSaveState(const std::string& FirebaseID, std::function<void()> doneAction,
                                         int EntityType) {
    // Every way out ends here. It captures copies, because the answer comes after the caller's
    // arguments are gone. A farm that can't be shown leaves isThere false, so the player gets the
    // same message as for a missing one.
    const auto finish = [this, FirebaseID, doneAction, EntityType](const Answer<Value>& state) {
        bool isThere = false;
        if (const auto& farm = state.value.GetChildren(); !farm.empty() && farmGallery)
            isThere = Guarded("a visited farm", [&] {
                farmGallery->GenerateFarmLookByCompressed(FirebaseID, farm.begin()->second.Text(), EntityType);
            });
        if (doneAction) doneAction();
        if (!isThere) state.IsDone() ? TellNobodyIsThere() : TellNobodyAnswers();
    };
    // An unusable id passes for an empty answer and is reported as a missing player; without a
    // sign-in it is a failed one, reported as nobody answering.
    if (!IsPlayerId(FirebaseID)) return Host().After(0, [finish] { finish(Answer<Value>::Done({})); });
    if (!IsSignedIn()) return Host().After(0, [finish] { finish(Answer<Value>::Failed("nobody to ask")); });
    Data().Read("OnlineState/" + FirebaseID).Then(Host(), finish);
}

}  // namespace tundrel

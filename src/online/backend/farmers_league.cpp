#include "online/backend/farmers_league.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "game/game_data_manager.h"
#include "online/online_manager.h"
#include "online/rules.h"

namespace tundrel {

using namespace engine;
using enum FarmersLeagueState;

namespace {

constexpr int BracketsToTry = 100;
constexpr int PeriodsUntilGivenUp = 4;  // a league that nobody has kept going for so long is not begun again
constexpr std::int64_t PullPause = 30 * DateTime::PerSecond;

std::string BracketPath(const std::string& group, int bracket) {
    return "FarmersLeague/" + group + "/" + std::to_string(bracket);
}

Value PeriodInfo(const std::string& group, DateTime end) {
    Value info;
    info.Set("ActivGroup", group);
    info.Set("TimeStamp", end.ToText());
    return info;
}

/// However a registration ends: who has no place by then may try again.
struct Registration {
    FarmersLeagueState& state;
    ~Registration() {
        if (state == IsInRegistration) state = NoInit;
    }
};

}  // namespace

void FarmersLeague::InitFarmersLeagueScore() {
    if (!GameDataManager::FARMERS_LEAGUE || !fireBaseInit || std::exchange(InitFarmersLeagueFetsch, true)) return;
    UpdatePlayerFarmersLeague();
}

void FarmersLeague::UpdatePlayerFarmersLeague(std::function<void()> updateHighScoreList) {
    if (fireBaseInit) UpdateFarmersLeague([this, updateHighScoreList] { PushScore(updateHighScoreList); });
}

/// Matches that he won without a place, before the period began, don't count.
int FarmersLeague::Score() {
    const int most = League::MostMatches(UnbiasedTime::GetServerTime().Ticks, GetLeagueEndingStep());
    return std::min(GetLeaguePlayer()->GetCurrentTradeMissions(), most);
}

void FarmersLeague::PushScore(const std::function<void()>& updateHighScoreList) {
    LeaguePlayer* player = GetLeaguePlayer();
    if (!player || !IsSignedIn()) return;
    const auto& save = firebaseSaveFile;
    Data()
        .Update(BracketPath(save.SFLG, save.SFLB) + "/" + Own("Player"),
                {{"FarmName", player->GetOnlineFarmName()}, {"Score", Score()}})
        .Then(Host(), [updateHighScoreList](const Answer<bool>& answer) {
            if (answer.IsDone() && updateHighScoreList) updateHighScoreList();
        });
}

// --- A place in this period's league

void FarmersLeague::UpdateFarmersLeague(std::function<void()> delayedAction) {
    const LeaguePlayer* player = GetLeaguePlayer();
    if (!player || !player->FarmersLeagueIsActivated()) return;
    LastFarmersLeaguePlayerUpdate = std::move(delayedAction);
    if (leagueState == Registrated && CheckFarmersLeagueValidation()) return RunPlayerUpdate();
    if (leagueState == IsInRegistration) return;  // it runs what waits
    leagueState = IsInRegistration;
    Host().Start(FarmersLeagueRegisterProcess());
}

/// Today's saves name no bracket of the old kind: each update asks anew whether the period still runs.
bool FarmersLeague::CheckFarmersLeagueValidation() {
    const auto& save = firebaseSaveFile;
    const bool runs = save.SFLB == 0 || GetLeagueEndingStep() >= UnbiasedTime::GetServerTime().Ticks;
    const bool isValid = save.SelectedHighscoreBracket != 0 && !save.SFLG.empty() && runs;
    if (!isValid) leagueState = NoInit;
    return isValid;
}

void FarmersLeague::RunPlayerUpdate() {
    if (const auto update = std::exchange(LastFarmersLeaguePlayerUpdate, {})) update();
}

Routine FarmersLeague::FarmersLeagueRegisterProcess() {
    const Registration registration{leagueState};
    co_await Until([this] { return fireBaseInit && fireBaseInitAuth && UnbiasedTime::HasServerTime(); });
    co_await Until(app::IsOnline);
    if (!IsSignedIn()) co_return;

    co_await FetchPeriod();
    if (!m_knowsPeriod) co_return;
    auto& save = firebaseSaveFile;
    const bool hasPlace = save.SFLB != 0 && !save.SFLG.empty();
    if (hasPlace && save.LRTS != GetLeagueEndingStep()) co_await LookupRewardRank();

    const bool isRegistered = save.SFLB != 0 && save.SFLG == save.CurrentFetchedFarmersLeagueGroup;
    if (!isRegistered) co_await SelectFarmersLeagueBracket();
    if (save.SFLB == 0) co_return;
    leagueState = Registrated;
    RunPlayerUpdate();
}

// --- The period

Routine FarmersLeague::FetchPeriod() {
    m_knowsPeriod = false;
    auto answer = co_await Data().Read(League::Info);
    Value info = answer.value;
    if (info.GetChildren().empty()) {
        const auto create = [](const Value& there) -> std::optional<Value> {
            return there.GetChildren().empty() ? PeriodInfo("A", UnbiasedTime::GetNextHighscoreTime()) : there;
        };
        info = (co_await Data().Change(League::Info, create)).value.value;
    }
    const auto end = DateTime::FromText(info["TimeStamp"].Text());
    if (!end) log::Warning("the league has no readable period: " + answer.error);
    if (end && *end < UnbiasedTime::GetServerTime())
        co_await RotatePeriod();
    else
        m_knowsPeriod = TakePeriod(info);
}

/// The first game after the end begins the next period, and clears the group that it is played in: what lies there is
/// from three periods ago. Only where the far side does not do it itself.
Routine FarmersLeague::RotatePeriod() {
    const auto hasRotated = std::make_shared<bool>();
    const auto rotate = [hasRotated](const Value& info) -> std::optional<Value> {
        *hasRotated = false;
        if (info.GetChildren().empty()) return info;
        const auto end = DateTime::FromText(info["TimeStamp"].Text());
        if (!end) return std::nullopt;
        const auto next = UnbiasedTime::GetNextHighscoreTime();
        if (*end >= next || UnbiasedTime::GetIntervallCounter(*end) >= PeriodsUntilGivenUp) return info;
        *hasRotated = true;
        return PeriodInfo(League::NextGroup(info["ActivGroup"].Text()), next);
    };
    const auto answer = co_await Data().Change(League::Info, rotate);
    if (!answer.IsDone() || !answer.value.committed || !TakePeriod(answer.value.value)) co_return;
    if (*hasRotated)
        co_await Data().Update("FarmersLeague", {{firebaseSaveFile.CurrentFetchedFarmersLeagueGroup, Value()}});
    m_knowsPeriod = true;
}

bool FarmersLeague::TakePeriod(const Value& info) {
    const auto end = DateTime::FromText(info["TimeStamp"].Text());
    if (!end || *end < UnbiasedTime::GetServerTime() || info["ActivGroup"].Text().empty()) return false;
    firebaseSaveFile.CurrentFetchedFarmersLeagueGroupTimeStamp = end->Ticks;
    firebaseSaveFile.CurrentFetchedFarmersLeagueGroup = info["ActivGroup"].Text();
    return true;
}

// --- The bracket

/// Takes the first free place, from the bracket on that was filled last.
Routine FarmersLeague::SelectFarmersLeagueBracket() {
    auto& save = firebaseSaveFile;
    const std::string group = save.CurrentFetchedFarmersLeagueGroup;
    const Value lastJoined = (co_await Data().Read("FarmersLeague/" + group + "/LastJoined")).value;
    const int first = std::max(1, int(lastJoined.Whole(1)));
    for (int bracket = first; bracket < first + BracketsToTry; ++bracket) {
        const auto isReserved = std::make_shared<bool>();
        const auto reserve = [isReserved](const Value& count) -> std::optional<Value> {
            *isReserved = count.Whole() < League::PlayersPerBracket;
            return *isReserved ? Value(count.Whole() + 1) : count;
        };
        const auto answer = co_await Data().Change(BracketPath(group, bracket) + "/PlayerCount", reserve);
        if (!answer.IsDone()) co_return;
        if (!*isReserved) continue;

        save.SFLG = group;
        save.SFLB = bracket;
        save.LRTS = GetLeagueEndingStep();
        changedID = true;
        if (bracket != first || !lastJoined) co_await TellLastJoined(bracket);
        co_return;
    }
}

Routine FarmersLeague::TellLastJoined(int bracket) {
    co_await Data().Change("FarmersLeague/" + firebaseSaveFile.SFLG + "/LastJoined", [bracket](const Value& last) {
        return Value(std::max<std::int64_t>(last.Whole(), bracket));
    });
}

// --- The end of a period

/// The rank that the player had becomes his reward, once: after that he has no place any more.
Routine FarmersLeague::LookupRewardRank() {
    auto& save = firebaseSaveFile;
    if (const int periods = UnbiasedTime::GetIntervallCounter(DateTime(save.LRTS)); periods == 0 || periods == 1) {
        const auto players = co_await Data().Read(BracketPath(save.SFLG, save.SFLB) + "/Player");
        if (players.IsDone()) TakeList(players.value);
    }
    LeaguePlayer* player = GetLeaguePlayer();
    if (!player) co_return;
    player->SetRewardedRank();
    player->ResetFarmersLeagueSetup();
    currentFarmersLeagueNodes.clear();
    save.SFLG.clear();
    save.SFLB = 0;
    save.LRTS = 0;
    changedID = true;
}

Routine FarmersLeague::BeginNextPeriod(std::function<void()> updateHighScoreList, std::function<void()> RewardList) {
    {
        const Registration registration{leagueState};
        co_await LookupRewardRank();
    }
    UpdatePlayerFarmersLeague([=, this] {
        if (RewardList) RewardList();
        UpdateFarmersLeagueRankList(updateHighScoreList, {});
    });
}

// --- The list

void FarmersLeague::UpdateFarmersLeagueRankList(std::function<void()> updateHighScoreList,
                                                std::function<void()> RewardList) {
    if (leagueState == IsInRegistration) return;
    if (leagueState == NoInit)
        return UpdatePlayerFarmersLeague([=, this] { UpdateFarmersLeagueRankList(updateHighScoreList, {}); });
    const auto now = UnbiasedTime::GetServerTime();
    if (firebaseSaveFile.SFLB != 0 && GetLeagueEndingStep() < now.Ticks) {
        leagueState = IsInRegistration;  // nobody else settles it meanwhile
        Host().Start(BeginNextPeriod(std::move(updateHighScoreList), std::move(RewardList)));
        return;
    }
    UpdateLocalPlayerData();
    if (LastPulledTimeStamp.AddTicks(PullPause) >= now) {
        if (updateHighScoreList) updateHighScoreList();
        return;
    }
    LastPulledTimeStamp = now;
    Data()
        .Read(BracketPath(firebaseSaveFile.SFLG, firebaseSaveFile.SFLB) + "/Player")
        .Then(Host(), [this, updateHighScoreList](const Answer<Value>& players) {
            if (players.IsDone()) TakeList(players.value);
            if (updateHighScoreList) updateHighScoreList();
        });
}

void FarmersLeague::UpdateLocalPlayerData() {
    const LeaguePlayer* player = GetLeaguePlayer();
    if (!player || !m_firebaseUser) return;
    UpdateScoreAndNameByID(m_firebaseUser->id, Score(), player->GetOnlineFarmName());
    Rank();
}

void FarmersLeague::TakeList(const Value& players) {
    for (auto& [id, row] : players.GetChildren())
        UpdateScoreAndNameByID(id, int(row["Score"].Whole()), row["FarmName"].Text());
    Rank();
}

void FarmersLeague::UpdateScoreAndNameByID(const std::string& playerID, int score, const std::string& farmname) {
    auto& rows = currentFarmersLeagueNodes;
    auto row = std::ranges::find(rows, playerID, &FirebaseFarmersLeagueNode::FirebaseID);
    if (row == rows.end()) row = rows.insert(row, {.FirebaseID = playerID});
    row->Score = score;
    row->FarmName = OnlineManager::FilterSwearWords(farmname);
}

/// Players with the same score share a rank; the next one has the next number.
void FarmersLeague::Rank() {
    auto& rows = currentFarmersLeagueNodes;
    std::stable_sort(rows.begin(), rows.end());
    int rank = 0;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (i == 0 || rows[i].Score != rows[i - 1].Score) ++rank;
        rows[i].Rank = rank;
        if (m_firebaseUser && rows[i].FirebaseID == m_firebaseUser->id)
            if (LeaguePlayer* player = GetLeaguePlayer()) player->SetLastRank(rank);
    }
    Bus::TriggerEvent(EventName::UpdateHighscoreList);
}

}  // namespace tundrel

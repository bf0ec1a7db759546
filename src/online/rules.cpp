#include "online/rules.h"

#include <algorithm>

#include "core/league_time.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"

namespace tundrel {

using engine::DataChanges;
using engine::DataField;
using engine::DataJob;
using engine::DataNow;
using engine::DataRule;
using engine::DataRules;
using engine::DataWrite;
using engine::Value;

namespace {

using enum DataRule::Who;
using enum DataRule::How;
using enum DataField::Kind;

constexpr std::int64_t Number = 2'147'483'647, Name = FarSide::LongestName, SaveFile = 4 << 20, Snapshot = 1 << 20;

std::string Part(const std::string& path, std::size_t number) { return std::string(engine::Split(path, '/')[number]); }

// --- Places in the league: whoever has a row in a bracket has a place there.

/// When the period ends that is played in this group; none if it is another group's turn.
std::optional<DateTime> EndOf(const std::string& group, const DataNow& now) {
    const Value info = now.read(League::Info);
    const auto end = DateTime::FromText(info["TimeStamp"].Text());
    return end && end->Ticks > now.utcTicks && info["ActivGroup"].Text() == group ? end : std::nullopt;
}

/// A player asks for a place by counting himself in. He has one in each group: a new one takes the old one away.
std::string GiveLeaguePlace(const DataWrite& write, const DataNow& now, DataChanges& more) {
    const std::string group = "FarmersLeague/" + Part(write.path, 1);
    const auto place = [&](std::int64_t bracket) { return group + "/" + std::to_string(bracket); };
    const auto isFull = [](const Value& count) { return count.Whole() >= League::PlayersPerBracket; };

    const std::int64_t bracket = std::stoi(Part(write.path, 2)), count = write.now.Whole();
    const std::string row = "/Player/" + write.player;
    if (now.read(place(bracket) + row)) {
        more[write.path] = count;
        return {};
    }
    if (isFull(write.now)) return "this bracket is full";
    if (!EndOf(Part(write.path, 1), now)) return "this period is over";
    const auto last = std::max<std::int64_t>(1, now.read(group + "/LastJoined").Whole());
    if (bracket > last && !isFull(now.read(place(bracket - 1) + "/PlayerCount")))
        return "there is still room before it";
    const std::string note = group + "/Places/" + write.player;
    if (const auto old = now.read(note).Whole(); old != 0) more[place(old) + row] = {};
    more[write.path] = count + 1;
    more[place(bracket) + row + "/Score"] = 0;
    more[note] = bracket;
    more[group + "/LastJoined"] = std::max(last, bracket);
    return {};
}

/// Who has left makes room.
DataChanges CountLeaguePlayers(const std::string& path, const Value& count, const DataNow& now) {
    const auto players = now.read(path.substr(0, path.rfind('/')) + "/Player").GetChildren().size();
    if (count.Whole() == std::int64_t(players)) return {};
    return {{path, players}};
}

std::string JudgeScore(const DataWrite& write, const DataNow& now, DataChanges&) {
    const auto end = EndOf(Part(write.path, 1), now);
    if (!end) return "this period is over";
    if (!write.now) return "he has no place here";
    return write.next["Score"].Whole() <= League::MostMatches(now.utcTicks, end->Ticks) ? "" : "nobody wins so often";
}

constexpr int MostNeighbours = 1000;

// clang-format off
const std::vector<DataRule> Places = {
    // where                                          who reads  players write   what stands there                 a player, per hour
    {"PlayerSaves/$me",                               Owner,     Freely,         {{"uid", Text, 128}, {"farmname", Text, Name},
                                                                                  {"datumtime", Text, 64}, {"savefile", Text, SaveFile}}, 240},
    {"PlayerRating/$me",                              Owner,     Freely,         {{"PlayedTime", Digits, Number}, {"PlayerXP", Digits, Number}}, 480},
    {"OnlineState/$me",                               Players,   Freely,         {{"Data", Text, Snapshot}},                        240},
    {"DeleteFlags/$me",                               Owner,     Freely,         {{"datumtime", Time}},                             60},

    {"RedeemCode/New/$me",                            Owner,     Removing,       {},                                                60},
    {"RedeemCode/Archive/$me",                        Owner,     Never},
    {"RedeemCode/Archive/$me/*",                      Owner,     Adding,         {{"Gems", Whole, Number}, {"ItemList", Text, 4096},
                                                                                  {"DatumTime", Text, 64}, {"SaveGame", Text, 16}}, 60},

    {"FarmersLeague/Info",                            Players,   Never},
    {"FarmersLeague/A|B|C/LastJoined",                Players,   Never},
    {"FarmersLeague/A|B|C/#/PlayerCount",             Players,   Joining,        {{"", Whole, League::PlayersPerBracket}},          240, GiveLeaguePlace},
    {"FarmersLeague/A|B|C/#/Player",                  Players,   Never},
    {"FarmersLeague/A|B|C/#/Player/$me",              Players,   Keeping,        {{"FarmName", Text, Name}, {"Score", Whole, 10'000}}, 480, JudgeScore},

    {"PlayerBrackets/1|2|3/BrackedInfo",              Players,   Joining,        {{"PlayersCount", Whole, MostNeighbours}},         60},
    {"PlayerBrackets/1|2|3/Levels/#",                 Players,   Never},
    {"PlayerBrackets/1|2|3/Levels/#/$me",             Players,   Freely,         {{"DatumTime", Time}},                             240},
};

/// Where nobody else begins the league's periods, players do: the first one of a period clears the group that is next.
const std::vector<DataRule> PlayersRotate = {
    {"FarmersLeague/Info",                            Players,   Keeping,        {{"ActivGroup", Text, 1}, {"TimeStamp", Time}},    60},
    {"FarmersLeague/A|B|C",                           Nobody,    Removing,       {},                                                60},
};
// clang-format on

/// The next group is emptied when its period begins: what lies there is from three periods ago.
DataChanges BeginPeriod(const std::string&, const Value& info, const DataNow& now) {
    const auto end = DateTime::FromText(info["TimeStamp"].Text());
    if (end && end->Ticks > now.utcTicks) return {};
    const std::string group = League::NextGroup(info["ActivGroup"].Text());
    Value next;
    next.Set("ActivGroup", group);
    next.Set("TimeStamp", LeagueTime::EndOfPeriod(DateTime(now.utcTicks)).ToText());
    return {{League::Info, next}, {"FarmersLeague/" + group, {}}};
}

constexpr const char* RivalFarms[] = {
    "Maple Hollow",  "Windy Acre",   "Three Oaks",    "Clover Yard", "Old Mill Farm",  "Foxglove",
    "Sunny Side",    "Pebble Creek", "Woolly Corner", "Hazel Bend",  "The Long Fence", "Bluebell Barn",
    "Humming Hill",  "Crooked Gate", "Button Meadow", "Cider Lane",  "Thistle Down",   "Little Pasture",
    "Acorn Rise",    "Plum Orchard", "Quiet Brook",   "Heather Top", "Rusty Bucket",   "Goose Green",
    "Marigold Farm", "Saddle Ridge", "Copper Kettle", "Mossy Stone",
};

/// They win more matches as the period goes on, and keep their score once it has ended.
DataChanges LetRivalsPlay(int count, const std::string& players, const Value& there, const DataNow& now) {
    const Value info = now.read(League::Info);
    auto end = DateTime::FromText(info["TimeStamp"].Text());
    if (!end) return {};
    const std::string group = players.substr(players.find('/') + 1, 1);
    for (std::string later = group; later != info["ActivGroup"].Text(); later = League::NextGroup(later))
        *end = end->AddDays(-LeagueTime::Days);

    const double left = std::clamp(ToDays(end->Ticks - now.utcTicks) / LeagueTime::Days, 0.0, 1.0);
    DataChanges changes;
    for (int i = 0; i < std::min(count, int(std::size(RivalFarms))); ++i) {
        const auto luck = std::hash<std::string>()(players + std::to_string(end->Ticks) + RivalFarms[i]) % 1000;
        const int matches = int(double(luck * luck) / 1e6 * 40) + 1;  // most of them play little
        const std::string place = "rival" + std::to_string(i + 1);
        Value row;
        row.Set("FarmName", RivalFarms[i]);
        row.Set("Score", int(matches * (1 - left)));
        if (there[place] != row) changes[players + "/" + place] = row;
    }
    return changes;
}

}  // namespace

std::string League::NextGroup(const std::string& group) { return group == "A" ? "B" : group == "B" ? "C" : "A"; }

int League::MostMatches(std::int64_t now, std::int64_t end) {
    constexpr double Shortest = 20;  // seconds
    const double played = ToDays(now - end) + LeagueTime::Days;
    return engine::ToInt(std::clamp(played, 0.0, double(LeagueTime::Days)) * 86'400 / Shortest) + 1;
}

DataRules FarSide::Rules() const {
    std::vector<DataRule> rules = Places;
    std::vector<DataJob> jobs;
    if (countsLeague) jobs.push_back({"FarmersLeague/A|B|C/#/PlayerCount", CountLeaguePlayers});
    if (rotatesLeague)
        jobs.push_back({League::Info, BeginPeriod});
    else
        rules.insert(rules.end(), PlayersRotate.begin(), PlayersRotate.end());
    if (rivals > 0)
        jobs.push_back({"FarmersLeague/A|B|C/#/Player", [count = rivals](auto& path, auto& value, auto& now) {
                            return LetRivalsPlay(count, path, value, now);
                        }});
    return {rules, jobs};
}

}  // namespace tundrel

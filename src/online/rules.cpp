#include "online/rules.h"

#include <algorithm>

#include "core/league_time.h"

namespace tundrel {

using engine::DataField;
using engine::DataJob;
using engine::DataRule;
using engine::DataRules;
using engine::Value;

namespace {

using enum DataRule::Who;
using enum DataRule::How;
using enum DataField::Kind;

constexpr std::int64_t Number = 2'147'483'647, Name = 256, SaveFile = 4 << 20, Snapshot = 1 << 20;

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
    {"FarmersLeague/A|B|C/LastJoined",                Players,   Keeping,        {{"", Count, 1'000'000, 100}},                     60},
    {"FarmersLeague/A|B|C/#/PlayerCount",             Players,   Keeping,        {{"", Count, League::PlayersPerBracket}},          240},
    {"FarmersLeague/A|B|C/#/Player",                  Players,   Never},
    {"FarmersLeague/A|B|C/#/Player/$me",              Players,   Freely,         {{"FarmName", Text, Name}, {"Score", Whole, 10'000}}, 480},

    {"PlayerBrackets/1|2|3/BrackedInfo",              Players,   Keeping,        {{"PlayersCount", Count, 1000}},                   60},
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
std::map<std::string, Value> BeginPeriod(const std::string&, const Value& info, const DataJob::Now& now) {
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
std::map<std::string, Value> LetRivalsPlay(int count, const std::string& players, const Value& there,
                                           const DataJob::Now& now) {
    const Value info = now.read(League::Info);
    auto end = DateTime::FromText(info["TimeStamp"].Text());
    if (!end) return {};
    const std::string group = players.substr(players.find('/') + 1, 1);
    for (std::string later = group; later != info["ActivGroup"].Text(); later = League::NextGroup(later))
        *end = end->AddDays(-LeagueTime::Days);

    const double left = std::clamp(ToDays(end->Ticks - now.utcTicks) / LeagueTime::Days, 0.0, 1.0);
    std::map<std::string, Value> changes;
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

DataRules FarSide::Rules() const {
    std::vector<DataRule> rules = Places;
    std::vector<DataJob> jobs;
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

#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"

/// All that the game tells its makers goes through here. No report says who plays: what players write stays with them.
namespace tundrel {

namespace {

using Parameters = std::vector<ParameterElement>;

int Statistic(const char* key) {
    return ProgressManager::Instance ? ProgressManager::Instance->GetRawValue(key).AllTimeCollectedAmount() : 0;
}

Parameters getDefaultParameters() {
    return {{"trade_show_num", Statistic("MissionsCompleted") + 1},
            {"session_num", Statistic("SessionCount")},
            {"total_app_time", Statistic("PlayedTime")},
            {"user_xp", GamedataHandler::GetPlayerLevel().currentXP},
            {"user_id", FirebaseManager::GetFirebaseID()}};
}

Parameters getEngineDefaultParameters() {
    const auto& publisher = *engine::Services::Get().publisher;
    return {{"bundle_id", engine::app::Identifier()},
            {"vexmoor_game_id", publisher.GameId()},
            {"app_version", engine::app::Version()}};
}

void Log(const std::string& name, const Parameters& parameters) {
    std::vector<engine::Analytics::Parameter> all;
    for (const auto& parameter : parameters) all.push_back(parameter.GetParameter());
    engine::Services::Get().backend->GetAnalytics().Log(name, all);
}

Parameters operator+(Parameters parameters, const Parameters& more) {
    parameters.insert(parameters.end(), more.begin(), more.end());
    return parameters;
}

/// The publisher hears of each match by itself.
void TellPublisher(const std::string& name, const Parameters& parameters) {
    if (!GameDataManager::Instance || !GameDataManager::Instance->VexmoorIsInit) return;
    int level = 0;
    bool isWon = false;
    for (const auto& parameter : parameters) {
        if (parameter.ParameterName == "trade_show_num") level = int(parameter.ValueL);
        if (parameter.ParameterName == "success") isWon = parameter.ValueL == 1;
    }
    auto& publisher = *engine::Services::Get().publisher;
    if (name == "trade_show_started") publisher.LevelStarted(level);
    if (name == "trade_show_ended") publisher.LevelEnded(level, isWon);
}

}  // namespace

void FirebaseManager::sendFirebaseAnalyticsEvents(const std::string& name, Parameters parameters) {
    if (!Instance) return;
    const Parameters all = std::move(parameters) + getDefaultParameters();
    TellPublisher(name, all);
    Log(name, all);
}

void Report(const std::string& event, Parameters parameters) {
    FirebaseManager::sendFirebaseAnalyticsEvents(event, std::move(parameters));
}

void FirebaseManager::sendEngineAnalyticsEvents(const std::string& name, Parameters parameters) {
    if (Instance && Instance->fireBaseInit) Log(name, std::move(parameters) + getEngineDefaultParameters());
}

void FirebaseManager::sendAppsflyEvent(const std::string& name) {
    if (!Instance) return;
    engine::Services::Get().attribution->Log(name, {});
    if (name == "af_purchase") Instance->SubmitDataToFirebase(false);
}

}  // namespace tundrel

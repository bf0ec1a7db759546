#include <gmock/gmock.h>

#include "online/phones.h"

using namespace tundrel;
using testing::HasSubstr;

TEST(Reports, EachTellsHowFarThePlayerIs) {
    Phones phones;
    phones.Take("phone");
    auto& publisher = static_cast<engine::LocalPublisher&>(*engine::Services::Get().publisher);
    GameDataManager::Instance->VexmoorIsInit = true;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "MissionsCompleted", 12);
    FirebaseManager::sendFirebaseAnalyticsEvents(
        "trade_show_ended", {{"success", 1}, {"loser_ratio", 0.5f}, {"id", 4'294'967'295u}, {"team", "red"}});
    const auto& backend = static_cast<engine::LocalBackend&>(*engine::Services::Get().backend);
    EXPECT_THAT(backend.LoggedEvents().back(),
                HasSubstr("trade_show_ended success=1 loser_ratio=0.5 id=4294967295 team=red trade_show_num=13 "));
    EXPECT_THAT(backend.LoggedEvents().back(), HasSubstr("user_id=" + FirebaseManager::GetFirebaseID()));
    EXPECT_THAT(publisher.Told().back(), HasSubstr("13"));

    FirebaseManager::sendEngineAnalyticsEvents("session_end", {{"tutorial_step", 3}});
    EXPECT_THAT(backend.LoggedEvents().back(), HasSubstr("session_end tutorial_step=3 bundle_id="));
    EXPECT_EQ(ParameterElement("room_level", 3).ToString(), "room_level:3");
}

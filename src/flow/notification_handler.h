#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// Reminders that the phone shows while the game is closed: planned when the player leaves, gone when he is back.
class NotificationHandler : public engine::Component {
public:
    static engine::Ref<NotificationHandler> Instance;

    enum class NotificationType : int {
        RoomComplete,
        BreedingComplete,
        Comeback,
        LongTermComeback,
        Tutorial,
        HikeComplete
    };

    void FetchNotificationEvents();
    void clearNotifications();
    void sheduleNotification(NotificationType type, int hours, int minutes, int seconds, int repeatedHours = 0);

private:
    void Created() override;
    void Paused() override;
    void Resumed() override;
    engine::Routine AskAndRegister();
    void RegisterNotification();
};

}  // namespace tundrel

#pragma once

#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/rooms/capabilities.h"

namespace tundrel {

struct FarmWithBubbles : FarmWithRooms {
    PressableButtonSubmitManager& manager = *PressableButtonSubmitManager::Instance;

    std::vector<engine::Ref<PressButtonUI>> Shown() { return manager.object().GetAllInChildren<PressButtonUI>(); }
    void Tell(const engine::Shared<Building>& room, RoomProcess process) {
        manager.AddPressableToRoom(room, room->GetGridID(), room->GetRoomID(), int(process), 0, 0);
    }

    /// Makes food, and counts how often it was emptied.
    struct Pot : engine::Component, IGenerateable {
        int emptied = 0;

        std::string GetGeneratedType() const override { return "Food"; }
        bool ReachedMinPopup() const override { return true; }
        void StartGenerating() override {}
        void AddResources(bool) override { ++emptied; }
        int GetGeneratedResource() const override { return 1; }
        void ResetSingleResourceCap(BaseRoom&) override {}
        float GetCurrentPer30Sec() const override { return 1; }
        float GetDynamicMultiplier() const override { return 1; }
    };
    Pot& LetItCook(const engine::Shared<Building>& room) {
        auto& body = engine::Object::Make("Room");
        auto& pot = body.Add<Pot>();
        auto& plain = body.Add<BaseRoom>();
        plain.m_buildingData = room;
        room->DestroyItem();
        room->SetSpawnedMesh(&body);
        return pot;
    }
};

}  // namespace tundrel

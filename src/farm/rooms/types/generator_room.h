#pragma once

#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// Makes food, wood, metal or coins without end, more with good workers. What it made since the last visit follows from
/// the times when they changed; the rooms of a group are collected as one.
class GeneratorRoom : public WorkingRoom, public IGenerateable {
public:
    void SetGridAndID(::tundrel::GridId grid, RoomId room, const engine::Shared<Building>& buildingData) override;
    engine::Shared<Worker> GetDependentWorker(engine::Vec3 specificDragPos,
                                              const engine::Shared<Worker>& worker) const override;
    engine::Shared<Worker> GetSwitchingWorker() const override;  ///< the weakest, if all places are taken
    std::vector<IDRef> GetProcesses() const override;
    void Upgrade(bool InstantUpgrade) override;

    std::string GetGeneratedType() const override;
    bool ReachedMinPopup() const override { return m_minPopupState; }
    void StartGenerating() override;
    void AddResources(bool wasPicked) override;
    int GetGeneratedResource() const override { return GetGeneratedResourceData(*m_buildingData); }
    void ResetSingleResourceCap(BaseRoom& room) override;
    float GetCurrentPer30Sec() const override;
    float GetDynamicMultiplier() const override;

    // Of the whole group; only its controller knows
    int GetCombinedGeneratedResource() const;
    int GetCurrentRessourcePerHour() const;
    int StoreCapacity() const;

    static int GetGeneratedResourceData(const Building& building);  ///< of one room, however full it is
    void UpdateSlots();                                             ///< its workers have changed
    void UpdateMinPopup();

    /// Before rooms join or part. One that is full goes on counting, and would fill its new neighbour with it; of two
    /// that work as one, the faster one may hold what only the other has room for.
    static void SettleAll();

private:
    void Frame() override;
    void ResetProducedRessources();
    void ResetRessourcesStorageCapacity();
    void GiveJob(const BaseRoom& room) const;
    void Spread(int kept, const std::vector<engine::Ref<BaseRoom>>& rooms, bool notesNothing) const;
    void Rebase(BaseRoom& room, int kept, bool notesNothing) const;

    float updateTime = 0;
    bool m_minPopupState = false;

    BOOST_DESCRIBE_CLASS(GeneratorRoom, (WorkingRoom), (), (), ())
};

}  // namespace tundrel

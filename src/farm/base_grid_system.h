#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/event_bus.h"
#include "data/ids.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "farm/grid/grid_system.h"

namespace tundrel {

enum class BaseState : int { BaseIdle, Building, Edit, EditBuilding };

/// What a room of a cell's floor stands on.
enum class LevelType : int { Basement, Ground, Upstairs };

/// The two grids that rooms stand on. A room is known by its grid and its first cell: floor + column * floors of the
/// grid. While the farm is edited, everything here speaks of the copy that is edited.
class BaseGridSystem : public engine::Component {
public:
    static engine::Ref<BaseGridSystem> Instance;
    static constexpr const char* GRIDSIZEKEY = GridSetup::Key;
    static constexpr int MAXFIELDSIZE = 1, MaxBuildingProcesses = 2;

    /// A row of free cells where a room may come.
    struct SlotSpace {
        std::vector<RoomId> cellsIDs;
    };
    /// A room that was taken up or moved while the farm is edited.
    struct EditorDeleteCopy {
        engine::Shared<Building> building;
        GridId OriginGridID, NewGridID;  // new grid 0: it lies beside the farm
        RoomId OriginRoomID, NewRoomID{-1};
        std::vector<int> Combined;
    };

    std::vector<engine::Ref<GridSystem>> gridSystems;
    void SetGrids(const std::vector<GridShape>& grids);
    GridSystem* GetGridSystem(int gridID) const;  ///< none of that number: nullptr

    // Rooms and cells: grid/cells.cpp
    engine::Shared<Building> getRoom(RoomId cell, GridId grid) const;  ///< none on a free cell
    std::vector<engine::Shared<Building>> GetBuildingsFromGrid(GridId grid, const std::string& typePart) const;
    RoomId GetCellID(int x, int y, GridId grid) const;
    GridPos GetCoordsByCellID(RoomId cell, GridId grid) const;
    CellState GetCellState(int x, int y, GridId grid) const;
    LevelType GetLevelTypeByCellID(RoomId cell, GridId grid) const;
    BuildingType GetBuildingTypeOfGrid(GridId grid) const;
    engine::Shared<Building> GetLastBuilding(GridId grid, int floor) const;
    GridPos GetGridDim(GridId grid) const;
    GridId GetFieldGridID() const;

    // Neighbours: grid/neighbours.cpp
    /// The room on that side; `comeIn` is mirrored where the way leads into the other grid.
    engine::Shared<Building> GetNeighbours(const Building& building, RoomDirection side, RoomDirection& comeIn) const;
    /// Above, below, left and right, as far as the grid reaches; none where nothing stands.
    std::vector<engine::Shared<Building>> GetNeighbours(const Building& building) const;
    std::vector<engine::Shared<Building>> GetSurroundedBuildings(const Building& building) const;
    bool HasStairsOnTop(RoomId room, GridId grid) const;
    bool HasStairsOnBottom(RoomId room, GridId grid) const;
    bool IsUnderFoundation(RoomId room, GridId grid) const;

    // Places in the world: grid/places.cpp
    engine::Vec2 cellSize{2.5f, 3.0f};
    engine::Vec3 GetRealPosByGridcoords(GridPos cell, GridId grid, int size) const;  ///< lower left corner
    GridPos GetCoordsByPos(engine::Vec3 position, GridId grid) const;
    GridId GetGridID(engine::Vec2 position) const;
    engine::Shared<Building> GetCurrentPlacedBuildingByPos(const Character& character) const;
    std::pair<engine::Vec3, engine::Vec3> GetMinMaxBound() const;

    // Put rooms there and take them away; the caller sets their cells: grid/loading.cpp
    engine::Shared<Building> addRoom(const engine::Shared<Building>& building);
    std::vector<int> removeRoom(RoomId room, GridId grid);
    void SetCells(const engine::Shared<Building>& room, CellState state, bool wholeColumns = false);
    void FreeCells(const std::vector<int>& cells, GridId grid);
    void SetMeshToGridPos(const engine::Shared<Building>& building, std::vector<std::function<void()>> afterLoad);
    void ReadyWithLoading();    ///< the saved farm, or a new one for who has none
    bool RoomBaseInit = false;  // all rooms are known
    bool InitIsReady = false;   // and are seen
    bool AllMeshedArePlaced() const { return InitIsReady; }
    std::vector<engine::Shared<Building>> GetBuildingProcesses() const;  ///< what is being built or upgraded
    bool AreBuildersBusy() const { return int(GetBuildingProcesses().size()) >= MaxBuildingProcesses; }

    // The land: grid/land.cpp
    void GrowArea(BuildingType side, int columns);
    void GrowAreaToSize(BuildingType side, int columns);
    void FillUpWithFields();
    void UpdateGridSize();
    void ResetGridSize(bool resetData);
    void ResetAllBuilding();

    // A new room: grid/building_site.cpp
    std::string RoomType;  // that is being placed
    std::vector<SlotSpace> GetSlotSpaces(GridId grid) const;
    std::vector<SlotSpace> GetSlotSpacesForRoom(const std::string& roomType);
    bool HasSlotSpacesForRoom(const std::string& roomType);
    void BuildRoomOnSlot(std::vector<SlotSpace> spaces, GridId grid);
    void UpdatePreview();

    // Where one comes best, for hints and guided steps: grid/best_places.cpp
    engine::Shared<Building> GetWorstPlacedStair(const std::string& plannedRoom) const;
    SlotSpace GetBestSlotSpace(const std::vector<SlotSpace>& spaces, const std::string& roomType, GridId grid) const;
    engine::Vec3 GetBestStairPosBySide(BuildingType side) const;
    engine::Vec3 GetPossibleSlotspaceCenter(GridId grid, const std::string& roomType);
    engine::Vec3 GetPossibleSlotspaceCenter(GridId grid, const SlotSpace& space) const;
    engine::Vec3 GetAvailableBuildingSlotPosition() const;

    // Taps that nobody else took: input/taps.cpp
    void ClickOnGrid();
    engine::Shared<Building> GetClickedRoom() const;
    void SelectForEdit();  ///< while a finger rests on the farm
    void ResetEdit();
    engine::Shared<Building> preCombineSelectedRoom, FullselectedBuildingForEdit;

    // Rebuilding the farm: edit/
    BaseState baseState = BaseState::BaseIdle;
    bool IsEditing() const { return baseState == BaseState::Edit || baseState == BaseState::EditBuilding; }
    bool CheckBaseState() const;  ///< nobody does anything, and no panel is open: flow/taps.cpp
    void ChangeState(int state);
    std::vector<EditorDeleteCopy> editorDeleteCopies;
    engine::Shared<Building> selectedDeletedCopie;
    void RemoveRoomFromGrid(const EventArgs& room);
    void SwitchRoomPosition(std::vector<SlotSpace> spaces, GridId grid);
    bool EditingIsValid() const;
    bool SwitchingIsValid() const;
    int HasUnassignRooms() const;
    int UnconnectedRooms() const;
    int HasOverhangingRooms() const;
    bool IsOverHanging(const Building& building) const;
    void CheckBuildingConnection(bool ignoreController);
    void AssignEditing();
    void SendDynamicToFreeSlots(std::vector<engine::Shared<Character>> characters, RoomId start, GridId grid,
                                bool move);
    void DisableAllItemsViews(bool keepBuildView, bool disableFrames, bool disablingHideUI);
    void EnableAllItemView(bool disablingHideUI);

    BOOST_DESCRIBE_CLASS(BaseGridSystem, (), (cellSize), (), ())

private:
    void Created() override;
    CellGrid& CellsOf(GridSystem& grid) const { return IsEditing() ? grid.m_EditcellGrid : grid.m_cellGrid; }
    const CellGrid* CellsOf(GridId grid) const;
    bool ReadGridSize();
    void DeleteOldEditorBuilding();
    void PlaceSaved(const std::vector<engine::Shared<Building>>& rooms);
    void PlaceFirst();
    void EnterEditMode();
    void LeaveEditMode();
    void CopyBuildingsToEditInventory();
    void ShowEverybodyAgain();
    void PlaceTakenRoom(std::vector<int> cells, GridId grid);
    void SelectCell();
    void SelectCellInEditMode();
    void UpdatePreviewEvents(const EventArgs& room);
    void RemovePreviews();
    void Buy(const SlotSpace& space, GridId grid);
    int GetPrioPointStair(const Building& stairs, bool isInTargetGrid) const;
    std::optional<GridPos> TappedCell(GridId grid) const;
    engine::Shared<Building> ControllerOf(const engine::Shared<Building>& room) const;

    /// Which room covers which cell.
    struct RoomDic {
        std::map<int, engine::Shared<Building>> m_rooms;
        std::vector<engine::Shared<Building>> m_roomIndices;  // in the order in which they came
    };
    std::map<int, RoomDic> roomDics, editRoomDics;  // by grid
    RoomDic& Registry(GridId grid) { return (IsEditing() ? editRoomDics : roomDics)[grid]; }
    const RoomDic* FindRegistry(GridId grid) const;
    std::vector<engine::Ref<engine::Object>> previews;
    BaseState OldbaseState = BaseState::BaseIdle;
    float countedTime = 0;  // a finger rests on this room
    engine::Shared<Building> selectedBuildingForEdit;
};

}  // namespace tundrel

#pragma once

#include <vector>

#include "engine/ui/rect.h"

namespace tundrel {

/// Something on the chopping board. It is in two once the knife has gone far enough over it, in one stroke or several.
class CuttableObjects : public engine::Component {
public:
    bool IsCutted() const { return m_isCutted; }
    bool IsUnder(engine::Vec2 screenPoint) const;
    void AddMoveVec(engine::Vec2 way) { velocitySum += glm::length(way); }
    bool CheckState() const { return velocitySum > CuttedThreshold; }
    /// Both parts fall from each other and fly off to there, in the world.
    void CutObject(engine::Vec3 target);

private:
    float CuttedThreshold = 50;
    float velocitySum = 0;
    bool m_isCutted = false;
    engine::Ref<engine::Object> m_whole, m_left, m_right;
    BOOST_DESCRIBE_CLASS(CuttableObjects, (engine::Component), (), (), (CuttedThreshold, m_whole, m_left, m_right))
};

/// The chopping board of the kitchen: puts new things on its free places.
class CuttingsRenderer : public engine::Component {
public:
    void StartKitchenMinigame();
    void spawnObjects(int most);  ///< at least one, if there is a free place
    int CurrentItems() const;     ///< that are still whole
    const std::vector<engine::Ref<CuttableObjects>>& Pieces() const { return spawnedObjects; }

private:
    std::vector<engine::Ref<CuttableObjects>> cuttableObjectsPrefab, spawnedObjects;
    std::vector<engine::Ref<engine::Object>> SpawnPositions;
    BOOST_DESCRIBE_CLASS(CuttingsRenderer, (engine::Component), (), (), (cuttableObjectsPrefab, SpawnPositions))
};

}  // namespace tundrel

#pragma once

#include <utility>
#include <vector>

#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/ui/canvas.h"
#include "world/hikes/hike_map_file.h"

namespace tundrel {

/// All that is seen of a hike, put up from its file: layers of paper that move past each other, the way with its
/// stones, and the sheet on the ground that pins and buttons hang from.
class HikeScenery {
public:
    void Build(engine::Object& map, const HikeMapFile& file);
    void MoveLayers(float cameraX);
    void MoveAir(double seconds);
    /// The way that she takes has other colours than the rest.
    void ShowRoute(const HikeRoute& route, const HikeMapFile& file);

    engine::Object& PutOnTheWay(const std::string& sprite, engine::Vec2 place) const;

    engine::Object& Ground() const { return *HikeLayer[std::size_t(AnchorIdx)]; }
    engine::Canvas& Pins() const { return *InteractionCanvas; }
    engine::Canvas& Buttons() const { return *m_buttons; }
    const std::vector<std::pair<int, engine::Ref<engine::BoxCollider>>>& Forks() const { return m_forks; }

    static engine::Vec3 At(engine::Vec2 place);       ///< from a point of the file to one on its layer
    static engine::Vec2 OnSheet(engine::Vec2 place);  ///< and to one on the sheet
    static float CameraAt(float x);                   ///< where the camera stands to have it in the middle
    static float LastCamera(const HikeMapFile& file) {
        return CameraAt((file.screens - 0.5f) * HikeMapFile::ScreenWidth);
    }

    /// Pins lie over the way, who walks over them, the foremost layers over her, and no leaf over a button.
    static constexpr int PinOrder = 105, WalkerOrder = 108, InFront = 300, ButtonOrder = 900;

private:
    struct Stretch {
        int from, to;
        std::vector<engine::Ref<engine::SpriteRenderer>> stones;
        bool isTaken = false;
    };
    void AddLayer(engine::Object& map, const HikeMapFile& file, int index);
    void AddAir(engine::Object& layer, const HikeMapFile::Thing& thing, int order);
    engine::Canvas& AddSheet(const char* name, int order);
    void LayStones(const HikeMapFile& file);
    void AddForks(const HikePathData& path);

    std::vector<engine::Ref<engine::Object>> HikeLayer;
    std::vector<float> LayerOffset;
    int AnchorIdx = 2;
    std::vector<Stretch> m_way;
    std::vector<std::pair<int, engine::Ref<engine::BoxCollider>>> m_forks;    // a tap there opens that way
    std::vector<std::pair<engine::Ref<engine::Object>, engine::Vec2>> m_air;  // with its speed
    engine::Ref<engine::Canvas> InteractionCanvas, m_buttons;
};

}  // namespace tundrel

#pragma once

#include <vector>

#include "economy/progress_manager.h"
#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {
class Camera;
}

namespace tundrel {

class Alpaca;

/// How a land or a place looks on the world map: its picture, its name on a sign, and the clouds over it. What is to be
/// seen, its WorldMapButtonBehavior says.
class PlaceOnMap : public engine::Component {
public:
    void Show(MapButtonState state);
    void Cover(bool on);  ///< with clouds
    void Dissolve();      ///< they part, one by one
    void PointAt(bool on);
    void SetCount(int count);  ///< of what waits there
    void SetOffer(bool isNew, bool hasHero);
    void StandUp(float delay);                          ///< as in a book that is opened
    void Refuse();                                      ///< tapped too early
    void SeeFrom(float x);                              ///< its clouds, if it has some, are nearer than the land
    void Welcome(const engine::Shared<Alpaca>& guest);  ///< one of the herd has come along
    const engine::Rect& Board() const { return m_board->GetRect(); }  ///< with its name

private:
    void Created() override;

    int m_nearness = 0;  // from the upper edge of the map: what is nearer lies over the rest
    bool m_isLand = false;
    engine::Ref<engine::SpriteRenderer> m_light;
    engine::Ref<engine::Animator> m_clouds;
    engine::Ref<engine::Object> m_sky, m_stand, m_guest, m_arrow, m_done, m_lock, m_replays, m_newOffer, m_heroOffer;
    engine::Ref<engine::Image> m_board;
    engine::Ref<engine::Text> m_name;

    BOOST_DESCRIBE_CLASS(PlaceOnMap, (engine::Component), (), (),
                         (m_nearness, m_isLand, m_light, m_clouds, m_sky, m_stand, m_guest, m_arrow, m_done, m_lock,
                          m_replays, m_newOffer, m_heroOffer, m_board, m_name))
};

/// All pictures of the world map. It is only there while it is shown.
class WorldMapPicture : public engine::Component {
public:
    std::vector<engine::Ref<PlaceOnMap>> Lands, Places;

    void ShowThread(int lands);               ///< of wool: it leads to so many lands
    void StandUp(const engine::Camera& eye);  ///< what it sees, from left to right

private:
    void LateFrame() override;

    engine::Ref<const engine::Camera> m_eye;
    std::vector<engine::Ref<engine::Object>> m_threads;

    BOOST_DESCRIBE_CLASS(WorldMapPicture, (engine::Component), (Lands, Places), (), (m_threads))
};

}  // namespace tundrel

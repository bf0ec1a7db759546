#pragma once

#include <vector>

#include "engine/render/rig.h"

namespace tundrel {

class BaseRoom;
class Building;
class Character;

/// What everybody on the farm does when something happens to him or beside him.
namespace gestures {

void Dust(engine::Vec3 place);  ///< something has come down there
/// Those who stand near turn to it and nod, the nearest first.
void Notice(engine::Vec3 place, const engine::Object* except = nullptr);
/// Who has come to stand beside somebody: both turn to each other.
void Meet(const Character& newcomer);
void Cheer(engine::Vec3 place);  ///< those who live around it are glad: a room is finished
/// A room comes into the house like a drawer; all neighbours feel a new one.
void PushIn(const Building& building, bool isNew);
/// All who work in the room are glad for a moment, one after the other.
void Rejoice(const BaseRoom& room, float after = 0);

}  // namespace gestures

/// Who is lifted off the page leaves his shape in the paper.
class PaperGap {
public:
    void Cut(engine::Object& figure);
    void Fill();  ///< he is back
    ~PaperGap() { Fill(); }

private:
    struct Piece {
        engine::Ref<engine::Rig> rig;
        engine::MaterialRef coat;
        bool outline, shadow;
    };
    std::vector<Piece> m_pieces;
};

}  // namespace tundrel

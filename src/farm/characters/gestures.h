#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/base/shared.h"
#include "engine/render/rig.h"
#include "engine/scene/routine.h"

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
/// Those who live around it are glad: a room is finished.
void Cheer(engine::Vec3 place, std::span<const engine::Object* const> except = {});
/// Runs along the way in about so many seconds, hops and laughs there for a while, and runs home. Ends where he is once
/// he isn't free any more.
engine::Routine RunToCheer(engine::Shared<Character> who, std::vector<engine::Vec3> way, float seconds,
                           engine::Vec3 home, std::function<bool()> isFree);
/// How far he will be seen to run: what lies out of sight he has done at once.
float LengthInSight(const std::vector<engine::Vec3>& way, const Character& who);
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

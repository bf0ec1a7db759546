#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "farm/characters/draw_order_entry.h"
#include "farm/characters/drawn_elements.h"
#include "items/look.h"

namespace tundrel {

class Alpaca;

/// One figure of an alpaca, dressed in its look: the ordinary one or that of heroes.
class AlpacaModelSet : public engine::Component {
public:
    void SetStatsToMaterial(const FullLook& fullLook, const engine::Shared<Alpaca>& alpaca, bool forceDisableAcc);
    void CheckAccessorie(int uniqueID);  ///< shows what the alpaca of that id wears; others don't care

    void SetInvisable();  ///< until SetVisable, or until all alpacas are shown again
    void SetVisable();

    void SetDrawOrder();  ///< each frame; on the farm somebody else orders the characters
    void SetDrawOrder(int& counter);

    int LayerOffsetOverride = 0;  // added to all orders when it is first dressed
    bool InitOnDefault = false;   // stands in the scene by hand and belongs to nobody
    engine::Ref<engine::Object> ParentObject;
    engine::Ref<engine::Rig> Figure;
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::BoxCollider> ClickCollider;
    engine::Ref<engine::Visual> BlobShadow;                // on the ground, behind all characters
    std::vector<std::string> HeroLibaries, HeroAnimators;  // by the hero's LibaryIndex

private:
    void Collect(int offset);
    void DressAsHero(int heroIndex);
    void DressAsAdult(const FullLook& look);
    void SetVisible(bool on);
    void ShowPart(const char* part, bool on);
    engine::Shared<Alpaca> MakeAlpacaOfScene() const;

    engine::Shared<Alpaca> m_alpaca;
    FullLook m_settedLook;
    DrawnElements m_elements;
    DrawOrderEntry m_entry;

    BOOST_DESCRIBE_CLASS(AlpacaModelSet, (engine::Component),
                         (LayerOffsetOverride, InitOnDefault, ParentObject, Figure, Animator, ClickCollider, BlobShadow,
                          HeroLibaries, HeroAnimators),
                         (), ())
};

}  // namespace tundrel

#pragma once

#include <vector>

#include "data/enums.h"
#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "farm/characters/draw_order_entry.h"
#include "farm/characters/drawn_elements.h"
#include "farm/characters/human_object.h"
#include "items/kinds/character_model.h"

namespace tundrel {

/// The figure of a human: workers, customers, bosses, and whoever is shown in a panel.
class HumanModel : public CharacterModel {
public:
    /// Chooses and dresses the body. Once dressed it changes only with what its worker has put on.
    void SkinHuman(const engine::Shared<Worker>& worker, HumanType humanType);
    void SkinBoss(int number);  ///< 1 to 10

    void SetAnimationMoveSpeed(float speed) override;
    void ResetAllAnimation() override;
    void SetDrawOrder(int& counter) override;
    void Trigger(const char* animation) override;

    engine::Ref<engine::Animator> Animator() const;  ///< none before a body is chosen

    engine::Ref<engine::Object> selectedHuman;  // the body that is shown
    engine::Ref<HumanObject> WomanObject, MaleObject;
    engine::Ref<engine::BoxCollider> ClickCollider;
    std::vector<engine::Ref<engine::Visual>> BlobShadow;  // on the ground, behind all characters
    bool InitOnDefault = false;                           // stands in the scene by hand and belongs to nobody

private:
    void Started() override;
    void Frame() override;
    void ShowBody(HumanObject& body);
    void Dress(HumanObject& body);

    engine::Shared<Worker> m_worker;
    HumanType m_kind{};
    uint m_worn = 0;  // all that he has put on, as one number
    DrawnElements m_elements;
    DrawOrderEntry m_entry;

    BOOST_DESCRIBE_CLASS(HumanModel, (engine::Component),
                         (selectedHuman, WomanObject, MaleObject, ClickCollider, BlobShadow, InitOnDefault), (), ())
};

}  // namespace tundrel

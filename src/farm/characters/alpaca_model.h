#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "farm/characters/alpaca_model_set.h"
#include "items/kinds/character_model.h"

namespace tundrel {

/// The figure of an alpaca wherever one is shown: on the farm, in panels, on the stage and on hikes.
class AlpacaModel : public CharacterModel {
public:
    /// Dresses it: the look, and what the alpaca wears unless forceDisableAcc.
    void SetStatsToMaterial(const FullLook& fullLook, const engine::Shared<Alpaca>& alpaca, bool forceDisableAcc);

    void SetAnimationMoveSpeed(float speed) override;
    void ResetAllAnimation() override;
    void SetDrawOrder(int& counter) override;
    void Trigger(const char* animation) override;
    void StartTalentMode();  ///< waits behind the curtain

    tundrel::AlpacaModelSet& GetModelSet() const { return *AlpacaModelSet.at(std::size_t(meshSet)); }
    engine::Ref<engine::BoxCollider> ClickCollider() const { return GetModelSet().ClickCollider; }
    engine::Ref<engine::Animator> Animator() const { return GetModelSet().Animator; }
    engine::Ref<engine::Object> ParentObject() const { return GetModelSet().ParentObject; }
    engine::Ref<engine::Visual> BlobShadow() const { return GetModelSet().BlobShadow; }

    std::vector<engine::Ref<tundrel::AlpacaModelSet>> AlpacaModelSet;  // 0 the ordinary figure, 1 that of heroes
    int meshSet = 0;
    bool CheckAccessoryListener = true;  // changes clothes at once when the player does
    bool TalentMode = false;

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    static void LeaveStage(const tundrel::AlpacaModelSet& figure);
    void CheckAccessorie(int uniqueID) { GetModelSet().CheckAccessorie(uniqueID); }

    bool m_isAdult = false;

    BOOST_DESCRIBE_CLASS(AlpacaModel, (engine::Component), (AlpacaModelSet, CheckAccessoryListener, TalentMode), (), ())
};

}  // namespace tundrel

#include "farm/characters/alpaca_model.h"

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

static const engine::KnownType<AlpacaModel> known;

void AlpacaModel::Created() {
    if (CheckAccessoryListener)
        Bus::StartIDListening(EventName::ChangeAlpacaAccessoire, this, &AlpacaModel::CheckAccessorie);
}

void AlpacaModel::Started() {
    SetAnimationMoveSpeed(0);
    if (const auto animator = Animator()) FallOutOfStep(*animator);
}

void AlpacaModel::Frame() { GetModelSet().SetDrawOrder(); }

void AlpacaModel::SetStatsToMaterial(const FullLook& fullLook, const engine::Shared<Alpaca>& alpaca,
                                     bool forceDisableAcc) {
    const bool hasHeroFigure = AlpacaModelSet.size() > 1;
    const int before = meshSet;
    meshSet = alpaca->IsHeroAlpaca() && hasHeroFigure ? 1 : 0;
    if (TalentMode && meshSet != before) LeaveStage(*AlpacaModelSet.at(std::size_t(before)));
    if (!TalentMode)
        for (std::size_t i = 0; i < AlpacaModelSet.size(); ++i)
            AlpacaModelSet[i]->ParentObject->SetActive(int(i) == meshSet);
    m_isAdult = alpaca->isAdult();
    GetModelSet().SetStatsToMaterial(fullLook, alpaca, forceDisableAcc);
    if (IsBodyOf(*alpaca)) GetModelSet().SetDrawOrder();
}

void AlpacaModel::SetAnimationMoveSpeed(float speed) {
    const auto animator = Animator();
    if (!animator) return;
    ResetAllAnimation();
    animator->SetFloat("Speed", speed);
    animator->KeepsState = true;
}

void AlpacaModel::ResetAllAnimation() {
    const auto animator = Animator();
    if (!animator) return;
    animator->SetFloat("Speed", 0);
    for (const char* pose : {"IsOnStage", "IsLying"}) animator->SetBool(pose, false);
    if (!m_isAdult) return;
    for (const char* pose : {"IsShearing", "IsLove1", "IsLove2", "IsBarberShop1", "IsBarberShop2", "IsFitness1",
                             "IsFitness2", "IsFitness3", "IsSleeping", "IsEating"})
        animator->SetBool(pose, false);
}

void AlpacaModel::SetDrawOrder(int& counter) { GetModelSet().SetDrawOrder(counter); }

void AlpacaModel::Trigger(const char* animation) {
    if (const auto animator = Animator()) animator->SetTrigger(animation);
    if (TalentMode && BlobShadow()) BlobShadow()->Visible = true;
}

void AlpacaModel::StartTalentMode() {
    TalentMode = true;
    for (const auto& set : AlpacaModelSet) {
        set->ParentObject->SetActive(true);
        LeaveStage(*set);
    }
}

/// Behind the curtain, with the shadow.
void AlpacaModel::LeaveStage(const tundrel::AlpacaModelSet& figure) {
    if (figure.Animator) figure.Animator->SetTrigger("TalentShowStart");
    if (figure.BlobShadow) figure.BlobShadow->Visible = false;
}

}  // namespace tundrel

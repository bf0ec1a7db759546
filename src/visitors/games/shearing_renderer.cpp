#include "visitors/games/shearing_renderer.h"

#include <tuple>

#include "engine/render/material.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

using namespace engine;

static const KnownType<ShearingStage> stages;
static const KnownType<ShearingRenderer> renderers;

namespace {

MaterialRef Shear(const std::shared_ptr<Texture>& mask, bool isShorn) {
    const auto look = Material::Make("Shear");
    look->Set("_Blend", mask);
    look->Set("_Shorn", isShorn ? 1 : 0);
    return look;
}

}  // namespace

FullLook ShearingRenderer::GetShearedLook(FullLook look) {
    look.ParentBodyIndex = 2;
    look.ParentHeadIndex = 9;
    return look;
}

// --- One of both

void ShearingStage::Show(const Shared<Alpaca>& alpaca, bool isShorn, std::function<void()> afterLoad) {
    Bring(alpaca->ItemTypeName(), [this, alpaca, isShorn, afterLoad = std::move(afterLoad)](Object&) {
        const auto look = alpaca->GetCustomView().value_or(Customview{}).GetFullLook();
        Model()->SetStatsToMaterial(isShorn ? ShearingRenderer::GetShearedLook(look) : look, alpaca, true);
        // Only so one sees where the comb has been
        Model()->GetModelSet().Figure->Coat->Set("_Shorn", isShorn ? 1 : 0);
        afterLoad();
    });
}

AlpacaModel* ShearingStage::Model() const {
    return Figure() ? Figure()->GetInChildren<AlpacaModel>(true).Get() : nullptr;
}

Vec2 ShearingStage::BodyPlace() const {
    if (!Model()) return Vec2(0);
    const Vec2 size = object().Get<Rect>()->Size();
    const Vec2 place(Vec3(Model()->GetModelSet().Figure->BonePlace("body")[3]) - Figure()->WorldPosition());
    return place / Vec2(m_height * size.x / size.y, m_height);
}

// --- Both

void ShearingRenderer::SetShearingAlpaca(const Shared<Alpaca>& alpaca, std::shared_ptr<Texture> mask) {
    initPosition.reset();
    m_sway = Vec2(0);
    for (const auto& [stage, twin, isShorn] :
         {std::tuple(m_woolly, m_woollyTwin, false), std::tuple(m_shorn, m_shornTwin, true)}) {
        const auto look = Shear(mask, isShorn);
        stage->object().Get<RawImage>()->SetMaterial(look);
        twin->SetMaterial(look);
        twin->SetTexture(nullptr);
    }
    m_woolly->Show(alpaca, false, [this] { Begin(); });
    m_shorn->Show(alpaca, true, [this] { Begin(); });
}

/// Once both are there they move as one.
void ShearingRenderer::Begin() {
    if (!m_woolly->Model() || !m_shorn->Model()) return;
    for (const auto& stage : {m_woolly, m_shorn}) {
        const auto animator = stage->Model()->Animator();
        animator->SetBool("IsShearingGame", true);
        animator->Play("IsShearingGame");
    }
    initPosition = m_shorn->BodyPlace();
}

void ShearingRenderer::Giggle(bool on) {
    for (const auto& stage : {m_woolly, m_shorn})
        if (stage->Model()) stage->Model()->Animator()->SetBool("IsTickled", on);
}

/// The way that was mown stays on the body.
void ShearingRenderer::Frame() {
    if (!initPosition) return;
    m_sway = m_shorn->BodyPlace() - *initPosition;
    for (const auto& stage : {m_woolly, m_shorn})
        stage->object().Get<RawImage>()->GetMaterial()->SetOffset("_Blend", -m_sway);
    m_woollyTwin->SetTexture(m_woolly->object().Get<RawImage>()->GetTexture());
    m_shornTwin->SetTexture(m_shorn->object().Get<RawImage>()->GetTexture());
}

void ShearingRenderer::Celebrate() {
    for (const auto& stage : {m_woolly, m_shorn}) {
        if (!stage->Model()) continue;
        const auto animator = stage->Model()->Animator();
        animator->SetBool("IsShearingGame", false);
        animator->SetTrigger("Happy");
        for (const char* eye : {"EyeLeft", "EyeRight"})
            stage->Model()->GetModelSet().Figure->SetLabel(eye, "Eye_Amazed");
    }
}

}  // namespace tundrel

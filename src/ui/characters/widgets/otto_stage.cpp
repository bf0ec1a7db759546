#include "ui/characters/widgets/otto_stage.h"

#include "engine/render/rig.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/otto.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

using namespace engine;

static const KnownType<OttoStage> known;

void OttoStage::Shown() {
    const auto otto = std::make_shared<Alpaca>(0, std::string(Alpaca::ADAULT_KEY), std::nullopt, InventoryOwner::Init);
    Bring(otto->ItemTypeName(), [this, otto](Object& figure) {
        const auto model = figure.GetInChildren<AlpacaModel>(true);
        model->SetStatsToMaterial(FullLook{}, otto, true);
        DressAsOtto(*model);
        if (m_chews.empty()) return;
        Rig& rig = *model->GetModelSet().Figure;
        rig.SetLabel("Snack", Name(m_chews));
        rig.FindPart("Snack")->Visible = true;
    });
}

}  // namespace tundrel

#include "ui/trading/team_portrait.h"

#include "farm/edit/preview_render_manager.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

void ShowPortrait(engine::RawImage& picture, const engine::Shared<Item>& who) {
    picture.Visible = false;
    if (!PreviewRenderManager::instance || !who) return;
    const auto alpaca = engine::Cast<Alpaca>(who);
    const auto kind = !alpaca             ? RenderPreview::Worker
                      : alpaca->isAdult() ? RenderPreview::Alpaca
                                          : RenderPreview::AlpacaBaby;
    PreviewRenderManager::instance->SetRenderTexture(who->UniqueID, kind, picture, [&picture](const auto& face) {
        picture.SetTexture(face);
        picture.Visible = true;
    });
}

}  // namespace tundrel

/*
 * Puts painted faces of alpacas and workers into pictures and opens their sheets by event. The
 * face arrives through a callback, so the picture is hidden first and shown once its texture is
 * set.
 */
#include "ui/trading/team_portrait.h"

#include <utility>

#include "core/event_bus.h"
#include "farm/edit/preview_render_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;

void ShowPortrait(engine::RawImage& picture, const Shared<Item>& who, std::function<bool()> isStillHis) {
    picture.Visible = false;
    // Without a render manager or without anybody to paint, the picture stays hidden.
    if (!PreviewRenderManager::instance || !who) return;
    const auto alpaca = engine::Cast<Alpaca>(who);
    // Whoever is not an alpaca is painted as a worker.
    const auto kind = !alpaca             ? RenderPreview::Worker
                      : alpaca->isAdult() ? RenderPreview::Alpaca
                                          : RenderPreview::AlpacaBaby;
    PreviewRenderManager::instance->SetRenderTexture(who->UniqueID, kind, picture,
                                                     [&picture, isStillHis = std::move(isStillHis)](const auto& face) {
                                                         // A picture may have been given to somebody else
                                                         // meanwhile; a late face is then dropped and leaves
                                                         // the newer one alone. Without a check the face is
                                                         // always taken.
                                                         if (isStillHis && !isStillHis()) return;
                                                         picture.SetTexture(face);
                                                         picture.Visible = true;
                                                     });
}

void OpenSheetOf(const Shared<Item>& who, bool mustStay) {
    if (const auto alpaca = engine::Cast<Alpaca>(who))
        return Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(alpaca, {.valueBool = mustStay})});
    Bus::TriggerEventGeneric(EventName::OpenHumanUI,
                             {EventArgSpec(engine::Cast<Worker>(who), {.valueBool = mustStay})});
}

}  // namespace tundrel

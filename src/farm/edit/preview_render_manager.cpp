#include "farm/edit/preview_render_manager.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/device.h"
#include "engine/render/rig.h"
#include "engine/render/snapshots.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/scene_cover.h"

namespace tundrel {

using engine::Ref, engine::Shared, engine::Vec3;

static const engine::KnownType<PreviewRenderManager> known;

static RenderPreview KindOf(const Item& character) {
    const auto* alpaca = dynamic_cast<const Alpaca*>(&character);
    return !alpaca ? RenderPreview::Worker : alpaca->isAdult() ? RenderPreview::Alpaca : RenderPreview::AlpacaBaby;
}

void PreviewRenderManager::Created() {
    instance = this;
    Inventory::QueueAction(*this, [this] {
        for (const auto& alpaca : Inventory::Instance().GetAllFarmAlpacas(false)) UpdateID(alpaca->UniqueID, false);
        for (const auto& worker : Inventory::Instance().GetWorker(InventoryOwner::Me))
            UpdateID(worker->UniqueID, false);
        Inventory::Instance().OnRemoved(this, [this](uint id) { Deregister(id); });
    });
}

// --- Who asks

void PreviewRenderManager::SetRenderTexture(uint id, RenderPreview kind, const engine::Component& asker,
                                            std::function<void(const Picture&)> use) {
    const auto there = keyValuePairs.find(id);
    if (there != keyValuePairs.end() && there->second.RenderPreview == kind) return use(there->second.RenderTexture);
    Deregister(id);
    actionDict[id] = {const_cast<engine::Component*>(&asker), std::move(use)};
    UpdateID(id, false);
}

void PreviewRenderManager::UpdateID(uint UID, bool forceUpdate) {
    if (forceUpdate) Deregister(UID);
    if (!std::ranges::count(renderqueue, UID)) renderqueue.push_back(UID);
}

void PreviewRenderManager::Deregister(uint UID) { keyValuePairs.erase(UID); }

void PreviewRenderManager::Deliver(uint id) {
    const auto picture = keyValuePairs.find(id);
    if (picture == keyValuePairs.end()) return;
    if (auto waiting = actionDict.extract(id); waiting && waiting.mapped().asker)
        engine::Guarded("a portrait", [&] { waiting.mapped().use(picture->second.RenderTexture); });
}

// --- The painter

/// One a frame, and first those whom somebody waits for; while the farm is loading it has better things to do. Behind
/// the first picture nobody else is drawn.
void PreviewRenderManager::Frame() {
    constexpr float MinRenderStepTime = 0.2f;
    auto next = std::ranges::find_if(renderqueue, [this](uint id) { return actionDict.contains(id); });
    if (next == renderqueue.end() && !SceneCover::Instance) next = renderqueue.begin();
    if (next == renderqueue.end()) return;
    m_stepCounter += engine::clock::Delta();
    if (m_stepCounter <= MinRenderStepTime && ItemFactory::Instance->m_isInLoadingBurst) return;
    const uint id = *next;
    const auto character = Inventory::Instance().GetItemByID(id);
    const bool canBeDrawn = engine::Cast<Alpaca>(character) || engine::Cast<Worker>(character);
    if (canBeDrawn && !ModelOf(character->ItemTypeName())) return;  // it comes in a later frame
    m_stepCounter = 0;
    std::erase(renderqueue, id);
    if (!canBeDrawn) return;
    engine::snapshots::Queue("portrait " + std::to_string(character->UniqueID),
                             [self = Ref<PreviewRenderManager>(this), character] {
                                 if (!self || character->IsDeleted) return;
                                 self->Render(character);
                                 self->Deliver(character->UniqueID);
                             });
}

Ref<engine::Object> PreviewRenderManager::ModelOf(const std::string& type) {
    const auto [model, isNew] = m_models.try_emplace(type);
    if (isNew)
        ItemFactory::Instance->LoadBundle(type, this, [this, type](engine::Object& main) {
            auto& copy = main.Copy(&object());
            copy.SetActive(false);
            for (const auto& part : copy.GetAllInChildren<engine::Visual>(true))
                part->object().Layer = m_eye->object().Layer;
            m_models[type] = &copy;
        });
    return model->second;
}

/// The ring that a head fills: how far its middle lies from the bone, and its radius, in units of the figure.
struct HeadRing {
    engine::Vec2 middle;
    float radius;
};

/// Only the head, in a ring in the lower half of the picture, whatever the size of the body.
void PreviewRenderManager::Render(const Shared<Item>& character) {
    const int pixels = engine::device::Size().y < 900 ? 256 : 320;
    constexpr HeadRing OfAlpaca{{-0.036f, 0.252f}, 0.625f}, OfPerson{{-0.044f, 0.372f}, 0.45f};
    auto& model = ModelOf(character->ItemTypeName())->Copy(&object());  // a worker keeps the body that he got first
    model.SetActive(true);
    if (const auto alpaca = engine::Cast<Alpaca>(character))
        model.GetInChildren<AlpacaModel>()->SetStatsToMaterial(alpaca->GetCustomView()->GetFullLook(), alpaca, false);
    if (const auto worker = engine::Cast<Worker>(character))
        model.GetInChildren<HumanModel>()->SkinHuman(worker, HumanType::Employee);
    const auto figure = model.GetInChildren<engine::Rig>();
    const auto& ring = engine::Cast<Alpaca>(character) ? OfAlpaca : OfPerson;
    const auto head = figure->BonePlace("head");
    const float scale = glm::length(Vec3(head[1])), radius = ring.radius * scale;
    m_eye->Size = 2 * radius;
    m_eye->object().SetWorldPosition(Vec3(head[3]) + Vec3(ring.middle * scale + engine::Vec2(0, radius), -10));
    m_eye->Target = engine::RenderTexture::GetLarge(pixels, pixels);
    m_eye->RenderNow();
    keyValuePairs[character->UniqueID] = {KindOf(*character), std::exchange(m_eye->Target, nullptr)};
    model.DestroyNow();
}

}  // namespace tundrel

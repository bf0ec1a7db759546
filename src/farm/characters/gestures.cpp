#include "farm/characters/gestures.h"

#include <algorithm>
#include <utility>

#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "farm/base_room.h"
#include "farm/character_model.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

namespace {

/// The figure inside hops: its object's place belongs to the room, and to whoever walks.
Ref<Object> Body(const Character& character) {
    const auto rig = character.SpawnedMesh ? character.SpawnedMesh->GetInChildren<Rig>() : nullptr;
    return rig ? Ref<Object>(&rig->object()) : nullptr;
}

void HopLater(Component& owner, Ref<Object> body, float seconds, float height) {
    owner.After(seconds, [body, height] {
        if (body) feel::Hop(*body, height);
    });
}

}  // namespace

void gestures::Dust(Vec3 place) {
    if (ObjectPooler::instance) ObjectPooler::instance->SpawnFromPool("FX_Dust", place);
}

void gestures::Notice(Vec3 place, const Object* except) {
    constexpr float Sight = 7, First = 0.1f, PerUnit = 0.06f, Nod = 0.1f;
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::Me)) {
        const auto character = Cast<Character>(moveable);
        if (!character || !character->SpawnedMesh || character->SpawnedMesh.Get() == except) continue;
        const Vec3 way = place - character->SpawnedMesh->WorldPosition();
        const auto model = character->SpawnedMesh->GetInChildren<CharacterModel>();
        const auto body = Body(*character);
        if (!model || !body || glm::length(Vec2(way)) > Sight) continue;
        const float later = First + PerUnit * glm::length(Vec2(way));
        model->After(later, [model, way] { model->SetViewDir(way); });
        HopLater(*model, body, later, Nod);
    }
}

void gestures::PushIn(const Building& building, bool isNew) {
    const auto room = building.GetSpawnedMesh();
    if (!room) return;
    const Vec3 place = room->WorldPosition();
    const float width = 2 * building.GetRoomGridCenterPosition().x;
    const auto touches = [place, width, isNew] {
        for (const float share : {0.1f, 0.5f, 0.9f}) Dust(place + Vec3(share * width, 0, 0));
        if (!isNew) return;
        PlaySound(SoundType::Base_UnderConstruction);
        Notice(place + Vec3(width / 2, 0, 0));
    };
    feel::Land(*room, room->Position() + Vec3(0, 0.35f, -1.9f), touches, 0.4f);  // from the front, not through the roof
}

void gestures::Rejoice(const BaseRoom& room, float after) {
    constexpr float Apart = 0.1f, Glad = 1.1f;
    static const Name Happy("IsHappy");
    for (const auto& place : room.GetAllRoomSlots()) {
        const auto character = place->assignedDynamic();
        const auto body = character && place->canAnimate ? Body(*character) : nullptr;
        const auto animator = body ? character->SpawnedMesh->GetInChildren<Animator>() : nullptr;
        if (!animator) continue;
        animator->After(after, [animator] { animator->SetBool(Happy, true); });
        animator->After(after + Glad, [animator] { animator->SetBool(Happy, false); });
        HopLater(*animator, body, after, 0.4f);
        after += Apart;
    }
}

void PaperGap::Cut(Object& figure) {
    Fill();
    static const MaterialRef hole = [] {
        const auto paper = Material::Make("Drag");
        paper->Set("_DragColor", Color::Hex(0xF3E3C3));
        return paper;
    }();
    for (const auto& rig : figure.GetAllInChildren<Rig>()) {
        m_pieces.push_back({rig, rig->Coat, rig->Outline, rig->Shadow});
        rig->Coat = hole;
        rig->Outline = rig->Shadow = false;
    }
}

void PaperGap::Fill() {
    for (const auto& [rig, coat, outline, shadow] : std::exchange(m_pieces, {}))
        if (rig) rig->Coat = coat, rig->Outline = outline, rig->Shadow = shadow;
}

}  // namespace tundrel

#include "farm/characters/gestures.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "items/kinds/character_model.h"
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

constexpr float Nod = 0.1f;

struct Witness {
    Ref<CharacterModel> model;
    Ref<Object> body;
    Vec3 way;  // to what he sees
    float later;

    void Turn() const {
        model->After(later, [model = model, way = way] { model->SetViewDir(way); });
    }
};

std::vector<Witness> Around(Vec3 place, std::span<const Object* const> except, float sight = 7) {
    constexpr float First = 0.1f, PerUnit = 0.06f;
    std::vector<Witness> all;
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::All)) {
        const auto character = Cast<Character>(moveable);
        if (!character || !character->SpawnedMesh || std::ranges::count(except, character->SpawnedMesh.Get())) continue;
        const Vec3 way = place - character->SpawnedMesh->WorldPosition();
        const auto model = character->SpawnedMesh->GetInChildren<CharacterModel>();
        const auto body = Body(*character);
        const float distance = glm::length(Vec2(way));
        if (model && body && distance <= sight) all.push_back({model, body, way, First + PerUnit * distance});
    }
    return all;
}

void BeGlad(const Ref<Animator>& animator, float after, float seconds = 1.1f) {
    static const Name Happy("IsHappy");
    animator->After(after, [animator] { animator->SetBool(Happy, true); });
    animator->After(after + seconds, [animator] { animator->SetBool(Happy, false); });
}

}  // namespace

void gestures::Dust(Vec3 place) {
    if (ObjectPooler::instance) ObjectPooler::instance->SpawnFromPool("FX_Dust", place);
}

void gestures::Notice(Vec3 place, const Object* except) {
    for (const auto& witness : Around(place, {&except, 1})) {
        witness.Turn();
        HopLater(*witness.model, witness.body, witness.later, Nod);
    }
}

void gestures::Meet(const Character& newcomer) {
    constexpr float Beside = 2.5f;
    const auto body = Body(newcomer);
    if (!body) return;
    const Object* self = newcomer.SpawnedMesh.Get();
    const auto others = Around(newcomer.SpawnedMesh->WorldPosition(), {&self, 1}, Beside);
    const auto nearest = std::ranges::min_element(others, {}, &Witness::later);
    if (nearest == others.end()) return;
    const auto model = newcomer.SpawnedMesh->GetInChildren<CharacterModel>();
    model->SetViewDir(-nearest->way);
    HopLater(*model, body, 0, Nod);
    nearest->Turn();
    HopLater(*nearest->model, nearest->body, nearest->later, Nod);
}

void gestures::Cheer(Vec3 place, std::span<const Object* const> except) {
    constexpr float High = 0.3f, Again = 0.65f;
    for (const auto& witness : Around(place, except)) {
        witness.Turn();
        if (const auto animator = witness.model->object().GetInChildren<Animator>()) BeGlad(animator, witness.later);
        for (const float hop : {0.0f, Again}) HopLater(*witness.model, witness.body, witness.later + hop, High);
    }
}

static float LengthOf(const std::vector<Vec3>& way, Vec3 from) {
    float length = 0;
    for (const Vec3 point : way) length += glm::distance(std::exchange(from, point), point);
    return length;
}

static bool IsSeen(Vec3 place) {
    constexpr float Around = 1.5f;
    const auto camera = Camera::Main();
    if (!camera) return true;
    const Vec2 screen = camera->PixelSize();
    return std::ranges::any_of(std::array{-Around, Around}, [&](float aside) {
        const Vec3 seen = camera->WorldToScreen(place + Vec3(aside, 0, 0));
        return seen.z > 0 && seen.x > 0 && seen.x < screen.x && seen.y > -0.2f * screen.y && seen.y < screen.y;
    });
}

/// Of a long way he has come all that nobody could see. What is left begins with where he is then.
static std::vector<Vec3> InSight(std::vector<Vec3> way, Vec3 here) {
    constexpr float LongWay = 8, Step = 0.5f;
    while (!way.empty() && LengthOf(way, here) > LongWay) {
        const Vec3 next = MoveTowards(here, way.front(), Step);
        if (IsSeen(here) || IsSeen(next)) break;
        here = next;
        if (here == way.front()) way.erase(way.begin());
    }
    way.insert(way.begin(), here);
    return way;
}

float gestures::LengthInSight(const std::vector<Vec3>& way, const Character& who) {
    const auto seen = InSight(way, who.SpawnedMesh->WorldPosition());
    return LengthOf(seen, seen.front());
}

/// The farther he lives, the faster he runs: he doesn't want to miss it.
static Routine Run(Character& who, const std::vector<Vec3>& way, float seconds, const std::function<bool()>& isFree) {
    constexpr float Slowest = 3.5f, Fastest = 8.5f, Feet = 3;
    const float speed = std::clamp(LengthOf(way, who.SpawnedMesh->WorldPosition()) / seconds, Slowest, Fastest);
    for (const Vec3 point : way)
        while (isFree() && who.SpawnedMesh->WorldPosition() != point) {
            const Vec3 here = who.SpawnedMesh->WorldPosition();
            who.SetAnimationSpeed(Feet);
            who.SetDir(point - here);
            who.SpawnedMesh->SetWorldPosition(MoveTowards(here, point, speed * clock::Delta()));
            co_await NextFrame();
        }
    if (isFree()) who.SetAnimationSpeed(0);
}

Routine gestures::RunToCheer(Shared<Character> who, std::vector<Vec3> way, float seconds, Vec3 home,
                             std::function<bool()> isFree) {
    constexpr float Back = 3, Apart = 0.62f;
    constexpr int Hops = 4;
    who->ResetAllAnimation();
    const auto seen = InSight(way, who->SpawnedMesh->WorldPosition());
    who->SpawnedMesh->SetWorldPosition(seen.front());
    co_await Run(*who, seen, seconds, isFree);
    if (!isFree()) co_return;
    if (const auto animator = who->SpawnedMesh->GetInChildren<Animator>()) BeGlad(animator, 0, Apart * float(Hops));
    for (int hop = 0; hop < Hops && isFree(); ++hop) {
        if (const auto body = Body(*who)) feel::Hop(*body, 0.35f);
        const double next = clock::Now() + double(Apart);
        co_await Until([isFree, next] { return !isFree() || clock::Now() >= next; });
    }
    if (!isFree()) co_return;
    std::ranges::reverse(way);
    way.push_back(home);
    co_await Run(*who, way, Back, isFree);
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
    constexpr float Apart = 0.1f;
    for (const auto& place : room.GetAllRoomSlots()) {
        const auto character = place->assignedDynamic();
        const auto body = character && place->canAnimate ? Body(*character) : nullptr;
        const auto animator = body ? character->SpawnedMesh->GetInChildren<Animator>() : nullptr;
        if (!animator) continue;
        BeGlad(animator, after);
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

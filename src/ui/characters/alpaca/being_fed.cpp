#include "ui/characters/alpaca/being_fed.h"

#include "core/event_bus.h"
#include "engine/render/camera.h"
#include "engine/render/render_texture.h"
#include "engine/render/rig.h"
#include "engine/scene/feel.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

namespace {

/// Before whoever stands on the stage.
Object& MakePicture(Object& stage, const char* sprite, float size) {
    Object& picture = Object::Make(sprite, stage.Parent());
    picture.SetIndex(stage.Index() + 1);
    picture.Add<Rect>().SetSize(Vec2(size));
    auto& image = picture.Add<Image>();
    image.SetSprite(sprite);
    image.TakesPresses = false;
    return picture;
}

/// A place on the stage, as shares of it from its lower left corner.
Vec3 PlaceOn(const Object& stage, Vec2 share) {
    const Box box = stage.Get<Rect>()->Local();
    return Vec3(stage.WorldMatrix() * Vec4(box.min + box.size * share, 0, 1));
}

/// Where her mouth is seen just now: the camera of the stage paints the picture that is shown there, with some air
/// above.
Vec3 MouthOn(const Object& stage) {
    constexpr float Air = 1.15f;
    const auto picture = stage.Get<RawImage>()->GetTexture();
    for (const Object* root : world::Roots()) {
        const auto camera = root->Name() == "Stage" ? root->GetInChildren<Camera>() : nullptr;
        const auto figure = camera && camera->Target == picture ? root->GetInChildren<Rig>() : nullptr;
        if (!figure) continue;
        const Vec2 size = stage.Get<Rect>()->Size();
        const Vec2 place(Vec3(figure->BonePlace("jaw")[3]) - camera->object().WorldPosition());
        const float seen = 2 * camera->Size / Air;
        return PlaceOn(stage, {0.5f + place.x / seen * size.y / size.x, (place.y + camera->Size) / seen});
    }
    return PlaceOn(stage, {0.32f, 0.6f});
}

void RiseHeart(Object& stage, int which) {
    constexpr float Rises = 0.9f, High = 130, Shrinks = 0.14f;
    constexpr float Sizes[] = {56, 66, 46};
    constexpr auto Wine = Color::Hex(0x8A2E3C), Coral = Color::Hex(0xEC7760);
    Object& heart = MakePicture(stage, "fx-heart", Sizes[which]);
    heart.Get<Image>()->SetColor(which % 2 == 0 ? Wine : Coral);
    heart.SetWorldPosition(PlaceOn(stage, {0.5f + 0.07f * float(which), 0.7f + 0.05f * float(which % 2)}));
    heart.SetScale(Vec3(0.01f));
    Tween::Sequence()
        .Append(Tween::MoveY(heart, High, Rises).Relative())
        .Insert(0, Tween::Scale(heart, 1, 0.2f).Ease(Ease::OutBack))
        .Append(Tween::Scale(heart, 0.01f, Shrinks))
        .RealTime()
        .OnEnd([&heart] { heart.Destroy(); });
}

}  // namespace

Routine BeFed(CharacterStage& stage, Object& button, int streak) {
    constexpr float SeesIt = 0.16f, Arrives = 0.42f, Chews = 1.75f, ChewsAgain = 0.75f, Joy = 34, Apart = 0.08f;
    Object& place = stage.object();
    Object& berry = MakePicture(place, "item-PowerBonbon", 58);
    berry.SetIndex(place.Parent()->ChildCount() - 1);
    berry.SetWorldPosition(button.WorldPosition());
    const Vec3 mouth = glm::inverse(place.Parent()->WorldMatrix()) * Vec4(MouthOn(place), 1);
    feel::Fly(berry, mouth).RealTime().OnEnd([&berry] { berry.Destroy(); });
    PlaySound(SoundType::UI_Click_Nr2);
    co_await Seconds(SeesIt);
    KVREventManager::TriggerEventWithID(EventName::TriggerBonbonAnimationInUIRenderer, streak);
    co_await Seconds(Arrives - SeesIt);
    feel::Squash(place, 0.5f).RealTime();
    PlaySound(SoundType::Useable_Treats);
    co_await Seconds((streak == 1 ? Chews : ChewsAgain) - Arrives);
    feel::Hop(place, Joy).RealTime();
    PlaySound(SoundType::Alpaca_Buy);
    for (int heart = 0; heart < 3; ++heart) {
        RiseHeart(place, heart);
        co_await Seconds(Apart);
    }
}

}  // namespace tundrel

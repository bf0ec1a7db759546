#include "ui/characters/alpaca/being_fed.h"

#include "core/event_bus.h"
#include "engine/scene/feel.h"
#include "engine/ui/image.h"
#include "scenes/play_sound.h"

namespace tundrel::being_fed {

using namespace engine;

namespace {

constexpr Vec2 Mouth{-0.03f, -0.15f};  // from the jaw, when it is wide open

/// Before all that lies on the sheet; its place is that of the screen.
Object& MakePicture(const CharacterStage& stage, const std::string& sprite, Vec3 place, float size) {
    Object& picture = Object::Make(sprite, stage.object().Parent());
    picture.Add<Rect>().SetSize(Vec2(size));
    auto& image = picture.Add<Image>();
    image.SetSprite(sprite);
    image.TakesPresses = false;
    picture.SetWorldPosition(place);
    return picture;
}

Vec3 SeenFrom(const Object& picture, Vec3 place) {
    return glm::inverse(picture.Parent()->WorldMatrix()) * Vec4(place, 1);
}

/// For as long as its routine runs, in whichever way that ends.
struct Held {
    ~Held() {
        if (thing) thing->Destroy();
    }
    Ref<Object> thing;
};

void DropCrumbs(const CharacterStage& stage) {
    constexpr Vec2 Ways[] = {{-46, -60}, {-20, -84}, {14, -78}, {44, -56}};
    constexpr float High = 34, Falls = 0.38f;
    constexpr auto Wine = Color::Hex(0x8A2E3C), Brick = Color::Hex(0xC94B3B);
    int count = 0;
    for (const Vec2 way : Ways) {
        Object& crumb = MakePicture(stage, "fx-dot", stage.PlaceOf("jaw", Mouth), count % 2 == 0 ? 15 : 11);
        crumb.Get<Image>()->SetColor(++count % 2 == 0 ? Wine : Brick);
        Tween::Sequence()
            .Append(Tween::Jump(crumb, crumb.Position() + Vec3(way, 0), High, Falls))
            .Append(Tween::Scale(crumb, 0.01f, 0.1f))
            .RealTime()
            .OnEnd([&crumb] { crumb.Destroy(); });
    }
}

void RiseHearts(const CharacterStage& stage) {
    struct Heart {
        Vec2 from;  // the middle of her face
        float size;
        Color color;
    };
    constexpr auto Wine = Color::Hex(0x8A2E3C), Coral = Color::Hex(0xEC7760);
    static constexpr Heart Hearts[] = {{{-118, 10}, 56, Wine}, {{104, 46}, 66, Coral}, {{-84, 74}, 46, Coral}};
    constexpr float Rises = 0.9f, High = 96, Shrinks = 0.14f, Apart = 0.08f;
    double second = 0;
    for (const Heart& one : Hearts) {
        Object& heart = MakePicture(stage, "fx-heart", stage.PlaceOf("face"), one.size);
        heart.SetPosition(heart.Position() + Vec3(one.from, 0));
        heart.SetScale(Vec3(0.01f));
        heart.Get<Image>()->SetColor(one.color);
        Tween::Sequence()
            .Insert(second, Tween::MoveY(heart, High, Rises).Relative())
            .Insert(second, Tween::Scale(heart, 1, 0.2f).Ease(Ease::OutBack))
            .Append(Tween::Scale(heart, 0.01f, Shrinks))
            .RealTime()
            .OnEnd([&heart] { heart.Destroy(); });
        second += Apart;
    }
}

}  // namespace

Routine TakeBerry(CharacterStage& stage, Object& price, int streak) {
    constexpr float Offered = 0.14f, Arrives = 0.42f;
    feel::Rest(stage.object());
    Object& berry = MakePicture(stage, "item-PowerBonbon", price.WorldPosition(), 88);
    const Held held{&berry};
    berry.SetScale(Vec3(0.3f));
    Tween::Scale(berry, 1, Offered).Ease(Ease::OutBack).RealTime();
    PlaySound(SoundType::UI_Click_Nr2);
    stage.TurnRight();
    Bus::TriggerEventWithID(EventName::TriggerBonbonAnimationInUIRenderer, streak);
    co_await Seconds(Offered);
    feel::Fly(berry, SeenFrom(berry, stage.PlaceOf("jaw", Mouth))).RealTime();
    co_await Seconds(Arrives);
}

Routine Enjoy(CharacterStage& stage) {
    constexpr float Chews = 0.22f, Joy = 34;
    feel::Squash(stage.object(), 0.5f).RealTime();
    PlaySound(SoundType::Useable_Treats);
    RiseHearts(stage);
    for (int bite = 0; bite < 2; ++bite) {
        DropCrumbs(stage);
        co_await Seconds(Chews);
    }
    feel::Hop(stage.object(), Joy).RealTime();
    PlaySound(SoundType::Alpaca_Buy);
}

void Give(CharacterStage& stage, const std::string& sprite, const Color& color, const Object& to,
          std::function<void()> arrives) {
    constexpr float Arc = 90;
    Object& picture = MakePicture(stage, sprite, stage.PlaceOf("hair"), 64);
    picture.Get<Image>()->SetColor(color);
    feel::Fly(picture, SeenFrom(picture, to.WorldPosition()), Arc)
        .RealTime()
        .OnEnd([&picture, arrives = std::move(arrives)] {
            picture.Destroy();
            arrives();
        });
}

}  // namespace tundrel::being_fed

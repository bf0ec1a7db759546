#include "scenes/intro_animation_click_behavior.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/rect.h"
#include "items/kinds/character_model.h"
#include "scenes/painted_farm.h"

namespace tundrel {

using namespace engine;

static const KnownType<IntroAnimationClickBehavior> known;

namespace {

bool WasTapped() {
    const auto& pointer = input::GetPointer();
    return (pointer.isUp && !pointer.wasCancelled) || input::WasPressed("Escape");
}

/// A page seen from above becomes narrower towards the fold.
Tween Tilt(Object& page, float to, float seconds, Ease ease) { return Tween::ScaleY(page, to, seconds).Ease(ease); }

}  // namespace

void IntroAnimationClickBehavior::Created() {
    m_blanket.emplace();
    m_book->SetActive(false);
    m_corner->SetActive(false);
    for (Object* page : m_pages->Children()) page->SetActive(false);
}

PaintedFarm& IntroAnimationClickBehavior::Farm() const { return *m_pages->GetInChildren<PaintedFarm>(true); }

void IntroAnimationClickBehavior::Resumed() {
    constexpr float ScreenIsBack = 0.1f;
    After(ScreenIsBack, [this] { Farm().PaintAgain(); });
}

void IntroAnimationClickBehavior::Begin(std::vector<StoryHero> heroes) {
    Farm().Heroes = std::move(heroes);
    Start(Tell());
}

Routine IntroAnimationClickBehavior::Tell() {
    co_await NextFrame();
    Farm().Paint();  // while all lies still
    co_await Open();
    for (int i = 0; i < m_pages->ChildCount(); ++i) {
        const Ref<Object> page = &m_pages->Child(i);
        if (i > 0) co_await Turn(&m_pages->Child(i - 1), page);
        co_await StandUp(page);
        co_await WaitForTap();
    }
    AnimationIsCompleted = true;
}

Routine IntroAnimationClickBehavior::Open() {
    const double opens = clock::Now() + 1.4;
    co_await NextFrame();
    co_await Until([opens] { return clock::Now() >= opens || WasTapped(); });
    TouchSounds::Play("whoosh");
    Tilt(*m_cover, 0, 0.18f, Ease::InQuad);
    co_await Seconds(0.18f);
    m_cover->SetActive(false);
    m_book->SetActive(true);
    m_book->SetScale({1, 0.02f, 1});
    Object& first = m_pages->Child(0);
    first.SetActive(true);
    for (const auto& sheet : PaperPicture::SheetsOf(first)) sheet->Lie();
    first.SetScale({1, 0.02f, 1});
    for (Object* part : {&*m_book, &first}) Tilt(*part, 1, 0.3f, Ease::OutBack);
    co_await Seconds(0.25f);
}

/// What stands folds down, the near ones first. The lower page is lifted, and its back is the sky of the next scene.
Routine IntroAnimationClickBehavior::Turn(Ref<Object> from, Ref<Object> to) {
    constexpr float Half = 0.17f;
    m_corner->SetActive(false);
    TouchSounds::Play("whoosh_2");
    for (const auto& sheet : PaperPicture::SheetsOf(*from)) sheet->Fold();
    co_await Seconds(0.15f);
    for (const auto& sheet : PaperPicture::SheetsOf(*from)) sheet->Lie();

    to->SetActive(true);
    for (const auto& sheet : PaperPicture::SheetsOf(*to)) sheet->Lie();
    Object &sky = *to->Find("Sky"), &ground = *from->Find("Ground");
    sky.SetActive(false);
    const int place = from->Index();
    from->SetIndex(to->Index());  // over the next one
    Tilt(ground, 0, Half, Ease::InQuad);
    co_await Seconds(Half);
    from->SetIndex(place);
    sky.SetActive(true);
    sky.SetScale({1, 0.02f, 1});
    Tilt(sky, 1, Half, Ease::OutQuad);
    co_await Seconds(Half);
    from->SetActive(false);
}

Routine IntroAnimationClickBehavior::StandUp(Ref<Object> page) {
    const double stands = clock::Now() + PaperPicture::Rise(*page);
    co_await NextFrame();
    co_await Until([stands] { return clock::Now() >= stands || WasTapped(); });
    for (const auto& sheet : PaperPicture::SheetsOf(*page)) sheet->Stand();
}

/// The folded corner shows where it goes on.
Routine IntroAnimationClickBehavior::WaitForTap() {
    m_corner->SetActive(true);
    m_corner->SetScale(Vec3(0.2f));
    Tween::Scale(*m_corner, 1, 0.25f).Ease(Ease::OutBack);
    const double begun = clock::Now();
    int lifts = 0;
    for (co_await NextFrame(); !WasTapped(); co_await NextFrame()) {
        if (int((clock::Now() - begun) / 4) == lifts) continue;
        ++lifts;
        Tween::Scale(*m_corner, 1.14f, 0.2f).LoopForthAndBack(2);
    }
}

/// All grows out of the picture but the painted farm, and that fills it in the end. What stands in front is nearer: it
/// passes first. Only who lives on the farm runs home.
Routine IntroAnimationClickBehavior::Fly(float seconds) {
    constexpr float Near = 8, Sink = 700;
    m_corner->SetActive(false);
    const auto page = m_pages->Children().back();
    PaintedFarm& farm = Farm();
    farm.Paint();
    struct Part {
        Ref<Object> thing;
        Vec3 place, scale;
        std::optional<std::pair<Vec2, float>> home = {};
    };
    std::vector<Part> parts, people;
    for (Object* part : object().Children())  // also what lies beside the book
        if (part->Name() != "Table") parts.push_back({part, part->Position(), part->Scale()});
    page->Find("Sky")->SetActive(false);  // the farm has its own
    for (const auto& sheet : PaperPicture::SheetsOf(*page))
        if (sheet->order > 1) people.push_back({&sheet->object(), sheet->object().Position(), Vec3(1)});
    for (const auto& hero : farm.Heroes)
        for (auto& part : people)
            if (hero.body && part.thing->Name() == hero.sheet) part.home = farm.HomeOf(hero);
    const float growth = farm.Growth();
    const Vec3 middle(glm::inverse(object().WorldMatrix()) * Vec4(farm.Middle(), 1));
    const Vec3 still = middle * growth / (growth - 1);  // the point that all flies away from
    const Vec3 fold = m_pages->Position();

    TouchSounds::Play("whoosh_3");
    farm.DropMends();
    Tween::Fade(*page->Find("Crease")->Get<Image>(), 0, seconds);
    const double begun = clock::Now();
    for (float share = 0; share < 1; co_await NextFrame()) {
        share = std::min(float(clock::Now() - begun) / seconds, 1.0f);
        const float way = Eased(Ease::InOutSine, share), grown = std::pow(growth, way);
        for (const auto& [part, place, scale, home] : parts) {
            part->SetPosition(still + grown * (place - still));
            part->SetScale(grown * scale);
        }
        const float nearer = std::pow(Near / growth, way);
        for (const auto& [who, place, scale, home] : people) {
            if (home) {
                who->SetPosition(glm::mix(place, Vec3(home->first, 0), way));
                who->SetScale(Vec3(std::lerp(1.0f, home->second, way)));
                continue;
            }
            who->SetPosition(still - fold + nearer * (place + fold - still) - Vec3(0, Sink * way * way, 0));
            who->SetScale(nearer * scale);
        }
    }
    HasArrived = true;
}

void IntroAnimationClickBehavior::GiveWay(float seconds) {
    for (const auto& hero : Farm().Heroes) {
        const auto sheet = m_pages->Children().back()->Find(hero.sheet);
        const auto model = sheet && hero.body ? hero.body->GetInChildren<CharacterModel>() : nullptr;
        if (!model) continue;
        model->SetViewDir({-sheet->Find("Cut")->Scale().x, 0, 0});  // all are drawn looking to the left
        m_inTheBook.emplace_back(*hero.body);
    }
    for (Object* part : object().Children()) part->SetActive(part == m_pages.Get());
    const auto stays = [this](const Object& part) {
        return &part == &Farm().object() || std::ranges::count(Farm().Heroes, part.Name(), &StoryHero::sheet);
    };
    for (Object* part : m_pages->Children().back()->Children()) part->SetActive(stays(*part));
    Farm().Fade(seconds);
    m_blanket.reset();
}

}  // namespace tundrel

#include "framework/panel_motion.h"

#include <algorithm>
#include <string_view>

#include "engine/scene/feel.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui_panel.h"

namespace tundrel::panel_motion {

using namespace engine;

namespace {

struct Part {
    std::string_view name;
    Vec2 from;
};
constexpr Part Parts[] = {{"Onlooker", {0, -560}}, {"Safe/Guest", {0, -560}}, {"Bystander", {0, -560}},
                          {"Speaker", {0, -560}},  {"Purse", {0, 100}},       {"Strip", {0, 100}},
                          {"Behind", {0, -760}},   {"Stage", {0, -760}},      {"Drawer", {0, -560}},
                          {"Low", {0, -240}},      {"Sheet", {640, 0}}};
constexpr const char *Card = "Card", *Shade = "Shade";

/// It moves with that one.
bool LiesOnAnother(const Object& paper, const Object& panel) {
    for (const Object* under = paper.Parent(); under && under != &panel; under = under->Parent())
        if (under->Name() == Card || std::ranges::count(Parts, under->Name(), &Part::name) > 0) return true;
    return false;
}

// --- Coming

constexpr float InSeconds = 0.28f, ShadeFalls = 0.16f;

/// What lies on the paper comes after it, line by line, and so do the lines of a list.
void Follow(const Object& content, std::vector<Tween>& motions, int& line) {
    constexpr int Most = 8;
    for (Object* child : content.Children()) {
        if (!child->IsActive() || line == Most) continue;
        if (const auto list = child->Get<ScrollView>())
            Follow(list->Content().object(), motions, line);
        else
            motions.push_back(feel::Follow(*child, line++).RealTime());
    }
}

// --- Leaving

void Go(const Ref<Rect>& picture, Tween motion) {
    motion.RealTime().OnEnd([picture] {
        if (picture) picture->object().Destroy();
    });
}

void ShrinkToNothing(const Rect& card) {
    if (const auto picture = ui::TakeAfterimage(card))
        Go(picture, Tween::Scale(picture->object(), 0, 0.18f).Ease(Ease::InBack));
}

/// In the direction of the one that it hangs on or stands on; none for a card.
Vec2 NearEdge(const Rect& part) {
    constexpr float Near = 70;
    const Canvas* canvas = part.GetCanvas();
    if (!canvas) return Vec2(0);
    const Vec2 sheet = canvas->object().Get<Rect>()->Size();
    const Vec2 a = part.ToScreen(part.Local().min) / canvas->Scale(),
               b = part.ToScreen(part.Local().max()) / canvas->Scale();
    struct Edge {
        float gap, way;
        Vec2 side;
    };
    const Edge edges[] = {{a.x, b.x, {-1, 0}},
                          {sheet.x - b.x, sheet.x - a.x, {1, 0}},
                          {a.y, b.y, {0, -1}},
                          {sheet.y - b.y, sheet.y - a.y, {0, 1}}};
    const Edge* nearest = nullptr;
    for (const Edge& edge : edges)
        if (edge.gap < Near && (!nearest || edge.way < nearest->way)) nearest = &edge;
    return nearest ? nearest->side : Vec2(0);
}

constexpr float Farther = 24;  // than over the edge

constexpr float ShortWay = 0.14f, LongWay = 0.18f;  // seconds

/// Over the edge in that direction.
void GoOver(const Rect& part, Vec2 edge, float longest = LongWay) {
    constexpr float Short = 260;
    const auto picture = ui::TakeAfterimage(part);
    if (!picture) return;
    const Vec2 sheet = picture->GetCanvas()->object().Get<Rect>()->Size(), at = picture->Position(),
               half = picture->Size() / 2.f;
    const Vec2 way = glm::mix(at + half, sheet - at + half, glm::step(Vec2(0), edge)) + Farther;
    const float seconds = glm::length(way * edge) < Short ? ShortWay : longest;
    Go(picture, Tween::Move(*picture, at + way * edge, seconds).Ease(Ease::InQuad));
}

bool FillsTheScreen(const Rect& part) {
    const Box screen{Vec2(0), ui::ScreenSize()};
    return part.ToScreen(part.Local().min).x <= 1 && part.ToScreen(part.Local().min).y <= 1 &&
           glm::all(glm::greaterThanEqual(part.ToScreen(part.Local().max()), screen.size - 1.f));
}

bool HidesAll(const Object* part) {
    const auto rect = part->Get<Rect>();
    if (!rect || !part->IsActiveSelf() || part->Name() == Shade || !FillsTheScreen(*rect)) return false;
    const auto picture = part->Get<Graphic>();
    return (picture && picture->GetColor().a == 1) || std::ranges::any_of(part->Children(), HidesAll);
}

/// It hides everything and has no papers of its own: a stage, a feast. Also asked before it is shown.
bool IsOneSheet(const Object& panel) {
    constexpr std::string_view Papers[] = {"Drawer", "Low", "Sheet", Card};
    const auto has = [&](std::string_view name) {
        const Object* paper = panel.Find(name).Get();
        while (paper && paper != &panel && paper->IsActiveSelf()) paper = paper->Parent();
        return paper == &panel;
    };
    return std::ranges::none_of(Papers, has) && (has("Behind") || std::ranges::any_of(panel.Children(), HidesAll));
}

void LeaveParts(const Object& parent) {
    for (Object* child : parent.Children()) {
        const auto rect = child->Get<Rect>();
        if (!rect || !child->IsActive()) continue;
        const auto* known = std::ranges::find(Parts, child->Name(), &Part::name);
        if (child->Name() == Shade) {
            const auto shade = child->Copy(&rect->GetCanvas()->object()).Get<Rect>();
            Go(shade, Tween::Fade(*shade->object().Get<Image>(), 0, 0.14f).Ease(Ease::Linear));
        } else if (child->Name() == Card) {
            ShrinkToNothing(*rect);
        } else if (known != std::end(Parts)) {
            GoOver(*rect, glm::sign(known->from));
        } else if (!FillsTheScreen(*rect)) {
            LeaveAlone(*rect);
        } else if (child->Get<Graphic>()) {
            GoOver(*rect, {0, -1});
        } else {
            LeaveParts(*child);
        }
    }
}

}  // namespace

std::vector<Tween> Enter(UIPanel& panel) {
    ui::LayoutChanged();
    std::vector<Tween> motions;
    const auto rise = [&](Object& paper) {  // from below, on squarer screens, too
        const Vec3 home = paper.Position();
        paper.SetPosition(home - Vec3(0, panel.object().Get<Rect>()->Height() + 40, 0));
        motions.push_back(Tween::Move(paper, home, 0.26f).Ease(Ease::OutCubic).RealTime());
    };
    if (IsOneSheet(panel.object())) {
        rise(panel.object());
        return motions;
    }
    const auto find = [&](std::string_view name) {
        const auto part = panel.object().Find(name);
        return part && part->IsActive() ? part : nullptr;
    };
    const bool hasGround = find("Behind") || find("Stage");
    for (const auto& part : Parts) {
        const auto paper = find(part.name);
        if (!paper || LiesOnAnother(*paper, panel.object())) continue;
        // What fills the screen must not swing past its place: its edge would show. What stands before it comes along.
        if (hasGround && part.from.y < 0) {
            rise(*paper);
            continue;
        }
        const Vec3 home = paper->Position();
        paper->SetPosition(home + Vec3(part.from, 0));
        const bool isUpright = part.from.x == 0;  // who speaks may change sides meanwhile
        motions.push_back((isUpright ? Tween::MoveY(*paper, home.y, InSeconds) : Tween::Move(*paper, home, InSeconds))
                              .Ease(Ease::OutBack)
                              .RealTime());
    }
    const auto bubble = motions.empty() ? find("Safe/Paper") : nullptr;  // beside what it is about
    if (const auto card = bubble ? bubble : find(Card)) {
        card->SetScale(Vec3(0.8f));
        motions.push_back(Tween::Scale(*card, 1, InSeconds).Ease(Ease::OutBack).RealTime());
    }
    if (const auto shade = find(Shade))
        if (const auto image = shade->Get<Image>()) {
            const Color full = image->GetColor();
            image->SetColor({full.r, full.g, full.b, 0});
            motions.push_back(Tween::Fade(*image, full.a, ShadeFalls).Ease(Ease::Linear).RealTime());
        }
    // On a feast, which has no paper, everything comes in its own time
    int line = 0;
    if (const auto content = find("Content"); content && LiesOnAnother(*content, panel.object()))
        Follow(*content, motions, line);
    return motions;
}

void LeaveAlone(const Rect& part) {
    const Vec2 edge = NearEdge(part);
    edge != Vec2(0) ? GoOver(part, edge) : ShrinkToNothing(part);
}

void LeaveOver(const Rect& part, Vec2 edge) { GoOver(part, edge, ShortWay); }

void ArriveAlone(Rect& part) {
    const Vec2 edge = NearEdge(part);
    const Vec3 home = part.object().Position();
    part.object().SetPosition(home + Vec3(edge * (part.Size() + Farther), 0));
    Tween::Move(part.object(), home, InSeconds).Ease(Ease::OutBack).RealTime();
}

void MakeRoom(const UIPanel& panel, const UIPanel& next) {
    if (!panel.IsFullscreen() || !(next.IsFullscreen() || IsOneSheet(next.object()))) return Leave(panel);
    const auto picture = ui::TakeAfterimage(*panel.object().Get<Rect>());
    if (picture) picture->object().Destroy(float(CoverSeconds));
}

void Leave(const UIPanel& panel) {
    if (IsOneSheet(panel.object()))
        GoOver(*panel.object().Get<Rect>(), {0, -1});
    else
        LeaveParts(panel.object());
}

}  // namespace tundrel::panel_motion

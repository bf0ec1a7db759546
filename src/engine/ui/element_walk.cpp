/*
 * Flattens the tree below a canvas into lists in drawing order, then draws from them or tests
 * points against them. Read fills the lists anew; Draw and IsAt come after it and follow raw
 * pointers, so the elements must outlive that use. Clips are known by their index, and each leads
 * to the one around it until -1, so that a whole chain of masks fits into one number per item.
 */
#include "engine/ui/element_walk.h"

#include "engine/base/log.h"
#include "engine/render/particles.h"

namespace engine {

void ElementWalk::Read(const Canvas& canvas) {
    clips.clear();
    items.clear();
    showers.clear();
    if (const auto rect = canvas.object().Get<Rect>())
        Visit(*rect, rect->Local(), EnterMasks(canvas.object().Parent()));
}

void ElementWalk::Read(const Rect& part) {
    clips.clear();
    items.clear();
    showers.clear();
    Visit(part, part.Local(), -1);
}

void ElementWalk::Draw(DrawList& list, int order) const {
    int clip = -1;
    auto shower = showers.begin();
    const auto drawShowers = [&](std::size_t after) {
        // A shower noted after three items is drawn over items 0 to 2 and under item 3.
        for (; shower != showers.end() && shower->after <= after; ++shower) {
            ChangeClip(list, clip, shower->clip);
            clip = shower->clip;
            Guarded("particles", [&] { shower->particles->DrawOnSheet(list, order); });
        }
    };
    for (std::size_t i = 0; i < items.size(); ++i) {
        const auto& item = items[i];
        drawShowers(i);
        ChangeClip(list, clip, item.clip);
        clip = item.clip;
        if (clip >= 0 && !list.Sees(item.area, item.graphic->object().WorldMatrix())) continue;
        Guarded("an element", [&] { item.graphic->Draw(list, item.area, order); });
    }
    drawShowers(items.size());
    // Pops whatever is still entered, so that pushes and pops balance.
    ChangeClip(list, clip, -1);
}

/// A canvas below another draws itself, but the masks of the outer one cut it all the same.
int ElementWalk::EnterMasks(const Object* around) {
    if (!around) return -1;
    // The recursion comes first, so that masks further out are stored before those inside them.
    const int outer = EnterMasks(around->Parent());
    const Rect* rect = around->Get<Rect>().Get();
    if (!rect || !rect->m_clips) return outer;
    clips.push_back({rect, rect->Local(), outer});
    return int(clips.size()) - 1;
}

void ElementWalk::Visit(const Rect& rect, const Box& area, int clip) {
    // A mask's own graphics get the clip around it; its own clip counts only for what lies on it.
    for (Graphic* graphic : rect.m_graphics)
        if (graphic->Visible && graphic->IsEnabled() && graphic->IsAlive()) items.push_back({graphic, area, clip});
    // Without any such system the walk does not look for effects at all.
    const bool hasShowers = ParticleSystem::CountOnSheets() > 0;
    if (hasShowers) NoteShowers(rect.object(), clip);
    if (rect.m_clips) {
        clips.push_back({&rect, area, clip});
        clip = int(clips.size()) - 1;
    }
    const Object& object = rect.object();
    for (int i = 0; i < object.ChildCount(); ++i) {
        const Object& child = object.Child(i);
        if (!child.IsActive()) continue;
        const Rect* childRect = child.Get<Rect>().Get();
        if (!childRect && hasShowers) VisitLoose(child, clip);
        if (!childRect || childRect->m_canvas) continue;  // a canvas below another draws itself
        Visit(*childRect, childRect->Settled().LocalIn(area.size), clip);
    }
}

void ElementWalk::NoteShowers(const Object& object, int clip) {
    const auto particles = object.Get<ParticleSystem>();
    // An order other than 0 takes the shower out of all masks.
    if (particles && particles->IsOnSheet() && particles->Visible && particles->IsEnabled())
        showers.push_back({particles.Get(), particles->Order == 0 ? clip : -1, items.size()});
}

/// Effects are no elements: they have a place, but no rectangle.
void ElementWalk::VisitLoose(const Object& object, int clip) {
    // Below an object without a rectangle only showers are gathered; a Rect further down adds no
    // items.
    if (object.Get<Canvas>()) return;
    NoteShowers(object, clip);
    for (int i = 0; i < object.ChildCount(); ++i)
        if (object.Child(i).IsActive()) VisitLoose(object.Child(i), clip);
}

bool ElementWalk::IsAt(const Item& item, Vec2 screenPoint) const {
    // Of two that touch each other, the edge between them belongs to one.
    const auto isUnder = [screenPoint](const Rect& rect) {
        const auto local = rect.FromScreen(screenPoint);
        return local && rect.Local().Contains(*local);
    };
    // Each mask of the chain must contain the point, not just the innermost.
    for (int clip = item.clip; clip >= 0; clip = clips[std::size_t(clip)].outer)
        if (!isUnder(*clips[std::size_t(clip)].rect)) return false;
    return isUnder(item.graphic->GetRect());
}

void ElementWalk::ChangeClip(DrawList& list, int from, int to) const {
    // The clip further out always has the lower number.
    if (from == to) return;
    // Between clips 1 and 2, both inside 0, this pops 1 and pushes 2 while 0 stays. The higher
    // number is left first, until both sides meet at a common clip or at -1.
    if (from > to) {
        list.PopClip();
        ChangeClip(list, clips[std::size_t(from)].outer, to);
    } else {
        const Clip& inner = clips[std::size_t(to)];
        ChangeClip(list, from, inner.outer);
        list.PushClip(inner.area, inner.rect->object().WorldMatrix());
    }
}

}  // namespace engine

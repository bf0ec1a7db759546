/*
 * Measures elements from the inside out and places them from the outside in. A group asks its
 * members for their sizes, which may ask groups inside them; then it gives each its place, and the
 * walk goes on into the children. Changes arrive in two ways: Rect::Touch queues an element, and
 * RunChanged compares the signature of each shown group with that of its last layout. Both lead to
 * the outermost element whose size may follow, and the walk starts there, repeated while it still
 * causes changes.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>

#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/element_walk.h"
#include "engine/ui/graphic.h"

namespace engine {

static const KnownType<Row> knownRow;
static const KnownType<Column> knownColumn;
static const KnownType<Grid> knownGrid;
static const KnownType<LayoutItem> knownItem;
static const KnownType<FitContent> knownFit;

namespace {

struct Member {
    Rect* rect;
    Vec2 size;
    float weight;
    Vec2 drawn;
    float most;  // of what is left over it can fill
};

/// The last one counts: who writes a grid into a template that has a column wants the grid.
Ref<LayoutGroup> GroupOf(const Object& object) {
    const auto groups = object.GetAll<LayoutGroup>();
    return groups.empty() ? nullptr : groups.back();
}

Vec2 ContentSize(const Rect& element, bool freeWidth) {
    // A group counts before a graphic, so a panel with a background is as large as its members
    // need, not as its picture.
    if (const auto group = GroupOf(element.object())) return group->PreferredSize();
    if (const auto graphic = element.object().Get<Graphic>())
        return graphic->PreferredSize(freeWidth ? 0 : element.Width());
    return element.Size();
}

/// What its own components make of an element, whatever is around it.
Vec2 OwnSize(const Rect& rect) {
    Vec2 size = rect.Size();
    // FitContent wins over the group's own Fit, which sets the size along its direction only.
    if (const auto fit = rect.object().Get<FitContent>()) {
        const Vec2 content = ContentSize(rect, fit->Width);
        if (fit->Width) size.x = content.x;
        if (fit->Height) size.y = content.y;
    } else if (const auto group = GroupOf(rect.object()); group && group->Fit) {
        size[group->Direction()] = group->PreferredSize()[group->Direction()];
    }
    return size;
}

/// How high each of so many lines is when they share the window around them; 0 when they don't.
float SharedHeight(const LayoutGroup& group, std::size_t lines) {
    const auto rect = group.object().Get<Rect>();
    const auto window = rect ? rect->ParentRect() : nullptr;
    if (group.Lines.y <= 0 || lines == 0 || !window) return 0;
    // One spacing is added because each line below carries one of its own, though the last needs
    // none.
    const float room = window->Height() - group.Padding.Both().y + group.Spacing;
    const float whole = std::max(1.0f, std::floor(room / (group.Lines.x + group.Spacing)));
    // With a window of 410, no padding, spacing 10 and Lines of 90 to 130, room is 420 and 4 lines
    // fit. Six lines get 420 / 4 - 10 = 95 each, so that whole ones fill the window; two would get
    // 200 and stop at 130.
    return std::min(room / std::min(whole, float(lines)) - group.Spacing, group.Lines.y);
}

/// A stretched grid can't fill more than its cells may grow.
float MostOf(const Rect& rect) {
    const auto group = GroupOf(rect.object());
    const auto* grid = dynamic_cast<const Grid*>(group.Get());
    if (!grid || !grid->Stretch) return std::numeric_limits<float>::max();
    const float needed = grid->PreferredSize().y - grid->Padding.Both().y + grid->Spacing;
    // Finds the number of lines from the height: two lines of 100 with spacing 10 need 220, and
    // 220 / 110 is 2. The cells may grow by MostStretch, the gaps and the padding not at all.
    const float lines = std::round(needed / (grid->Cell.y + grid->Spacing));
    return needed + lines * grid->Cell.y * (Grid::MostStretch - 1) - grid->Spacing + grid->Padding.Both().y;
}

std::vector<Member> MembersOf(const LayoutGroup& group) {
    std::vector<Member> members;
    const Object& object = group.object();
    for (int i = 0; i < object.ChildCount(); ++i) {
        const Object& child = object.Child(i);
        // Its own switch counts, not those above it, so a group can be measured while something
        // around it is hidden.
        if (!child.IsActiveSelf()) continue;
        const auto rect = child.Get<Rect>();
        const auto item = child.Get<LayoutItem>();
        if (!rect || (item && item->Ignored)) continue;
        // MostOf is a height, so it limits growth only where members stand one above the other.
        Member member{rect.Get(), OwnSize(*rect), item ? item->Weight : 0, item ? item->Drawn : Vec2(0),
                      group.Direction() == 1 ? MostOf(*rect) : std::numeric_limits<float>::max()};
        // What takes a share of the rest starts from nothing: else its last share would count as its size.
        if (member.weight > 0) member.size[group.Direction()] = 0;
        // Comes after the weight, so that one with both starts from its preferred size and grows
        // from there. 0 is a real size; below 0 means unset.
        if (item && item->Preferred.x >= 0) member.size.x = item->Preferred.x;
        if (item && item->Preferred.y >= 0) member.size.y = item->Preferred.y;
        members.push_back(member);
    }
    if (const float height = SharedHeight(group, members.size()); height > 0)
        for (Member& member : members)
            if (member.size.y >= group.Lines.x) member.size.y = height;  // a lower one is just being folded
    return members;
}

// The order counts: two children that change places give another sum.
void Mix(std::size_t& sum, int value) { sum = (sum ^ std::size_t(value)) * 1099511628211u; }

/// Gives what is left over to those who want a share of it, and returns what nobody can fill.
float ShareOut(std::vector<Member>& members, int along, float rest) {
    const auto takes = [along](const Member& member) { return member.weight > 0 && member.size[along] < member.most; };
    while (rest > 0.01f) {
        float weights = 0;
        for (const Member& member : members) weights += takes(member) ? member.weight : 0;
        if (weights == 0) return rest;
        const float share = rest / weights;
        for (Member& member : members) {
            if (!takes(member)) continue;
            const float taken = std::min(share * member.weight, member.most - member.size[along]);
            member.size[along] += taken;
            rest -= taken;
        }
    }
    return rest;
}

// With too little room the rest is negative: at -20, Center juts out by 10 at both ends, and End
// by 20 at the beginning.
float Lead(Align align, float rest) { return align == Align::Start ? 0 : align == Align::Center ? rest / 2 : rest; }

/// `corner` is the upper left one, measured from the upper left of the parent, down and right.
void PutAt(const Member& member, Vec2 corner, Vec2 size) {
    Rect& rect = *member.rect;
    // Positions now count from the parent's upper left corner, with up as positive: hence the
    // minus before heights that count downwards.
    rect.SetAnchor({0, 1});
    if (member.drawn.x > 0) {
        // A drawn one keeps the size it was made for and is scaled as a whole: 200 by 100 in a
        // place of 100 by 100 gets scale 0.5 and lies in the middle.
        const float scale = std::min(size.x / member.drawn.x, size.y / member.drawn.y);
        const Vec2 middle = corner + size / 2.0f, toPivot = (rect.Pivot() - 0.5f) * member.drawn * scale;
        rect.object().SetScale(Vec3(scale));
        rect.SetSize(member.drawn);
        rect.SetPosition({middle.x + toPivot.x, toPivot.y - middle.y});
        return;
    }
    rect.SetSize(size);
    // The position is that of the pivot: corner (10, 20), size 100 by 40 and a pivot in the middle
    // give (60, -40).
    rect.SetPosition({corner.x + rect.Pivot().x * size.x, -corner.y - (1 - rect.Pivot().y) * size.y});
}

}  // namespace

/// All that waits for the next layout, and the walk that does it.
struct LayoutPass {
    // Plain pointers, so Hidden must take out what Shown has put in.
    std::vector<LayoutGroup*> groups;  // shown ones
    std::vector<Ref<Rect>> touched;
    bool isRunning = false;
    bool hasChanged = false;

    void Run(Object& root);
    void RunChanged();

private:
    static void Arrange(Object& object);
    static bool IsArranged(const Rect& rect);
    static Rect& Outermost(Rect& rect);
};

static LayoutPass& ThePass() {
    static LayoutPass pass;
    static const world::OnReset onReset([] { ThePass() = {}; });
    return pass;
}

void LayoutPass::Arrange(Object& object) {
    if (const auto rect = object.Get<Rect>()) {
        // Before the group arranges, because it reads its room from this size.
        rect->SetSize(OwnSize(*rect));
        if (const auto group = GroupOf(object)) {
            group->Arrange();
            // Taken afterwards, as the signature contains the size that was just set; else the
            // next comparison would find a change that is none.
            group->m_laidOut = group->Signature();
        }
    }
    for (int i = 0; i < object.ChildCount(); ++i) Arrange(object.Child(i));
}

void LayoutPass::Run(Object& root) {
    constexpr int MostRounds = 4;  // texts change their height with their width, and groups follow them
    // While this is set, Touch asks for another round instead of filling the queue.
    const Meanwhile running(isRunning);
    for (int round = 0; round < MostRounds; ++round) {
        hasChanged = false;
        Arrange(root);
        if (!hasChanged) break;
    }
}

bool LayoutPass::IsArranged(const Rect& rect) { return GroupOf(rect.object()) || rect.object().Get<FitContent>(); }

/// Whose size may follow from this one's: up to the first that nothing inside can change.
Rect& LayoutPass::Outermost(Rect& rect) {
    Rect* top = &rect;
    // A text in a row in a column leads to the column. A parent with neither group nor FitContent
    // ends the climb, as its size doesn't depend on what is in it.
    for (Rect* parent = rect.ParentRect(); parent && IsArranged(*parent); parent = parent->ParentRect()) top = parent;
    return *top;
}

void LayoutPass::RunChanged() {
    for (LayoutGroup* group : groups)
        if (group->Signature() != group->m_laidOut && GroupOf(group->object()) == group)
            if (const auto rect = group->object().Get<Rect>()) touched.push_back(rect);
    if (touched.empty()) return;
    // What is laid out here may touch others; they get their turn in the next frame at the latest.
    std::vector<Object*> tops;
    // The queue is emptied first, because a touch during the loop may add to it.
    for (const auto& rect : std::exchange(touched, {})) {
        if (!rect || !rect->object().IsActive()) continue;
        Rect& top = Outermost(*rect);
        // An element that nothing arranges has no layout to do, and several touched ones in the
        // same group need just one walk.
        if (!IsArranged(top) || std::ranges::find(tops, &top.object()) != tops.end()) continue;
        tops.push_back(&top.object());
        Guarded("a layout", [&] { Run(top.object()); });
    }
}

void Rect::Touch() {
    LayoutPass& pass = ThePass();
    if (pass.isRunning)
        pass.hasChanged = true;
    else if (object().IsActive() && (pass.touched.empty() || pass.touched.back() != this))
        pass.touched.push_back(this);
}

/// Whoever is shown below it is in place by then: motions begin, and end, where they find their element.
void LayoutGroup::Shown() {
    ThePass().groups.push_back(this);
    // Nought means not laid out since it was last hidden. Waiting for RunChanged would leave its
    // children in their old places until then.
    if (m_laidOut == 0 && GroupOf(object()) == this) ui::Relayout(object());
}

void LayoutGroup::Hidden() {
    std::erase(ThePass().groups, this);
    m_laidOut = 0;
}

/// Children come, go, hide and change places without telling anybody. Reading it all costs less than keeping count.
std::size_t LayoutGroup::Signature() const {
    // Covers which children there are, their order and the numbers of the layout. What a child
    // contains is not in it: that is reported by Touch, as Image::SetSprite does.
    std::size_t sum = 1469598103934665603u;
    for (int i = 0; i < object().ChildCount(); ++i) {
        const Object& child = object().Child(i);
        if (!child.IsActiveSelf()) continue;
        Mix(sum, child.InstanceId());
        if (const auto item = child.Get<LayoutItem>()) {
            // The bits are mixed, not rounded values, so that even a change of a fraction counts.
            for (float value : {item->Preferred.x, item->Preferred.y, item->Weight, item->Drawn.x, item->Drawn.y})
                Mix(sum, std::bit_cast<int>(value));
            Mix(sum, item->Ignored);
        }
    }
    const auto rect = object().Get<Rect>();
    const Vec2 size = rect ? rect->Size() : Vec2(0);
    for (float value : {size.x, size.y, Padding.left, Padding.top, Padding.right, Padding.bottom, Spacing})
        Mix(sum, std::bit_cast<int>(value));
    for (int value : {int(Along), int(Across), int(Stretch), int(Fit)}) Mix(sum, value);
    // The window's height matters only to lines that share it; otherwise its changes would cause
    // layouts for nothing.
    if (Lines.y > 0 && rect && rect->ParentRect())
        for (float value : {Lines.x, Lines.y, rect->ParentRect()->Height()}) Mix(sum, std::bit_cast<int>(value));
    return sum | 1;  // 0 is "never"
}

std::size_t Grid::Signature() const {
    std::size_t sum = LayoutGroup::Signature();
    for (int value : {std::bit_cast<int>(Cell.x), std::bit_cast<int>(Cell.y), Columns, int(Grow)}) Mix(sum, value);
    return sum | 1;
}

/// Its text may have changed while it was hidden.
void FitContent::Shown() {
    if (const auto rect = object().Get<Rect>()) rect->Touch();
}

Vec2 LayoutLine::PreferredSize() const {
    const int along = Direction(), across = 1 - along;
    Vec2 size(0);
    const auto members = MembersOf(*this);
    for (const Member& member : members) {
        size[along] += member.size[along];
        size[across] = std::max(size[across], member.size[across]);
    }
    // Three members of 50 with spacing 10 need 170. An empty group needs its padding alone.
    if (!members.empty()) size[along] += Spacing * float(members.size() - 1);
    return size + Padding.Both();
}

void LayoutLine::Arrange() {
    const auto rect = object().Get<Rect>();
    auto members = MembersOf(*this);
    if (!rect || members.empty()) return;
    const int along = Direction(), across = 1 - along;
    const Vec2 room = rect->Size() - Padding.Both();
    // A drawn member made lower by the room across needs less along: 200 by 100 in a row 50 high
    // takes 100. This must come before the rest is counted, or a gap would stay beside it.
    for (Member& member : members)
        if (Stretch && member.drawn.x > 0 && member.weight == 0)
            member.size[along] =
                std::min(member.size[along], member.drawn[along] * room[across] / member.drawn[across]);
    float rest = room[along] - Spacing * float(members.size() - 1);
    for (const Member& member : members) rest -= member.size[along];
    rest = ShareOut(members, along, rest);
    Vec2 corner(Padding.left, Padding.top);
    corner[along] += Lead(Along, rest);
    for (Member& member : members) {
        // A stretched member leaves nothing over across, so Across then has no effect.
        if (Stretch) member.size[across] = room[across];
        Vec2 at = corner;
        at[across] += Lead(Across, room[across] - member.size[across]);
        PutAt(member, at, member.size);
        corner[along] += member.size[along] + Spacing;
    }
}

int Grid::ColumnCount() const {
    if (Columns > 0) return Columns;
    if (Grow) {
        const int count = int(MembersOf(*this).size());
        int best = 1;
        for (int columns = 2; columns <= count; ++columns)
            if (CellOf(columns, count).x >= CellOf(best, count).x) best = columns;
        return best;
    }
    const float room = object().Get<Rect>()->Width() - Padding.Both().x;
    // A width of 320 with cells of 100 and spacing 10 gives 330 / 110 = 3. The small extra keeps a
    // rounding error from losing the last column.
    return std::max(1, ToInt((room + Spacing + 0.01f) / (Cell.x + Spacing)));
}

Vec2 Grid::CellOf(int columns, int count) const {
    const int lines = (count + columns - 1) / columns;
    // A shared height comes before Stretch and Grow, and leaves the width alone.
    if (const float height = SharedHeight(*this, std::size_t(lines)); height > 0) return {Cell.x, height};
    if (!Stretch && !Grow) return Cell;
    const Vec2 room = (object().Get<Rect>()->Size() - Padding.Both() + Spacing) / Vec2(columns, lines) - Spacing;
    // One factor for both directions keeps the proportions; it may also be below 1.
    if (Grow) return Cell * std::min({room.x / Cell.x, room.y / Cell.y, MostGrowth});
    return {room.x, std::min(room.y, Cell.y * MostStretch)};
}

Vec2 Grid::PreferredSize() const {
    const int count = int(MembersOf(*this).size());
    if (count == 0) return Padding.Both();
    const int columns = ColumnCount();
    // Two cells in a grid of five columns ask for the width of two.
    const Vec2 cells(std::min(columns, count), (count + columns - 1) / columns);
    // Not the stretched or grown cell: its size comes from the rectangle, which would then feed
    // its own measure.
    const Vec2 cell = Lines.y > 0 ? CellOf(columns, count) : Cell;
    return cells * (cell + Spacing) - Spacing + Padding.Both();
}

void Grid::Arrange() {
    const auto rect = object().Get<Rect>();
    const auto members = MembersOf(*this);
    if (!rect || members.empty()) return;
    const int columns = ColumnCount(), count = int(members.size());
    // Room has one spacing more, as each cell is counted together with the gap after it.
    const Vec2 cell = CellOf(columns, count), room = rect->Size() - Padding.Both() + Spacing;
    const int lines = (count + columns - 1) / columns;
    const float above = Grow ? Lead(Across, room.y - float(lines) * (cell.y + Spacing)) : 0;
    for (int i = 0; i < count; ++i) {
        const int line = i / columns, mates = std::min(columns, count - line * columns);
        Vec2 own = cell;
        // With 3 columns of 100 and spacing 10, two mates get 110 * 3 / 2 - 10 = 155 each and end
        // flush with the lines above.
        if (Stretch) own.x = (cell.x + Spacing) * float(columns) / float(mates) - Spacing;  // they share the last line
        // Otherwise a short last line is aligned as if it were full, so that its cells stand below
        // those of the first line.
        const int counted = Grow || Stretch ? mates : std::min(columns, count);
        const float before = Lead(Along, room.x - float(counted) * (own.x + Spacing));
        PutAt(members[std::size_t(i)],
              Vec2(Padding.left + before, Padding.top + above) + Vec2(i % columns, line) * (own + Spacing), own);
    }
}

Vec2 ui::PreferredSize(const Rect& element) { return ContentSize(element, false); }

void ui::Relayout(Object& root) {
    const auto rect = root.Get<Rect>();
    const Vec2 before = rect ? rect->Size() : Vec2(0);
    // Runs at once, so the new places can be read as soon as it returns.
    ThePass().Run(root);
    if (rect && rect->Size() != before) rect->Touch();  // the group around it follows before the next picture
}

void ui::Relayout() {
    for (const Canvas* canvas : CanvasesFromTop()) Relayout(canvas->object());
}

void ui::LayoutChanged() { ThePass().RunChanged(); }

}  // namespace engine

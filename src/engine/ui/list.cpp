#include "engine/ui/list.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"

namespace engine {

static const KnownType<RecyclingList> known({.order = 10});

int RecyclingList::Axis() const { return object().Get<ScrollView>()->IsVertical() ? 1 : 0; }

float RecyclingList::WindowLength() const { return object().Get<Rect>()->Size()[Axis()]; }

float RecyclingList::LengthOfWholeRows(float least, float offset) const {
    const float room = WindowLength() - offset;
    return room / std::max(1.0f, std::floor(room / (least + m_spacing))) - m_spacing;
}

float RecyclingList::WindowStart() const {
    const Box window = object().Get<Rect>()->Local(), content = object().Get<ScrollView>()->ContentBox();
    return Axis() == 1 ? content.max().y - window.max().y : window.min.x - content.min.x;
}

void RecyclingList::MoveWindowTo(float start) const {
    const float by = start - WindowStart();
    object().Get<ScrollView>()->Move(Axis() == 1 ? Vec2(0, by) : Vec2(-by, 0));
}

float RecyclingList::LengthOf(int index) const {
    const float length = m_lengths[std::size_t(index)];
    return length < 0 ? m_usualLength : length;
}

float RecyclingList::StartOf(int index) const {
    float start = m_padding.x;
    for (int i = 0; i < std::min(index, m_count); ++i) start += LengthOf(i);
    return start;
}

void RecyclingList::Fill(int count, Provider provider) {
    Rect& content = object().Get<ScrollView>()->Content();
    Vec2 min = content.AnchorMin(), max = content.AnchorMax(), pivot = content.Pivot();
    const int axis = Axis();
    min[axis] = max[axis] = pivot[axis] = axis == 1 ? 1 : 0;  // grows away from its start
    content.SetAnchors(min, max);
    content.SetPivot(pivot);
    m_provider = std::move(provider);
    m_lengths.clear();
    m_usualLength = 0;
    SetCount(count, true);
}

void RecyclingList::SetCount(int count, bool toStart) {
    m_count = std::max(0, count);
    m_lengths.resize(std::size_t(m_count), -1.0f);
    if (toStart) {
        object().Get<ScrollView>()->StopGliding();
        MoveWindowTo(0);
    }
    Refresh();
}

void RecyclingList::Refresh() {
    RetireOutside(0, 0);
    m_seen = Vec2(-1);
    Update();
}

void RecyclingList::MoveTo(int index, float offset) {
    object().Get<ScrollView>()->StopGliding();
    RetireOutside(0, 0);
    m_seen = Vec2(-1);
    for (int round = 0; round < 2; ++round) {  // the second one knows how long the rows really are
        const float last = std::max(0.0f, StartOf(m_count) - m_spacing + m_padding.y - WindowLength());
        MoveWindowTo(std::clamp(StartOf(std::clamp(index, 0, m_count)) - offset, 0.0f, last));
        Update();
    }
}

Ref<Object> RecyclingList::NewRow(const std::string& name) {
    m_taken = name;
    const auto spare = std::ranges::find_if(m_spare, [&](const Row& row) { return row.name == name && row.object; });
    if (spare != m_spare.end()) {
        const Ref<Object> row = spare->object;
        m_spare.erase(spare);
        return row;
    }
    Object& content = object().Get<ScrollView>()->Content().object();
    for (int i = 0; i < content.ChildCount(); ++i)  // the template comes before its copies
        if (content.Child(i).Name() == name) return &content.Child(i).Copy(&content);
    log::Error("The list " + object().Name() + " has no row template '" + name + "'");
    return nullptr;
}

Ref<Object> RecyclingList::RowAt(int index) const {
    const auto found = std::ranges::find(m_rows, index, &Row::index);
    return found == m_rows.end() ? nullptr : found->object;
}

void RecyclingList::RetireOutside(int first, int last) {
    for (Row& row : m_rows) {
        if (row.index >= first && row.index < last) continue;
        row.index = -1;
        if (!row.object) continue;
        row.object->SetActive(false);
        m_spare.push_back(row);
    }
    std::erase_if(m_rows, [](const Row& row) { return row.index < 0; });
}

void RecyclingList::Bind(int index) {
    Row row{index};
    float length = 0;
    const bool isWhole = Guarded("a row of a list", [&] {
        row.object = m_provider(*this, index);
        if (!row.object || index >= m_count) return;
        row.object->SetActive(true);
        ui::Relayout(*row.object);
        length = row.object->Get<Rect>()->Size()[Axis()] + m_spacing;
    });
    if (index >= m_count) return;  // the provider itself has shortened the list
    if (!isWhole && row.object) std::exchange(row.object, nullptr)->Destroy();
    row.name = m_taken;
    m_lengths[std::size_t(index)] = length;
    if (m_usualLength == 0) m_usualLength = length;
    m_rows.push_back(std::move(row));
}

void RecyclingList::BindRowsInSight() {
    const float from = WindowStart(), to = from + WindowLength();
    float start = m_padding.x;
    int first = 0;
    while (first < m_count && start + LengthOf(first) < from) start += LengthOf(first++);
    int last = first;
    for (float end = start; last < m_count && end < to; ++last) end += LengthOf(last);
    RetireOutside(first, last);

    // New rows may be longer than they were taken for. What is in sight already keeps its place meanwhile.
    const int known = m_rows.empty() ? first : m_rows.front().index;
    const float knownStart = StartOf(known);
    const std::size_t rows = m_rows.size();
    for (int i = first; i < m_count && start < to; ++i) {
        if (std::ranges::find(m_rows, i, &Row::index) == m_rows.end()) Bind(i);
        if (i < m_count) start += LengthOf(i);
    }
    if (m_rows.size() == rows) return;
    PlaceRows();
    if (const float shift = StartOf(known) - knownStart; shift != 0) MoveWindowTo(WindowStart() + shift);
}

void RecyclingList::PlaceRows() const {
    const int axis = Axis();
    for (const Row& row : m_rows) {
        if (!row.object) continue;
        Rect& rect = *row.object->Get<Rect>();
        const float start = StartOf(row.index), length = rect.Size()[axis];
        Vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), position = rect.Position();
        min[axis] = max[axis] = axis == 1 ? 1 : 0;
        position[axis] = axis == 1 ? -start - (1 - rect.Pivot().y) * length : start + rect.Pivot().x * length;
        rect.SetAnchors(min, max);
        rect.SetPosition(position);
    }
}

void RecyclingList::Update() {
    if (m_updating || !m_provider) return;
    const Vec2 window(WindowStart(), WindowLength());
    if (window == m_seen) return;
    const Meanwhile updating(m_updating);
    BindRowsInSight();
    Rect& content = object().Get<ScrollView>()->Content();
    Vec2 size = content.Size();
    size[Axis()] = std::max(0.0f, StartOf(m_count) - m_spacing + m_padding.y);
    content.SetSize(size);
    m_seen = {WindowStart(), WindowLength()};
}

}  // namespace engine

#include "shop/storage_shelf.h"

#include <algorithm>
#include <array>

#include "engine/scene/feel.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<StorageShelf> known;

namespace {

constexpr int Places = 10, FewestRows = 2, MostRows = 5;
constexpr float BoardHeight = 10;

/// The lower ones take what can't be shared.
int PlacesOn(int row, int rows) { return Places / rows + (row < Places % rows ? 1 : 0); }
float LargestThing(Vec2 room, int rows) {
    return std::min(room.x / float(PlacesOn(0, rows)) * 1.12f, room.y / float(rows) - BoardHeight - 4);
}

}  // namespace

void StorageShelf::Created() {
    m_perch = m_tenant->Get<Rect>()->Position().x;
    for (int i = 0; i < MostRows; ++i) m_boards.push_back(i == 0 ? m_board : &m_board->Copy(&object()));
    for (const auto& board : m_boards) board->SetIndex(0);  // behind all that stands on them
    for (int i = 0; i < Places; ++i) m_things.push_back(i == 0 ? m_icon : &m_icon->Copy(&object()));
}

void StorageShelf::LateFrame() {
    if (object().Get<Rect>()->Size() == m_size) return;
    Arrange();
    m_tenant->SetActive(IsTopFree(m_seen));
}

void StorageShelf::Arrange() {
    constexpr std::array Tilts = {0, -6, 5, -3, 7};
    constexpr float TenantDrawn = 98, LargestTenant = 1.25f;
    m_size = object().Get<Rect>()->Size();
    m_rows = FewestRows;
    for (int rows = FewestRows + 1; rows <= MostRows; ++rows)
        if (LargestThing(m_size, rows) > LargestThing(m_size, m_rows)) m_rows = rows;
    const float step = m_size.y / float(m_rows);
    const float size = std::clamp(LargestThing(m_size, m_rows), 10.0f, 136.0f);
    for (int row = 0, thing = 0; row < MostRows; ++row) {
        m_boards[std::size_t(row)]->SetActive(row < m_rows);
        if (row >= m_rows) continue;
        const float top = step * float(row) + BoardHeight;
        m_boards[std::size_t(row)]->Get<Rect>()->SetPosition({0, top});
        for (int place = 0; place < PlacesOn(row, m_rows); ++place, ++thing) {
            Object& one = *m_things[std::size_t(thing)];
            feel::Rest(one);
            one.Get<Rect>()->SetSize(Vec2(size));
            one.Get<Rect>()->SetPosition(
                {m_size.x / float(PlacesOn(row, m_rows)) * (float(place) + 0.5f), top + size * 0.46f});
            one.SetRotationZ(float(Tilts[std::size_t(place + row) % Tilts.size()]));
        }
    }
    m_flight.Kill();
    m_tenant->Get<Rect>()->SetPosition({m_perch, step * float(m_rows - 1) + BoardHeight});
    m_tenant->SetScale(Vec3(std::min((step - BoardHeight) / TenantDrawn, LargestTenant)));
}

bool StorageShelf::IsTopFree(int things) const { return things <= Places - PlacesOn(m_rows - 1, m_rows); }

void StorageShelf::Show(float share) {
    constexpr float Apart = 0.06f, Height = 60;
    const int things = share > 0 ? std::clamp(int(std::lround(share * Places)), 1, Places) : 0;
    if (things == m_seen) return;
    Arrange();
    for (int i = 0; i < Places; ++i) {
        Object& thing = *m_things[std::size_t(i)];
        thing.SetActive(i < things);
        if (m_seen < 0 || i < m_seen || i >= things) continue;
        thing.SetActive(false);
        const auto fall = [&thing] {
            thing.SetActive(true);
            feel::Land(thing, thing.Position() + Vec3(0, Height, 0)).RealTime();
        };
        Tween::Sequence().Interval(Apart * float(i - m_seen)).Append(Tween::Call(fall)).With(thing).RealTime();
    }
    ShowTenant(IsTopFree(things));
    m_seen = things;
}

/// When its board is needed, it flutters off.
void StorageShelf::ShowTenant(bool isThere) {
    const bool flies = !isThere && m_seen >= 0 && IsTopFree(m_seen);
    m_tenant->SetActive(isThere || flies);
    if (!flies) return;
    m_flight = Tween::Jump(*m_tenant, m_tenant->Position() + Vec3(90, 140, 0), 30, 0.5f, 3).RealTime().OnEnd([this] {
        m_tenant->SetActive(false);
    });
}

}  // namespace tundrel

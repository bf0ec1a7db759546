#include "ui/rooms/office_news.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>

#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "ui/characters/widgets/explain.h"
#include "ui/rooms/ui_upgrade_info_office.h"

namespace tundrel {

using namespace engine;

static const KnownType<NewRooms> knownRooms;
static const KnownType<OfficeNews> knownNews;

// --- The house

static constexpr float Cell = 250, Floor = 300, Roof = 190;  // as they are drawn

static int CellsOf(const std::string& type) { return std::max(1, Inventory::Instance().GetTypeSlotSize(type)); }

/// In two rows, the longer one below.
void NewRooms::Build(const std::vector<std::string>& types) {
    constexpr std::size_t OneRow = 4;
    constexpr float Largest = 0.6f;
    for (const auto& room : std::exchange(m_rooms, {})) room.name->Destroy();
    m_coming.Kill();
    m_time = 0;
    m_floors = m_widest = 0;
    int all = 0, low = 0;
    for (const auto& type : types) all += CellsOf(type);
    std::vector<std::string> below, above;
    for (const auto& type : types) {
        const bool isFull = types.size() > OneRow && low * 2 >= all;
        (isFull ? above : below).push_back(type);
        if (!isFull) low += CellsOf(type);
    }
    for (const auto& row : {below, above})
        if (!row.empty()) AddRow(row, m_floors++);
    if (m_rooms.empty()) return;
    const Vec2 size = GetRect().Size();
    m_scale = std::min({Largest, size.x / (float(m_widest) * Cell + 60), size.y / (float(m_floors) * Floor + Roof)});
    // Words of one size are calmer, unless a single long name made all of them tiny.
    constexpr float Readable = 0.75f;
    std::vector<float> fits;
    for (const Room& room : m_rooms) {
        const float middle = float(room.column) + float(room.cells - m_widest) / 2;
        room.name->Get<Rect>()->SetPosition({middle * Cell * m_scale, float(room.floor) * Floor * m_scale});
        ui::Relayout(*room.name);
        const float width = room.name->Child(0).Get<Rect>()->Width(), wall = float(room.cells) * Cell * m_scale - 6;
        fits.push_back(std::min(1.0f, wall / width));
    }
    const float alike = std::max(Readable, std::ranges::min(fits));
    for (std::size_t i = 0; i < fits.size(); ++i) m_rooms[i].name->SetScale(Vec3(std::min(alike, fits[i])));
}

void NewRooms::AddRow(const std::vector<std::string>& types, int floor) {
    int column = 0;
    for (const auto& type : types) {
        Object& name = m_sign->Copy(&object());
        name.SetActive(false);
        name.GetInChildren<Text>(true)->SetText(LocaHelper::GetRoomName(type));
        m_rooms.push_back({type, column, floor, CellsOf(type), &name});
        column += CellsOf(type);
    }
    m_widest = std::max(m_widest, column);
    m_topCells = column;
}

void NewRooms::Appear() {
    constexpr float Settles = 0.3f;
    const float whole = Apart * float(Count() + 1) + Settles;
    m_coming = Tween::Of(*this, &NewRooms::m_time, &NewRooms::m_time, whole, whole).Ease(Ease::Linear).OnEnd([this] {
        Finish();
    });
}

void NewRooms::Finish() {
    m_coming.Complete();
    for (const Room& room : m_rooms) room.name->SetActive(true);
}

void NewRooms::Hidden() {
    m_coming.Kill();
    Graphic::Hidden();
}

void NewRooms::Draw(DrawList& list, const Box& area, int order) {
    constexpr float Fall = 0.16f, High = 420;
    if (m_rooms.empty() || m_time <= 0) return;
    Mat4 place = glm::translate(object().WorldMatrix(), Vec3(area.center().x, area.min.y, 0));
    place = glm::scale(place, Vec3(m_scale, m_scale, 1));
    place = glm::translate(place, Vec3(-float(m_widest) * Cell / 2, 0, 0));
    const Paint paint = PaintWith(order);
    const auto put = [&](const std::string& sprite, Vec2 at) {
        const auto found = sprites::Find(sprite);
        if (!found) return;
        const Vec2 size = found->DrawnSize();
        list.Draw(*found, {at - found->pivot * size, size}, place, paint);
    };
    /// So high it still is; below 0: it has not come yet.
    const auto height = [&](int which) {
        const float left = 1 - (m_time - Apart * float(which)) / Fall;
        return left > 1 ? -1 : High * (1 - (1 - std::max(0.0f, left)) * (1 - std::max(0.0f, left)));
    };
    const float width = float(m_widest) * Cell;
    if (const auto foot = sprites::Find("frame-foot")) list.Draw(*foot, {{-28, -34}, {width + 56, 40}}, place, paint);
    for (int i = 0; i < Count(); ++i) {
        const Room& room = m_rooms[std::size_t(i)];
        const float above = height(i), wide = float(room.cells) * Cell;
        if (above < 0) continue;
        const Vec2 corner(float(room.column) * Cell, float(room.floor) * Floor + above);
        put("room-" + room.type, corner);
        put("room-" + room.type + "-front", corner);
        if (const auto frame = sprites::Find("frame-room")) list.Draw(*frame, {corner, {wide, Floor}}, place, paint);
        for (int cell = 0; cell < room.cells; ++cell) put("frame-ornament", corner + Vec2(float(cell) * Cell, 0));
        if (room.column == 0) put("frame-left", corner);
        const bool isLast = i + 1 == Count() || m_rooms[std::size_t(i + 1)].floor != room.floor;
        if (isLast) put("frame-right", corner + Vec2(wide, 0));
    }
    const float above = height(Count());
    if (above < 0) return;
    const float eaves = float(m_floors) * Floor + above;
    put("chimney", {(float(m_topCells) - 1.2f) * Cell, eaves});
    for (int cell = 0; cell < m_topCells; ++cell)
        put(cell == 0                ? "roof-left"
            : cell + 1 == m_topCells ? "roof-right"
                                     : "roof-middle",
            {float(cell) * Cell, eaves});
}

// --- All that is new

Object& OfficeNews::Add(const char* layout, Vec2 place) {
    Object& card = Template(layout).Copy(&object());
    card.Get<Rect>()->SetPosition(place);
    card.SetActive(false);
    m_cards.push_back(&card);
    return card;
}

void OfficeNews::Lay(uint level) {
    constexpr float Beside = 236, FromStar = 210, BelowTop = 142;  // signs
    constexpr float Above = 236, Ground = 166, Aside = 30;         // the house between them
    for (const auto& card : std::exchange(m_cards, {}))
        if (card) card->Destroy();
    const Vec2 size = object().Get<Rect>()->Size();
    std::vector<std::string> rooms, others, larger;
    for (const auto& [type, subType, key] : GamedataHandler::GetUnlockFeature(level)) {
        const bool isRoom = type == UI_OfficeLvLUnlockCard::NewBuildingType && sprites::Find("room-" + key);
        (type == UI_OfficeLvLUnlockCard::NewUpgradeType ? larger : isRoom ? rooms : others).push_back(key);
    }
    if (rooms.empty()) rooms = {"Office"};  // which is new itself
    m_house->GetRect().Fill({Aside, Above, Aside, Ground});
    m_house->Build(rooms);

    for (int i = 0; i < int(others.size()); ++i) {
        const float aside = Beside + FromStar * float(i / 2);
        Object& sign = Add("panels/OfficeSign", {size.x / 2 + (i % 2 == 0 ? -aside : aside), size.y - BelowTop});
        sign.Find("Picture")->Get<Image>()->SetSprite(PictureOfNews(others[std::size_t(i)]));
        sign.Find("Words")->Get<Text>()->SetText(LocaHelper::GetItemName(others[std::size_t(i)]));
    }
    HangUp(larger, level);
}

/// On lines in the sky, half of them on each side.
void OfficeNews::HangUp(const std::vector<std::string>& larger, uint level) {
    constexpr float Edge = 16, Width = 70, Height = 84, BelowTop = 58;
    const Vec2 size = object().Get<Rect>()->Size();
    const int count = int(larger.size()), half = (count + 1) / 2, widest = half > 8 ? 5 : 4;
    for (int i = 0; i < count; ++i) {
        const bool isLeft = i < half;
        const int all = isLeft ? half : count - half, lines = (all + widest - 1) / widest;
        const int onALine = (all + lines - 1) / lines, line = i % half / onALine;
        const int free = widest - std::min(onALine, all - line * onALine);
        const float along = Edge + Width * (float(i % half % onALine + 1) - 0.5f + float(free) / 2);
        Object& sign =
            Add("panels/LargerRoom", {isLeft ? along : size.x - along, size.y - BelowTop - Height * float(line)});
        const auto& room = larger[std::size_t(i)];
        sign.Find("Picture")->Get<Image>()->SetSprite(PictureOfNews(room));
        sign.Find("Level")->Get<Text>()->SetText(std::to_string(HighestRoomLevel(level, room)));
        sign.Get<Button>()->OnClick.Add([room, &sign] {
            Explain(*sign.Get<Rect>(), LocaHelper::GetRoomName(room), LocaHelper::GetShortRoomDescription(room));
        });
    }
}

}  // namespace tundrel

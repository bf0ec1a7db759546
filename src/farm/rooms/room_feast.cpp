#include "farm/rooms/room_feast.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/render/camera.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/gestures.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/scene/resident.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<RoomFeast> known;

namespace {

void ThrowPaper(Vec3 corner, int cells) {
    constexpr float PaperFalls = 4;
    const Vec2 cell = BaseGridSystem::Instance->cellSize;
    for (float x = cell.x; x < cell.x * float(cells) + 0.1f; x += 2 * cell.x)
        if (const auto pool = ObjectPooler::instance)
            pool->SpawnFromPool("FX_RoomFinish", corner + Vec3(x, cell.y / 2, 0), Quat(1, 0, 0, 0), PaperFalls);
}

void PlaySounds(const std::string& roomType) {
    const auto audio = AudioManager::Instance;
    if (!audio) return;
    audio->PlayOneShot(SoundType::Construction_Complete);
    audio->After(0.5f,
                 [audio, sound = AudioManager::GetRoomSpecificSoundType(roomType)] { audio->PlayOneShot(sound); });
}

float WidthOf(const Character& somebody) { return dynamic_cast<const Alpaca*>(&somebody) ? 1.7f : 0.9f; }

/// Free floor at both ends of a room: the middle is left to its level.
class Floor {
public:
    Floor(const BaseRoom& room, float width) : m_left(room.object().WorldPosition().x), m_width(width) {
        for (const auto& slot : room.GetAllRoomSlots())
            if (const auto& somebody = slot->assignedDynamic(); somebody && somebody->SpawnedMesh)
                m_taken.push_back({somebody->SpawnedMesh->WorldPosition().x, WidthOf(*somebody)});
    }

    /// Where he comes to stand who takes that much room: near his door, or else at the other end.
    std::optional<float> Enter(bool fromLeft, float width) {
        constexpr float Wall = 0.2f, AtLeast = 1.4f, Level = 1.6f;
        const float farthest = std::max(AtLeast, m_width / 2 - Level);
        for (const bool isLeft : {fromLeft, !fromLeft})
            for (float inside = Wall + width / 2; inside < farthest; inside += 0.1f) {
                const float place = isLeft ? m_left + inside : m_left + m_width - inside;
                const auto isNear = [&](const Taken& other) {
                    return std::abs(other.place - place) < (width + other.width) / 2;
                };
                if (std::ranges::any_of(m_taken, isNear)) continue;
                m_taken.push_back({place, width});
                return place;
            }
        return {};
    }

private:
    struct Taken {
        float place, width;
    };
    float m_left, m_width;
    std::vector<Taken> m_taken;
};

struct Guest {
    Shared<Character> who;
    std::function<void(std::vector<Vec3> way, float seconds)> run;
    std::vector<Vec3> way = {};
    float length = 0;
};

/// Who may leave what he does for a moment. While somebody is taught all stay where he is shown them.
std::vector<Guest> WhoMayCome() {
    std::vector<Guest> all;
    for (const auto& resident : Resident::All())
        if (const auto who = resident->Guest())
            all.push_back(
                {who, [resident](auto way, float seconds) { resident->RunToCheer(std::move(way), seconds); }});
    if (IsTaught()) return all;
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::All)) {
        const auto who = Cast<Character>(moveable);
        const auto [routine, slot] = who && who->SpawnedMesh ? RoomRoutine::Of(*who) : RoomRoutine::Seat{};
        if (!routine || !routine->MayLeave(*slot)) continue;
        all.push_back(
            {who, [routine, slot](auto way, float seconds) { routine->RunToCheer(slot, std::move(way), seconds); }});
    }
    return all;
}

std::vector<const Object*> LetGuestsCome(const BaseRoom& room, float width) {
    constexpr std::size_t Most = 3, Asked = 8;
    constexpr float TooLate = 18, Front = 0.05f, First = 1.2f, Next = 0.35f;
    std::vector<const Object*> guests;
    if (!NavigationManager::Instance) return guests;
    const Vec3 corner = room.object().WorldPosition();
    auto all = WhoMayCome();
    std::ranges::sort(
        all, {}, [&](const Guest& guest) { return glm::distance(guest.who->SpawnedMesh->WorldPosition(), corner); });
    all.resize(std::min(all.size(), Asked));  // to find a way takes its time
    std::erase_if(all, [&](Guest& guest) {
        guest.way = NavigationManager::Instance->WayToDoor(*guest.who, room.m_buildingData);
        guest.length = gestures::LengthInSight(guest.way, *guest.who);
        return guest.way.empty() || guest.length > TooLate;
    });
    std::ranges::sort(all, {}, &Guest::length);
    Floor floor(room, width);
    for (auto& [who, run, way, length] : all) {
        const bool fromLeft = way.back().x < corner.x + width / 2;
        const auto place = floor.Enter(fromLeft, WidthOf(*who));
        if (!place) continue;
        way.emplace_back(*place, corner.y + Front, corner.z);
        run(std::move(way), First + Next * float(guests.size()));
        guests.push_back(who->SpawnedMesh.Get());
        if (guests.size() == Most) break;
    }
    return guests;
}

}  // namespace

void RoomFeast::Begin(BaseRoom& room, int cells) {
    constexpr float FlagsHang = 6;
    const Vec2 size = BaseGridSystem::Instance->cellSize * Vec2(cells, 1);
    const Vec3 corner = room.object().WorldPosition();
    ThrowPaper(corner, cells);
    PlaySounds(room.m_buildingData->ItemTypeName());
    const auto guests = LetGuestsCome(room, size.x);
    gestures::Cheer(corner + Vec3(size / 2.0f, 0), guests);

    const auto feast = Template("farm/RoomFeast").Copy(&room.object()).Get<RoomFeast>();
    feast->object().SetPosition({size.x / 2, 0, 0});
    feast->object().Destroy(FlagsHang);
    if (room.m_buildingData->Level() == 1) feast->HangUpFlags(cells);  // what a new level brings is seen instead
    feast->After(LevelAfter, [feast, room = Ref<BaseRoom>(&room), width = size.x] {
        if (room) feast->ShowLevel(*room, width);
    });
}

void RoomFeast::HangUpFlags(int cells) {
    const Vec2 cell = BaseGridSystem::Instance->cellSize;
    for (int i = 0; i < cells; ++i) {
        Object& garland = m_garland->Copy(&object());
        garland.SetPosition({cell.x * (float(i) + 0.5f - float(cells) / 2), cell.y, 0});
        garland.SetActive(true);
    }
}

void RoomFeast::ShowLevel(const BaseRoom& room, float width) {
    constexpr float Large = 1.12f, Ends = 0.7f, Margin = 0.2f, Unit = 100;
    m_number->SetText(std::to_string(room.m_buildingData->Level()));
    m_title->SetText(LocaHelper::GetRoomName(room.m_buildingData->ItemTypeName()));
    TextBlock title;
    title.Set(m_title->GetText(), m_title->Style, m_title->Area);
    m_ribbon->Size = {title.PreferredSize().x / Unit + Ends, 0.5f};
    m_badge->SetScale(Vec3(std::min(Large, (width - Margin) / m_ribbon->Size.x)));
    m_badge->SetActive(true);
    After(LevelIsLarge, [this] { HangUpLevel(); });
    After(LevelStays, [this] { FlyToPlayersLevel(); });
}

void RoomFeast::HangUpLevel() {
    constexpr float Ceiling = 2.8f, Size = 0.65f, Seconds = 0.3f;
    Tween::MoveY(*m_badge, Ceiling, Seconds).Ease(Ease::InOutSine);
    Tween::Scale(*m_badge, m_badge->Scale() * Size, Seconds).Ease(Ease::InOutSine);
}

void RoomFeast::FlyToPlayersLevel() {
    constexpr float Small = 0.12f;
    const auto star = ui::FindShown("TundrelIndicator/Star");
    const auto area = star ? ui::AreaOf(*star) : std::nullopt;
    const auto camera = Camera::Main();
    if (area && camera) {
        const Vec3 there = OnPlane(camera->ScreenRay(area->center()), 0).point;
        Tween::MoveWorld(*m_badge, there, LevelFlies).Ease(Ease::InQuad).OnEnd([star] {
            if (star) feel::Squash(*star, 3);
        });
    }
    Tween::Scale(*m_badge, area ? Small : 0, LevelFlies).Ease(Ease::InQuad);
    m_badge->Destroy(LevelFlies);
}

}  // namespace tundrel

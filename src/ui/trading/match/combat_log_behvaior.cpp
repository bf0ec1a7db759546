#include "ui/trading/match/combat_log_behvaior.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "game/game_data_manager.h"
#include "trading/match/match_audience.h"

namespace tundrel {

using namespace engine;

static const KnownType<CombatLogBehvaior> known;

void CombatLogBehvaior::Created() {
    m_isCombatLogEnabled = GameDataManager::Instance->OptionsSetting().ViewCombat;
    Bus::StartListeningGeneric(EventName::CombatLogText, this, &CombatLogBehvaior::displayCombatLog);
    Bus::StartListening(EventName::ToggleCombatLog, this, &CombatLogBehvaior::toggleCombatLog);
}

/// One too many is not seen, and whoever charms again takes back what he said before.
void CombatLogBehvaior::displayCombatLog(const EventArgs& args) {
    const auto& hit = args.Value<CombatLogEventData>(0);
    const auto& pool = hit.isCrit ? m_critTextPool : m_stdTextPool;
    if (m_isCombatLogEnabled) TakeBack(args.Value<Vec3>(1));
    const auto free = std::ranges::find_if(pool, [](const auto& sign) { return !sign->IsActiveSelf(); });
    if (free != pool.end()) Pop(**free, hit, args.Value<Vec3>(1));
}

void CombatLogBehvaior::TakeBack(Vec3 from) {
    for (auto said = m_said.begin(); said != m_said.end();) {
        if (said->second != from) {
            ++said;
            continue;
        }
        Tween::KillAll(*said->first);
        said->first->SetActive(false);
        said = m_said.erase(said);
    }
}

/// What nothing else may cover: half its width and height.
Vec2 CombatLogBehvaior::RoomOf(const Object& sign) const {
    const bool isGreat = std::ranges::any_of(m_critTextPool, [&](const auto& great) { return great.Get() == &sign; });
    return isGreat ? Vec2(54, 48) : Vec2(39, 31);
}

/// The place over somebody's head, or the next one above or beside it that covers no other number.
Vec3 CombatLogBehvaior::FreePlace(const Object& sign, Vec3 wanted) const {
    constexpr int Rows = 3;
    constexpr float Top = 660;
    const Vec2 room = RoomOf(sign);
    const auto isTaken = [&](Vec3 place) {
        return std::ranges::any_of(m_said, [&](const auto& said) {
            if (said.first.Get() == &sign || !said.first->IsActiveSelf()) return false;
            const Vec2 apart = RoomOf(*said.first) + room, way = Vec2(said.first->Position() - place);
            return std::abs(way.x) < apart.x && std::abs(way.y) < apart.y;
        });
    };
    const float outwards = wanted.x < 0 ? -room.x : room.x;
    for (int row = 0; row < Rows; ++row)
        for (const float aside : {0.0f, outwards, -outwards}) {
            const Vec3 place = wanted + Vec3(aside, 2 * room.y * float(row), 0);
            if (place.y < Top && !isTaken(place)) return place;
        }
    return wanted;
}

/// With its number it stays over the head of whoever charms; without, it rises to the guest, where nobody's face is.
void CombatLogBehvaior::Pop(Object& sign, const CombatLogEventData& hit, Vec3 at) {
    constexpr const char* Kinds[] = {"", "hit-green", "hit-fun", "hit-grand"};
    constexpr float Unit = 100, AboveHead = 3.5f, TowardsGuest = 46;
    constexpr Color OnPaper = Color::Hex(0x5B3129), OnColour = Color::Hex(0xFFF9EE);
    const float way = hit.DecidedSide == 0 ? 1 : -1;
    const std::string side = hit.DecidedSide == 0 ? "player" : "rival";
    const int kind = std::clamp(hit.DamangeType, 0, 3);
    const bool isPlain = kind == 0 && !hit.isCrit;
    if (!hit.isCrit)
        sign.Get<Image>()->SetSprite(!isPlain ? Kinds[kind]
                                              : (m_isCombatLogEnabled ? "charm-large-" : "charm-") + side);
    const auto number = sign.GetInChildren<Text>(true);
    number->SetText(std::to_string(hit.DamageValue));
    number->SetColor(isPlain ? OnPaper : OnColour);
    number->Visible = m_isCombatLogEnabled;

    constexpr float GreatWithNumber = 0.8f;
    float size = hit.isCrit ? GreatWithNumber : 1;
    if (m_isCombatLogEnabled) {
        sign.SetPosition(FreePlace(sign, {at.x * Unit + way * TowardsGuest, (at.y + AboveHead) * Unit, 0}));
        std::erase_if(m_said, [&](const auto& said) { return said.first == &sign; });
        m_said.emplace_back(&sign, at);
    } else {
        struct Way {
            Vec2 from, to;
            float size;
        };
        constexpr Way Ways[] = {
            {{-138, 300}, {-86, 344}, 1}, {{-112, 330}, {-62, 366}, 0.8f}, {{-134, 354}, {-76, 318}, 0.62f}};
        const auto& [from, to, share] = Ways[std::size_t(m_turn = (m_turn + 1) % 3)];  // they don't cover each other
        size = share * (hit.isCrit ? 0.45f : isPlain ? 1 : 0.6f);
        sign.SetPosition({way * from.x, from.y, 0});
        Tween::Move(sign, Vec3{way * to.x, to.y, 0}, COMBAT_TEXT_LIFESPAN);
    }
    sign.SetScale(Vec3(0.2f));
    sign.SetActive(true);
    Tween::Sequence()
        .Append(Tween::Scale(sign, 1.15f * size, 0.12f))
        .Append(Tween::Scale(sign, size, 0.1f))
        .Interval(COMBAT_TEXT_LIFESPAN - 0.22f)
        .Append(Tween::Scale(sign, 0, 0.18f).Ease(Ease::InQuad))
        .OnEnd([&sign] { sign.SetActive(false); });
}

}  // namespace tundrel

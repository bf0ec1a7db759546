#include "neighbours/online_player_list_button.h"

#include <functional>
#include <utility>

#include "core/loca_helper.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "online/farm_name.h"
#include "online/firebase_manager.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<OnlinePlayerListButton>()
                              .Call<&OnlinePlayerListButton::VisitFarm>()
                              .Call<&OnlinePlayerListButton::DeleteID>();

void OnlinePlayerListButton::Init(const OnlinePlayerSave& farm, bool isFriend) {
    constexpr Color Roofs[] = {Color::Hex(0x4C7BA6), Color::Hex(0xC94B3B), Color::Hex(0x7A4A78),
                               Color::Hex(0x5D8546), Color::Hex(0xF2AE3D), Color::Hex(0x8F573B)};
    m_id = farm.FireID;
    startedInFarm = false;
    VisitButton->SetInteractable(true);
    Tween::KillAll(*m_door);
    m_door->SetScale(Vec3(1));
    DeleteButton->SetActive(isFriend);
    const bool isKnown = isFriend || !farm.FarmName.empty();
    PlayerID->SetText("ID: " + m_id + (m_id == FirebaseManager::GetFirebaseID() ? "(ME)" : ""));
    FarmNameLevel->SetText(isKnown ? FarmNameOnSigns(farm.FarmName) : LocaHelper::GetPhrase("UnknownNeighbour"));
    Level->SetText(isKnown ? std::to_string(farm.PlayerLevel) : "?");
    for (const auto& part : m_gate) part->SetColor(Roofs[std::hash<std::string>()(m_id) % std::size(Roofs)]);

    constexpr float Eyes = 0.46f, Door = 55;  // who isn't known only just looks over it
    const auto look = farm.Host();
    const auto place = Host->object().Get<Rect>();
    place->SetPosition({place->Position().x, look ? 0 : Door - Eyes * place->Height()});
    Host->SetLook(look.value_or(DynamicManager::DefaultLookstats));
}

void OnlinePlayerListButton::VisitFarm() {
    constexpr float Open = 0.15f;  // of its width is seen
    if (std::exchange(startedInFarm, true)) return;
    VisitButton->SetInteractable(false);
    Tween::ScaleX(*m_door, Open, 0.25f).RealTime();
    OnVisit.Raise(m_id);
}

}  // namespace tundrel

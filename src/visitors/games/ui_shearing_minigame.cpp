#include "visitors/games/ui_shearing_minigame.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/jobs/crafting_behavior.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<ColliderPartElement> parts;
const auto known = KnownType<UI_ShearingMinigame>()
                       .Call<&UI_ShearingMinigame::ClaimShearedWool>()
                       .Call<&UI_ShearingMinigame::CloseAndClaimPanel>();

const PanelEvent<UI_Director> opens(EventName::OpenAlpacaShearingPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.AlpacaShearingPanel);
    ui.AlpacaShearingPanel->initMinigame(args.Value<Shared<Alpaca>>(0));
});

const PanelExample example("AlpacaShearing", [] {
    const auto alpaca = ExampleAlpaca();
    const auto room = ExampleRoom("ShearingRoom", 3);
    alpaca->SetGridID(room->GridID);
    alpaca->SetRoomIndex(room->GetRoomID());
    Bus::TriggerEventGeneric(EventName::OpenAlpacaShearingPanel, {EventArgSpec(alpaca)});
});

/// What its room can hold of its wool.
int MostWool(const Alpaca& alpaca) {
    const auto room = alpaca.GetPlacedBuilding();
    if (!room) return 0;
    const int skill = std::max(alpaca.SkillLevel().Making(ResourceType::Wool), 0);
    return int(GamedataHandler::GetShearingContainerCapacity(*room, 0)) *
           GamedataHandler::GetShearingInfoData(uint(skill)).WoolAmount;
}

/// Of both colours of the coat the one that is seen before brown wood.
Color InTheBasket(const Alpaca& alpaca) {
    constexpr Vec3 Wood{0.56f, 0.34f, 0.23f};
    const auto contrast = [&](const Color& color) { return glm::distance(Vec3(color.r, color.g, color.b), Wood); };
    const Color wool = ItemFactory::Instance->GetColor(alpaca, 0), hair = ItemFactory::Instance->GetColor(alpaca, 1);
    return contrast(wool) < 0.2f && contrast(hair) > contrast(wool) ? hair : wool;
}

/// A wall before which he is seen.
Color WallBehind(const Alpaca& alpaca) {
    constexpr std::array Walls{Color::Hex(0xA3CDE3), Color::Hex(0xF5B3A6), Color::Hex(0xB9D19C)};
    constexpr float Enough = 0.35f;
    const Color wool = ItemFactory::Instance->GetColor(alpaca, 0);
    const auto isSeen = [&](const Color& wall) {
        return glm::distance(Vec3(wall.r, wall.g, wall.b), Vec3(wool.r, wool.g, wool.b)) > Enough;
    };
    const auto found = std::ranges::find_if(Walls, isSeen);
    return found == Walls.end() ? Walls.front() : *found;
}

/// The mirror comes nearer when there is something to see.
struct MirrorPlace {
    Vec2 position;
    float size;
};
constexpr MirrorPlace Aside{{-490, 108}, 1.14f}, Near{{-440, 70}, 1.54f};

}  // namespace

UI_ShearingMinigame::UI_ShearingMinigame()
    : RoomMinigame({"Wool", "shearing", "FirstWool", SoundType::ItemCollect_Wool}) {}

void UI_ShearingMinigame::initMinigame(const Shared<Alpaca>& alpaca) {
    if (!alpaca) return ScreenCancel();
    m_alpaca = alpaca;
    shearedWoolMax = MostWool(*alpaca);
    std::vector<Fleece::Part> woolly;
    const Vec2 corner = ImageRect->Local().min;
    for (const auto& part : ImageRect->object().GetAllInChildren<ColliderPartElement>(true)) {
        const Box place = part->object().Get<Rect>()->InParent();
        woolly.push_back({{place.min - corner, place.size}, part->PartPercentage, part->TargetMovement});
    }
    m_fleece.emplace(ImageRect->Size(), brushSize, std::move(woolly));
    m_renderer->SetShearingAlpaca(alpaca, m_fleece->Mask());
    FilledShearing->object().Child(0).Get<Image>()->SetColor(InTheBasket(*alpaca));
    Begin();
    m_light->SetActive(false);
    m_mirror->SetPosition(Aside.position);
    m_mirror->object().SetScale(Vec3(Aside.size));
    Shearmaschine->object().SetActive(true);
    Park();
    ShowProgress();
    m_air->SetColor(WallBehind(*alpaca));
    constexpr Vec2 OverTheBack(-250, 110);
    const Vec2 comb = Vec2(Shearmaschine->object().Position());
    Hand().Show(comb, comb + OverTheBack);
}

void UI_ShearingMinigame::Frame() {
    if (!IsPlaying()) return;
    const auto& pointer = input::GetPointer();
    if (pointer.isDown && StartArea->ContainsScreenPoint(pointer.position)) {
        canShear = true;
        m_lastPoint.reset();
        if (AudioManager::Instance) AudioManager::Instance->PlaySFXLoop(SoundType::RazerLoop);
    }
    if (!canShear) return;
    Drive(pointer.position);
    if (pointer.isUp) Park();
    ShowProgress();
    constexpr float AlmostAll = 96;  // percent: nobody finds the last hairs on a foot, they fall off by themselves
    if (m_fleece->Progress() < AlmostAll) return;
    Park();
    m_fleece->FallOff();
    ShowProgress();
    m_renderer->Celebrate();
    m_light->SetActive(true);
    Tween::Move(*m_mirror, Near.position, 0.5f);
    Tween::Scale(m_mirror->object(), Near.size, 0.5f).Ease(Ease::OutBack);
    Shearmaschine->object().SetActive(false);
    PlaySound(SoundType::Upgrade_AlpacaAccessory_3);
    Finish();
}

// --- The mower

/// The comb lies under the finger; all that the finger has passed since the last picture is shorn.
void UI_ShearingMinigame::Drive(Vec2 finger) {
    const auto before = ImageRect->FromScreen(m_lastPoint.value_or(finger)), now = ImageRect->FromScreen(finger);
    const auto place = object().Get<Rect>()->FromScreen(finger);
    if (!before || !now || !place) return;
    m_lastPoint = finger;
    Shearmaschine->object().SetPosition(Vec3(*place, 0));
    const Vec2 way = *now - *before;
    Steer(way);
    const Vec2 toPicture = ImageRect->Local().min + m_renderer->Sway() * ImageRect->Size();
    const bool isWool = m_fleece->Mow(*before - toPicture, *now - toPicture);
    Hum(isWool);
    if (isWool) ThrowWool(glm::length(way));
}

/// It turns into its way, upright whatever side it drives to.
void UI_ShearingMinigame::Steer(Vec2 way) {
    constexpr float Inertia = 50, MostTilt = 50, Turning = 12;
    const float length = glm::length(way);
    if (length > 0) {
        const Vec2 heading = glm::mix(m_heading, way / length, 1 - std::exp(-length / Inertia));
        if (glm::length(heading) > 0.01f) m_heading = glm::normalize(heading);
    }
    Object& mower = Shearmaschine->object();
    const float size = std::abs(mower.Scale().y), side = mower.Scale().x / size;
    const float wanted = std::abs(m_heading.x) < 0.3f ? (side < 0 ? -1.0f : 1.0f) : m_heading.x > 0 ? -1.0f : 1.0f;
    const float step = Turning * clock::Delta();
    mower.SetScale({size * std::clamp(wanted, side - step, side + step), size, 1});
    const float tilt = glm::degrees(std::asin(std::clamp(m_heading.y, -1.0f, 1.0f)));
    mower.SetRotationZ(std::clamp(tilt, -MostTilt, MostTilt) * -wanted);
}

void UI_ShearingMinigame::Park() {
    m_renderer->Giggle(false);
    canShear = false;
    m_heading = {-1, 0};
    Object& mower = Shearmaschine->object();
    mower.SetWorldPosition(m_machineHome->object().WorldPosition());
    mower.SetRotationZ(0);
    mower.SetScale(Vec3(std::abs(mower.Scale().y)));
    if (AudioManager::Instance) AudioManager::Instance->StopSFXLoop();
}

/// Deeper where nothing is left to do.
void UI_ShearingMinigame::Hum(bool touchesWool) {
    constexpr float Echo = 0.15f;
    m_inWool = touchesWool ? Echo : m_inWool - clock::Delta();
    m_renderer->Giggle(m_inWool > 0);
    if (AudioManager::Instance) AudioManager::Instance->SetLoopPitch(m_inWool > 0 ? 1 : 0.8f);
}

// --- The wool

void UI_ShearingMinigame::ThrowWool(float way) {
    constexpr float BetweenFlakes = 40, Height = 160, Flight = 0.8f;
    m_unthrown = std::min(m_unthrown + way, BetweenFlakes * 4);
    for (; m_unthrown >= BetweenFlakes; m_unthrown -= BetweenFlakes) {
        Object& flake = m_flake->Copy(m_basket.Get());
        flake.SetWorldPosition(Shearmaschine->object().WorldPosition());
        flake.SetRotationZ(float(random::Range(0, 360)));
        flake.Get<Image>()->SetColor(ItemFactory::Instance->GetColor(*m_alpaca, random::Range(0, 3) == 0));
        flake.SetActive(true);
        const float seconds = Flight * random::Range(0.8, 1.2);
        Tween::Jump(flake, {random::Range(-60.0, 60.0), 240, 0}, Height, seconds);
        flake.Destroy(seconds);
    }
}

void UI_ShearingMinigame::ShowProgress() {
    const float share = std::clamp(m_fleece->Progress() / 100, 0.0f, 1.0f);
    FilledShearing->SetPosition({0, (share - 1) * FilledShearing->Height()});
    PercentageText->SetText(LocaHelper::GetPhrase("Percent", int(share * 100 + 0.01f)));
    ShowReward(int(share * float(shearedWoolMax)));
}

int UI_ShearingMinigame::Pay(int amount) {
    if (amount > 0)
        CraftingBehavior::SpawnRawmaterial(1, "Wool", amount, m_alpaca->GetCustomView().value_or(Customview{}));
    return amount;
}

void UI_ShearingMinigame::Hidden() {
    Park();
    RoomMinigame::Hidden();
}

}  // namespace tundrel

#include "ui/characters/items/ui_open_reward_panel.h"

#include <algorithm>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/overflow.h"
#include "engine/base/random.h"
#include "engine/scene/feel.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "framework/spectacle.h"
#include "game/game_data_manager.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/messages/ui_validation_popup.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_OpenRewardPanel>()
                       .Call<&UI_OpenRewardPanel::ClaimLockedRewardByAds>()
                       .Call<&UI_OpenRewardPanel::Finish>();

/// A second present takes the place of the first.
const PanelEvent<UI_Director> opens(EventName::OpenRewardPanel, [](UI_Director& ui, const EventArgs& args) {
    if (ui.IsOnTop(ui.OpenRewardPanel)) ui.goBackToPreviousMenuPanel(true);
    ui.setActiveMenuPanel(*ui.OpenRewardPanel, true);
    const auto& how = args[0];
    ui.OpenRewardPanel->init(args.Value<UI_OpenRewardPanel::Rewards>(0), how.valueBool ? how.valueString : "",
                             how.valueInt == 1, how.ID == 1);
});

void ShowExample() {
    ExampleAlpaca();  // one of the herd is in the chest
    constexpr auto Me = InventoryOwner::Me;
    auto& factory = *ItemFactory::Instance;
    UI_OpenRewardPanel::Rewards rewards;
    rewards.push_back(std::make_shared<ResourceItem>(1200, "Zadudo Vudar", Me));
    rewards.push_back(factory.GetFixedDecoItem("AddonMini Parrot", false, 3, Rarity::rare, Me));
    rewards.push_back(factory.GetFixedDecoItem("Stage Campfire", false, 5, Rarity::epic, Me));
    rewards.push_back(std::make_shared<ResourceItem>(5, goods::Tickets, Me));
    ShowReward(rewards, "VIP Chest");
    Moment::ShowItsEnd("OpenReward");
}
const PanelExample example("OpenReward", ShowExample, 2.5f);
const PanelExample alone(
    "OpenReward-Alone",
    [] {  // as what a workshop has made
        ExampleAlpaca();
        const Shared<Item> socks = FarmProduct::Create(0, 1, "Socks", false, std::nullopt, InventoryOwner::Me);
        ShowReward({socks});
    },
    2);

const PanelExample hike(
    "OpenReward-Hike",
    [] {
        ExampleAlpaca();
        UI_OpenRewardPanel::Rewards finds;
        for (const char* find : {"Zadudo Vudar", "Food", "Wood", "Metal", "PremiumCoin", "Zadudo Vudar", "Food"})
            finds.push_back(std::make_shared<ResourceItem>(30, find, InventoryOwner::Me));
        Bus::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(finds)});
        Moment::ShowItsEnd("OpenReward");
    },
    2.5f);

constexpr float BetweenTwo = 0.75f;
constexpr int Few = 5, OneRow = 7, Many = 14;  // things that have leapt out
constexpr std::size_t BesideFriend = 12;       // more would lie over him
constexpr auto Milk = Color::Hex(0xFFF9EE);
constexpr float Usual = 1.25f, Small = 0.95f, Alone = 2.4f;  // and how large

/// In one row below the upper edge. Few things without a box hang beside him who is glad about them.
void Hang(Rect& list, Grid& grid, std::size_t things, bool isBesideFriend) {
    constexpr float AboveTheChest = -66, WholeWidth = 940, Height = 250;
    constexpr float Cell = 102, Middle = 330, RightOfFriend = 190;
    grid.Grow = isBesideFriend;  // then its last row stands in the middle
    grid.Columns = 0;
    grid.Spacing = things <= Few ? 60 : 28;
    list.SetSize({WholeWidth, Height});
    list.SetPosition({0, AboveTheChest});
    if (!isBesideFriend) return;
    const std::size_t columns = things <= 3 ? things : things == 4 ? 2 : things <= 6 ? 3 : 4;
    const std::size_t rows = (things + columns - 1) / columns;
    grid.Columns = int(columns);
    list.SetSize(Vec2(columns, rows) * (Cell + grid.Spacing) - grid.Spacing + grid.Padding.Both());
    list.SetPosition({things <= 2 ? 0 : RightOfFriend, list.Height() / 2 * Usual - Middle});
}

/// The better the box, the more it makes of itself: from 1 to 4.
int QualityOf(const std::string& box) {
    constexpr std::pair<const char*, int> boxes[] = {{"Mystery Box", 2}, {"Splendid Box", 3}, {"VIP Chest", 4}};
    for (const auto& [type, quality] : boxes)
        if (box == type) return quality;
    return box.starts_with("LeagueChest") ? 3 : 1;
}
SoundType OfQuality(SoundType first, int quality) { return SoundType(int(first) + quality - 1); }

/// A soft light behind a thing that stays there.
Object& AddGlow(Object& thing, Color colour) {
    constexpr float Size = 124;
    Object& glow = Object::Make("Glow", &thing);
    glow.SetIndex(0);
    glow.Add<Rect>().SetSize(Vec2(Size));
    auto& disc = glow.Add<Image>();
    disc.SetSprite("kit-circle");
    disc.SetColor(colour);
    disc.SetAlpha(0.7f);
    disc.TakesPresses = false;
    return glow;
}

/// Equal supplies lie on one heap, however many places they come from.
UI_OpenRewardPanel::Rewards Heaped(const UI_OpenRewardPanel::Rewards& rewards) {
    UI_OpenRewardPanel::Rewards heaps;
    for (const auto& reward : rewards) {
        const auto heap = std::ranges::find_if(heaps, [&](const Shared<Item>& other) {
            return Cast<ResourceItem>(reward) && other->ItemTypeName() == reward->ItemTypeName();
        });
        if (heap == heaps.end())
            heaps.push_back(reward);
        else
            *heap = std::make_shared<ResourceItem>((*heap)->Level() + reward->Level(), reward->ItemTypeName(),
                                                   InventoryOwner::Me);
    }
    return heaps;
}

std::string NameOf(const Item& item) {
    const std::string& type = item.ItemTypeName();
    return dynamic_cast<const UseableItem*>(&item) ? LocaHelper::GetUseableName(type) : LocaHelper::GetItemName(type);
}

Rarity RarityOf(const Item& item) {
    const auto* rare = dynamic_cast<const IRarity*>(&item);
    return rare ? rare->ItemRarity() : Rarity::common;
}

}  // namespace

void UI_OpenRewardPanel::init(const Rewards& rewards, const std::string& box, bool AdExtended,
                              bool preventScreenCancelOnBG) {
    Overflow::Wait();  // until everything lies there
    SelectNoRoom();
    ++m_showing;
    m_isRevealed = m_flies = false;
    BePatient();
    const bool hasFilm = AdExtended && GoogleMobileAdsManager::Offers(AdType::DoubledHikeReward);
    lockedByAds = hasFilm ? rewards : Rewards();
    m_RewardText->SetText(box.empty() ? LocaHelper::GetPhrase("ForYou") : LocaHelper::GetItemName(box));
    m_paper->SetActive(true);
    m_chest->object().SetActive(!box.empty());
    m_chest->Show(box);
    m_shadow->SetActive(!box.empty());
    const Rewards heaps = Heaped(rewards);
    const Object& list = reward_pickMaterial->object();
    Hang(*list.Get<Rect>(), *list.GetInChildren<Grid>(true), heaps.size(), box.empty() && heaps.size() <= BesideFriend);
    for (const auto& later : {m_burst, m_rain, m_doubleRewardButton, m_CloseButton, m_bag, m_purse, m_called})
        later->SetActive(false);
    CloseChest();
    InviteFriend();
    reward_pickMaterial->Init(
        heaps,
        [this](const Shared<Item>& item) {
            if (m_isRevealed && !m_flies) Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
        },
        false, false);
    StopAll();
    Start(Reveal(box));
}

// --- The chest

void UI_OpenRewardPanel::CloseChest() {
    m_hop.Complete();
    for (const auto& part : {Ref<Object>(&m_chest->object()), m_lid}) {
        Tween::KillAll(*part);
        part->SetScale(Vec3(1));
        part->SetRotationZ(0);
    }
    m_lid->Get<Rect>()->SetPosition({0, 0});
    m_lid->SetActive(true);
    m_opened->SetActive(false);
    m_flash->SetAlpha(0);
}

/// One of the herd can hardly wait beside it ...
void UI_OpenRewardPanel::InviteFriend() {
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    m_curious = herd.empty() ? nullptr : herd[std::size_t(random::Range(0, int(herd.size())))];
    m_friend->object().SetActive(bool(m_curious));
    if (m_curious) m_friend->SetAlpaca(m_curious);
}

/// ... and is in it before all others, unless they would hide him.
void UI_OpenRewardPanel::InviteGuest() {
    m_friend->object().SetActive(false);
    const bool isSeen = reward_pickMaterial->PickMaterialCount() <= OneRow;
    m_guest->object().SetActive(m_curious && isSeen);
    if (m_curious) m_guest->SetAlpaca(m_curious);
}

/// It lands, hops higher and higher, and lets some light out each time.
Routine UI_OpenRewardPanel::ShakeBox(int quality) {
    struct Beat {
        float wait, strength;
    };
    constexpr Beat beats[] = {{0.8f, 0.1f}, {0.6f, 0.35f}, {0.55f, 0.65f}, {0.5f, 1}};
    constexpr float Shiver = 0.55f;
    PlayLongSound(OfQuality(SoundType::Lootbox_Open_BuildUp_Quality_1, quality));
    m_hop = feel::Land(m_chest->object(), m_chest->object().Position() + Vec3(0, 620, 0));
    for (const auto& [wait, strength] : beats) {
        co_await Wait(wait);
        if (WasHurried()) break;
        m_hop = feel::Hop(m_chest->object(), 10 + 60 * strength);
        Tween::Sequence()
            .Interval(0.1f)
            .Append(Tween::MoveY(*m_lid, 14 + 40 * strength, 0.1f))
            .Join(Tween::Turn(*m_lid, 5 * strength, 0.1f))
            .Append(Tween::MoveY(*m_lid, 0, 0.14f).Ease(Ease::InQuad))
            .Join(Tween::Turn(*m_lid, 0, 0.14f));
    }
    co_await Wait(Shiver);
    BePatient();
    m_hop.Complete();
    m_hop = Tween::Scale(m_chest->object(), {1.14f, 0.74f, 1}, 0.16f);  // a deep breath
    co_await Seconds(0.2f);
    Burst(quality);
    co_await Seconds(0.3f);
}

void UI_OpenRewardPanel::Burst(int quality) {
    m_opened->SetActive(true);
    InviteGuest();
    m_burst->SetActive(true);
    Flash(*m_flash);
    m_hop = Tween::Scale(m_chest->object(), 1, 0.4f).Ease(Ease::OutBack);
    Tween::KillAll(*m_lid);
    Tween::Move(*m_lid, {420, 900, 0}, 0.7f).Ease(Ease::OutQuad).OnEnd([this] { m_lid->SetActive(false); }).With(*this);
    Tween::Turn(*m_lid, -200, 0.7f);
    Object& guest = m_guest->object();
    const float place = guest.Position().y;
    guest.SetPosition(guest.Position() - Vec3(0, 200, 0));
    Tween::MoveY(guest, place, 0.45f).Ease(Ease::OutBack).Delay(0.12f);
    PlayLongSound(OfQuality(SoundType::Lootbox_Open_Reveal_1, quality));
}

// --- What is in it

Routine UI_OpenRewardPanel::Reveal(std::string box) {
    constexpr float ShakesFor = 5, ComesOut = 0.8f;
    Spectacle::Begin(box.empty() ? ComesOut : ShakesFor);
    if (!box.empty()) co_await ShakeBox(QualityOf(box));
    co_await Until([this] { return PanelNavigator::Instance->HasArrived() && reward_pickMaterial->IsFilled(); });
    m_rain->SetActive(true);
    const std::size_t count = std::size_t(reward_pickMaterial->PickMaterialCount());
    const auto& cells = reward_pickMaterial->itemButtons;
    const bool isAlone = count == 1 && box.empty();
    reward_pickMaterial->object().SetScale(Vec3(isAlone ? Alone : count <= Many ? Usual : Small));
    for (std::size_t i = 0; i < count; ++i) {  // all have their places before the first one leaps
        cells[i]->object().SetScale(Vec3(0.01f));
        cells[i]->object().SetActive(true);
    }
    ui::Relayout(reward_pickMaterial->object());
    std::vector<Vec3> places;
    for (std::size_t i = 0; i < count; ++i) places.push_back(PlaceOf(cells[i]->object()));
    for (std::size_t i = 0; i < count; ++i) {
        ShowReward(*cells[i], places[i]);
        Spectacle::Begin(ComesOut);
        co_await Wait(BetweenTwo);
    }
    if (isAlone) {
        m_called->Find("Words")->Get<Text>()->SetText(NameOf(*cells.front()->GetItem()));
        PopUp(*m_called);
    }
    if (!lockedByAds.empty()) PopUp(*m_doubleRewardButton);
    Overflow::Tell();
    PopUp(*m_CloseButton);
    m_isRevealed = true;
}

/// Few things hang in an arc over whoever looks out of the chest. To be asked before the first one leaps.
Vec3 UI_OpenRewardPanel::PlaceOf(const Object& cell) const {
    constexpr float Bend = 0.0006f;  // of a unit, for each unit away from the middle, squared
    constexpr float Widest = 1.5f, HalfCard = 64;
    const bool isFew = reward_pickMaterial->PickMaterialCount() <= Few;
    if (!m_chest->object().IsActiveSelf() || !isFew) return cell.WorldPosition();
    const Vec3 place = cell.Position();
    const float outermost = std::abs(reward_pickMaterial->itemButtons.front()->object().Position().x);
    const float room = object().Get<Rect>()->Width() / 2 / Usual - HalfCard;
    const float x = place.x * std::clamp(room / std::max(1.0f, outermost), 1.0f, Widest);
    return cell.Parent()->WorldMatrix() * Vec4(x, place.y - Bend * x * x, place.z, 1);
}

/// Rare things come closer to the player first, and keep their glow.
void UI_OpenRewardPanel::ShowReward(UI_PickButton& cell, Vec3 place) {
    constexpr float Leap = 0.4f;
    Object& object = cell.object();
    const Rarity rarity = RarityOf(*cell.GetItem());
    const bool isRare = rarity >= Rarity::rare;
    object.SetWorldPosition({m_chest->object().WorldPosition().x, m_burst->WorldPosition().y, place.z});
    object.SetScale(Vec3(0.2f));
    Tween::MoveWorld(object, place, Leap).Ease(Ease::OutBack);
    Tween::Sequence()
        .Append(Tween::Scale(object, isRare ? 1.7f : 1.25f, Leap))
        .Interval(isRare ? 0.15f : 0)
        .Append(Tween::Scale(object, 1, 0.2f).Ease(Ease::OutBack));
    if (isRare) {
        const Color colour = RarityCard::ColorOf(rarity);
        m_spawnedFx.push_back(&AddGlow(object, Mix(colour, Milk, 0.6f)));
        Object& stars = Template("kit/stars").Copy(m_burst->Parent());
        stars.SetWorldPosition(place);
        stars.Destroy(2);
    }
    PlaySound(!m_chest->object().IsActiveSelf() ? SoundType::Generic_Reveal
              : rarity >= Rarity::epic          ? SoundType::ItemReward_Popup_Rare
                                                : SoundType::ItemReward_Popup);
}

// --- Where it goes

void UI_OpenRewardPanel::Finish() {
    if (m_isRevealed && !std::exchange(m_flies, true)) Start(FlyHome());
}

/// What the purse counts has a counter there; all other things lie in the bag.
Object& UI_OpenRewardPanel::HomeOf(const Item& item) {
    const auto counter = m_purse->Find(item.ItemTypeName());
    return counter ? *counter : *m_bag;
}

Routine UI_OpenRewardPanel::FlyHome() {
    constexpr float Flight = 0.36f, Between = 0.07f, Longest = 0.5f;
    const std::size_t count = std::size_t(reward_pickMaterial->PickMaterialCount());
    const auto& cells = reward_pickMaterial->itemButtons;
    for (const auto& done : {m_paper, m_called, m_CloseButton}) done->SetActive(false);
    for (std::size_t i = 0; i < count; ++i) {
        const bool isCounted = &HomeOf(*cells[i]->GetItem()) != m_bag.Get();
        const auto& place = isCounted ? m_purse : m_bag;
        if (!place->IsActiveSelf()) PopUp(*place);
    }
    co_await Seconds(0.25f);
    float delay = 0;
    for (std::size_t i = 0; i < count; ++i) {
        Object& home = HomeOf(*cells[i]->GetItem());
        Object& thing = cells[i]->object();
        Tween::Scale(thing, 0.25f, Flight).Ease(Ease::InQuad).Delay(delay);
        Tween::MoveWorld(thing, home.WorldPosition(), Flight)
            .Ease(Ease::InQuad)
            .Delay(delay)
            .With(*this)
            .OnEnd([this, &thing, &home] {
                thing.SetScale(Vec3(0.01f));
                feel::Squash(home);
                PlaySound(&home == m_bag.Get() ? SoundType::ItemCollect_Generic : SoundType::ItemCollect_Gold);
            });
        delay = std::min(delay + Between, Longest);
    }
    co_await Seconds(Flight + delay + 0.3f);
    co_await UntilOnTop();
    ScreenCancel();
}

void UI_OpenRewardPanel::ClaimLockedRewardByAds() {
    if (lockedByAds.empty()) return;
    const auto give = [panel = Ref<UI_OpenRewardPanel>(this), showing = m_showing, copies = lockedByAds] {
        if (!panel || panel->m_showing != showing || panel->lockedByAds.empty()) return;
        panel->lockedByAds.clear();
        panel->m_doubleRewardButton->SetActive(false);
        for (const auto& copy : copies)
            if (const auto supply = Cast<ResourceItem>(copy))
                BaseRessourcesManager::Instance->AddResource(*supply);
            else
                copy->Clone(InventoryOwner::Me, true);
        Inventory::Instance().SaveInventory(false);
        Bus::TriggerEvent(EventName::UnlockByAd);
        PlaySound(SoundType::Generic_Unlock_Slot);
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(give, AdType::DoubledHikeReward);
}

/// A new present has yet to come. Whoever returns to one from another panel finds the way out.
void UI_OpenRewardPanel::Shown() {
    Moment::Shown();
    m_isRevealed = true;
    m_flies = false;
    m_CloseButton->SetActive(true);
}

void UI_OpenRewardPanel::Hidden() {
    Moment::Hidden();
    CloseChest();
    for (const auto& effect : m_spawnedFx)
        if (effect) effect->Destroy();
    m_spawnedFx.clear();
    for (const auto& cell : reward_pickMaterial->itemButtons) {
        Tween::KillAll(cell->object());
        cell->object().SetScale(Vec3(1));
        cell->object().SetActive(false);
    }
    Overflow::Tell();  // who leaves early hears it all the same
    Tell(Trigger::CLOSEREWARDPANEL);
}

}  // namespace tundrel

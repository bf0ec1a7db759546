#include "visitors/games/ui_online_shop_minigame.h"

#include <algorithm>

#include "core/event_bus.h"
#include "data/products.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "scenes/views/item_ui_element.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_OnlineShopMinigame>().Call<&UI_OnlineShopMinigame::ClaimGold>();

const PanelEvent<UI_Director> opens(EventName::OpenOnlineShopPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.OnlineShopPanel);
    ui.OnlineShopPanel->initMinigame(args.Value<Shared<Building>>(0));
});

const PanelExample example(
    "OnlineShop",
    [] {
        ExampleAlpaca();
        for (const char* type : {"Scarf", "Hat", "Gloves"})
            if (Inventory::Instance().GetItemByName(type, InventoryOwner::RecipeLevel).empty())
                FarmProduct::Create(0, 1, type, true, std::nullopt, InventoryOwner::RecipeLevel);
        const auto shop = ExampleRoom("OnlineShop", 3);
        Bus::TriggerEventGeneric(EventName::OpenOnlineShopPanel, {EventArgSpec(shop)});
    },
    1.9f);

constexpr float HeldScale = 1.5f, AboveFinger = 70, MostLean = 12;
constexpr float OnCart = 0.3f;  // so small is the box there

/// What the farm can make by now.
std::vector<std::string> OfferedTypes() {
    std::vector<std::string> types;
    for (const auto& type : AllProducts())
        if (!Inventory::Instance().GetItemByName(type, InventoryOwner::RecipeLevel).empty()) types.push_back(type);
    if (types.empty()) types.emplace_back("Socks");
    return types;
}

void CopyLook(const Image& from, Image& to) {
    to.SetMaterial(from.GetMaterial() ? from.GetMaterial()->Copy() : nullptr);
    to.SetSprite(from.SpriteName());
}

}  // namespace

UI_OnlineShopMinigame::UI_OnlineShopMinigame()
    : RoomMinigame({"Zadudo Vudar", "onlineshop", "FirstParcels", SoundType::ItemCollect_Gold}) {}

void UI_OnlineShopMinigame::initMinigame(const Shared<Building>& shop) {
    StopAll();
    Tween::KillAll(m_box->object());
    if (m_boxPlace == Vec2(0)) m_boxPlace = m_box->Position();
    m_isOnTransmission = false;
    currentBox = 0;
    updateDelay = 0;
    goldRewardPerBox = int(PercentageOfRoom * float(GamedataHandler::GetResourceData(*shop).GoldCapacity)) / BoxAmount;
    Begin();
    ProgressText->SetText("0/" + std::to_string(BoxAmount));
    for (const auto& parcel : m_parcels) {
        parcel->SetSprite("parcel-missing");
        parcel->object().Child(0).SetActive(false);
    }
    m_gain->object().SetActive(false);

    auto types = OfferedTypes();
    m_offered.resize(Products.size());
    for (int i = 0; i < int(Products.size()); ++i) {
        const int chosen = random::Range(0, int(types.size()));
        ShowProduct(i, types[std::size_t(chosen)]);
        if (types.size() > 1) types.erase(types.begin() + chosen);
    }
    m_box->SetPosition(m_boxPlace);
    m_box->object().SetScale(Vec3(1));
    m_box->object().SetRotationZ(0);
    m_box->object().SetActive(true);
    ShowBox("Open");
    AskFor(random::Range(0, int(Products.size())));
    PlaySound(SoundType::Swoosh_3);
    SelectProduct(-1);
    InviteHelpers(*shop);
    ShowFirstParcel();
}

/// The hand holds the thing at its lower edge and stays away from the label: both can be compared.
void UI_OnlineShopMinigame::ShowFirstParcel() {
    constexpr Vec2 LowerEdge(26, -52), BesideTheLabel(122, -20), OverTheLid(-86, 116);
    const auto& panel = *object().Get<Rect>();
    const auto from = panel.FromScreen(Products[std::size_t(requiredProduct)]->ScreenCenter());
    const auto to = panel.FromScreen(DroppTargetArea->ScreenCenter());
    const bool isLeft = from && to && from->x < to->x - LowerEdge.x;
    if (from && to) Hand().Show(*from + LowerEdge, *to + (isLeft ? OverTheLid : BesideTheLabel));
}

/// Somebody packs, and one of the herd pulls the cart.
void UI_OnlineShopMinigame::InviteHelpers(const Building& shop) {
    m_seller->Get<HumanUIRendererBehavior>()->SetHuman(HelperIn(shop));
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (!herd.empty()) m_puller->Get<AlpacaUIRendererBehavior>()->SetAlpaca(herd.front());
}

// --- Things and orders

void UI_OnlineShopMinigame::ShowProduct(int index, const std::string& type) {
    const auto product = std::make_shared<FarmProduct>(0, type, InventoryOwner::Me);
    const auto rarity = Rarity(random::RangeInclusive(int(Rarity::common), int(Rarity::legendary)));
    product->SetStats(Customview{ItemFactory::Instance->GetFarmLookByRarity(rarity)});
    const auto place = std::size_t(index);
    m_offered[place] = product;
    m_things[place]->SetSprite("");
    ItemFactory::Instance->SetSpriteFromIcon(product, this, [this, place, product](ItemUIElement& icon) {
        if (m_offered[place] != product) return;
        ShowIcon(*m_things[place], *product, icon.LoadedMemberSprite, icon.LoadedMemberMaterial);
        if (m_isAsking && int(place) == requiredProduct) SkinBox();
    });
}

void UI_OnlineShopMinigame::AskFor(int index) {
    requiredProduct = index;
    m_isAsking = true;
    SkinBox();
}

void UI_OnlineShopMinigame::SkinBox() { CopyLook(*m_things[std::size_t(requiredProduct)], *IconOnBox); }

// --- Under the finger

void UI_OnlineShopMinigame::Frame() {
    if (!IsPlaying()) return;
    updateDelay = std::min(updateDelay + float(clock::Delta()), maxUpdateDelay);
    const auto& pointer = input::GetPointer();
    if (pointer.isDown)
        for (int i = 0; i < int(Products.size()); ++i)
            if (Products[std::size_t(i)]->ContainsScreenPoint(pointer.position)) SelectProduct(i);
    if (pointer.isUp) {
        if (!pointer.wasCancelled) Drop();
        if (dragIdx >= 0) FloatHome(dragIdx);
        SelectProduct(-1);
    } else if (dragIdx >= 0) {
        DragProduct();
    }
}

void UI_OnlineShopMinigame::SelectProduct(int index) {
    const bool wasHeld = dragIdx >= 0;
    dragIdx = index;
    for (int i = 0; i < int(Products.size()); ++i) {
        const Object& mat = Products[std::size_t(i)]->object();
        mat.Find("Mat")->SetActive(i != index);
        mat.Find("Thing")->SetActive(i != index);
    }
    copyToMove->object().SetActive(index >= 0);
    m_light->SetActive(false);
    if (index >= 0) {
        CopyLook(*m_things[std::size_t(index)], *copyToMove);
        copyToMove->object().SetScale(Vec3(HeldScale));
        copyToMove->object().SetRotationZ(0);
        DragProduct();
    }
    if (index >= 0 || wasHeld) PlaySound(SoundType::UI_Click);
}

/// It stays in sight above the finger and leans against the way it goes.
void UI_OnlineShopMinigame::DragProduct() {
    const Vec2 finger = input::GetPointer().position;
    const auto place = object().Get<Rect>()->FromScreen(finger);
    if (!place) return;
    Object& held = copyToMove->object();
    const float way = place->x - held.Position().x;
    held.SetPosition(Vec3(place->x, place->y + AboveFinger, 0));
    held.SetRotationZ(std::clamp(way, -MostLean, MostLean));
    m_light->SetActive(!m_isOnTransmission && DroppTargetArea->ContainsScreenPoint(finger));
}

void UI_OnlineShopMinigame::FloatHome(int index) {
    Object& thing = m_things[std::size_t(index)]->object();
    const Vec3 home = thing.Position();
    thing.SetWorldPosition(copyToMove->object().WorldPosition());
    Tween::Move(thing, home, 0.25f);
}

void UI_OnlineShopMinigame::Drop() {
    if (m_isOnTransmission || !DroppTargetArea->ContainsScreenPoint(input::GetPointer().position)) return;
    if (dragIdx != requiredProduct) return Refuse();
    Pack();
    dragIdx = -1;  // it stays in the box
}

// --- The box

/// "Open", "Full" or "Sulks".
void UI_OnlineShopMinigame::ShowBox(const char* state) {
    for (const char* each : {"Open", "Full", "Sulks"})
        m_box->object().Find(each)->SetActive(std::string_view(each) == state);
}

/// It shuts its lids and tilts: look at the label!
void UI_OnlineShopMinigame::Refuse() {
    Object& box = m_box->object();
    Tween::KillAll(box);
    box.SetRotationZ(0);
    ShowBox("Sulks");
    PlaySound(SoundType::UI_Click_Nr2);
    Tween::Sequence()
        .Append(Tween::Turn(box, 5, 0.1f))
        .Append(Tween::Turn(box, -8, 0.15f))
        .Append(Tween::Turn(box, 3, 0.1f))
        .Interval(0.3f)
        .OnEnd([this] {
            m_box->object().SetRotationZ(0);
            if (!m_isOnTransmission) ShowBox("Open");
        })
        .With(*this);
}

void UI_OnlineShopMinigame::Pack() {
    Object& box = m_box->object();
    Tween::KillAll(box);
    box.SetRotationZ(0);
    m_isAsking = false;
    ShowBox("Full");
    Tween::Sequence().Append(Tween::Scale(box, 1.08f, 0.1f)).Append(Tween::Scale(box, 1, 0.15f));

    ++currentBox;
    ProgressText->SetText(std::to_string(currentBox) + "/" + std::to_string(BoxAmount));
    ShowReward(currentBox * goldRewardPerBox);
    m_gain->SetText("+" + ShortAmount(goldRewardPerBox));
    m_gain->object().SetActive(true);
    const auto types = OfferedTypes();
    ShowProduct(requiredProduct, *random::Pick(types));
    Start(NewOrderSequence());
    if (currentBox == BoxAmount) Finish();
}

/// The full box hops onto the cart, and the next one comes.
Routine UI_OnlineShopMinigame::NewOrderSequence() {
    m_isOnTransmission = true;
    if (updateDelay < maxUpdateDelay) co_await Seconds(maxUpdateDelay - updateDelay);
    PlaySound(SoundType::UI_Click);
    co_await Seconds(0.3);
    PlaySound(SoundType::Swoosh_2);
    m_gain->object().SetActive(false);
    const auto parcel = m_parcels[std::size_t(currentBox - 1) % m_parcels.size()];
    Object& box = m_box->object();
    Tween::MoveWorld(box, parcel->object().WorldPosition(), 0.7f).Ease(Ease::InOutQuad);
    Tween::Scale(box, OnCart, 0.7f);
    co_await Seconds(0.7);
    PlaySound(SoundType::Swoosh_1);
    m_box->object().SetActive(false);
    parcel->SetSprite("parcel-small");
    parcel->object().Child(0).SetActive(true);
    CopyLook(*IconOnBox, *parcel->object().Child(0).Get<Image>());
    Tween::Sequence()
        .Append(Tween::MoveY(*m_cart, m_cart->Position().y - 6, 0.1f))
        .Append(Tween::MoveY(*m_cart, m_cart->Position().y, 0.2f));
    co_await Seconds(0.5);
    if (currentBox == BoxAmount) {
        m_isOnTransmission = false;
        co_return;
    }
    AskFor((requiredProduct + random::Range(1, int(Products.size()))) % int(Products.size()));
    co_await Seconds(0.5);
    m_box->object().SetScale(Vec3(1));
    m_box->object().SetActive(true);
    ShowBox("Open");
    m_box->SetPosition(m_boxPlace - Vec2(700, 0));
    Tween::Move(*m_box, m_boxPlace, 0.5f).Ease(Ease::OutBack);
    PlaySound(SoundType::Swoosh_3);
    updateDelay = 0;
    co_await Seconds(0.5);
    m_isOnTransmission = false;
}

}  // namespace tundrel

#include "ui/characters/widgets/character_stage.h"

#include <algorithm>

#include "core/event_bus.h"
#include "engine/render/device.h"
#include "engine/render/render_texture.h"
#include "engine/render/rig.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<AlpacaUIRendererBehavior> alpacas;
static const KnownType<HumanUIRendererBehavior> humans;
static const KnownType<PetUIRenderer> pets;

// --- The stage

/// Long ears and wide hats stick out of the stage; seen from below the grass nobody does.
constexpr Vec2 Overhang{0.12f, 0.15f};
constexpr Vec3 Mirrored{-1, 1, 1};

Object& CharacterStage::Root() {
    if (m_root) return *m_root;
    static int stages = 0;
    m_root = &Object::Make("Stage");
    m_root->SetPosition({-1000, 1000.0f * float(++stages), 0});  // nobody else looks there
    Object& eye = Object::Make("Eye", m_root.Get());
    m_camera = &eye.Add<Camera>();
    m_camera->Orthographic = true;
    See(m_floor, m_height);
    return *m_root;
}

void CharacterStage::See(float from, float height) {
    m_floor = from;
    m_height = height;
    if (!m_camera) return;
    const float seen = height * (1 + Overhang.y);
    m_camera->Size = seen / 2;
    m_camera->object().SetPosition({0, from + seen / 2, -10});
}

void CharacterStage::SeeHead() {
    const auto rig = m_figure ? m_figure->GetInChildren<Rig>(true) : nullptr;
    if (rig && m_air >= 0) See(rig->Bounds().max().y * m_figure->Scale().y + m_air - m_height, m_height);
}

/// Whoever is shown larger than on the farm has larger pictures.
void CharacterStage::ChooseDetail() const {
    constexpr float Unit = 250, OfTheFarm = 0.45f;  // drawn units, and pixels for each of them
    const bool isNear = object().Get<Rect>()->Height() / m_height / Unit > OfTheFarm;
    for (const auto& rig : m_figure->GetAllInChildren<Rig>(true)) rig->FromNear = isNear;
}

void CharacterStage::Bring(const std::string& type, std::function<void(Object&)> dress) {
    const int request = ++m_request;
    ItemFactory::Instance->LoadBundle(type, this, [this, request, dress = std::move(dress)](Object& original) {
        if (request != m_request || !object().IsActive()) return;
        Object& root = Root();
        if (m_figure) m_figure->DestroyNow();
        m_figure = &original.Copy(&root);
        m_figure->SetPosition(Vec3(0));
        if (m_looksRight) m_figure->SetScale(m_figure->Scale() * Mirrored);
        root.SetActive(true);
        dress(*m_figure);
        for (const auto& model : m_figure->GetAllInChildren<CharacterModel>(true)) model->SetEnabled(false);
        FitFrame();
        if (const auto animator = Moves(); animator && !m_does.empty()) animator->SetBool(m_does, true);
    });
}

void CharacterStage::FitFrame() {
    m_frame = object().Get<Rect>()->Size();
    if (!m_usualHeight) m_usualHeight = m_height;
    if (m_width > 0) See(m_floor, std::max(*m_usualHeight, m_width * m_frame.y / m_frame.x));
    SeeHead();
    ChooseDetail();
    const Vec2 screen = device::Size() / Vec2(1280, 720);
    const float sharp = std::clamp(1.5f * std::min(screen.x, screen.y), 1.0f, 2.0f);  // also in motion
    const Vec2 pixels = m_frame * (Vec2(1) + Vec2(2, 1) * Overhang) * sharp;
    m_camera->Target = RenderTexture::Get(int(pixels.x), int(pixels.y));
    const auto picture = object().Get<RawImage>();
    picture->SetOverhang(Overhang);
    picture->SetTexture(m_camera->Target);
}

/// A window may be dragged, and a phone turned, while somebody is looked at.
void CharacterStage::LateFrame() {
    if (m_camera && m_camera->Target && object().Get<Rect>()->Size() != m_frame) FitFrame();
}

Ref<Animator> CharacterStage::Moves() const { return m_figure ? m_figure->GetInChildren<Animator>() : nullptr; }

void CharacterStage::disableCamera() {
    ++m_request;
    m_looksRight = false;
    if (m_root) m_root->SetActive(false);
    if (m_camera) m_camera->Target = nullptr;  // the next stage takes it
    if (const auto picture = object().Get<RawImage>()) picture->SetTexture(nullptr);
}

void CharacterStage::StandOn(bool shelf) {
    constexpr float Top = 70, Sheet = 588, Shelf = 170, Grass = 60;
    const float lower = shelf ? 0 : Shelf - Grass;
    object().Get<Rect>()->Fill({0, Top + lower, Sheet, Shelf - lower});
}

void CharacterStage::TurnRight() {
    if (m_looksRight || !m_figure) return;
    m_looksRight = true;
    m_figure->SetScale(m_figure->Scale() * Mirrored);
    feel::TurnRound(*m_figure).RealTime();
}

Vec3 CharacterStage::PlaceOf(Name bone, Vec2 offset) const {
    const auto frame = object().Get<Rect>();
    const auto rig = m_figure ? m_figure->GetInChildren<Rig>() : nullptr;
    if (!rig) return object().WorldPosition();
    const Vec3 place = Vec3(rig->BonePlace(bone) * Vec4(offset, 0, 1)) - m_root->WorldPosition();
    const float pixels = frame->Height() / m_height;  // of one unit
    const Box box = frame->Local();
    return object().WorldMatrix() *
           Vec4(box.min.x + box.size.x / 2 + place.x * pixels, box.min.y + (place.y - m_floor) * pixels, 0, 1);
}

void CharacterStage::Destroyed() {
    if (m_root) m_root->Destroy();
}

void CharacterStage::OnPointer(const PointerEvent&) { Cheer(); }

void CharacterStage::Do(const std::string& movement) {
    const auto animator = Moves();
    if (animator && !m_does.empty()) animator->SetBool(m_does, false);
    m_does = movement;
    if (animator && !m_does.empty()) animator->SetBool(m_does, true);
}

void CharacterStage::Cheer() {
    const auto animator = Moves();
    if (!animator) return;
    animator->SetTrigger("Happy");
    PlaySound(m_voice);
}

void CharacterStage::Admire(const char* movement) {
    constexpr float SoonAfter = 0.05f;
    After(SoonAfter, [this, movement] {
        if (const auto animator = Moves()) animator->SetTrigger(movement);
    });
}

/// The same one, dressed anew?
template <class Character>
static bool HasChanged(Character& before, Character& now) {
    const auto worn = [](Character& who) {
        std::vector<uint> ids;
        for (const auto& slot : who.Equipment().EquipSlots) ids.push_back(slot.DynID);
        return ids;
    };
    return worn(before) != worn(now);
}

// --- Who stands there

void AlpacaUIRendererBehavior::Created() {
    if (!AssignEvents) return;
    Bus::StartListeningGeneric(EventName::RenderDynamicAlpacaToUI, this, &AlpacaUIRendererBehavior::setAlpaca);
    Bus::StartIDListening(EventName::TriggerBonbonAnimationInUIRenderer, this,
                          &AlpacaUIRendererBehavior::TriggerBonbonAnimation);
}

void AlpacaUIRendererBehavior::setAlpaca(const EventArgs& args) {
    if (!object().IsActive()) return;
    const auto& alpaca = args.Value<Shared<Alpaca>>(0);
    const bool onlyColours = args[0].valueBool;
    if (!onlyColours) {
        if (Figure() && m_alpaca && m_alpaca->GetCustomView() == alpaca->GetCustomView() &&
            HasChanged(*m_alpaca, *alpaca))
            Admire("Happy");
        return SetAlpaca(alpaca);
    }
    m_alpaca = alpaca;
    Dress();
}

void AlpacaUIRendererBehavior::SetAlpaca(const Shared<Alpaca>& alpaca, std::function<void()> afterLoad) {
    m_alpaca = alpaca;
    Bring(alpaca->ItemTypeName(), [this, afterLoad = std::move(afterLoad)](Object&) {
        Dress();
        if (afterLoad) afterLoad();
    });
}

void AlpacaUIRendererBehavior::Dress() const {
    const auto view = m_alpaca->GetCustomView();
    if (!Figure() || !view) return;
    Figure()->GetInChildren<AlpacaModel>(true)->SetStatsToMaterial(view->GetFullLook(), m_alpaca, false);
}

void AlpacaUIRendererBehavior::SetLook(const LookStats& look) {
    const auto somebody =
        std::make_shared<Alpaca>(1, std::string(Alpaca::ADAULT_KEY), std::nullopt, InventoryOwner::Init);
    Bring(somebody->ItemTypeName(), [somebody, look](Object& figure) {
        figure.GetInChildren<AlpacaModel>(true)->SetStatsToMaterial(FullLookOf(look), somebody, true);
    });
}

Shared<Alpaca> AlpacaUIRendererBehavior::Wearing(const Alpaca& alpaca, const Item& outfit) {
    const auto mirrored =
        std::make_shared<Alpaca>(1, std::string(Alpaca::ADAULT_KEY), alpaca.GetCustomView(), InventoryOwner::Init);
    mirrored->ResizeEquipment(1);
    mirrored->Equipment().EquipSlots.front().DynID = outfit.UniqueID;
    return mirrored;
}

uint AlpacaUIRendererBehavior::Wears() const {
    const auto slots = m_alpaca ? m_alpaca->Equipment().EquipSlots : std::vector<EquippmentSlot>();
    return slots.empty() ? 0 : slots.front().DynID;
}

void AlpacaUIRendererBehavior::SetWalkSpeed(float speed) {
    if (Figure()) Figure()->GetInChildren<AlpacaModel>(true)->SetAnimationMoveSpeed(speed);
}

void AlpacaUIRendererBehavior::TriggerBonbonAnimation(int streak) {
    if (const auto animator = Moves()) animator->SetTrigger(streak == 1 ? "Bonbon" : "BonbonInterrupt");
}

void HumanUIRendererBehavior::Created() {
    if (!AssignEvents) return;
    Bus::StartListeningGeneric(EventName::RenderDynamicHumanToUI, this, &HumanUIRendererBehavior::setHuman);
}

void HumanUIRendererBehavior::setHuman(const EventArgs& args) {
    if (!object().IsActive()) return;
    const auto& worker = args.Value<Shared<Worker>>(0);
    if (Figure() && m_worker && m_worker->GetSkinning() == worker->GetSkinning() && HasChanged(*m_worker, *worker))
        Admire("TriesOn");
    SetHuman(worker);
}

void HumanUIRendererBehavior::SetHuman(const Shared<Worker>& worker) {
    m_worker = worker;
    const bool isMan = worker->GetSkinning().Gender == 0;
    m_voice = isMan ? SoundType::Humans_MaleReaction : SoundType::Humans_FemaleReaction;
    Bring(std::string(Worker::WORKER),
          [worker](Object& figure) { figure.GetInChildren<HumanModel>(true)->SkinHuman(worker, HumanType::Employee); });
}

Shared<Worker> HumanUIRendererBehavior::Wearing(const Worker& worker, const Item& product, const Item* replaced) {
    const auto mirrored =
        std::make_shared<Worker>(1, std::string(Worker::WORKER), worker.GetSkinning(), InventoryOwner::Init, false);
    mirrored->ProfessionID = worker.ProfessionID;
    auto equipment = worker.Equipment();
    const auto place =
        std::ranges::find(equipment.EquipSlots, replaced ? replaced->UniqueID : 0u, &EquippmentSlot::DynID);
    if (place != equipment.EquipSlots.end()) place->DynID = product.UniqueID;
    mirrored->SetEquipment(std::move(equipment));
    return mirrored;
}

void PetUIRenderer::Created() { Bus::StartListeningGeneric(EventName::RenderPetToUI, this, &PetUIRenderer::setPet); }

void PetUIRenderer::setPet(const EventArgs& args) {
    if (object().IsActive()) SetPet(args.Value<Shared<Pet>>(0)->ItemTypeName());
}

void PetUIRenderer::SetPet(const std::string& type) {
    m_voice = type == Pet::Pet_Dog ? SoundType::Dog_Sound : SoundType::Cat_Sound;
    Bring(type, [](Object& figure) { figure.GetInChildren<Rig>(true)->FromNear = true; });
}

}  // namespace tundrel

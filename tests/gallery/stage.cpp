#include "stage.h"

#include <algorithm>

#include "engine/assets/bundles.h"
#include "engine/render/camera.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"

using namespace engine;

static const KnownType<GalleryStage> known;
constexpr const char* Art = "art_alpaca";

const std::array<Look, 6> Looks = {{
    {"Daisy", "Head_Curl", "Eye_Lashes", "Face_Daisy", 0xFFF9EE, 0xDD7F2B},
    {"Otto", "Head_Short", "Eye_Flat", "Face_Dapple", 0x8F573B, 0xF2AE3D},
    {"Granny", "Head_Bun", "Eye_Happy", "Face_Leaf", 0xDCECEA, 0x4C7BA6},
    {"Rosa", "Head_Long", "Eye_Sunny", "Face_Heart", 0xF5B3A6, 0x8A2E3C},
    {"Biscuit", "Head_Quiff", "Eye_Sly", "Face_Band", 0xF2AE3D, 0xC94B3B},
    {"Luna", "Head_Parted", "Eye_Shy", "Face_Moon", 0xC5B0DA, 0x7A4A78},
}};

Rig& GalleryStage::Add(const Look& look, float x, const std::string& build) {
    Object& alpaca = Template("gallery-alpaca").Copy(&Root());
    alpaca.SetPosition({x, 0, 0});
    Rig& rig = *alpaca.Get<Rig>();
    rig.SetBuild(build);
    if (build == "baby") alpaca.Find("Shadow")->SetScale(Vec3(0.56f));
    rig.SetLabel("Head", look.hair);
    rig.SetLabel("Face", look.mark);
    for (const char* eye : {"EyeLeft", "EyeRight"}) rig.SetLabel(eye, look.eyes);
    rig.Coat = Material::Make("Coat");
    rig.Coat->Set("_Color0", Color::Hex(look.wool));
    rig.Coat->Set("_Color1", Color::Hex(look.hairColor));
    m_alpacas.emplace_back(&rig);
    return rig;
}

void GalleryStage::Cheer() {
    for (const auto& alpaca : m_alpacas) alpaca->object().Get<Animator>()->SetTrigger("Happy");
}

void GalleryStage::OnPointer(const PointerEvent& event) {
    const Rect& picture = *object().Get<Rect>();
    const auto point = picture.FromScreen(event.position);
    if (!point || m_alpacas.empty()) return;
    const float x = m_middle.x + (point->x - picture.Local().center().x) * m_height / picture.Height();
    const auto away = [x](const Ref<Rig>& alpaca) { return std::abs(alpaca->object().Position().x - x); };
    (*std::ranges::min_element(m_alpacas, {}, away))->object().Get<Animator>()->SetTrigger("Happy");
}

const std::shared_ptr<Texture>& GalleryStage::Texture() {
    Root();
    return m_texture;
}

Object& GalleryStage::Root() {
    if (m_root) return *m_root;
    static int stages = 0;
    m_root = &Object::Make("Stage");
    m_root->SetPosition({0, 1000.0f * float(++stages), 0});  // nobody else looks there
    Object& eye = Object::Make("Eye", &*m_root);
    eye.SetPosition({m_middle.x, m_middle.y, -10});
    Camera& camera = eye.Add<Camera>();
    camera.Orthographic = true;
    camera.Size = m_height / 2;
    const Vec2 pixels = object().Get<Rect>()->Size() * 2.0f;  // sharp on a phone
    m_texture = camera.Target = RenderTexture::Get(int(pixels.x), int(pixels.y));
    if (const auto picture = object().Get<RawImage>()) picture->SetTexture(m_texture);
    return *m_root;
}

/// The rest of the page does not wait for the alpacas: they come when their pictures are read.
void GalleryStage::Shown() {
    Root().SetActive(bundles::IsOpen(Art));
    if (Root().IsActive()) return;
    bundles::Open(Art).Then(*this, [this](const BundleRef&) { Root().SetActive(object().IsActive()); });
}
void GalleryStage::Hidden() {
    if (m_root) m_root->SetActive(false);
}
void GalleryStage::Destroyed() {
    if (m_root) m_root->Destroy();
}

#include "farm/characters/alpaca_model_set.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/scene/type.h"
#include "farm/characters/alpaca_model.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"

namespace tundrel {

namespace {

const engine::KnownType<AlpacaModelSet> known;

/// An alpaca shows one thing at a time, where it belongs.
struct Accessory {
    std::string_view type;
    const char *part, *category, *label;
};
constexpr const char *BigHat = "BigHat", *SmallHat = "SmallHat", *AccFace = "AccFace", *AccNeck = "AccNeck";
constexpr Accessory Accessories[] = {
    {"BeanieHat", BigHat, "Accessory_BigHats", "BigHat_Beanie"},
    {"SunHat", BigHat, "Accessory_BigHats", "BigHat_Sunhat"},
    {"CylinderHat", BigHat, "Accessory_BigHats", "BigHat_Cylinder"},
    {"CowboyHat", BigHat, "Accessory_BigHats", "BigHat_Cowboy"},
    {"KnightHelmet", BigHat, "Accessory_BigHats", "BigHat_Knight"},
    {"WizardHat", BigHat, "Accessory_BigHats", "BigHat_Wizard"},
    {"LittleCrownHat", SmallHat, "Accessory_SmallHats", "SmallHat_Crown"},
    {"FlowerHat", SmallHat, "Accessory_SmallHats", "SmallHat_Flower"},
    {"RibbonHat", SmallHat, "Accessory_SmallHats", "SmallHat_Ribbon"},
    {"Laurel", SmallHat, "Accessory_SmallHats", "SmallHat_Laurel"},
    {"YellowGlasses", AccFace, "Accessory_Face", "Face_Sunglasses"},
    {"HornGlasses", AccFace, "Accessory_Face", "Face_Glasses"},
    {"Monokel", AccFace, "Accessory_Face", "Face_Monocle"},
    {"Mustache", AccFace, "Accessory_Face", "Face_Mustache"},
    {"FaceMask", AccFace, "Accessory_Face", "Face_Mask"},
    {"ScarfNeck", AccNeck, "Accessory_Neck", "Neck_Scarf"},
    {"FlowerPendant", AccNeck, "Accessory_Neck", "Neck_FlowerPendant"},
    {"GoldenPendant", AccNeck, "Accessory_Neck", "Neck_GoldChain"},
    {"Bandana", AccNeck, "Accessory_Neck", "Neck_Bandana"},
    {"Necktie", AccNeck, "Accessory_Neck", "Neck_Tie"},
};

constexpr int ShornBody = 2;

/// Nothing in a look says how somebody is built; but he always is the same.
const char* BuildOf(const FullLook& look) {
    constexpr const char* Builds[] = {"", "", "slim", "tall"};
    return Builds[std::abs(std::int64_t(look.ParentEarIndex) * 3 + look.ParentEyeIndex + look.ParentFaceIndex) % 4];
}

std::string LabelOf(const std::vector<std::string>& labels, int index) {
    return labels.empty() ? "" : labels[std::size_t(std::clamp(index, 0, int(labels.size()) - 1))];
}

}  // namespace

void AlpacaModelSet::SetStatsToMaterial(const FullLook& look, const engine::Shared<Alpaca>& alpaca,
                                        bool forceDisableAcc) {
    m_alpaca = alpaca;
    Collect(LayerOffsetOverride);
    if (alpaca->IsHeroAlpaca()) return DressAsHero(alpaca->HeroIndex);

    m_settedLook = look;
    Figure->Coat = Figure->Coat ? Figure->Coat->Copy() : engine::Material::Make("Coat");
    const auto& factory = *ItemFactory::Instance;
    factory.SetLookStatsToMaterial(look, *Figure->Coat);
    ShowPart("Mark", look.PatternStrength == 0);  // whoever has a pattern needs no ornament on the flank

    if (!alpaca->isAdult()) {
        Figure->SetLabel("EyeLeft", LabelOf(factory.data.BabyEyeLabelLeft, look.BabyEyeIndex));
        Figure->SetLabel("EyeRight", LabelOf(factory.data.BabyEyeLabelRight, look.BabyEyeIndex));
        return;
    }
    DressAsAdult(look);
    if (!forceDisableAcc) CheckAccessorie(int(alpaca->UniqueID));
}

void AlpacaModelSet::DressAsAdult(const FullLook& look) {
    const auto& labels = ItemFactory::Instance->data;
    const bool isShorn = look.ParentBodyIndex == ShornBody;
    Figure->SetBuild(BuildOf(look));
    Figure->SetLabel("Body", LabelOf(labels.ParentBodyLabel, look.ParentBodyIndex));
    Figure->SetLabel("LegFront", isShorn ? "Leg_FR_Sheared" : "Leg_FR");
    Figure->SetLabel("LegRear", isShorn ? "Leg_BR_Sheared" : "Leg_BR");
    Figure->SetLabel("Head", LabelOf(labels.ParentHeadLabel, look.ParentHeadIndex));
    Figure->SetLabel("Face", LabelOf(labels.ParentFaceLabel, look.ParentFaceIndex));
    for (const char* ear : {"EarLeft", "EarRight"})
        Figure->SetLabel(ear, LabelOf(labels.ParentEarLabel, look.ParentEarIndex));
    for (const char* eye : {"EyeLeft", "EyeRight"})
        Figure->SetLabel(eye, LabelOf(labels.ParentEyeLabel, look.ParentEyeIndex));
}

void AlpacaModelSet::DressAsHero(int heroIndex) {
    const HeroSet hero = ItemFactory::Instance->GetHeroSet(heroIndex);
    ShowPart("WingL", hero.HasWings);
    ShowPart("WingR", hero.HasWings);
    const auto index = std::size_t(hero.LibaryIndex);
    if (index < HeroLibaries.size()) Figure->SetLibrary(HeroLibaries[index]);
    if (Animator && index < HeroAnimators.size()) Animator->SetController(HeroAnimators[index]);

    const std::pair<const char*, const std::string&> parts[] = {{"WingR", hero.WingRLabel},
                                                                {"WingL", hero.WingLLabel},
                                                                {"Body", hero.BodyLabel},
                                                                {"Head", hero.HeadLabel},
                                                                {"EarRight", hero.EarRLabel},
                                                                {"EarLeft", hero.EarLLabel},
                                                                {"Nose", hero.NoseLabel},
                                                                {"LowerLegFrontL", hero.LowerLegFrontLLabel},
                                                                {"LowerLegFrontR", hero.LowerLegFrontRLabel},
                                                                {"LegFront", hero.UpperLegFrontRLabel},
                                                                {"LowerLegRearL", hero.LowerLegRearLLabel},
                                                                {"LowerLegRearR", hero.LowerLegRearRLabel},
                                                                {"LegRear", hero.UpperLegRearRLabel},
                                                                {"ToeFrontL", hero.FrontToeLLabel},
                                                                {"ToeFrontR", hero.FrontToeRLabel},
                                                                {"ToeRearL", hero.RearToeLLabel},
                                                                {"ToeRearR", hero.RearToeRLabel}};
    for (const auto& [part, label] : parts)
        if (!label.empty()) Figure->SetLabel(part, label);
}

void AlpacaModelSet::CheckAccessorie(int uniqueID) {
    if (!m_alpaca || int(m_alpaca->UniqueID) != uniqueID || !m_alpaca->isAdult() || m_alpaca->IsHeroAlpaca()) return;
    const char* worn = "";
    for (const auto& item : m_alpaca->GetEquippedItem()) {
        const auto* found = item ? std::ranges::find(Accessories, item->ItemTypeName(), &Accessory::type) : nullptr;
        if (!found || found == std::end(Accessories)) continue;
        Figure->SetLabel(found->part, found->category, found->label);
        worn = found->part;
    }
    // Daisy keeps the hat that she has in the book until she wears it at the long table
    const bool hasGrannysHat = *worn == 0 && m_alpaca->Name == "Daisy" && !HasLearned(Lesson::Decoration);
    if (hasGrannysHat) {
        worn = BigHat;
        Figure->SetLabel(worn, "Accessory_BigHats", "BigHat_Beanie");
    }
    for (const char* part : {BigHat, SmallHat, AccFace, AccNeck}) ShowPart(part, part == worn);
    const bool hidesHair = worn == BigHat;
    Figure->SetLabel("Head", hidesHair
                                 ? "Head_Hat"
                                 : LabelOf(ItemFactory::Instance->data.ParentHeadLabel, m_settedLook.ParentHeadIndex));
    for (const char* ear : {"EarLeft", "EarRight"}) ShowPart(ear, !hidesHair || hasGrannysHat);
}

void AlpacaModelSet::ShowPart(const char* part, bool on) {
    if (auto* found = Figure->FindPart(part)) found->Visible = on;
}

// --- Hiding

void AlpacaModelSet::SetInvisable() {
    SetVisible(false);
    Bus::StartListening(EventName::SetAllAlpacaVisable, this, &AlpacaModelSet::SetVisable);
}

void AlpacaModelSet::SetVisable() {
    SetVisible(true);
    Bus::StopListening(EventName::SetAllAlpacaVisable, this, &AlpacaModelSet::SetVisable);
}

void AlpacaModelSet::SetVisible(bool on) {
    Collect(0);
    for (const auto& element : m_elements.All())
        if (element.visual) element.visual->Visible = on;
    if (ClickCollider) ClickCollider->SetEnabled(on);
}

// --- Order

void AlpacaModelSet::Collect(int offset) { m_elements.Collect(*ParentObject, {BlobShadow}, offset); }

void AlpacaModelSet::SetDrawOrder() {
    if (m_entry) return;
    if (DraworderManager::Instance) {
        if (!m_alpaca && InitOnDefault) m_alpaca = MakeAlpacaOfScene();
        if (m_alpaca) m_entry.Register(m_alpaca);
        return;
    }
    Collect(0);
    m_elements.SetOrderByDepth(object().WorldPosition().z, 1000);
}

void AlpacaModelSet::SetDrawOrder(int& counter) {
    Collect(0);
    m_elements.SetOrder(counter);
}

/// For a figure that stands in the scene by hand, so that it can be ordered like all others.
engine::Shared<Alpaca> AlpacaModelSet::MakeAlpacaOfScene() const {
    auto alpaca = std::make_shared<Alpaca>(0, std::string(Alpaca::ADAULT_KEY), std::nullopt, InventoryOwner::Me);
    const auto model = ParentObject->GetInParents<AlpacaModel>();
    alpaca->SetSpawnedMesh(model ? &model->object() : nullptr);
    return alpaca;
}

}  // namespace tundrel

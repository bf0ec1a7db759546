#include "farm/characters/human_object.h"

#include <algorithm>

#include "data/products.h"
#include "engine/scene/type.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "items/wool_colour.h"
#include "scenes/item_factory.h"

namespace tundrel {

namespace {

const engine::KnownType<HumanObject> knownBody;
const engine::KnownType<AnimationResolver> knownResolver;

/// Past the end it is the last one.
template <class Value>
Value At(const std::vector<Value>& values, int index) {
    return values.empty() ? Value{} : values[std::size_t(std::clamp(index, 0, int(values.size()) - 1))];
}

}  // namespace

const std::string* HumanObject::Wardrobe(HumanType humanType) const {
    switch (humanType) {
        case HumanType::Employee:
            return &HumanEmployee;
        case HumanType::Entertainment:
            return &HumanEntertainment;
        case HumanType::Green:
            return &HumanGreen;
        case HumanType::Prestige:
            return &HumanPrestige;
        case HumanType::Ordinary:
            return &HumanOrdinary;
        case HumanType::Golden:
            return &HumanGolden;
        default:
            return nullptr;
    }
}

void HumanObject::SkinOdette() {
    using engine::Color;
    Figure->SetLibrary("SpeakerOdette");
    Figure->SetBuild("round");
    for (const char* part : {"Hair", "HairBG", "EyeBrowLeft", "EyeBrowRight"})
        Figure->FindPart(part)->Tint = Color::Hex(0x8A2E3C);
    for (const auto& part : SkinParts) Figure->FindPart(part)->Tint = Color::Hex(0xFAE4C3);
}

void HumanObject::SkinHuman(const Worker& worker, const SkinningLabels& ofKind, HumanType humanType) {
    const HumanSkinning& skin = worker.GetSkinning();
    if (skin.ShirtIndex == OdettesDress) return SkinOdette();
    const auto& data = ItemFactory::Instance->data;
    const auto& skins = skin.Gender == 0 ? data.MaleSkins : data.WomanSkins;

    const std::string* wardrobe = Wardrobe(humanType);
    const SkinningLabels* labels = &ofKind;
    if (worker.ProfessionID != 0) {
        wardrobe = &HumanProfessionalEmployee;
        labels = &skins.at(std::size_t(HumanType::SpecialEmployee));
    }
    if (worker.Reynholm) {
        wardrobe = &HumanReynholmEmployee;
        labels = &skins.at(std::size_t(HumanType::ReynholmEmployee));
    }
    if (wardrobe) Figure->SetLibrary(*wardrobe);

    const engine::Color hair = At(data.possibleHairColors, skin.HairColorIndex);
    const auto wear = [&](const char* part, const std::string& category, const std::string& label) {
        if (!label.empty()) Figure->SetLabel(part, category, label);
    };
    const auto wearTinted = [&](const char* part, const std::string& category, const std::string& label) {
        wear(part, category, label);
        if (auto* found = Figure->FindPart(part)) found->Tint = hair;
    };

    const std::string leg = At(labels->LegLabel, skin.ShirtIndex), arm = At(labels->ArmLabel, skin.ShirtIndex);
    wear("LegLeft", labels->LegCategory + " L", leg);
    wear("LegRight", labels->LegCategory + " R", leg);
    wear("ArmLeft", labels->ArmCategory + " L", arm);
    wear("ArmRight", labels->ArmCategory + " R", arm);
    wear("Hip", labels->HipCategory, At(labels->HipLabel, skin.ShirtIndex));
    wear("Shirt", labels->ShirtCategory, At(labels->ShirtLabel, skin.ShirtIndex));
    Hold(At(labels->ShirtLabel, skin.ShirtIndex));
    wear("Nose", labels->NoseCategory, At(labels->NoseLabel, skin.NoseIndex));
    if (skin.Gender == 0) wearTinted("Beard", labels->BeardCategory, At(labels->BeardLabel, skin.BeardIndex));

    const std::string hairLabel = At(labels->HairLabel, skin.HairIndex);
    std::string behind = labels->HairCategory;
    if (const auto at = behind.find("FG"); at != std::string::npos) behind.replace(at, 2, "BG");
    wearTinted("Hair", labels->HairCategory, hairLabel);
    wearTinted("HairBG", behind, hairLabel);

    const std::string brow = At(labels->EyeBrowLabel, skin.EyeBrowIndex);
    wearTinted("EyeBrowLeft", labels->EyeBrowCategory + " L", brow);
    wearTinted("EyeBrowRight", labels->EyeBrowCategory + " R", brow);

    const int hat = worker.ProfessionID == 0
                        ? skin.HairIndex
                        : ItemFactory::GetSpecialHumanHatByHairIndex(worker.ProfessionID, skin.Gender, skin.HairIndex);
    wear("Hat", labels->HatCategory, At(labels->HatLabel, hat));

    const engine::Color skinColor = At(data.possibleHumanSkinColors, skin.SkinColorIndex);
    for (const auto& name : SkinParts)
        if (auto* part = Figure->FindPart(name)) part->Tint = skinColor;
    for (const char* name : {"Scarf", "SockLeft", "SockRight"})
        if (auto* part = Figure->FindPart(name)) part->Visible = false;
    for (const char* name : {"Hat", "Shirt", "ArmLeft", "ArmRight", "ForearmLeft", "ForearmRight"})
        if (auto* part = Figure->FindPart(name)) part->Tint = {};
    for (const auto& product : worker.GetEquippedItem())
        if (product) PutOn(*product);
}

/// In the colour of its wool, or of its icon. Pillows and the like are not to be seen.
void HumanObject::PutOn(const Item& product) {
    const auto* worn = WayToWear(product.ItemTypeName());
    if (!worn) return;
    const auto* dyed = dynamic_cast<const ICustomviewed*>(&product);
    const auto view = dyed ? dyed->GetCustomView() : std::nullopt;
    const bool hasWool = view && view->LookStatsID != 0;
    for (const char* name : worn->parts) {
        auto* part = Figure->FindPart(name);
        if (!part) continue;
        if (worn->isDrawn) Figure->SetLabel(name, "Wool_" + product.ItemTypeName());
        part->Visible = true;
        part->Tint = hasWool ? WoolColour(view->GetFullLook()) : worn->icon;
    }
}

/// Some outfits have something for the hand, which is held high or low; its label is called like the shirt.
void HumanObject::Hold(const std::string& shirt) {
    int how = Holds = 0;
    for (const char* category : {"Held High", "Held Low"}) {
        ++how;
        if (std::ranges::count(Figure->Labels(category), engine::Name(shirt)) == 0) continue;
        Figure->SetLabel("ToolLeft", category, shirt);
        Holds = how;
    }
}

void HumanObject::SkinBoss(int number) {
    using engine::Color;
    constexpr auto Milk = Color::Hex(0xFFF9EE), Cream = Color::Hex(0xFAE4C3), Sand = Color::Hex(0xEFCC9E),
                   Honey = Color::Hex(0xF2AE3D), Amber = Color::Hex(0xDD7F2B), Brick = Color::Hex(0xC94B3B),
                   Wine = Color::Hex(0x8A2E3C), Caramel = Color::Hex(0xC48A58), Chestnut = Color::Hex(0x8F573B),
                   Cocoa = Color::Hex(0x5B3129);
    static constexpr struct {
        Color skin, hair;
    } Bosses[] = {{Sand, Milk},   {Cream, Amber}, {Chestnut, Honey}, {Sand, Chestnut}, {Caramel, Cocoa},
                  {Cream, Brick}, {Sand, Cocoa},  {Caramel, Wine},   {Milk, Cocoa},    {Sand, Milk}};
    const auto& [skin, hair] = Bosses[std::clamp(number, 1, int(std::size(Bosses))) - 1];
    const std::string name = "Boss" + std::to_string(number);
    Figure->SetLibrary(name);
    Figure->SetBuild(name);
    const auto tint = [&](const std::string& part, Color color) {
        if (auto* found = Figure->FindPart(part)) found->Tint = color;
    };
    for (const char* part : {"Hair", "HairBG", "Beard", "EyeBrowLeft", "EyeBrowRight"}) tint(part, hair);
    for (const auto& part : SkinParts) tint(part, skin);
}

// --- Parts that an animation steps

void AnimationResolver::Created() {
    const auto body = object().GetInParents<HumanObject>();
    m_figure = body ? body->Figure : object().GetInParents<engine::Rig>();
    AnimationIndex = m_currentAppliedIndex;
}

void AnimationResolver::ValidateIndex() {
    if (AnimationIndex == m_currentAppliedIndex) return;
    m_currentAppliedIndex = AnimationIndex;
    SetAnimationIndex(AnimationIndex);
}

void AnimationResolver::SetAnimationIndex(int index) {
    if (!m_figure) return;
    const auto& labels = m_figure->Labels(Category);
    if (index >= 0 && index < int(labels.size())) m_figure->SetLabel(Part, Category, labels[std::size_t(index)]);
}

}  // namespace tundrel

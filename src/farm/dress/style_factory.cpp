#include "farm/dress/style_factory.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "data/item_types.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "farm/dress/farm_dress.h"
#include "farm/scene/farm_scene.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"

namespace tundrel {

using engine::Lower;

static const engine::KnownType<StyleFactory> known;

namespace {

constexpr const char* StandardSkins[][2] = {{"barn", "BStandardRed"}, {"enviroment", "EStandard"},
                                            {"garden", "GAStandard"}, {"gate", "GStandard"},
                                            {"house", "HStandard"},   {"weather", "WStandard"}};

auto Find(auto& table, const std::string& category) {
    return std::ranges::find(table.intiStyles, category, &StyleSave::Category);
}

}  // namespace

// --- What is owned

SkinningSave SkinningSave::Load() { return FileBasedPrefs::LoadOrNew<SkinningSave>(Key); }

bool SkinningSave::Owns(const std::string& skin) const { return std::ranges::count(UnlockedSkins, skin) > 0; }

void SkinningSave::Unlock(const std::string& skin) {
    if (!Owns(skin)) UnlockedSkins.push_back(skin);
    FileBasedPrefs::Store(Key, *this, true);
}

// --- What there is

void StyleFactory::Created() {
    Instance = this;
    SaveOwners::Register(StyleTableSave::Key, this, [this](bool resetData) { ResetStyles(resetData); });
    Inventory::QueueAction(*this, [this] {
        ReadCatalogue();
        Read();
        const auto missing = GameDataManager::Instance->GetRequiredAssetsByStyle(true);
        if (!missing.empty()) FirebaseManager::CheckOnDemandBundles(missing, FirebaseManager::RequiredStyleSkinUpdate);
    });
}

void StyleFactory::ReadCatalogue() {
    styleDatas.clear();
    for (const auto& category : Inventory::Instance().GetAllSkinCategories()) {
        auto& list = styleDatas.emplace_back(category);
        for (const auto& [key, type] : ItemTypes::styleTypeInfosPossibleByName)
            if (type.PackageName == category) list.Styles.push_back({type.Name, "look-" + type.Name});
    }
}

std::string StyleFactory::GetCategoryBySkinKey(const std::string& skin) const {
    for (const auto& [category, styles] : styleDatas)
        if (std::ranges::count(styles, skin, &StyleData::SkinName)) return category;
    return {};
}

std::string StyleFactory::GetIconBySkinKey(const std::string& skin) const {
    for (const auto& list : styleDatas)
        for (const auto& style : list.Styles)
            if (style.SkinName == skin) return style.Icon;
    return {};
}

std::string StyleFactory::GetStandardItem(const std::string& category) {
    for (const auto& [name, skin] : StandardSkins)
        if (category == name) return skin;
    return "Standard";
}

std::string StyleFactory::KnownSkin(const std::string& category, const std::string& skin) {
    const auto key = Lower("kvrstyle_" + category + skin);
    return ItemTypes::styleTypeInfosPossibleByName.Find(key) ? skin : GetStandardItem(category);
}

// --- What the farm wears

/// Names in it may come from another device or an older game.
void StyleFactory::Read() {
    const auto saved = FileBasedPrefs::LoadOrNew<StyleTableSave>(StyleTableSave::Key);
    intiStyles = {};
    for (const auto& category : Inventory::Instance().GetAllSkinCategories()) {
        const auto style = Find(saved, category);
        intiStyles.intiStyles.push_back(
            {category, style == saved.intiStyles.end() ? GetStandardItem(category) : KnownSkin(category, style->Type)});
    }
    FileBasedPrefs::Store(StyleTableSave::Key, intiStyles, false);
}

void StyleFactory::ResetStyles(bool resetData) {
    if (resetData) {
        FileBasedPrefs::Store(StyleTableSave::Key, StyleTableSave{}, false);
        FileBasedPrefs::Store(SkinningSave::Key, SkinningSave{}, true);
    }
    copieForCancel.reset();
    Read();
    DressFarm();
}

std::string StyleFactory::GetCurrentSelectedSkind(const std::string& category) const {
    const auto style = Find(intiStyles, category);
    return style == intiStyles.intiStyles.end() ? "" : style->Type;
}

bool StyleFactory::IsSelected(const std::string& category, const std::string& skin) const {
    const auto style = Find(Visible(), category);
    return style != Visible().intiStyles.end() && style->Type == skin;
}

void StyleFactory::StyleObject(const EventArgs& look) {
    auto& table = copieForCancel ? *copieForCancel : intiStyles;
    const auto style = Find(table, look[0].valueString);
    if (style == table.intiStyles.end()) return;
    style->Type = KnownSkin(style->Category, look[1].valueString);
    DressFarm();
}

void StyleFactory::Choose(const std::string& category, const std::string& skin) {
    for (auto* table : {&intiStyles, copieForCancel ? &*copieForCancel : nullptr})
        if (table)
            if (const auto style = Find(*table, category); style != table->intiStyles.end())
                style->Type = KnownSkin(category, skin);
    FileBasedPrefs::Store(StyleTableSave::Key, intiStyles, true);
    DressFarm();
}

/// What it wears already it keeps.
void StyleFactory::DressFarm() {
    const auto farm = FarmScene::Instance ? FarmScene::Instance->Dress() : nullptr;
    if (!farm || !farm->object().IsActive()) return;
    Bus::StartListeningGeneric(EventName::SetBaseSkin, this, &StyleFactory::StyleObject);
    for (const auto& [category, skin] : Visible().intiStyles) farm->Wear(category, skin);
}

void StyleFactory::ActivateChanging() { copieForCancel = intiStyles; }

void StyleFactory::ConfirmAndSaveStyling() {
    if (copieForCancel) intiStyles = *copieForCancel;
    CancelStyling();
}

void StyleFactory::CancelStyling() {
    copieForCancel.reset();
    FileBasedPrefs::Store(StyleTableSave::Key, intiStyles, true);
    DressFarm();
}

}  // namespace tundrel

#include "online/given_goods.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/stored_settings.h"
#include "engine/services/services.h"
#include "online/firebase_manager.h"

namespace tundrel {

namespace {

using List = std::vector<GivenGoods>;
constexpr const char* FarmKey = "GIVEN";        // in the save
constexpr const char* PhoneKey = "GivenGoods";  // outlives it

List OfFarm() { return FileBasedPrefs::LoadOrNew<List>(FarmKey); }

List OfPhone() {
    const auto text = StoredSettings::GetString(PhoneKey);
    return (text ? engine::json::Read<List>(*text) : std::nullopt).value_or(List());
}

bool Has(const List& list, const std::string& id) { return std::ranges::count(list, id, &GivenGoods::id) != 0; }

/// Guests have an account, too, but it is not theirs for long.
std::string Player() {
    const auto client = FirebaseManager::Instance;
    auto user = client ? client->m_firebaseUser : std::nullopt;
    if (!user) user = engine::Services::Get().backend->GetAccounts().Current();
    return user && !user->providers.empty() ? user->id : "";
}

void AddToPhone(const List& more) {
    auto list = OfPhone();
    const auto before = list.size();
    for (const auto& goods : more) {
        if (Has(list, goods.id)) continue;
        list.push_back(goods);
        if (goods.player.empty()) list.back().player = Player();
    }
    if (list.size() != before) StoredSettings::SetString(PhoneKey, engine::json::Write(list));
}

}  // namespace

void GivenGoods::Note() {
    auto list = OfFarm();
    if (Has(list, id)) return;
    if (player.empty()) player = Player();
    list.push_back(*this);
    FileBasedPrefs::Store(FarmKey, list, false);
}

bool GivenGoods::IsNoted(const std::string& id) { return Has(OfFarm(), id) || Has(OfPhone(), id); }

List GivenGoods::Missing() {
    auto list = OfPhone();
    std::erase_if(list, [farm = OfFarm(), player = Player()](const GivenGoods& goods) {
        return goods.player != player || Has(farm, goods.id);
    });
    return list;
}

int GivenGoods::Count() { return int(OfFarm().size()); }

void GivenGoods::Remember() { AddToPhone(OfFarm()); }

void GivenGoods::Remember(const std::string& save) {
    const auto farm = FileBasedPrefs::GetFileFromString(save);
    if (!farm) return;
    const auto record = std::ranges::find(farm->StringData, FarmKey, &FileBasedPrefsSaveFileModel::StringItem::Key);
    if (record != farm->StringData.end()) AddToPhone(engine::json::Read<List>(record->Value).value_or(List()));
}

void GivenGoods::Owe() const { AddToPhone({*this}); }

void GivenGoods::ChangePlayer(const std::string& from, const std::string& to) {
    auto list = OfPhone();
    bool isChanged = false;
    for (auto& goods : list)
        if (goods.player == from && from != to) goods.player = to, isChanged = true;
    if (isChanged) StoredSettings::SetString(PhoneKey, engine::json::Write(list));
}

}  // namespace tundrel

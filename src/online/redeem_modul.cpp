#include "online/redeem_modul.h"

#include <charconv>
#include <filesystem>
#include <string_view>

#include "core/file_based_prefs.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/data/sha256.h"
#include "engine/scene/values.h"
#include "engine/scene/world.h"
#include "online/given_goods.h"

namespace tundrel {

namespace {

/// Of the goods that were handed out last. It stands in the save beside them: whoever has them has it, too.
constexpr const char* SettledKey = "RDMS";

struct Parcel {
    bool isRead = false;
    std::optional<RedeemModul> waiting;
} s_parcel;
const engine::world::OnReset s_onReset([] { s_parcel = {}; });

std::filesystem::path File() { return engine::app::HomeFolder() / "remote.data"; }

std::string MarkOf(const RedeemModul& parcel) {
    return engine::Sha256(std::to_string(parcel.Gems) + "\n" + parcel.ItemList + "\n" + parcel.DatumTime);
}

GivenGoods GoodsOf(const RedeemModul& parcel) {
    return {.id = MarkOf(parcel), .gems = parcel.Gems, .items = parcel.ItemList};
}

void TakeOutGoods(RedeemModul& parcel) {
    parcel.Gems = 0;
    parcel.ItemList = RedeemModul::Empty;
}

std::optional<RedeemModul> Load() {
    const std::string bytes = engine::LoadFile(File());
    if (bytes.empty()) return std::nullopt;
    std::string problem;
    auto parcel = engine::nrbf::Read<RedeemModul>(bytes, &problem);
    if (!parcel) {
        engine::log::Warning("a parcel can't be read: " + problem);
        return std::nullopt;
    }
    return parcel;
}

template <class Number>
bool Read(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

std::vector<RedeemModul::Entry> RedeemModul::Items() const {
    std::vector<Entry> entries;
    if (ItemList == Empty) return entries;
    for (std::string_view rest = ItemList; !rest.empty();) {
        const std::string_view text = engine::NextEntry(rest, '|');
        const auto count = text.find('#');
        Entry entry;
        if (Read(text.substr(0, count), entry.code) &&
            (count == text.npos || Read(text.substr(count + 1), entry.count)))
            entries.push_back(entry);
    }
    return entries;
}

std::optional<RedeemModul>& RedeemParcel::Waiting() {
    auto& waiting = s_parcel.waiting;
    if (std::exchange(s_parcel.isRead, true)) return waiting;
    waiting = Load();
    if (!waiting || !WasHandedOut(*waiting)) return waiting;
    TakeOutGoods(*waiting);  // the game ended before the file knew it
    SaveRedeemInFile();
    return waiting;
}

bool RedeemParcel::SaveRedeemInFile() {
    const auto& parcel = Waiting();
    if (parcel && (parcel->HasGoods() || parcel->HasSaveGame())) {
        return engine::StoreFile(File(), engine::nrbf::Write(*parcel));
    }
    std::error_code ignored;
    std::filesystem::remove(File(), ignored);
    s_parcel.waiting.reset();
    return true;
}

bool RedeemParcel::WasHandedOut(const RedeemModul& parcel) {
    const std::string mark = MarkOf(parcel);
    return FileBasedPrefs::GetString(SettledKey) == mark || GivenGoods::IsNoted(mark);
}

bool RedeemParcel::Receive(const RedeemModul& parcel) {
    if (WasHandedOut(parcel)) return true;
    Waiting() = parcel;
    return SaveRedeemInFile();
}

void RedeemParcel::SettleGoods() {
    auto& parcel = Waiting();
    if (!parcel) return;
    const std::string mark = MarkOf(*parcel);
    if (parcel->HasGoods()) GoodsOf(*parcel).Note();
    FileBasedPrefs::SetString(SettledKey, mark, true);
    TakeOutGoods(*parcel);
    if (!FileBasedPrefs::SaveSafely()) return;  // the next save holds the mark, and the file gives in
    GivenGoods::Remember();
    SaveRedeemInFile();
}

void RedeemParcel::KeepGoodsFor(const std::string& player) {
    auto& parcel = Waiting();
    if (!parcel || !parcel->HasGoods()) return;
    auto goods = GoodsOf(*parcel);
    goods.player = player;
    goods.Owe();
    TakeOutGoods(*parcel);
    SaveRedeemInFile();
}

void RedeemParcel::DropSaveGame() {
    if (auto& parcel = Waiting()) parcel->SaveGame = RedeemModul::Empty;
    SaveRedeemInFile();
}

}  // namespace tundrel

#include "online/backend/gifts.h"

#include "core/stored_settings.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/base/meanwhile.h"
#include "engine/data/json.h"
#include "online/redeem_modul.h"

namespace tundrel {

using namespace engine;

namespace {

/// One whose answer was lost when it was taken: it may be the player's, or lie there still.
struct UnsureParcel {
    static constexpr const char* Key = "UnsureParcel";
    std::string Player, Since;
    RedeemModul Parcel;
};
BOOST_DESCRIBE_STRUCT(UnsureParcel, (), (Player, Since, Parcel))

std::optional<RedeemModul> ReadParcel(const Value& value) {
    if (value.GetChildren().empty()) return std::nullopt;
    auto parcel = json::Read<RedeemModul>(value.ToJson());
    return parcel && parcel->Gems >= 0 && (parcel->HasGoods() || parcel->HasSaveGame()) ? parcel : std::nullopt;
}

Value ReceiptOf(const RedeemModul& parcel, const std::string& time) {
    Value receipt;
    receipt.Set("Gems", parcel.Gems);
    receipt.Set("ItemList", parcel.ItemList.empty() ? RedeemModul::Empty : parcel.ItemList);
    receipt.Set("DatumTime", time);
    receipt.Set("SaveGame", parcel.HasSaveGame() ? "had save" : RedeemModul::Empty);
    return receipt;
}

std::string Now() { return UnbiasedTime::GetNetworkTime().ToText(); }

}  // namespace

void Gifts::LoadRedeem() { hasReceviedRedeem = RedeemParcel::Waiting().has_value(); }

void Gifts::Receive(const RedeemModul& parcel) {
    RedeemParcel::Receive(parcel);
    LoadRedeem();
    if (hasReceviedRedeem) Host().Start(WriteRedeemToArchive(parcel));
}

/// It counts only if it was there when this phone took it away: another one may have been faster.
Routine Gifts::FetchRedeem() {
    if (!IsSignedIn() || RedeemParcel::Waiting() || m_isFetching) co_return;
    const Meanwhile fetching(m_isFetching);
    const std::string player = m_firebaseUser->id;
    const auto seen = std::make_shared<Value>();
    const auto answer = co_await Data().Change(Own("RedeemCode/New"), [seen](const Value& there) {
        *seen = there;
        return Value();
    });
    if (!Is(player)) co_return;
    const auto parcel = ReadParcel(*seen);
    if (!answer.IsDone()) {
        if (parcel) StoredSettings::SetString(UnsureParcel::Key, json::Write(UnsureParcel{player, Now(), *parcel}));
    } else if (parcel) {
        StoredSettings::SetString(UnsureParcel::Key, "");
        Receive(*parcel);
    } else {
        co_await ResolveUnsureParcel();
    }
}

/// It is gone. If another phone had taken it, there would be a receipt.
Routine Gifts::ResolveUnsureParcel() {
    const std::string text = StoredSettings::GetString(UnsureParcel::Key).value_or("");
    const auto unsure = text.empty() ? std::nullopt : json::Read<UnsureParcel>(text);
    if (!unsure || !Is(unsure->Player)) co_return;
    const auto receipts = co_await Data().Read(Own("RedeemCode/Archive"));
    if (!receipts.IsDone() || !Is(unsure->Player)) co_return;
    StoredSettings::SetString(UnsureParcel::Key, "");
    for (auto& [name, receipt] : receipts.value.GetChildren()) {
        const std::string time = receipt["DatumTime"].Text();
        if (time >= unsure->Since && receipt == ReceiptOf(unsure->Parcel, time)) co_return;
    }
    Receive(unsure->Parcel);
}

Routine Gifts::WriteRedeemToArchive(RedeemModul parcel) {
    auto& progress = *ProgressManager::Instance;
    int number = progress.GetRawValue("RedeemReward").AllTimeCollectedAmount();
    progress.ChangeValue(FilterCategory::Amount, "RedeemReward", 1);
    const std::string archive = Own("RedeemCode/Archive"), time = Now();
    const auto receipts = co_await Data().Read(archive);
    while (receipts.value["Reward" + std::to_string(number)]) ++number;  // of an earlier game
    Data().Update(archive, {{"Reward" + std::to_string(number), ReceiptOf(parcel, time)}});
}

}  // namespace tundrel

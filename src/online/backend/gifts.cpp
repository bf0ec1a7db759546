/*
 * Takes one parcel from the player's place on the far side and puts a receipt into his archive
 * with the same update. Before the update goes out, a note with parcel and receipt is stored on
 * the phone. If the answer is lost, the next fetch looks for that receipt in the archive: if it is
 * there, the parcel is taken from the note. LoadRedeem picks up what an earlier run left waiting,
 * and while a parcel waits no other is fetched.
 */
#include "online/backend/gifts.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "core/stored_settings.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/base/meanwhile.h"
#include "engine/data/json.h"
#include "online/redeem_modul.h"

namespace tundrel {

using namespace engine;

namespace {

/// What this phone is about to take, or has taken: the game may end before the answer comes.
struct UnsureParcel {
    static constexpr const char* Key = "UnsureParcel";
    std::string Player, Receipt;  // that it will leave
    RedeemModul Parcel;

    // A note of another player counts as none, but it stays stored until it is forgotten or
    // overwritten.
    static std::optional<UnsureParcel> Of(const std::string& player) {
        const std::string text = StoredSettings::GetString(Key).value_or("");
        const auto note = text.empty() ? std::nullopt : json::Read<UnsureParcel>(text);
        return note && note->Player == player ? note : std::nullopt;
    }
    void Keep() const { StoredSettings::SetString(Key, json::Write(*this)); }
    static void Forget() {
        if (!StoredSettings::GetString(Key).value_or("").empty()) StoredSettings::SetString(Key, "");
    }
};
BOOST_DESCRIBE_STRUCT(UnsureParcel, (), (Player, Receipt, Parcel))

Value ReceiptOf(const RedeemModul& parcel, const std::string& time) {
    Value receipt;
    receipt.Set("Gems", parcel.Gems);
    receipt.Set("ItemList", parcel.ItemList.empty() ? RedeemModul::Empty : parcel.ItemList);
    receipt.Set("DatumTime", time);
    receipt.Set("SaveGame", parcel.HasSaveGame() ? "had save" : RedeemModul::Empty);
    return receipt;
}

/// No other receipt has the same one.
std::string NewTime() { return UnbiasedTime::GetNetworkTime().ToText() + " " + KVRUtils::GenerateRandomString(12); }

bool HasReceipt(const Value& archive, const std::string& time) {
    return std::ranges::any_of(archive.GetChildren(),
                               [&](auto& receipt) { return receipt.second["DatumTime"].Text() == time; });
}

// If the counter stands at 4 and the archive already holds Reward4 and Reward5, this gives
// Reward6, so no older receipt is overwritten.
std::string FreePlace(const Value& archive) {
    int number = ProgressManager::Instance->GetRawValue("RedeemReward").AllTimeCollectedAmount();
    while (archive["Reward" + std::to_string(number)]) ++number;  // of an earlier game
    return "Reward" + std::to_string(number);
}

}  // namespace

void Gifts::LoadRedeem() {
    // A parcel that waits has arrived on the phone, so a note about it has done its work.
    hasReceviedRedeem = RedeemParcel::Waiting().has_value();
    if (hasReceviedRedeem) UnsureParcel::Forget();
}

void Gifts::Receive(const RedeemModul& parcel) {
    // The note goes only after the parcel was received. The other way round, a game that ends in
    // between would lose both. If receiving fails, the note lets a later fetch try again.
    if (RedeemParcel::Receive(parcel)) UnsureParcel::Forget();
    hasReceviedRedeem = RedeemParcel::Waiting().has_value();
    if (hasReceviedRedeem) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "RedeemReward", 1);
}

Routine Gifts::FetchRedeem() {
    if (!IsSignedIn() || RedeemParcel::Waiting() || m_isFetching) co_return;
    const Meanwhile fetching(m_isFetching);
    const std::string player = m_firebaseUser->id, place = Own("RedeemCode/New"), archive = Own("RedeemCode/Archive");
    const auto there = co_await Data().Read(place);
    auto unsure = UnsureParcel::Of(player);
    // Another player may have signed in during each wait, hence Is(player) after it. An empty
    // place ends the fetch only without a note: with one, the parcel may have been taken by an
    // update whose answer never came.
    if (!there.IsDone() || !Is(player) || (!there.value && !unsure)) co_return;
    const auto receipts = co_await Data().Read(archive);
    if (!receipts.IsDone() || !Is(player)) co_return;
    // The receipt proves that the earlier update arrived, so the parcel is taken from the note and
    // not from the place.
    if (unsure && HasReceipt(receipts.value, unsure->Receipt)) co_return Receive(unsure->Parcel);

    const auto parcel = RedeemModul::Of(there.value);
    if (!parcel || RedeemParcel::WasHandedOut(*parcel)) {
        UnsureParcel::Forget();  // another phone has it
        if (there.value) Data().Update(place, {{"", Value()}}, Database::Known{place, there.value});
        co_return;
    }
    // The same receipt as at the last try, which may still arrive.
    const bool isSame = unsure && json::Write(unsure->Parcel) == json::Write(*parcel);
    if (!isSame) unsure = UnsureParcel{player, NewTime(), *parcel};
    // Must be stored before the update is sent, or a game that ends while waiting would leave no
    // trace of which receipt was its own.
    unsure->Keep();
    const auto answer = co_await Data().Update(
        "", {{place, Value()}, {archive + "/" + FreePlace(receipts.value), ReceiptOf(*parcel, unsure->Receipt)}},
        Database::Known{place, there.value});
    if (answer.IsDone() && answer.value && Is(player)) Receive(*parcel);
}

}  // namespace tundrel

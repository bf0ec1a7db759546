#include "shop/in_app_purchasing_store.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/memory_manager.h"
#include "core/report.h"
#include "core/stored_settings.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "online/given_goods.h"
#include "online/redeem_modul.h"
#include "shop/pack_goods.h"
#include "shop/special_offer_manager.h"
#include "ui/farm/fly_home.h"
#include "ui/messages/ui_redeem_pop_up_panel.h"

namespace tundrel {

using namespace engine;

static const KnownType<InAppPurchasingStore> known;

namespace {

/// Earlier versions noted in the save what was not settled yet, and what was promised in a sale.
struct PaidPacks {
    static constexpr const char* SaveKey = "PAIDS";
    std::vector<std::string> handedOut, inSale;

    static bool Take(std::vector<std::string> PaidPacks::* list, const std::string& entry) {
        auto notes = FileBasedPrefs::LoadOrNew<PaidPacks>(SaveKey);
        const bool wasThere = std::erase(notes.*list, entry) != 0;
        if (wasThere) FileBasedPrefs::Store(SaveKey, notes, false);
        return wasThere;
    }
};
BOOST_DESCRIBE_STRUCT(PaidPacks, (), (handedOut, inSale))

struct DiamondPack {
    int diamonds, pieces;
    const char* counter;
};
const std::map<std::string, DiamondPack, std::less<>> diamondPacks{
    {"com.quillmere.tundrel.diamondpackage01", {200, 8, "DP1"}},
    {"com.quillmere.tundrel.diamondpackage2", {750, 15, "DP2"}},
    {"com.quillmere.tundrel.diamondpackage3", {2000, 25, "DP3"}},
    {"com.quillmere.tundrel.diamondpackage4", {5000, 35, "DP4"}},
    {"com.quillmere.tundrel.diamondpackage5", {20000, 45, "DP5"}},
};

using Goods = std::map<std::string, std::function<void()>, std::less<>>;
Goods& AllGoods() {
    static Goods goods;
    return goods;
}

bool IsKnown(const std::string& pack) { return diamondPacks.contains(pack) || AllGoods().contains(pack); }

std::vector<std::function<void(const std::string&)>>& Listeners() {
    static std::vector<std::function<void(const std::string&)>> listeners;
    return listeners;
}

void Count(const std::string& counter) { ProgressManager::Instance->ChangeValue(FilterCategory::Time, counter, 1); }

/// Others' farms take nothing, and neither does one that is just being put up, or may give way to another.
bool MayHandOut() {
    const auto& farm = GameDataManager::IsFarmLoadedAndStyled;
    return FileBasedPrefs::MaySave() && Inventory::IsLoaded() && ProgressManager::Instance &&
           (!farm || farm().value_or(true)) && !FirebaseManager::Instance->IsFarmOffered();
}

/// While the player pays, a sale may end, the app be killed or another farm take this one's place: he gets what was
/// promised when he was asked.
struct SaleNote {
    static std::string KeyOf(const std::string& pack) { return "InSale " + pack; }
    static std::optional<bool> Find(const std::string& pack) {
        const auto note = StoredSettings::GetString(KeyOf(pack));
        return note ? std::optional(*note == "yes") : std::nullopt;
    }
    static void Set(const std::string& pack, bool on) {
        if (Find(pack) != on) StoredSettings::SetString(KeyOf(pack), on ? "yes" : "no");
    }
};

}  // namespace

PackGoods::PackGoods(std::string pack, std::function<void()> give) { AllGoods()[std::move(pack)] = std::move(give); }

void InAppPurchasingStore::Created() {
    Instance = this;
    Inventory::QueueAction([] { GivenGoods::Remember(); });  // the phone's own list may be damaged
    Every(1, [this] { LookForPayments(); }, 1);
}

/// At the start of each farm, and now and then: some payments come days after the question.
void InAppPurchasingStore::LookForPayments() {
    constexpr int Pause = 30;
    const bool isOnFarm = GameDataManager::CanSaveState() && MayHandOut();
    const bool staysHere = isOnFarm && FirebaseManager::Instance->HasLookedForFarm();
    m_secondsOnFarm = staysHere ? m_secondsOnFarm + 1 : 0;
    if (m_secondsOnFarm % Pause == 1) HandOutPaid();
}

void InAppPurchasingStore::Buy(const std::string& productID, Vec3 fxSpawnPos, std::function<void(bool)> answer) {
    const auto tell = [answer = std::move(answer)](bool hasIt) {
        if (answer) answer(hasIt);
    };
    if (!m_asked.insert(productID).second) return tell(false);  // a second tap
    m_handedOut.erase(productID);
    SaleNote::Set(productID, IsInSale());
    Report("iap_started", {{"product_id", productID}});
    Services::Get().publisher->Buy(productID).Then(
        *this, [this, productID, fxSpawnPos, tell](const Answer<bool>& answer) {
            m_asked.erase(productID);
            m_fxSpawnPosition = fxSpawnPos;
            HandOutPaid();  // whatever the answer says: what was paid for lies among the payments
            m_fxSpawnPosition.reset();
            const bool hasIt = m_handedOut.contains(productID);
            if (!hasIt) Report("iap_failed", {{"product_id", productID}});
            if (!hasIt && answer.state == Outcome::Failed && MemoryManager::GetLowDiskSpace()) TellInPanel("DiscFull");
            tell(hasIt);
        });
}

void InAppPurchasingStore::HandOutPaid() {
    if (!MayHandOut()) return;
    auto due = GivenGoods::Missing();
    std::erase_if(due, [](const auto& goods) { return !goods.pack.empty() && !IsKnown(goods.pack); });
    std::vector<std::string> open;
    auto& publisher = *Services::Get().publisher;
    for (const auto& [id, pack] : publisher.Payments()) {
        if (!IsKnown(pack)) {
            log::Warning("this game does not know what was paid for: " + pack);
            continue;  // a later one may
        }
        open.push_back(id);
        if (GivenGoods::IsNoted(id)) continue;
        const bool byEarlierNote = PaidPacks::Take(&PaidPacks::inSale, pack);
        GivenGoods goods{.id = id, .pack = pack};
        goods.inSale = IsInSale() || SaleNote::Find(pack).value_or(byEarlierNote);
        PaidPacks::Take(&PaidPacks::handedOut, id) ? goods.Note() : due.push_back(goods);
    }
    for (auto& goods : due) {
        const bool isNew = !GivenGoods::IsNoted(goods.id);
        goods.Note();
        Guarded("a pack", [&] { HandOut(goods, isNew); });
    }
    if ((due.empty() && open.empty()) || !FileBasedPrefs::SaveSafely()) return;
    GivenGoods::Remember();
    for (const auto& id : open) publisher.Settle(id);
    if (open.empty()) return FirebaseManager::Instance->SubmitDataToFirebase(false);
    FirebaseManager::sendAppsflyEvent("af_purchase");  // which does the same
}

void InAppPurchasingStore::HandOut(const GivenGoods& goods, bool isNew) {
    const std::string& pack = goods.pack;
    if (pack.empty()) return void(UI_RedeemPopUpPanel::HandOver({.Gems = goods.gems, .ItemList = goods.items}));
    std::string name = pack;
    if (const auto found = diamondPacks.find(pack); found != diamondPacks.end()) {
        const DiamondPack& diamonds = found->second;
        pack_goods::GiveDiamonds(goods.inSale ? InSale(diamonds.diamonds) : diamonds.diamonds, diamonds.pieces);
        Count(diamonds.counter);
        if (goods.inSale) name += "_First";
    } else {
        AllGoods()[pack]();
    }
    m_handedOut.insert(pack);
    Count(name);
    Count(IAP_PURCHASEING_KEY);
    for (const auto& listener : Listeners()) Guarded("a pack's listener", [&] { listener(pack); });

    TellGladly(LocaHelper::GetPhrase("PurchaseOfXWasSuccesful", LocaHelper::GetIAPLoca(name)));
    if (!isNew) return;  // it was reported when another farm was given it
    Report("iap_finished", {{"product_id", name}});
    if (ProgressManager::Instance->GetRawValue(IAP_PURCHASEING_KEY).AllTimeCollectedAmount() == 1)
        Report("iap_first", {{"product_id", name}});
}

std::string InAppPurchasingStore::PriceOf(const std::string& productID) {
    const std::string price = Services::Get().publisher->PriceOf(productID);
    return price.empty() ? LocaHelper::GetSingleWord("Free") : price;
}

bool InAppPurchasingStore::IsFree(const std::string& productID) {
    return Services::Get().publisher->PriceOf(productID).empty();
}

bool InAppPurchasingStore::IsPurchaser() { return HadPackage(IAP_PURCHASEING_KEY); }

bool InAppPurchasingStore::HadPackage(const std::string& productID) {
    const auto had = [](const std::string& counter) {
        return ProgressManager::Instance->GetRawValue(counter).AllTimeCollectedAmount() != 0;
    };
    return ProgressManager::Instance &&
           (had(productID) || (diamondPacks.contains(productID) && had(productID + "_First")));
}

bool InAppPurchasingStore::IsInSale() {
    return SpecialOfferManager::Instance && SpecialOfferManager::Instance->IsInSuperSale();
}

void InAppPurchasingStore::OnHandOut(std::function<void(const std::string&)> listener) {
    Listeners().push_back(std::move(listener));
}

void InAppPurchasingStore::SpawnItemParticle(const std::string& ItemTypeName, int pieces) {
    if (!m_fxSpawnPosition) return Bus::TriggerEvent(EventName::UpdateResourceUI);
    constexpr float ForTheEye = 0.5f;  // an offer's sheet leaves first
    After(ForTheEye, [this, from = *m_fxSpawnPosition, ItemTypeName, pieces] {
        FlyHome(from, ItemTypeName, pieces, FindCounter ? FindCounter(ItemTypeName) : std::nullopt);
    });
}

}  // namespace tundrel

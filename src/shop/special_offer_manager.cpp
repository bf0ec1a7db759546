#include "shop/special_offer_manager.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/save_owners.h"
#include "core/tutorial_save.h"
#include "core/unbiased_time.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/alpaca_of_the_day.h"
#include "shop/offers/farm_look_pack.h"
#include "shop/offers/offer_packs.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/farm/in_game_ui.h"

namespace tundrel {

using namespace engine;

static const KnownType<SpecialOfferManager> known("SpecialOfferManager");
Ref<SpecialOfferManager> SpecialOfferManager::Instance;

namespace {

struct Session {
    bool isCounted = true;  // with the next question for the offers
    bool isFirst = true;    // of this run: it is told only after some seconds
    bool hadOffer = false;  // one has come by itself
} s_session;
const world::OnReset onReset([] { s_session = {}; });

offers::Clock Clock() { return {Now(), UnbiasedTime::GetLocalResetTime(true).Ticks}; }

std::string BoothOf(int number) {
    return std::string(GoldenBooths[std::size_t(std::clamp(number - 1, 0, int(GoldenBooths.size()) - 1))]);
}

/// Is the rival at the next market at least as strong as the player's team?
bool IsTeamTooWeak() {
    const auto team = BoothTable::OfPlayer();
    TradingSet set;
    if (team->Booth) setBooth(set, *team->Booth);
    setAlpaca(set, team->Alpacas);
    setWorker(set, team->Worker);
    return TradingLoadingManager::GetCurrentMissionPower() >= GetSumOfPowerEstimates(set);
}

/// Changes the record, wherever it is at the moment.
void Note(const std::function<void(SpecialOfferSave&)>& change) {
    auto save = FileBasedPrefs::LoadOrNew<SpecialOfferSave>(SpecialOfferManager::SPECIAL_OFFER_SAVE);
    change(save);
    FileBasedPrefs::Store(SpecialOfferManager::SPECIAL_OFFER_SAVE, save, true);
    SaveOwners::Call(SpecialOfferManager::SPECIAL_OFFER_SAVE, false);
}

}  // namespace

void SpecialOfferManager::Created() {
    Instance = this;
    SaveOwners::Register(SPECIAL_OFFER_SAVE, this, [this](bool resetData) { resetData ? ResetSave() : ReloadData(); });
    FileBasedPrefs::HasKey(SPECIAL_OFFER_SAVE) ? ReloadData() : ResetSave();
}

void SpecialOfferManager::SaveOffer() const { FileBasedPrefs::Store(SPECIAL_OFFER_SAVE, m_offerSave, true); }
void SpecialOfferManager::ReloadData() {
    m_offerSave = FileBasedPrefs::LoadOrNew<SpecialOfferSave>(SPECIAL_OFFER_SAVE);
}
void SpecialOfferManager::ResetSave() {
    m_offerSave = {};
    SaveOffer();
}

// --- Which offers there are

bool SpecialOfferManager::HasOffers() { return Instance && !Instance->GetAvailableOffers().empty(); }

bool SpecialOfferManager::IsOpen() const {
    return AreLessonsGiven() && opens::SpecialOffers.IsReached() && GameDataManager::Instance->ShopIsInit();
}

offers::Story SpecialOfferManager::TellStory() const {
    auto& progress = *ProgressManager::Instance;
    const auto [land, mission] = progress.GetHighestCompletedLevel(false);
    offers::Story story{.completed = {land, mission}, .isTeamTooWeak = IsTeamTooWeak};
    for (int i = 0; i < offers::BoothCount; ++i) story.missions.push_back(progress.MissionCountByBiom(i));
    story.isPurchaser = InAppPurchasingStore::IsPurchaser();
    story.hadStarterPack = InAppPurchasingStore::HadPackage(offer_packs::StarterPack::OldProduct) ||
                           InAppPurchasingStore::HadPackage(offer_packs::StarterPack::Product);
    story.hadAlpacaLove = InAppPurchasingStore::HadPackage(offer_packs::AlpacaLove::Product);
    story.canDressFarm = HasLearned(Lesson::BaseSkinning);
    story.canSewOutfits = HasLearned(Lesson::AlpacaAccessoryUpgrade);
    story.hasFarmLook = FarmLookPack::IsAnyAllowed();
    story.ownsLastBooth = !Inventory::Instance().GetItemByName(BoothOf(m_offerSave.LSGB), InventoryOwner::Me).empty();
    story.hasAlpaca = AlpacaOfTheDay::Get() != nullptr;
    return story;
}

std::vector<OfferType> SpecialOfferManager::GetAvailableOffers() {
    if (!IsOpen()) return {};
    if (!std::exchange(s_session.isCounted, true)) {
        const bool hasBooth = std::ranges::count(GetAvailableOffers(), OfferType::GoldenBooth) != 0;
        m_offerSave.SWGB = hasBooth ? 0 : m_offerSave.SWGB + 1;
        SaveOffer();
    }
    const auto before = m_offerSave;
    auto story = TellStory();
    const auto clock = Clock();
    if (offers::IsTimeForNewAlpaca(m_offerSave, story, clock)) {
        AlpacaOfTheDay::Renew();
        story.hasAlpaca = true;
    }
    auto available = offers::Available(m_offerSave, story, clock);
    if (m_offerSave != before) SaveOffer();
    // The picture of a far land's booth may still be on its way to this device.
    if (!GameDataManager::Instance->AssetBundleExist("KVRItem_" + GetCurrentGoldenBoothLook(), true))
        std::erase(available, OfferType::GoldenBooth);
    return available;
}

std::vector<OfferType> SpecialOfferManager::GetInitOffers(const std::vector<OfferType>& allPossibleOfferTypes) {
    auto chosen = offers::ForStart(m_offerSave, allPossibleOfferTypes);
    SaveOffer();
    return chosen;
}

bool SpecialOfferManager::MayComeByItself() {
    return !s_session.hadOffer && (s_session.hadOffer = !GetAvailableOffers().empty());
}

void SpecialOfferManager::CheckSession() {
    s_session.isCounted = false;
    if (!std::exchange(s_session.isFirst, false)) s_session.hadOffer = false;
}

void SpecialOfferManager::GoOn() { s_session.hadOffer = true; }

void SpecialOfferManager::UpdateOfferButton() {
    if (const auto farm = world::Find<InGameUI>()) farm->UpdateOfferButton();
}

// --- What is on offer

std::string SpecialOfferManager::GetCurrentGoldenBooth() const { return BoothOf(m_offerSave.SGB); }
std::string SpecialOfferManager::GetCurrentGoldenBoothLook() const {
    return m_offerSave.HFP ? GetCurrentGoldenBooth() : std::string(firstLookBooth);
}
SpecialOfferManager::GoldenBooth SpecialOfferManager::LastGoldenBooth() {
    const auto save = FileBasedPrefs::LoadOrNew<SpecialOfferSave>(SPECIAL_OFFER_SAVE);
    return {BoothOf(save.LSGB), save.HFP ? BoothOf(save.LSGB) : std::string(firstLookBooth), save.GBET};
}
int SpecialOfferManager::GetSelectedGoldenBoothIndex() const { return std::max(0, m_offerSave.SGB - 1); }
std::int64_t SpecialOfferManager::GetRestGoldenTimeSec() const { return offers::RestOfGoldenBooth(m_offerSave, Now()); }
bool SpecialOfferManager::IsInSuperSale() const { return offers::IsInSuperSale(m_offerSave, Now()); }
bool SpecialOfferManager::IsInBigPackSale() const { return offers::IsInBigPackSale(m_offerSave, Now()); }

int SpecialOfferManager::GetRolledSkin(const std::vector<int>& possibleOfferIndex) {
    const int look = offers::LookOfTheDay(m_offerSave, possibleOfferIndex, Clock());
    SaveOffer();
    return look;
}

bool SpecialOfferManager::PackageWasPurchased(const std::string& packageName) const {
    return std::ranges::count(m_offerSave.PPP, packageName) != 0;
}

void SpecialOfferManager::CheckAndUpgradeAlpaca(Alpaca& alpaca, int) { AlpacaOfTheDay::TeachToMatchTeam(alpaca); }

// --- What was handed out

void SpecialOfferManager::PurchaseGoldenBooth() {
    Note([](SpecialOfferSave& save) { save.SGB = 0; });
}
void SpecialOfferManager::PurchaseSkinPackage(const std::string& packageName) {
    Note([&](SpecialOfferSave& save) { save.PPP.push_back(packageName); });
}
void SpecialOfferManager::PurchaseBigPack() {
    Note([](SpecialOfferSave& save) { save.PBP = true; });
}
void SpecialOfferManager::PurchaseBerryPack() {
    Note([](SpecialOfferSave& save) { offers::RestBerryPack(save, Now()); });
}

}  // namespace tundrel

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "items/golden_booths.h"
#include "shop/offers/offer_rules.h"

namespace tundrel {

class Alpaca;

/// Knows the special offers that the player may see now, and keeps their timers. Its rules: shop/offers/offer_rules.h.
class SpecialOfferManager : public engine::Component {
public:
    static inline engine::Ref<SpecialOfferManager> Instance;
    static constexpr const char* SPECIAL_OFFER_SAVE = "SPOK";

    static constexpr std::string_view firstLookBooth = GoldenBooths[0];

    std::vector<OfferType> GetAvailableOffers();  ///< moves all timers on; empty until the shop is open to the player
    std::vector<OfferType> GetInitOffers(const std::vector<OfferType>& allPossibleOfferTypes);  ///< for the start: one
    static bool HasOffers();                                                                    ///< none without a farm
    bool MayComeByItself();      ///< true once in a session, if there are any
    static void CheckSession();  ///< a new session has begun, whether a farm is there or not
    static void GoOn();          ///< the phone has ended the app in the midst of one
    void UpdateOfferButton();    ///< of the farm

    // What is on offer
    std::string GetCurrentGoldenBooth() const;      ///< has the stats
    std::string GetCurrentGoldenBoothLook() const;  ///< and looks like this one
    int GetSelectedGoldenBoothIndex() const;
    /// The one that is on offer, or was last: whoever has paid may get it later.
    struct GoldenBooth {
        std::string strength, look;  // types
        std::int64_t offer = 0;      // another one each time
    };
    static GoldenBooth LastGoldenBooth();
    std::int64_t GetRestGoldenTimeSec() const;
    bool IsInSuperSale() const;
    bool IsInBigPackSale() const;
    std::int64_t GetGoldenBoothTimeStamp() const { return m_offerSave.GBET; }
    std::int64_t GetSuperSaleTimeStamp() const { return m_offerSave.SSTS; }
    std::int64_t GetBigPackTimeStamp() const { return m_offerSave.BPTS; }
    int GetRolledSkin(const std::vector<int>& possibleOfferIndex);
    bool PackageWasPurchased(const std::string& packageName) const;  ///< a farm look

    /// Teaches an alpaca so much that it is a match for the weakest one in the booth. `power` is not used.
    static void CheckAndUpgradeAlpaca(Alpaca& alpaca, int power);

    // It was handed out. Whether a farm is there or not: the payment may come at any time.
    static void PurchaseGoldenBooth();
    static void PurchaseSkinPackage(const std::string& packageName);
    static void PurchaseBigPack();
    static void PurchaseBerryPack();

private:
    void Created() override;
    void SaveOffer() const;
    void ReloadData();
    void ResetSave();
    bool IsOpen() const;
    offers::Story TellStory() const;

    SpecialOfferSave m_offerSave;
};

}  // namespace tundrel

#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace tundrel {

struct GivenGoods;

/// What a pack gives, for each pack once: `const PackGoods love("com.quillmere.tundrel.alpacalove", [] { ... });`
/// Nothing here may ask for an open panel: a payment may come days after the question, or after a restart.
struct PackGoods {
    PackGoods(std::string pack, std::function<void()> give);
};

/// The one place where packs are handed out. Goods, counters and payment lie in one save before the payment is settled:
/// so nothing is paid and not handed over, nor handed over twice, on whichever farm he goes on: see GivenGoods.
class InAppPurchasingStore : public engine::Component {
public:
    static inline engine::Ref<InAppPurchasingStore> Instance;
    static constexpr const char* IAP_PURCHASEING_KEY = "IAP_Purchase";  ///< counts all packs

    /// Asks the player to pay, and hands the pack out. `answer` comes once: does he have it now?
    void Buy(const std::string& productID, engine::Vec3 fxSpawnPos, std::function<void(bool)> answer = {});

    /// What the button of a pack says: the price as the store writes it, in the player's own money, or that it is free.
    static std::string PriceOf(const std::string& productID);
    static bool IsFree(const std::string& productID);
    static bool IsPurchaser();                             ///< has the player ever had a pack?
    static bool HadPackage(const std::string& productID);  ///< has he had this one?

    static bool IsInSale();
    static constexpr int InSale(int diamonds) { return diamonds * 13 / 10; }  ///< so many are in a pack then

    /// Hears of a pack in the moment in which it is handed out, for what belongs into the same save: gates, offers.
    static void OnHandOut(std::function<void(const std::string& productID)> listener);

    /// Things fly from where the last pack was bought to their counter in the shop.
    void SpawnItemParticle(const std::string& ItemTypeName, int pieces = 6);
    /// An open shop has counters of its own; without it those of the farm are the target.
    std::function<std::optional<engine::Vec3>(const std::string& ItemTypeName)> FindCounter;

    /// Hands out all that is paid for, also what was paid before a restart, and what another farm of the player has.
    /// The store does this by itself on a farm.
    void HandOutPaid();

private:
    void Created() override;
    void LookForPayments();
    void HandOut(const GivenGoods& goods, bool isNew);

    std::set<std::string> m_asked;                  // the player is being asked to pay for these
    std::set<std::string> m_handedOut;              // since the last question
    std::optional<engine::Vec3> m_fxSpawnPosition;  // where the pack was bought that is handed out now
    int m_secondsOnFarm = 0;
};

}  // namespace tundrel

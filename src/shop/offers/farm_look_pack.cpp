#include "shop/offers/farm_look_pack.h"

#include <algorithm>

#include "farm/dress/style_factory.h"
#include "online/firebase_manager.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

namespace {

constexpr std::array<FarmLookPack, 3> packs{{
    {"BeachSkin", "com.quillmere.tundrel.beachfarm", {"BBeachSkin", "EBeachSkin", "GABeachSkin", "HBeachSkin"}},
    {"CandySkin", "com.quillmere.tundrel.candyfarm", {"ECandySkin", "GACandySkin", "GCandySkin", "WCandySkin"}},
    {"StonehengeSkin",
     "com.quillmere.tundrel.stonefarm",
     {"EStonehengeSkin", "GAStonehengeSkin", "HStonehengeSkin", "WStonehengeSkin"}},
}};

const std::array goods{PackGoods(packs[0].product, [] { packs[0].Unlock(); }),
                       PackGoods(packs[1].product, [] { packs[1].Unlock(); }),
                       PackGoods(packs[2].product, [] { packs[2].Unlock(); })};

}  // namespace

const std::array<FarmLookPack, 3>& FarmLookPack::All() { return packs; }

bool FarmLookPack::IsAnyAllowed() { return std::ranges::any_of(packs, &FarmLookPack::IsAllowed); }

bool FarmLookPack::IsAllowed() const {
    const auto offers = SpecialOfferManager::Instance;
    const auto looks = StyleFactory::Instance;
    if (!looks || (offers && offers->PackageWasPurchased(name))) return false;
    const auto isHere = [&](const char* skin) {
        return FirebaseManager::CheckStyleBundle(skin, looks->GetCategoryBySkinKey(skin), true);
    };
    const auto owned = SkinningSave::Load();
    return std::ranges::all_of(skins, isHere) &&
           !std::ranges::all_of(skins, [&](const char* skin) { return owned.Owns(skin); });
}

void FarmLookPack::Unlock() const {
    auto& looks = *StyleFactory::Instance;
    auto owned = SkinningSave::Load();
    for (const char* skin : skins) {
        owned.Unlock(skin);
        looks.Choose(looks.GetCategoryBySkinKey(skin), skin);
    }
    SpecialOfferManager::PurchaseSkinPackage(name);
}

}  // namespace tundrel

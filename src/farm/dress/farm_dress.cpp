#include "farm/dress/farm_dress.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "farm/dress/style_factory.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmDress> known;

void FarmDress::Wear(const std::string& category, const std::string& skin) {
    auto& part = m_parts[category];
    if (part.wished == skin) return;
    part.wished = skin;
    Stop(part.change);
    part.isComing = skin != part.shown;
    if (part.isComing) part.change = Start(Change(category, skin));
}

Routine FarmDress::Change(std::string category, std::string skin) {
    Part& part = m_parts[category];
    if (!FirebaseManager::CheckStyleBundle(skin, category, true)) {
        if (!part.item) co_await PutOn(category, StyleFactory::GetStandardItem(category));
        part.isComing = false;
        co_await FirebaseManager::CheckBundleStyleWait(skin, category, true);
    }
    co_await PutOn(category, skin);
    part.isComing = false;
}

Routine FarmDress::PutOn(std::string category, std::string skin) {
    Part& part = m_parts[category];
    const std::string name = Lower("KVRStyle_" + category + skin);
    auto& catalogue = *GameDataManager::Instance;
    Hold hold;
    BundleRef bundle;
    while (!bundle) {
        const auto path = catalogue.GetAssetBundleStylePath(name);
        hold = {new std::string(path), [](const std::string* open) {
                    bundles::Close(*open);
                    delete open;
                }};
        bundle = co_await bundles::Open(path);
        if (bundle && bundle->Find()) break;
        bundle = nullptr;
        log::Error("a damaged look: " + path);
        if (!catalogue.HasPersistentAssetBundle(name)) co_return;
        catalogue.DropDamaged(name);  // the one that came with the game is next
    }
    auto item = bundle->Find().Template().Copy(&object()).Get<StyleItem>();
    if (!item) co_return;
    item->Wear(skin);
    if (m_farm) item->Style(*m_farm);
    if (const auto old = std::exchange(part.item, item)) {
        if (category == "enviroment") Bus::TriggerEvent(EventName::PreDestroySkin);
        old->StepBack();
        Start(TakeOff(old, std::move(part.bundle), item->Arrive()));
    }
    part.bundle = std::move(hold);
    part.shown = skin;
}

/// Its bundle goes after it: what is still drawn would open it again.
Routine FarmDress::TakeOff(Ref<StyleItem> item, Hold bundle, float after) {
    co_await Seconds(after);
    if (item) item->object().DestroyNow();
}

void FarmDress::Fit(FarmPlan farm) {
    m_farm = std::move(farm);
    for (const auto& [category, part] : m_parts)
        if (part.item) part.item->Style(*m_farm);
}

bool FarmDress::IsDressed() const {
    return m_farm && !m_parts.empty() && std::ranges::none_of(m_parts, [](auto& part) { return part.second.isComing; });
}

}  // namespace tundrel

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace tundrel {

/// The game's line to its server. A game without one goes on as it is.
class FirebaseManager : public engine::Component {
public:
    static engine::Ref<FirebaseManager> Instance;

    /// Under which the server knows the player; "no ID" while nobody is signed in.
    static std::string GetFirebaseID();

    struct ParameterElement {
        std::string name, value;
    };
    /// Tells the makers that something happened: ("box_opened", {{"name_id", "Mystery Box"}}). Nobody hears it offline.
    static void sendFirebaseAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters = {});

    /// Is the bundle of an item type on this device? With addItemTag false the name is that of the bundle itself.
    static bool CheckItemBundle(const std::string& itemTypeName, bool addItemTag);
    /// Asks for it, and ends when it is there.
    static engine::Routine CheckBundleItemWait(std::string itemTypeName, bool addItemTag);
    /// Fetches what is missing or old; the tag names the download.
    static void CheckOnDemandBundles(const std::vector<std::string>& assets, const std::string& tag);

    /// Who carries events to the server, once there is a connection.
    std::function<void(const std::string& name, const std::vector<ParameterElement>& parameters)> SendEvent;

private:
    void Created() override { Instance = this; }
};

}  // namespace tundrel

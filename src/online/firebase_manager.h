#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace tundrel {

/// The game's line to its server. A game without one goes on as it is.
class FirebaseManager : public engine::Component {
public:
    static engine::Ref<FirebaseManager> Instance;

    struct ParameterElement {
        std::string name, value;
    };
    /// Tells the makers that something happened: ("box_opened", {{"name_id", "Mystery Box"}}). Nobody hears it offline.
    static void sendFirebaseAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters = {});

    /// Who carries events to the server, once there is a connection.
    std::function<void(const std::string& name, const std::vector<ParameterElement>& parameters)> SendEvent;

private:
    void Created() override { Instance = this; }
};

}  // namespace tundrel

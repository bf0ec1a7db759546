#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/shared.h"
#include "engine/render/camera.h"
#include "engine/render/render_texture.h"

namespace tundrel {

class Item;

enum class RenderPreview : int { Worker, Alpaca, AlpacaBaby };

/// Portraits of the herd and of the workers: drawn once, one after the other, and shared by all panels that show them.
class PreviewRenderManager : public engine::Component {
public:
    static inline engine::Ref<PreviewRenderManager> instance;
    using Picture = std::shared_ptr<engine::RenderTexture>;

    /// Now or as soon as it is drawn. Of several who wait for the same one only the last gets it; the asker may go.
    void SetRenderTexture(uint id, RenderPreview kind, const engine::Component& asker,
                          std::function<void(const Picture&)> use);
    void UpdateID(uint UID, bool forceUpdate);  ///< he looks different now
    void Deregister(uint UID);                  ///< he is gone

private:
    void Created() override;
    void Frame() override;
    void Render(const engine::Shared<Item>& character);
    void Deliver(uint id);
    engine::Ref<engine::Object> ModelOf(const std::string& type);

    struct RenderPreviewObject {
        tundrel::RenderPreview RenderPreview{};
        Picture RenderTexture;
    };
    struct Waiting {
        engine::Ref<engine::Component> asker;
        std::function<void(const Picture&)> use;
    };
    std::map<uint, RenderPreviewObject> keyValuePairs;
    std::vector<uint> renderqueue;
    std::map<uint, Waiting> actionDict;
    std::map<std::string, engine::Ref<engine::Object>> m_models;  // by type; they are only seen while one is drawn
    float m_stepCounter = 0;

    engine::Ref<engine::Camera> m_eye;
    BOOST_DESCRIBE_CLASS(PreviewRenderManager, (engine::Component), (), (), (m_eye))
};

}  // namespace tundrel

#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "items/look.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

class AlpacaModel;

/// One of the two pictures of an alpaca that is shorn.
class ShearingStage : public CharacterStage {
public:
    /// Comes later, unless another was asked for meanwhile.
    void Show(const engine::Shared<Alpaca>& alpaca, bool isShorn, std::function<void()> afterLoad);
    AlpacaModel* Model() const;
    engine::Vec2 BodyPlace() const;  ///< in shares of the picture

private:
    BOOST_DESCRIBE_CLASS(ShearingStage, (CharacterStage), (), (), ())
};

/// The same alpaca twice, one picture over the other: in its wool, and without. A mask tells which one is seen where.
class ShearingRenderer : public engine::Component {
public:
    void SetShearingAlpaca(const engine::Shared<Alpaca>& alpaca, std::shared_ptr<engine::Texture> mask);
    void Giggle(bool on);                         ///< the comb tickles
    void Celebrate();                             ///< it looks into the mirror
    engine::Vec2 Sway() const { return m_sway; }  ///< of its body since it came, in shares of the picture
    static FullLook GetShearedLook(FullLook look);

private:
    void Hidden() override {
        for (const auto& twin : {m_woollyTwin, m_shornTwin}) twin->SetTexture(nullptr);
    }
    void Frame() override;
    void Begin();

    engine::Ref<ShearingStage> m_woolly, m_shorn;
    engine::Ref<engine::RawImage> m_woollyTwin, m_shornTwin;  // in the mirror
    std::optional<engine::Vec2> initPosition;
    engine::Vec2 m_sway{0};

    BOOST_DESCRIBE_CLASS(ShearingRenderer, (engine::Component), (), (), (m_woolly, m_shorn, m_woollyTwin, m_shornTwin))
};

}  // namespace tundrel

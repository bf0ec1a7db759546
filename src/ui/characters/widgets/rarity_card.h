#pragma once

#include "data/enums.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A ribbon that says how rare something is: kit/ribbon with this.
class RarityCard : public engine::Component {
public:
    void SetRarity(Rarity rarity);
    static engine::Color ColorOf(Rarity rarity);
    static engine::Color InkOn(Rarity rarity);  ///< of letters on that colour

private:
    engine::Ref<engine::Text> m_word;
    BOOST_DESCRIBE_CLASS(RarityCard, (engine::Component), (), (), (m_word))
};

}  // namespace tundrel

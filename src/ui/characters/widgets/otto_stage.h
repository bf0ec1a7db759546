#pragma once

#include <string>

#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// Otto himself, as large as a sheet needs him.
class OttoStage : public CharacterStage {
private:
    void Shown() override;

    std::string m_chews;  // a label of his snack

    BOOST_DESCRIBE_CLASS(OttoStage, (CharacterStage), (), (), (m_chews))
};

}  // namespace tundrel

#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "items/booth_table.h"

namespace tundrel {

class CharacterStage;

/// The faces of one side, one below the other. A tap opens the sheet of that one.
class TeamColumn : public engine::Component {
public:
    /// Workers first for us, alpacas first for the rival.
    void Show(const BoothTable& team, bool withBooth);
    /// Places that are free, and the next one that comes with a larger booth, up to so many members.
    void ShowPlaces(const BoothTable& team, int alpacas, int workers, int members);

private:
    engine::Object& Add(const engine::Object& original, const char* name);
    void AddBooth(const BoothTable& team);
    void AddMember(const engine::Shared<Item>& who);
    void AddPlace(const char* missing, const char* message, int kind);

    std::vector<engine::Ref<engine::Object>> m_buttons;
    engine::Ref<engine::Object> m_portrait;  // the hidden one that all are copies of
    engine::Ref<engine::Object> m_place;     // the same for places
    bool m_isRival = false;
    bool m_tellsHints = false;  // that a sheet was opened

    BOOST_DESCRIBE_CLASS(TeamColumn, (engine::Component), (), (), (m_portrait, m_place, m_isRival, m_tellsHints))
};

/// The first alpaca and the first worker stand in the limelight.
void ShowFigures(const std::vector<engine::Ref<CharacterStage>>& figures, const BoothTable& team);

}  // namespace tundrel

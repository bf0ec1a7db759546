#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "visitors/games/match_three_game.h"

namespace tundrel {

/// The quilt whose patches change places. Nothing opens it yet but `./play --scene Patches`.
class UI_Patches : public UIPanel {
private:
    void Created() override;
    void Frame() override;
    void Follow();
    void ShowPieces();
    void CountScore();
    engine::Vec2 PlaceOf(engine::Vec2 field) const;
    std::optional<engine::Vec2> FieldUnder(engine::Vec2 finger) const;

    std::vector<std::string> StartUp;  // the kinds, a row each, the lowest one first
    std::vector<std::string> ElementSprites;
    float CellSize = 92;
    float Multiplier = 10, CounterSpeed = 60;  // points for a patch, and how many are counted in a second

    std::optional<MatchThreeGame> m_game;
    std::map<MatchThreeGame::Piece, engine::Ref<engine::Object>> m_shown;
    engine::Vec2 dragStartPos{0};
    float m_scoreCounter = 0;

    engine::Ref<engine::Rect> m_board;
    engine::Ref<engine::Object> CellObject, DestroyEffect;
    engine::Ref<engine::Text> scoreText;
    BOOST_DESCRIBE_CLASS(UI_Patches, (UIPanel), (), (),
                         (StartUp, ElementSprites, CellSize, Multiplier, CounterSpeed, m_board, CellObject,
                          DestroyEffect, scoreText))
};

}  // namespace tundrel

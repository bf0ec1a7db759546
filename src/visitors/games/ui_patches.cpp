#include "visitors/games/ui_patches.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_Patches> known;

void UI_Patches::Created() {
    std::vector<std::vector<int>> lines;
    for (const auto& line : StartUp) {
        auto& kinds = lines.emplace_back();
        for (const char kind : line) {
            kinds.push_back(kind - '0');
            ElementSprites.at(std::size_t(kinds.back()));  // throws: then there is no game
        }
    }
    m_game.emplace(lines, int(ElementSprites.size()));
}

/// The middle of a field, seen from the board's lower left corner.
Vec2 UI_Patches::PlaceOf(Vec2 field) const { return (field + 0.5f) * CellSize; }

std::optional<Vec2> UI_Patches::FieldUnder(Vec2 finger) const {
    const auto place = m_board->FromScreen(finger);
    return place ? std::optional((*place - m_board->Local().min) / CellSize) : std::nullopt;
}

void UI_Patches::Frame() {
    if (!m_game) return;
    Follow();
    m_game->Frame(clock::Delta());
    ShowPieces();
    CountScore();
}

void UI_Patches::Follow() {
    const auto& pointer = input::GetPointer();
    const auto field = FieldUnder(pointer.position);
    if (!field) return;
    if (pointer.isDown) {
        dragStartPos = *field;
        const Vec2 cell = glm::floor(*field);
        m_game->SetDragElement(m_game->At({int(cell.x), int(cell.y)}));
        if (m_game->Dragged()) PlaySound(SoundType::UI_Click);
    }
    if (!pointer.isHeld && !pointer.isUp) return;
    m_game->Drag(*field - dragStartPos, pointer.isUp);
    const auto& held = m_game->Dragged();
    if (!held || !m_game->Partner()) return;
    // It slides along its line, and its neighbour the other way
    const bool isRow = m_game->LastDir() <= MatchThreeGame::Left;
    const Vec2 home(held->GridPos.x, held->GridPos.y),
        beside(m_game->Partner()->GridPos.x, m_game->Partner()->GridPos.y);
    const Vec2 way = glm::clamp(*field - dragStartPos, Vec2(-1), Vec2(1)) * (isRow ? Vec2(1, 0) : Vec2(0, 1));
    held->position = home + way;
    m_game->Partner()->position = beside - way;
}

void UI_Patches::ShowPieces() {
    bool hasPopped = false;
    std::erase_if(m_shown, [&](auto& shown) {
        const auto& [piece, view] = shown;
        if (!piece->isGone) return false;
        Object& pop = DestroyEffect->Copy(&m_board->object());
        pop.SetPosition(view->Position());
        pop.SetActive(true);
        Tween::Scale(pop, 1.4f, 0.35f);
        Tween::Fade(*pop.Get<Image>(), 0, 0.35f);
        pop.Destroy(0.4f);
        view->Destroy();
        return hasPopped = true;
    });
    if (hasPopped) PlaySound(SoundType::BR_Bubble_Pop);
    const float top = float(m_game->GridSize().y);
    for (const auto& piece : m_game->All()) {
        auto& view = m_shown[piece];
        if (!view) {
            view = &CellObject->Copy(&m_board->object());
            view->Get<Image>()->SetSprite(ElementSprites[std::size_t(piece->Type)]);
            view->SetActive(true);
        }
        const bool isHeld = piece == m_game->Dragged();
        view->Get<Rect>()->SetPosition(PlaceOf(piece->position));
        view->SetScale(Vec3(isHeld ? 1.3f : 0.92f));
        if (isHeld) view->SetIndex(m_board->object().ChildCount());
        view->Get<Image>()->SetAlpha(std::clamp(top - piece->position.y, 0.0f, 1.0f));
    }
}

void UI_Patches::CountScore() {
    const float target = Multiplier * float(m_game->Score);
    m_scoreCounter = std::min(target, m_scoreCounter + CounterSpeed * clock::Delta());
    scoreText->SetText(std::to_string(int(m_scoreCounter)));
}

}  // namespace tundrel

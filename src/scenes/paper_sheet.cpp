/*
 * Makes paper cut-outs stand up one after the other and gives them a repeated movement. m_stood is
 * the state that all share: below 0 Frame does nothing, from 0 on it counts the seconds that drive
 * the movement. Shown lays all sheets down before it raises them, so each picture starts afresh.
 */
#include "scenes/paper_sheet.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/rect.h"

namespace tundrel {

using namespace engine;

static const KnownType<PaperSheet> knownSheet;
static const KnownType<PaperPicture> knownPicture;

// Frame sets the position anew from this place each time, so errors don't add up.
void PaperSheet::Created() { m_place = Cut->Get<Rect>()->Position(); }

void PaperSheet::Lie() {
    m_stood = -1;
    Tween::KillAll(object());
    object().SetActive(false);
}

void PaperSheet::Rise(float delay) {
    object().SetScale({1, 0.02f, 1});
    Tween::ScaleY(object(), 1, 0.4f).Ease(Ease::OutBack).Delay(delay);
    After(delay, [this] {
        object().SetActive(true);
        m_stood = 0;
        if (order > 1) TouchSounds::Play("tap");
    });
}

// The near ones go first: order 8 at once, order 3 after 0.04 seconds.
void PaperSheet::Fold() { Tween::ScaleY(object(), 0, 0.1f).Ease(Ease::InQuad).Delay(0.008f * float(8 - order)); }

void PaperSheet::Stand() {
    Tween::KillAll(object());
    object().SetScale(Vec3(1));
    object().SetActive(true);
    // A sheet that already stands keeps its time and doesn't jump.
    m_stood = std::max(m_stood, 0.0f);
}

void PaperSheet::Frame() {
    if (m_stood < 0) return;
    m_stood += clock::Delta();
    // With seconds = 2, half a second is a quarter round and the wave is at 1. Its absolute value
    // below makes two hops of each round.
    const float round = m_stood / seconds, wave = std::sin(round * 2 * glm::pi<float>());
    Vec2 place = m_place;
    if (endless)
        place += moves * round;
    else if (once)
        place += moves * (1 - Eased(Ease::OutQuad, std::min(round, 1.0f)));
    else
        place += moves * (0.5f - 0.5f * std::cos(round * 2 * glm::pi<float>()));
    if (!once || round < 1) place.y += hops * std::abs(wave);
    Cut->Get<Rect>()->SetPosition(place);
    Cut->SetRotationZ(turns * wave);
    constexpr float EdgeOfPage = 540;
    if (!endless || std::abs(object().Position().x + place.x) < EdgeOfPage) return;
    m_stood = -1;  // nobody walks on over the blanket
    Fold();
}

std::vector<Ref<PaperSheet>> PaperPicture::SheetsOf(const Object& picture) {
    return picture.GetAllInChildren<PaperSheet>(true);
}

float PaperPicture::Rise(const Object& picture) {
    constexpr float Apart = 0.07f, Rises = 0.5f;
    float last = 0;
    for (const auto& sheet : SheetsOf(picture)) {
        const float delay = Apart * float(sheet->order);
        sheet->Rise(delay);
        last = std::max(last, delay);
    }
    // For a highest order of 6 this is 0.42 + 0.5 = 0.92 seconds.
    return last + Rises;
}

void PaperPicture::Shown() {
    s_seen = &object();
    for (const auto& sheet : SheetsOf(object())) sheet->Lie();
    Rise(object());
}

}  // namespace tundrel

#include "ui/trading/match/ui_segmented_progress_bar_behavior.h"

#include <algorithm>

#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_SegmentedProgressBarBehavior> known("UI_SegmentedProgressBarBehavior");

void UI_SegmentedProgressBarBehavior::initBar(int segments) {
    constexpr float Widest = 48, Room = 400, BesideClock = 112, BesideMedal = 52;
    for (const auto& tongue : m_tongues) tongue->object().Destroy();
    m_tongues.clear();
    m_value = 0;
    segments = std::max(1, segments);
    const float step = std::min(Widest, Room / float(segments));
    for (int i = segments - 1; i >= 0; --i) {
        auto& tongue = m_tongue->object().Copy(&object());
        tongue.Get<Rect>()->SetPosition({m_way * (BesideClock + float(i) * step), 0});
        tongue.SetScale({step / Widest, 1, 1});
        tongue.SetActive(true);
        m_tongues.push_back(tongue.Get<Image>());
        m_tongues.back()->SetSprite(m_open);
    }
    if (m_medal)
        m_medal->SetPosition(
            {m_way * (BesideClock + (float(segments) - 0.5f) * step + BesideMedal), m_medal->Position().y});
}

void UI_SegmentedProgressBarBehavior::AddValue(int value) {
    const int before = m_value;
    m_value = std::clamp(m_value + value, 0, Segments());
    for (int i = std::min(before, m_value); i < std::max(before, m_value); ++i) Turn(*m_tongues[std::size_t(i)]);
}

Vec3 UI_SegmentedProgressBarBehavior::GetCurrentSegmentTransform() const {
    if (m_tongues.empty()) return object().WorldPosition();
    return m_tongues[std::size_t(std::min(m_value, Segments() - 1))]->object().WorldPosition();
}

void UI_SegmentedProgressBarBehavior::Turn(Image& tongue) {
    constexpr float Half = 0.125f;
    const std::string& side = tongue.SpriteName() == m_open ? m_won : m_open;
    Tween::Sequence()
        .Append(Tween::ScaleY(tongue.object(), 0.05f, Half).Ease(Ease::InQuad))
        .Append(Tween::Call([&tongue, side] { tongue.SetSprite(side); }))
        .Append(Tween::ScaleY(tongue.object(), 1, Half).Ease(Ease::OutBack))
        .RealTime()
        .With(tongue);
}

}  // namespace tundrel

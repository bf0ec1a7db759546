#include "ui/trading/match/ui_segmented_progress_bar_behavior.h"

#include <algorithm>

#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_SegmentedProgressBarBehavior> known;

void UI_SegmentedProgressBarBehavior::initBar(int segments) {
    for (const auto& tongue : m_tongues) tongue->object().Destroy();
    m_tongues.clear();
    m_value = 0;
    segments = std::max(1, segments);
    const float step = std::min(m_widest, m_room / float(segments));
    const float first = m_isCentred ? m_from - step * float(segments - 1) / 2 : m_from;
    m_size = step / m_widest;
    for (int i = 0; i < segments; ++i) {
        auto& tongue = m_tongue->object().Copy(&object());
        tongue.Get<Rect>()->SetPosition(
            {m_way * (first + float(i) * step), m_tongue->object().Get<Rect>()->Position().y});
        tongue.SetScale(Vec3(m_size));
        tongue.SetActive(true);
        m_tongues.push_back(tongue.Get<Image>());
        m_tongues.back()->SetSprite(Look(std::size_t(i)));
    }
    if (m_number) m_number->SetText("0");
}

void UI_SegmentedProgressBarBehavior::AddValue(int value) {
    const int before = m_value;
    m_value = std::clamp(m_value + value, 0, Segments());
    if (m_number) m_number->SetText(std::to_string(m_value));
    for (std::size_t i = 0; i < m_tongues.size(); ++i)
        if (int(i) >= std::min(before, m_value) && int(i) <= std::max(before, m_value)) Turn(i);
}

const std::string& UI_SegmentedProgressBarBehavior::Look(std::size_t place) const {
    if (int(place) < m_value) return m_won;
    const bool decides = int(place) == m_value && int(place) == Segments() - 1 && place > 0;
    return decides && !m_last.empty() ? m_last : m_open;
}

void UI_SegmentedProgressBarBehavior::ShowLead(int ahead) {
    constexpr float More = 0.15f, Seconds = 0.25f;
    Tween::Scale(m_number->object(), 1 + More * float(ahead), Seconds).Ease(Ease::OutBack).RealTime();
}

Vec3 UI_SegmentedProgressBarBehavior::GetCurrentSegmentTransform() const {
    if (m_tongues.empty()) return object().WorldPosition();
    return m_tongues[std::size_t(std::min(m_value, Segments() - 1))]->object().WorldPosition();
}

void UI_SegmentedProgressBarBehavior::Turn(std::size_t place) {
    constexpr float Half = 0.125f;
    Image& tongue = *m_tongues[place];
    const std::string look = Look(place);
    if (tongue.SpriteName() == look) return;
    Tween::Sequence()
        .Append(Tween::ScaleY(tongue.object(), 0.05f * m_size, Half).Ease(Ease::InQuad))
        .Append(Tween::Call([&tongue, look] { tongue.SetSprite(look); }))
        .Append(Tween::ScaleY(tongue.object(), m_size, Half).Ease(Ease::OutBack))
        .RealTime()
        .With(tongue);
}

}  // namespace tundrel

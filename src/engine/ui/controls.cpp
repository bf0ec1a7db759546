/*
 * Turns pointer events and calls from code into values, and values into what is seen: marks, bars,
 * handles and rows. The setters of the controls clamp or compare first, store the value, refresh
 * the picture through ShowState and raise OnChange last, so that listeners find the new state in
 * place. The toggle and the dropdown hand the pointer kinds they have no use for to Control, the
 * slider hands on all of them. An open dropdown holds the focus; losing it comes back as a Cancel
 * event, which closes the list.
 */
#include "engine/ui/controls.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace engine {

static const KnownType<Toggle> knownToggle;
static const KnownType<Slider> knownSlider;
static const KnownType<Dropdown> knownDropdown;
static const KnownType<ProgressBar> knownProgressBar;

using Kind = PointerEvent::Kind;

namespace {

/// A bar keeps its round ends however short it is; at 0 it is gone.
void SetShare(Rect& bar, float share) {
    bar.object().SetActive(share > 0);
    // On a track of 200 x 20 a share of 0.02 is drawn as 20 / 200 = 0.1, so the bar is as wide as
    // the track is high.
    if (const Rect* track = bar.ParentRect(); track && track->Width() > 0)
        share = std::max(share, track->Height() / track->Width());
    // A track that is higher than wide gives a share above 1; the clamp keeps the bar on it.
    bar.SetAnchors({0, bar.AnchorMin().y}, {std::clamp(share, 0.0f, 1.0f), bar.AnchorMax().y});
}

/// How far down and up, in its own coordinates, things beside an element are still seen.
std::pair<float, float> SeenAround(const Rect& element) {
    const Box screen = ui::SafeAreaPixels();
    float lowest = screen.min.y, highest = screen.max().y;
    // Starts with the screen and lets each mask further out narrow the range, so lists within
    // lists count too.
    for (const Object* around = element.object().Parent(); around; around = around->Parent()) {
        const auto mask = around->Get<Mask>() ? around->Get<Rect>() : nullptr;
        if (!mask) continue;
        lowest = std::max(lowest, mask->ToScreen(mask->Local().min).y);
        highest = std::min(highest, mask->ToScreen(mask->Local().max()).y);
    }
    const float x = element.ScreenCenter().x;
    return {element.FromScreen({x, lowest}).value_or(Vec2(0)).y, element.FromScreen({x, highest}).value_or(Vec2(0)).y};
}

}  // namespace

bool Toggle::Takes(Kind kind) const { return kind == Kind::Click || Control::Takes(kind); }

void Toggle::OnPointer(const PointerEvent& event) {
    if (event.kind != Kind::Click) return Control::OnPointer(event);
    // Only taps are refused here: SetOn(false) from code can still leave a group with none on.
    if (!IsInteractable() || (m_grouped && m_on)) return;
    Sound();
    if (!m_notYet) SetOn(!m_on);
}

// Going from one toggle of a group to another, listeners of the old one hear false before those of
// the new one hear true. The calls for the others end there, since only switching on goes through
// the group.
void Toggle::SetOn(bool on) {
    if (on == m_on) return;
    m_on = on;
    ShowState();
    // Listeners of the other toggles run before the last line and may destroy this one.
    const Ref<Toggle> self = this;
    if (on && m_grouped && object().Parent())
        for (const auto& other : object().Parent()->GetAllInChildren<Toggle>(true))
            if (other && other != this && other->m_grouped) other->SetOn(false);
    if (self) OnChange.Raise(on);
}

void Toggle::ShowState() {
    Control::ShowState();
    if (m_onMark) m_onMark->SetActive(m_on);
    if (m_offMark) m_offMark->SetActive(!m_on);
    if (m_onWords) m_onWords->SetActive(m_on);
    // An alpha of 0 stands for no colour of its own.
    if (m_label && m_onColor.a > 0 && IsInteractable()) ShowColor(*m_label, m_on ? &m_onColor : nullptr);
}

bool Slider::Takes(Kind kind) const { return kind == Kind::Drag || Control::Takes(kind); }

void Slider::OnPointer(const PointerEvent& event) {
    Control::OnPointer(event);
    if (!IsInteractable() || (event.kind != Kind::Down && event.kind != Kind::Drag)) return;
    const auto rect = object().Get<Rect>();
    const auto point = rect ? rect->FromScreen(event.position) : std::nullopt;
    if (!point) return;
    // The handle's middle follows the finger and stays on the line.
    const float margin = m_handle ? m_handle->Width() / 2 : 0;
    const float length = rect->Width() - 2 * margin;
    // From 0 to 10 on a line of 220 with a handle of 20, a finger 110 from the left gives 10 *
    // (110 - 10) / 200 = 5. Places beyond the ends are left to the clamp in SetValue.
    if (length > 0) SetValue(m_min + (m_max - m_min) * (point->x - rect->Local().min.x - margin) / length);
}

void Slider::SetRange(float min, float max) {
    m_min = min;
    m_max = max;
    SetValue(m_value);
    // SetValue returns early when the value still fits, but its share has changed: 5 is half of 0
    // to 10 and a quarter of 0 to 20.
    ShowState();
}

void Slider::SetValue(float value) {
    // The range may run backwards, hence min and max. Rounding comes first, so a limit of 2.5
    // still holds for whole numbers.
    value = std::clamp(m_whole ? std::round(value) : value, std::min(m_min, m_max), std::max(m_min, m_max));
    // Only NaN differs from itself; it passes through the clamp and is dropped here.
    if (value == m_value || value != value) return;
    m_value = value;
    ShowState();
    OnChange.Raise(value);
}

void Slider::ShowState() {
    Control::ShowState();
    const float share = m_max == m_min ? 0 : (m_value - m_min) / (m_max - m_min);
    if (m_handle) {
        m_handle->SetAnchors({share, m_handle->AnchorMin().y}, {share, m_handle->AnchorMax().y});
        // A handle of 20 is shifted by +10 at the left end, 0 in the middle and -10 at the right,
        // which matches the margin in OnPointer.
        m_handle->SetPosition({m_handle->Width() * (0.5f - share), m_handle->Position().y});
    }
    if (m_bar) SetShare(*m_bar, share);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    // Open rows were copied for the old options. The value is then clamped without OnChange: 4
    // becomes 2 when three options are left.
    Close();
    m_options = std::move(options);
    m_value = std::clamp(m_value, 0, std::max(0, int(m_options.size()) - 1));
    ShowState();
}

void Dropdown::SetValue(int value) {
    value = std::clamp(value, 0, std::max(0, int(m_options.size()) - 1));
    if (value == m_value) return;
    m_value = value;
    ShowState();
    OnChange.Raise(value);
}

bool Dropdown::Takes(Kind kind) const { return kind == Kind::Click || kind == Kind::Cancel || Control::Takes(kind); }

void Dropdown::OnPointer(const PointerEvent& event) {
    if (event.kind == Kind::Cancel) return Close();
    if (event.kind != Kind::Click) return Control::OnPointer(event);
    if (!IsInteractable()) return;
    Sound();
    IsOpen() ? Close() : Open();
}

void Dropdown::Open() {
    if (!m_list || !m_option || IsOpen()) return;
    for (int i = 0; i < int(m_options.size()); ++i) {
        Object& row = m_option->Copy(m_option->Parent());
        if (const auto text = row.GetInChildren<Text>(true)) text->SetText(m_options[std::size_t(i)]);
        if (const auto button = row.GetInChildren<Button>(true))
            button->OnClick.Add(*this, [this, i] {
                // Closed first, so that listeners of OnChange find no open list.
                Close();
                SetValue(i);
            });
        if (m_mark) row.Find(m_mark->Name())->SetActive(i == m_value);
        row.SetActive(true);
    }
    m_list->SetActive(true);
    FitList();
    // A press elsewhere or Escape takes the focus away, and with it goes the list.
    ui::SetFocus(this);
}

/// Opens to the side with more room if there is too little below, and scrolls what finds no room at all.
void Dropdown::FitList() {
    ui::Relayout(*m_list);
    const auto own = object().Get<Rect>(), list = m_list->Get<Rect>();
    const auto scroll = m_list->GetInChildren<ScrollView>();
    if (!own || !list || !scroll) return;
    const auto [lowest, highest] = SeenAround(*own);
    const float gap = std::abs(list->Position().y);
    const float below = own->Local().min.y - lowest - 2 * gap, above = highest - own->Local().max().y - 2 * gap;
    // The height with all rows in view: a list of 200 around a view of 180 with content of 400
    // wants 420.
    const float wanted = list->Height() - scroll->object().Get<Rect>()->Height() + scroll->Content().Height();
    constexpr float Enough = 240;  // to scroll in: above it lie titles and the way out
    // With 420 wanted and 300 above, 250 below is enough to stay there, but 150 is not.
    const bool isBelow = below >= std::min({wanted, above, Enough});
    list->SetAnchors({0, isBelow ? 0 : 1}, {1, isBelow ? 0 : 1});
    list->SetPivot({0.5f, isBelow ? 1 : 0});
    list->SetPosition({list->Position().x, isBelow ? -gap : gap});
    float height = std::min(wanted, std::max(isBelow ? below : above, own->Height()));
    const float row = m_option->Get<Rect>()->Height(), seen = scroll->Content().Height() - (wanted - height);
    // With rows of 40 and 205 in view only 5 of the sixth row would show; taking off 20 leaves
    // 185, a clear half row.
    if (height < wanted && std::fmod(seen, row) < row / 4) height -= row / 2;  // what is cut tells that there are more
    list->SetHeight(height);
    scroll->SetPlace({0, 1});
    // The template is the first child, so option i is child i + 1.
    if (const auto& rows = m_option->Parent()->Children(); m_value + 1 < int(rows.size()))
        scroll->Reveal(*rows[std::size_t(m_value) + 1]->Get<Rect>());
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    // Comes before the focus is given up: the Cancel that this sends calls Close again, which then
    // returns at once.
    m_list->SetActive(false);
    for (Object* row : m_option->Parent()->Children())
        if (row != &*m_option) row->Destroy();
    if (ui::Focus() == this) ui::SetFocus(nullptr);
}

void Dropdown::Hidden() {
    Control::Hidden();
    Close();
}

void Dropdown::ShowState() {
    Control::ShowState();
    if (m_label) m_label->SetText(m_options.empty() ? std::string() : m_options.at(std::size_t(m_value)));
}

void ProgressBar::SetValue(float value) {
    // The comparison also turns NaN into 0.
    m_value = value > 0 ? std::min(value, 1.0f) : 0;
    if (m_bar) SetShare(*m_bar, m_value);
}

void ProgressBar::SetText(const std::string& text) {
    if (m_label) m_label->SetText(text);
}

}  // namespace engine

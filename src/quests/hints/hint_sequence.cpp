#include "quests/hints/hint_sequence.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect.h"
#include "engine/ui/scroll_view.h"
#include "framework/cutout_hint_option.h"
#include "framework/spectacle.h"
#include "framework/ui_input_controller.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

static const KnownType<HintSequence> known("HintSequence");

namespace {

/// A face in a column has others above it and below: there an arrow would lie on the wrong one.
HintArrowDirection SideOf(const Rect& element) {
    using enum HintArrowDirection;
    const auto around = element.object().Parent();
    if (!around || !around->Get<Column>() || element.Width() > 2 * element.Height()) return Top;
    return element.ScreenCenter().x < ui::ScreenSize().x / 2 ? right : left;
}

void ShowArrow(const Ref<Object>& target) {
    const auto element = target ? target->Get<Rect>() : nullptr;
    const bool isOnFarm = target && !element;
    if (element)
        Bus::TriggerEventGeneric(EventName::SetTutorialUIHint,
                                 {EventArgSpec(CutoutHintOption{.RectTransform = element,
                                                                .DisableUIHintCutout = true,
                                                                .HintArrowDirection = SideOf(*element)},
                                               {.valueBool = true})});
    else
        Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{}});
    Bus::TriggerEventGeneric(EventName::SetTutorialArrow, {EventArgSpec(Vec3(0), {.valueBool = isOnFarm}),
                                                           EventArgSpec(isOnFarm ? target : Ref<Object>())});
}

/// In a list it is brought into sight, once: then the player may scroll, and the arrow waits.
Ref<Object> InSight(const Ref<Object>& target, bool isNew) {
    const auto element = target ? target->Get<Rect>() : nullptr;
    const auto list = element ? target->GetInParents<ScrollView>() : nullptr;
    if (!list) return target;
    if (isNew) list->Reveal(*element);
    return list->object().Get<Rect>()->ContainsScreenPoint(element->ScreenCenter()) ? target : nullptr;
}

}  // namespace

void HintSequence::Created() {
    Bus::StartIDListening(EventName::NextHintStep, this, &HintSequence::NextHintStep);
    Bus::StartIDListening(EventName::StartTutorial, this, &HintSequence::OnLesson);
}

/// It has the player's hand now.
void HintSequence::OnLesson(int) {
    if (IsTaught()) FinishSequence();
}

void HintSequence::InitSequence(HintRows rows) {
    FinishSequence();
    m_rows = std::move(rows);
    if (IsRunning()) Begin(0);
}

void HintSequence::FinishSequence() {
    if (!IsRunning()) return;
    Leave();
    m_rows.clear();
    UIInputControllerBehaviour::AllowAll();
}

void HintSequence::Leave() {
    StopAll();
    ShowArrow(nullptr);
    m_target = m_shown = nullptr;
    m_lostFor = 0;
    if (const auto leave = std::exchange(m_rows[std::size_t(SequenceIndex)].leave, nullptr)) leave();
}

void HintSequence::Begin(int index) {
    for (SequenceIndex = index; SequenceIndex < int(m_rows.size()); ++SequenceIndex) {
        const HintRow row = m_rows[std::size_t(SequenceIndex)];
        struct Acting {
            bool& is;
            ~Acting() { is = false; }
        };
        if (row.act) {
            const Acting acting{m_isActing = true};
            row.act();
        }
        if (row.then) {
            auto rows = row.then();
            m_rows.insert(m_rows.begin() + SequenceIndex + 1, std::make_move_iterator(rows.begin()),
                          std::make_move_iterator(rows.end()));
        }
        if (!row.talk.LocaKey.empty()) Start(Talk(row.talk));
        if (!row.talk.LocaKey.empty() || !row.next.empty()) return;
    }
    SequenceIndex = int(m_rows.size()) - 1;
    FinishSequence();
}

void HintSequence::NextHintStep(int id) {
    if (!IsRunning() || m_isActing) return;
    const auto& row = m_rows[std::size_t(SequenceIndex)];
    const auto names = [id](const auto& ids) { return std::ranges::count(ids, id, &HintId::value) > 0; };
    const bool isTalking = !row.talk.LocaKey.empty();
    const bool leadsOn = names(row.next) || (isTalking && id == int(HintStep::TRIGGERTUTORIALENDINGDUDE));
    if (!leadsOn && (names(row.also) || (isTalking && id == int(HintStep::CLOSEPANEL)))) return;
    if (!leadsOn) return FinishSequence();
    Leave();
    Begin(SequenceIndex + 1);
}

/// Who closes a dialogue before its end wants no hint.
Routine HintSequence::Talk(Dialog dialog) {
    constexpr float fixedDelay = 0.5f;
    co_await Seconds(fixedDelay);
    while (PanelNavigator::Instance->IsOnTransmissionCooldown() || Spectacle::IsOn()) co_await NextFrame();
    Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(std::move(dialog))});
    const auto& panels = UI_Director::Get();
    while (panels.IsShown(panels.DialogUIPanel)) co_await NextFrame();
    FinishSequence();
}

void HintSequence::Frame() {
    constexpr float Patience = 2;
    if (!IsRunning()) return;
    const auto& row = m_rows[std::size_t(SequenceIndex)];
    if (row.during && !row.during()) return FinishSequence();
    const auto& press = row.press;
    if (!press) return;
    const auto found = press.Find();
    m_lostFor = found ? 0 : m_lostFor + clock::UnscaledDelta();
    if (m_lostFor > Patience) return FinishSequence();
    PointAt(found);
}

void HintSequence::PointAt(const Ref<Object>& target) {
    const bool isNew = std::exchange(m_target, target) != target;
    const auto seen = InSight(target, isNew);
    if (std::exchange(m_shown, seen) != seen) ShowArrow(seen);
}

}  // namespace tundrel

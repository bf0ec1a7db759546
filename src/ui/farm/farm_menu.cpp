#include "ui/farm/farm_menu.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/scene/type.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/button.h"
#include "framework/panel_motion.h"
#include "online/farm_name.h"
#include "ui/farm/purse_bar.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<FarmMenu>().Call<&FarmMenu::Open>("OpenMenu").Call<&FarmMenu::Close>("CloseMenu");

void FarmMenu::Created() {
    for (const auto& way : m_ways) way->Get<Button>()->OnClick.Add([this] { Close(); });
    Bus::StartIDListening(EventName::StartTutorial, this, &FarmMenu::MakeWay);
}

/// From halfway between the one and the other.
static void TurnInto(Object& icon, float delay = 0) {
    constexpr float Halfway = 45, Seconds = 0.2f;
    Tween::KillAll(icon);
    icon.SetRotationZ(Halfway);
    Tween::Turn(icon, 0, Seconds).Ease(Ease::OutBack).Delay(delay).RealTime();
}

void FarmMenu::Hidden() { m_open->SetActive(false); }

void FarmMenu::Open() {
    constexpr int Columns = 2;
    constexpr float Top = 128, Row = 108, Column = 126;
    constexpr Vec2 First{74, -142};
    m_motion.Complete();
    m_open->SetActive(true);
    TurnInto(*m_cross);
    m_farmName->SetText(FarmNameOnSigns());
    int shown = 0;
    for (const auto& way : m_ways) {
        if (!way->IsActiveSelf()) continue;
        way->Parent()->Get<Rect>()->SetPosition(First +
                                                Vec2(Column * float(shown % Columns), -Row * float(shown / Columns)));
        ++shown;
    }
    m_pennant->SetHeight(Top + Row * float((shown + Columns - 1) / Columns));
    m_pennant->SetPosition({0, m_pennant->Height()});
    m_motion = Tween::Move(*m_pennant, Vec2(0), 0.28f).Ease(Ease::OutBack).Delay(PurseBar::MakesWay).RealTime();
}

void FarmMenu::Close() {
    m_motion.Complete();
    if (m_open->IsActive()) {
        constexpr float PaperLeaves = 0.12f;
        panel_motion::LeaveOver(*m_pennant, {0, 1});
        if (const auto stays = ui::TakeAfterimage(*m_close->Get<Rect>())) stays->object().Destroy(PaperLeaves);
        TurnInto(*m_threeLines, PaperLeaves);
    }
    m_open->SetActive(false);
}

/// No tap would reach the farm beside it, nor its cross.
void FarmMenu::MakeWay(int) {
    if (IsTaught()) Close();
}

void FarmMenu::Reveal(const Object& element) {
    if (element.IsInside(*m_open) && !m_open->IsActive()) Open();
}

void FarmMenu::LateFrame() {
    m_lines->SetActive(std::ranges::any_of(m_ways, [](const auto& way) { return way->IsActiveSelf(); }));
    const bool waits = std::ranges::any_of(m_badges, [](const auto& badge) { return badge->IsActiveSelf(); });
    m_sum->SetActive(waits && !m_first->IsActive());
}

}  // namespace tundrel

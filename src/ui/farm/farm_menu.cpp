#include "ui/farm/farm_menu.h"

#include <algorithm>

#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace tundrel {

using namespace engine;

static const auto known =
    KnownType<FarmMenu>("FarmMenu").Call<&FarmMenu::Open>("OpenMenu").Call<&FarmMenu::Close>("CloseMenu");

void FarmMenu::Created() {
    for (const auto& way : m_ways) way->Get<Button>()->OnClick.Add([this] { Close(); });
}

void FarmMenu::Hidden() { m_open->SetActive(false); }

void FarmMenu::Open() {
    m_motion.Complete();
    m_open->SetActive(true);
    constexpr float Top = 128, Way = 108;
    const auto last =
        std::ranges::find_if(m_ways.rbegin(), m_ways.rend(), [](auto& way) { return way->IsActiveSelf(); });
    m_pennant->SetHeight(Top + Way * float(m_ways.rend() - last));
    m_pennant->SetPosition({0, m_pennant->Height()});
    m_motion = Tween::Move(*m_pennant, Vec2(0), 0.28f).Ease(Ease::OutBack).RealTime();
}

void FarmMenu::Close() {
    m_motion.Complete();
    m_open->SetActive(false);
}

void FarmMenu::Reveal(const Object& element) {
    if (element.IsInside(*m_open) && !m_open->IsActive()) Open();
}

void FarmMenu::LateFrame() {
    m_lines->SetActive(std::ranges::any_of(m_ways, [](const auto& way) { return way->IsActiveSelf(); }));
    int waiting = 0;
    for (const auto& badge : m_badges)
        if (badge->IsActiveSelf()) waiting += ToNumber<int>(badge->GetInChildren<Text>(true)->GetText()).value_or(99);
    m_sum->SetActive(waiting > 0);
    if (waiting > 0) m_sum->GetInChildren<Text>(true)->SetText(std::to_string(std::min(waiting, 99)));
}

}  // namespace tundrel

#include "quests/ui_quest_item_button.h"

#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_QuestItemButton> known;

namespace {

constexpr float Height = 94;
constexpr Color Cream = Color::Hex(0xFAE4C3), Butter = Color::Hex(0xF8D077);

}  // namespace

void UI_QuestItemButton::Show(const QuestView& quest, bool isChosen) {
    constexpr float Icon = 98, Edge = 20, Present = 124;
    const bool hasPresent = quest.done.IsCompleted() && !isChosen;
    m_words->SetText(quest.name);
    m_icon->SetSprite(quest.icon);
    m_ring->SetActive(isChosen);
    m_paper->SetColor(isChosen ? Butter : Cream);
    m_bar->initBar(quest.done.currentValue, quest.done.TargetValue, false);
    m_bar->SetFillAmountAbsolut(quest.done.currentValue, true);
    ClaimRewardButton->object().SetActive(hasPresent);
    const float right = hasPresent ? Present : Edge;
    const auto put = [&](Rect& rect, float height, float above) {
        rect.SetAnchors({0, 0.5f}, {1, 0.5f});
        rect.SetPivot(Vec2(0.5f));
        rect.SetSize({object().Get<Rect>()->Width() - Icon - right, height});
        rect.SetPosition({(Icon - right) / 2, above});
    };
    put(*m_title, 42, 19);
    put(*m_track, 30, -21);
}

void UI_QuestItemButton::Fold(std::function<void()> whenGone) {
    constexpr float Seconds = 0.2f;
    m_claimAnimationSequence.Kill();
    const auto rect = object().Get<Rect>();
    m_claimAnimationSequence = Tween::Sequence()
                                   .Append(Tween::ScaleY(object(), 0, Seconds).Ease(Ease::InCubic))
                                   .Join(Tween::Resize(*rect, {rect->Width(), 0}, Seconds).Ease(Ease::InCubic))
                                   .RealTime()
                                   .OnEnd(std::move(whenGone));
}

void UI_QuestItemButton::Hidden() {
    m_claimAnimationSequence.Kill();
    m_claimAnimationSequence = {};
    object().SetScale(Vec3(1));
    object().Get<Rect>()->SetHeight(Height);
}

}  // namespace tundrel

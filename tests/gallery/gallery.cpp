#include "gallery.h"

#include "engine/audio/channel.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "stage.h"

using namespace engine;

static const KnownType<Gallery> known;

void Gallery::Created() {
    for (int i = 0; i < m_tabs->ChildCount(); ++i)
        m_tabs->Child(i).Get<Toggle>()->OnChange.Add(*this, [this, i](bool on) { m_pages->Child(i).SetActive(on); });
    object().Find("Peeper")->Get<GalleryStage>()->Add(Looks[1], 0);
    m_shade->object().Add<PointerEvents>().On(PointerEvent::Kind::Click,
                                              [this](const PointerEvent&) { m_shade->object().SetActive(false); });
    object().Get<AudioChannel>()->Play(FindSound("farm_music"));
}

bool Gallery::Pay(int coins) {
    if (coins > m_coins) return false;
    Earn(-coins);
    return true;
}

void Gallery::Earn(int coins) {
    m_coins += coins;
    m_counting.Kill();
    m_counting = Tween::Of(*this, &Gallery::m_shownCoins, &Gallery::ShowCoins, m_coins, 0.6f);
}

void Gallery::ShowCoins(int coins) {
    m_shownCoins = coins;
    std::string text = std::to_string(coins);
    for (int gap = int(text.size()) - 3; gap > 0; gap -= 3) text.insert(std::size_t(gap), " ");
    m_purse->SetText(text);
}

void Gallery::WobbleWhenTapped(Object& frame) {
    const Ref<Object> item = frame.Find("Item");
    frame.Add<PointerEvents>().On(PointerEvent::Kind::Click, [item, wobble = Tween()](const PointerEvent&) mutable {
        wobble.Complete();
        wobble = Tween::ShakeRotation(*item, {0, 0, 50}, 0.7f);
    });
}

/// The paper counts in screen widths.
void Gallery::ShowPurse() {
    const float width = ui::ScreenSize().x;
    const Vec2 at = m_purse->GetRect().ParentRect()->ScreenCenter() / width;
    const float hole = 80 * object().Get<Canvas>()->Scale() / width;
    const auto paper = Material::Make("Cutout");
    paper->Set("_PosSize", Vec4(at, 0, 0));
    paper->Set("_Radius", 1.0f);
    m_shade->SetMaterial(paper);
    m_shade->object().SetActive(true);
    Tween::Of(
        *m_shade, [paper](const Image&) { return paper->Float("_Radius"); },
        [paper](Image&, float radius) { paper->Set("_Radius", radius); }, hole, 0.7f);
}

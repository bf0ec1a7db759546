#include "world/map/place_on_map.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "farm/characters/alpaca_model_set.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

using namespace engine;

static const KnownType<PlaceOnMap> known;
static const KnownType<WorldMapPicture> knownMap;

namespace {

/// What lies on top of what, among all lands and places.
enum Sheet : int { Pictures = 0, Clouds = 10'000, Signs = 20'000 };
constexpr int Room = 10;    // for the parts of one land
constexpr int Between = 3;  // under clouds its picture looks out between the last sheet and the others

constexpr int GuestStep = 1;  // on the land, but behind what is drawn for its front

void SetOrders(Object& top, int first, int step = 1) {
    for (const auto& part : top.GetAllInChildren<SpriteRenderer>(true)) {
        part->Order = first;
        first += step;
    }
}

}  // namespace

void PlaceOnMap::Created() {
    const int order = m_nearness * Room;
    SetOrders(*m_stand, Pictures + order, 2);
    SetOrders(*m_arrow, Signs + order + 1);
    m_board->GetRect().GetCanvas()->SetOrder(Signs + order);
    if (!m_clouds) return;
    SetOrders(m_clouds->object(), Clouds + order + Between);
    m_clouds->object().Find("Back")->Get<SpriteRenderer>()->Order = Clouds + order;
}

void PlaceOnMap::Show(MapButtonState state) {
    struct Paper {
        const char* sprite;
        std::uint32_t ink;
        float fontSize;
    };
    const bool isOpen = state == MapButtonState::Current || state == MapButtonState::Completed;
    const bool isNext = state == MapButtonState::Current && m_isLand;
    const Paper paper = isNext   ? Paper{"kit-main", 0xFFF9EE, 26}
                        : isOpen ? Paper{"kit-second", 0x0E5660, m_isLand ? 24.f : 21.f}
                                 : Paper{"kit-disabled", 0x8F573B, m_isLand ? 24.f : 21.f};
    m_board->SetSprite(paper.sprite);
    m_name->SetColor(Color::Hex(paper.ink));
    m_name->SetFontSize(paper.fontSize);
    m_done->SetActive(m_isLand && state == MapButtonState::Completed);
    m_lock->SetActive(state == MapButtonState::Locked);
    if (m_light) m_light->object().SetActive(isNext);
    if (const auto animator = object().Get<Animator>()) animator->SetBool("IsNext", isNext);
}

void PlaceOnMap::Cover(bool on) {
    constexpr float Hidden = 0.62f;
    if (!m_clouds) return;
    m_clouds->object().SetActive(on);
    const int order = m_nearness * Room;
    const Sheet sheet = m_isLand ? Pictures : Clouds;  // a small place stands before the clouds of the lands around it
    on ? SetOrders(*m_stand, Clouds + order + 1) : SetOrders(*m_stand, sheet + order, 2);
    for (const auto& part : m_stand->GetAllInChildren<SpriteRenderer>(true)) part->Tint.a = on ? Hidden : 1;
}

void PlaceOnMap::Dissolve() {
    Cover(false);
    if (!m_clouds) return;
    m_clouds->object().SetActive(true);
    m_clouds->SetTrigger("Dissolve");
}

void PlaceOnMap::PointAt(bool on) { m_arrow->SetActive(on); }

void PlaceOnMap::SetCount(int count) {
    m_replays->SetActive(count > 0);
    m_replays->GetInChildren<Text>(true)->SetText(std::to_string(count));
}

void PlaceOnMap::SetOffer(bool isNew, bool hasHero) {
    m_newOffer->SetActive(isNew);
    m_heroOffer->SetActive(hasHero && !isNew);
}

void PlaceOnMap::StandUp(float delay) {
    for (Object* part : {m_stand.Get(), &m_board->object()}) {
        part->SetScale({1, 0, 1});
        Tween::Scale(*part, 1, 0.25f).Delay(delay).Ease(Ease::OutBack);
    }
}

void PlaceOnMap::Refuse() {
    if (m_clouds && m_clouds->object().IsActive()) Tween::Shake(m_clouds->object(), {0.06f, 0, 0}, 0.3f);
}

void PlaceOnMap::SeeFrom(float x) {
    constexpr float Ahead = 0.06f;
    if (m_sky) m_sky->SetPosition({Ahead * (object().WorldPosition().x - x), 0, 0});
}

void PlaceOnMap::Welcome(const Shared<Alpaca>& guest) {
    const auto view = guest->GetCustomView();
    if (!m_guest || m_guest->ChildCount() > 0 || !view) return;
    Object& figure = Template("figures/alpaca").Copy(m_guest.Get());
    figure.Find("GroundShadow")->SetActive(false);
    const auto model = figure.Get<AlpacaModelSet>();
    model->SetStatsToMaterial(view->GetFullLook(), guest, false);
    model->Figure->Order = m_nearness * Room + Pictures + GuestStep;
}

void WorldMapPicture::ShowThread(int lands) {
    for (int i = 0; i < int(m_threads.size()); ++i) m_threads[std::size_t(i)]->SetActive(i < lands);
}

void WorldMapPicture::StandUp(const Camera& eye) {
    constexpr float Beside = 2, Between = 0.02f;
    m_eye = &eye;
    std::vector<Ref<PlaceOnMap>> all = Lands;
    all.insert(all.end(), Places.begin(), Places.end());
    const auto place = [](const Ref<PlaceOnMap>& one) { return one->object().WorldPosition().x; };
    const float middle = eye.object().WorldPosition().x, reach = eye.Size * eye.Aspect() + Beside;
    std::erase_if(all, [&](const auto& one) { return std::abs(place(one) - middle) > reach; });
    std::ranges::sort(all, {}, place);
    float delay = 0;
    for (const auto& one : all) one->StandUp(delay += Between);
}

void WorldMapPicture::LateFrame() {
    if (!m_eye) return;
    for (const auto* some : {&Lands, &Places})
        for (const auto& one : *some) one->SeeFrom(m_eye->object().WorldPosition().x);
}

}  // namespace tundrel

#include "ui/trading/match/customer_attraction_bar_behavior.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "trading/trading.h"

namespace tundrel {

using namespace engine;

static const KnownType<CustomerAttractionBarBehavior> knownBar;
static const KnownType<AttractionBars> knownBars;

void CustomerAttractionBarBehavior::initBarSetup(std::shared_ptr<CustomerBehaviour> customer, bool isEndless) {
    m_currentCustomer = std::move(customer);
    m_isEndless = isEndless;
    Cancel("hide");
    m_EnemyHealthImg->object().SetActive(!isEndless);
    m_EmojiImg->SetSprite("mood-thinking");
    for (const auto& side : {m_playerHealthImg, m_EnemyHealthImg}) side->SetFillAmount(0);
    Follow();
    object().SetActive(true);
}

void CustomerAttractionBarBehavior::Follow() {
    constexpr float Full = 0.01f, OnHill = 0.36f, Hill = 4;  // a hundred drawn units are one of the world
    constexpr int BehindGuest = -300;
    const Vec3 at = MatchPlaces::Market().OnHisWay(m_currentCustomer->Position()).position;
    object().Get<Canvas>()->SetOrder(BehindGuest);
    object().SetPosition({at.x, at.y, 0});
    object().SetScale(Vec3(Full * glm::mix(1.0f, OnHill, std::clamp(at.z / Hill, 0.0f, 1.0f))));
}

void CustomerAttractionBarBehavior::LateFrame() {
    if (!m_currentCustomer) return;
    Follow();
    const float top = m_isEndless ? ENDLESS_HEALTH_MAX : DEFAULT_HEALTH_MAX;
    const auto climb = [&](Image& way, int health) {
        const float share = 1 - float(health) / float(std::max(1, m_currentCustomer->MaxHealth()));
        const float target = std::clamp(share, 0.0f, 1.0f) * top;
        way.SetFillAmount(std::min(target, way.FillAmount() + clock::Delta() * BAR_FILL_SPEED));
    };
    climb(*m_playerHealthImg, m_currentCustomer->PlayerHealth());
    climb(*m_EnemyHealthImg, m_currentCustomer->EnemyHealth());
}

void CustomerAttractionBarBehavior::decideForSide(CustomerBehaviour::DecidedSide side) {
    constexpr float Half = 0.25f, Swollen = 1.4f, Stays = 0.9f, Folds = 0.15f;  // the next one is on his way
    m_currentCustomer = nullptr;
    m_EmojiImg->SetSprite("mood-decided");
    const auto& winner = side == CustomerBehaviour::DecidedSide::Enemy ? m_EnemyHealthImg : m_playerHealthImg;
    const auto& loser = winner == m_playerHealthImg ? m_EnemyHealthImg : m_playerHealthImg;
    winner->SetFillAmount(1);  // all of it is his now
    loser->SetFillAmount(0);
    Object& heart = m_EmojiImg->object();
    Tween::Sequence().Append(Tween::Scale(heart, Swollen, Half)).Append(Tween::Scale(heart, 1, Half));
    if (Trading::Instance->IsDecided()) return;  // he stays where he is
    After(Stays, [this] { Tween::ScaleY(object(), 0, Folds).OnEnd([this] { object().SetActive(false); }); }, "hide");
}

void AttractionBars::Frame() {
    const auto match = Trading::Instance;
    if (!match) return;
    const auto& guests = match->attractionCustomers;
    const auto guest = guests.empty() ? nullptr : guests.front();
    if (guest == m_guest) return;
    if (m_guest) m_bars[1 - m_turn]->decideForSide(m_guest->decidedSide);
    m_guest = guest;
    if (!guest) return;
    m_bars[m_turn]->initBarSetup(guest, match->IsEndless());
    m_turn = 1 - m_turn;
}

}  // namespace tundrel

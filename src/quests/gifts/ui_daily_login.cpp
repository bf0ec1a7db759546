#include "quests/gifts/ui_daily_login.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_example.h"
#include "framework/spectacle.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "quests/gifts/daily_login_manager.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/farm/fly_home.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const KnownType<DailyRewardButton> day("DailyRewardButton");
const auto known = KnownType<UI_DailyLogin>("UI_DailyLogin").Call<&UI_DailyLogin::ClaimToday>("ClaimToday");

/// The week as it is after so many presents.
void ShowExample(const char* save) {
    const BiomLevel story{1, 0};
    ProgressManager::Instance->ResetProgress(&story, true);
    FileBasedPrefs::SetString(DailyLoginManager::DAILYSAVE_KEY, save, true);
    SaveOwners::Call(DailyLoginManager::DAILYSAVE_KEY, false);
    auto& ui = UI_Director::Get();
    ui.Open(ui.DailyLoginPanel);
}
const PanelExample examples[] = {{"DailyLogin", [] { ShowExample(R"({"CDC": 1})"); }},
                                 {"DailyLogin-Alpaca", [] { ShowExample(R"({"CDC": 13, "RTID": 1})"); }}};

void Float(const char* phrase) { TellPlayer(LocaHelper::GetPhrase(phrase)); }

}  // namespace

// --- A day

void DailyRewardButton::SetState(DailyReward reward, int day, bool isTaken) {
    const auto gift = GiftOf(reward);
    TitleText->SetText(LocaHelper::GetSingleWord("Day") + " " + std::to_string(day));
    MainImage->SetSprite(ItemFactory::GetItemSprite(gift.type));
    MainImage->SetAlpha(isTaken ? 0.4f : 1);
    const bool isCounted = gift.amount > 1 && !isTaken;
    CountText->SetText(isCounted ? ShortAmount(gift.amount) : "");
    if (NameText) NameText->SetText(LocaHelper::GetItemName(gift.type));
    Checkmark->SetActive(isTaken);
    m_alpaca->object().SetActive(reward == DailyReward::RareAlpaca);
    if (reward == DailyReward::RareAlpaca) SetAlpaca();
}

/// It looks out of its disc already.
void DailyRewardButton::SetAlpaca() {
    const Customview look{Inventory::Instance().AddLookStat(DailyLoginManager::Instance->GetAlpacaLookStats())};
    MainImage->SetSprite("");
    m_alpaca->SetAlpaca(std::make_shared<Alpaca>(0, std::string(Alpaca::ADAULT_KEY), look, InventoryOwner::Me));
}

void DailyRewardButton::Drop(float delay) {
    constexpr float Above = 90, Falls = 0.3f;
    const auto paper = m_paper->Get<Rect>();
    const Vec2 home = paper->Position();
    paper->SetPosition(home + Vec2(0, Above));
    Tween::Move(*paper, home, Falls).Delay(delay).Ease(Ease::OutBack).RealTime();
}

void DailyRewardButton::TickOff() {
    MainImage->object().SetActive(false);
    CountText->SetText("");
    m_collect->object().SetActive(false);
    Checkmark->SetActive(true);
    Checkmark->SetScale(Vec3(0.3f));
    Tween::Scale(*Checkmark, 1, 0.2f).Ease(Ease::OutBack).RealTime();
}

void DailyRewardButton::Promise() {
    Tween::ShakeRotation(*m_paper, {0, 0, 5}, 0.5f, {.perSecond = 5, .randomness = 0}).RealTime();
}

// --- The week

void UI_DailyLogin::Shown() {
    constexpr float Apart = 0.06f;
    auto& manager = *DailyLoginManager::Instance;
    const int today = manager.CurrentClaimableReward();
    m_isTaken = false;
    for (const auto& button : std::exchange(rewardButtons, {})) button->object().DestroyNow();
    for (int i = 0; i < DailyLoginManager::MaxDaysWeek; ++i) {
        Object& day = (i == today ? m_today : m_day)->Copy(m_week.Get());
        day.SetActive(true);
        auto& button = *day.Get<DailyRewardButton>();
        button.SetState(manager.RewardOf(i), manager.CurrentPlayedWeek() + i + 1, i < today);
        button.Drop(Apart * float(i));
        day.Get<Button>()->OnClick.Add([this, i] { ClaimReward(i); });
        rewardButtons.emplace_back(&button);
    }
    ShowHud(false);
}

void UI_DailyLogin::ClaimToday() { ClaimReward(DailyLoginManager::Instance->CurrentClaimableReward()); }

void UI_DailyLogin::ClaimReward(int clickedButton) {
    auto& manager = *DailyLoginManager::Instance;
    const int today = manager.CurrentClaimableReward();
    if (m_isTaken) return;
    if (clickedButton != today) return Float(clickedButton > today ? "NotAvailableYet" : "AlreadyClaimed");
    const auto gift = GiftOf(manager.RewardOf(today));
    AskIfTooMuch({{gift.type, gift.amount}}, [this, today, type = gift.type] { Take(today, type); });
}

void UI_DailyLogin::Take(int today, const std::string& itemType) {
    auto& manager = *DailyLoginManager::Instance;
    if (!manager.ClaimReward()) return ScreenCancel();
    PlaySound(SoundType::Quest_CompleteFanfare);
    if (manager.DisableContentAfterLogin) return;  // it has led the player to it
    m_isTaken = true;
    Start(HandOver(rewardButtons.at(std::size_t(today)), itemType));
}

/// Whoever sits on the roof is glad with the player, and the present hops out of its disc. It shows itself while the
/// week falls away, until the farm lies still and it can fly home.
Routine UI_DailyLogin::HandOver(Ref<DailyRewardButton> day, std::string itemType) {
    constexpr float Joy = 34, InTheAir = 0.2f, Ticks = 0.45f, FarmIsBack = 0.45f, Flies = 0.5f;
    Spectacle::Begin(InTheAir + Ticks + FarmIsBack + Flies);
    feel::Hop(m_onlooker->object(), Joy).RealTime();
    m_onlooker->Cheer();
    feel::Hop(day->Picture().object(), Joy).RealTime();
    co_await RealSeconds(InTheAir);
    FlyHome(day->Picture(), itemType, object().WorldPosition(), Ticks + FarmIsBack);
    day->TickOff();
    const auto next = std::ranges::find(rewardButtons, day) + 1;
    if (next != rewardButtons.end()) (*next)->Promise();
    co_await RealSeconds(Ticks);
    ScreenCancel();
}

}  // namespace tundrel

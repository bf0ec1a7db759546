#include "ui/trading/result/ui_trading_result_panel.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "data/goods.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "economy/berries.h"
#include "economy/overflow.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/kinds/alpaca.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/audio_manager.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/outcome/loss_reason.h"
#include "trading/trading.h"
#include "ui/trading/team_portrait.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_TradingResultPanel>()
                       .Call<&UI_TradingResultPanel::OnExitButtonClick>()
                       .Call<&UI_TradingResultPanel::ClaimLockedRewardByAds>();

const PanelEvent<UI_DirectorTrading> opens(EventName::OpenTradingResultUI, &ShowResult<UI_DirectorTrading>);

constexpr float UnlocksAfter = 1, ExtrasAfter = 2.75f, ConfirmAfter = 2, MusicFades = 1.5f;

MatchOutcome& Outcome() { return *Trading::Instance->Outcome; }

}  // namespace

void UI_TradingResultPanel::initResultUI() {
    const auto match = Trading::Instance;
    if (!match || !match->Outcome || std::exchange(m_isFilled, true)) return;
    lockInput = true;
    clock::SetScale(1);
    m_confirmButton->SetActive(false);
    AdUnlockRewardButton->SetActive(false);
    for (const auto& part : m_standardPanel) part->SetActive(false);
    for (const auto& part : m_endlessPanel) part->SetActive(match->IsEndless());
    if (match->IsEndless())
        ShowBusRush();
    else
        ChangeScene();
    After(UnlocksAfter, [this] {
        lockInput = false;
        if (m_isLedHome) OnExitButtonClick();
    });
}

/// The curtain shuts over the market. When it opens, all is light.
void UI_TradingResultPanel::ChangeScene() {
    m_curtain->object().SetActive(true);
    m_curtain->Close();
    Tween::Sequence()
        .Interval(Curtain::CloseSeconds)
        .Append(Tween::Call([this] {
            for (const auto& part : m_standardPanel) part->SetActive(true);
            ShowMission();
            m_curtain->Open(0.01f);
        }))
        .Interval(Curtain::OpenSeconds)
        .RealTime()
        .With(*this)
        .OnEnd([this] { m_curtain->object().SetActive(false); });
}

void UI_TradingResultPanel::ShowMission() {
    constexpr float CurtainIsOff = 0.4f;
    const auto& outcome = Outcome();
    m_rewards->SetActive(outcome.bringsReward);
    if (outcome.bringsReward) {
        reward_pickMaterial->Show(outcome.reward.lines, true);
        After(ExtrasAfter, [this] {
            reward_pickMaterial->CountExtras();
            Overflow::Tell();
        });
    }
    PlaySound(outcome.isWon ? SoundType::Trading_Success : SoundType::Trading_Fail);
    for (const auto& part : outcome.isWon ? WinFx : m_failure) part->SetActive(true);
    FillTheStage();
    After(CurtainIsOff, [this] { ShowTitle(Outcome().isWon); });
    ShowFacts();
    UpdateButtons();
    if (!outcome.isWon) SayWhy();
    m_confirmButtonText->SetText(LocaHelper::GetSingleWord(outcome.isWon ? "Claim" : "OK"));
    After(UnlocksAfter / 2, [] {
        if (Trading::Instance->Type() == TradingType::Mission) FirebaseManager::Instance->SubmitDataToFirebase(false);
    });
    After(ConfirmAfter, [this] { setConfirmButtonActive(); });
    cleanUpTradingScene();
}

// --- After the bus rush

void UI_TradingResultPanel::ShowBusRush() {
    constexpr float RushConfirmAfter = 3;
    const auto& match = *Trading::Instance;
    const std::string buses = std::to_string(Outcome().buses);
    busNumberText->SetText(buses);
    busNumberTextOnBus->SetText("#" + buses);
    m_BonusText->SetText(LocaHelper::GetSingleWord("Bonus") + " +" +
                         BaseRessourcesManager::RessourceFormating(match.startingWaveBonus));
    m_ScoreText->SetText(BaseRessourcesManager::RessourceFormating(Outcome().points));
    m_confirmButtonText->SetText(LocaHelper::GetSingleWord("Claim"));
    m_heroes = GetBoothTable(match.tradingSequence->PlayerTraidingSet, InventoryOwner::TradingResultPlayer);
    ShowHeroes();
    PlaySound(SoundType::Trading_Success);
    Start(DriveBus());
    Start(CountScore());
    After(RushConfirmAfter, [this] { setConfirmButtonActive(); });
    cleanUpTradingScene();
}

/// It leaves the presents behind it.
Routine UI_TradingResultPanel::DriveBus() {
    constexpr float Delay = 0.6f, Duration = 2;
    const Vec3 from = m_busStart->Position(), to = m_busTarget->Position();
    m_rewardBusImage->SetPosition(from);
    co_await RealSeconds(Delay);
    PlaySound(SoundType::BR_Bus_Driveby);
    bool isUnloaded = false;
    for (float time = 0; time < Duration; time += clock::Delta()) {
        m_rewardBusImage->SetPosition(glm::mix(from, to, time / Duration));
        if (time > Duration / 2 && !std::exchange(isUnloaded, true)) m_rushRewards->Show(Outcome().reward.lines, true);
        co_await NextFrame();
    }
    m_rewardBusImage->SetPosition(to);
    if (!isUnloaded) m_rushRewards->Show(Outcome().reward.lines, true);
    PlaySound(SoundType::BR_Bus_ResultScreen_Logo);
}

/// What the first waves were worth comes on top at last.
Routine UI_TradingResultPanel::CountScore() {
    constexpr float Delay = 2.8f, Duration = 2;
    const float points = float(Outcome().points);
    const float bonus = float(Trading::Instance->startingWaveBonus);
    co_await RealSeconds(Delay);
    for (float time = 0; time < Duration; time += clock::Delta()) {
        m_ScoreText->SetText(BaseRessourcesManager::RessourceFormating(int(points + bonus * time / Duration)));
        co_await NextFrame();
    }
    m_ScoreText->SetText(BaseRessourcesManager::RessourceFormating(int(points + bonus)));
}

// --- What is seen

/// It hangs from the cloth, one tongue a letter.
void UI_TradingResultPanel::ShowTitle(bool isWon) {
    constexpr float Widest = 76, Room = 860, Space = 0.5f, Tilts[] = {-2, 1.5f, -1, 2};
    const std::string title = LocaHelper::GetSingleWord(isWon ? "TradingWon" : "TradingLost");
    std::vector<std::string> letters;
    for (const char c : title) {
        if ((c & 0xC0) == 0x80)  // goes on with the letter before
            letters.back() += c;
        else
            letters.emplace_back(1, c);
    }
    float width = 0;
    const auto isSpace = [](const std::string& letter) { return letter == " " || letter == "\u00A0"; };
    for (const auto& letter : letters) width += isSpace(letter) ? Space : 1;
    const float step = std::min(Widest, Room / width);
    float x = -step * width / 2;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        if (!isSpace(letters[i])) {
            Object& letter = m_letter->Copy(m_letters.Get());
            letter.Get<Image>()->SetSprite(isWon ? "letter-won" : "letter-lost");
            letter.GetInChildren<Text>(true)->SetText(letters[i]);
            letter.Get<Rect>()->SetPosition({x + step / 2, 0});
            letter.SetRotationZ(Tilts[i % 4]);
            letter.SetActive(true);
            letter.SetScale({step / Widest, 0, 1});
            Tween::ScaleY(letter, step / Widest, 0.3f).Ease(Ease::OutBack).Delay(0.06f * float(i));
        }
        x += step * (isSpace(letters[i]) ? Space : 1);
    }
}

/// Where there is more room, everybody on it is larger.
void UI_TradingResultPanel::FillTheStage() {
    constexpr float Usual = 720, Largest = 1.1f;
    const float size = std::clamp(object().Get<Rect>()->Height() / Usual, 1.0f, Largest);
    for (const auto& scene : m_scenes) scene->SetScale(Vec3(size));
}

/// Guests, power, and what today's guests like: ours and theirs.
void UI_TradingResultPanel::ShowFacts() {
    const auto& match = *Trading::Instance;
    const auto& mission = *match.tradingSequence;
    const auto compare = [this](const char* fact, int ours, int theirs) {
        constexpr Color Better = Color::Hex(0x5B3129), OursWorse = Color::Hex(0xC94B3B),
                        TheirsWorse = Color::Hex(0x8F573B);
        const auto row = m_reason->Find(fact);
        const auto left = row->Find("Ours")->Get<Text>(), right = row->Find("Theirs")->Get<Text>();
        left->SetText(BaseRessourcesManager::RessourceFormating(ours));
        right->SetText(BaseRessourcesManager::RessourceFormating(theirs));
        left->SetColor(ours >= theirs ? Better : OursWorse);
        right->SetColor(theirs >= ours ? Better : TheirsWorse);
    };
    compare("Guests", match.PlayerBooth.WonCustomer, match.EnemyBooth.WonCustomer);
    compare("Power", GetSumOfPowerEstimates(mission.PlayerTraidingSet),
            GetSumOfPowerEstimates(mission.EnemyTraidingSet));
    const CustomerTrend trend = mission.customerTrend;
    const bool hasTrend = trend != CustomerTrend::NoSpecial && trend != CustomerTrend::Boss;
    m_reason->Find("Trend")->SetActive(hasTrend);
    if (!hasTrend) return;
    m_reason->Find("Trend/Icon")->Get<Image>()->SetSprite(Trend::Of(trend).icon);
    compare("Trend", GetTrendAffinity(mission.PlayerTraidingSet, trend),
            GetTrendAffinity(mission.EnemyTraidingSet, trend));
}

/// As everywhere, but no line ends within it.
static std::string InWords(int power) {
    std::string text;
    for (const char letter : BaseRessourcesManager::RessourceFormating(power))
        letter == ' ' ? text += "\u00A0" : text += letter;
    return text;
}

/// One reason, large, and its row among the facts.
void UI_TradingResultPanel::SayWhy() {
    const auto& match = *Trading::Instance;
    const auto& mission = *match.tradingSequence;
    const auto reason = LossReason::Of(mission, {.hasUsedTrick = match.HasUsedTrick,
                                                 .missing = mission.RequiredCustomer - match.PlayerBooth.WonCustomer,
                                                 .theirFans = match.EnemyBooth.Fans});
    const bool isWeaker =
        GetSumOfPowerEstimates(mission.PlayerTraidingSet) < GetSumOfPowerEstimates(mission.EnemyTraidingSet);
    const auto show = [&](const std::string& picture, const std::string& words, const char* fact) {
        const bool isSomebody = bool(Cast<Alpaca>(reason.piece));  // then one sees who
        m_why->Find("Picture")->SetActive(!isSomebody);
        m_why->Find("Face")->SetActive(isSomebody);
        if (isSomebody) ShowPortrait(*m_why->Find("Face")->Get<RawImage>(), reason.piece);
        m_why->Find("Picture")->Get<Image>()->SetSprite(picture);
        m_why->Find("Words")->Get<Text>()->SetText(words);
        m_why->Find("Better")->SetActive(fact != nullptr);
        const bool isMissing = fact && (isWeaker || fact != std::string_view("Power"));
        if (isMissing) m_reason->Find(fact)->Find("Mark")->SetActive(true);
    };
    if (IsTaught()) {  // a lesson has its own way to go on
        m_why->Find("Go")->SetActive(false);
        return show("stat-TradingPowerSummary",
                    LocaHelper::GetPhrase("LostPower", InWords(GetSumOfPowerEstimates(mission.EnemyTraidingSet))),
                    "Power");
    }
    m_why->Get<Button>()->OnClick.Add([this, reason] {
        reason.LeadThere();
        m_isLedHome = true;  // as soon as the curtain is open
        OnExitButtonClick();
    });
    switch (reason.kind) {
        case LossReason::BetterPiece:
            return show(ItemFactory::GetItemSprite(reason.piece->ItemTypeName()), texts::Get("Dialogs/BetterProduct/1"),
                        "Power");
        case LossReason::BetterAlpaca:
            return show("item-Alpaca", LocaHelper::GetPhrase("LostAlpaca"), "Power");
        case LossReason::Liking:
            return show(Trend::Of(mission.customerTrend).icon,
                        LocaHelper::GetPhrase(std::string("Lost") + Trend::Of(mission.customerTrend).name), "Trend");
        case LossReason::Behind:
            return show(reason.help == "Barbershop" ? "icon-horn" : ItemFactory::GetItemSprite(reason.help),
                        LocaHelper::GetPhrase("LostBehind", InWords(TradingBalanceManager::LeastForHelp(mission)),
                                              reason.help == "Barbershop" ? LocaHelper::GetRoomName(reason.help)
                                                                          : LocaHelper::GetItemName(reason.help)),
                        "Power");
        case LossReason::Trick:
            return show(ItemFactory::GetItemSprite(reason.trick), LocaHelper::GetPhrase("LostTrick"), nullptr);
        case LossReason::NoTrick:
            return show("item-UseablesLoadout", LocaHelper::GetPhrase("LostNoTrick"), nullptr);
        case LossReason::WeakBooth:
            return show("item-Booth", LocaHelper::GetPhrase("LostBooth"), "Power");
        case LossReason::WeakAlpacas:
            return show("item-Alpaca", LocaHelper::GetPhrase("LostAlpacas"), "Power");
        case LossReason::Berry:
            return show(ItemFactory::GetItemSprite(goods::Berry), LocaHelper::GetPhrase("LostBerry"), "Power");
        case LossReason::Box:
            return show(ItemFactory::GetItemSprite(reason.help), LocaHelper::GetPhrase("LostBox"), "Power");
        case LossReason::Power:
            return show("stat-TradingPowerSummary",
                        LocaHelper::GetPhrase("LostPower", InWords(GetSumOfPowerEstimates(mission.EnemyTraidingSet))),
                        "Power");
        case LossReason::WeakWares:
            return show(ItemFactory::GetItemSprite(reason.help),
                        LocaHelper::GetPhrase("LostWares", LocaHelper::GetItemName(reason.help)), "Power");
        case LossReason::Close:
            return show("item-FarmersCup", LocaHelper::GetPhrase("LostClose"), nullptr);
        case LossReason::Fans:
            return show(Trend::Of(reason.taste).icon, LocaHelper::GetPhrase("LostFans"), nullptr);
        case LossReason::Luck:
            return show("item-FarmersCup", LocaHelper::GetPhrase("LostAgain"), nullptr);
    }
}

/// The first alpaca stands for them all.
void UI_TradingResultPanel::ShowSide(Button& face, TeamColumn& others, BoothTable team) {
    if (!team.Alpacas.empty()) {
        const Shared<Item> first = team.Alpacas.front();
        team.Alpacas.erase(team.Alpacas.begin());
        ShowPortrait(*face.object().GetInChildren<RawImage>(true), first);
        face.OnClick.Add([first] { OpenSheetOf(first, true); });
    }
    others.Show(team, false);
}

void UI_TradingResultPanel::UpdateButtons() {
    auto& inventory = Inventory::Instance();
    for (const auto owner :
         {InventoryOwner::TradingObjects, InventoryOwner::TradingResultPlayer, InventoryOwner::TradingResultEnemy})
        for (const auto& item : inventory.GetItemsByOwner(owner)) inventory.Remove(item);
    const auto& mission = *Trading::Instance->tradingSequence;
    const auto ours = GetBoothTable(mission.PlayerTraidingSet, InventoryOwner::TradingResultPlayer);
    const auto theirs = GetBoothTable(mission.EnemyTraidingSet, InventoryOwner::TradingResultEnemy);
    ShowSide(*m_playerFace, *m_playerTeam, ours);
    ShowSide(*m_enemyFace, *m_enemyTeam, theirs);
    m_heroes = ours;
    ShowHeroes();
}

void UI_TradingResultPanel::ShowHeroes() {
    const bool isRush = Trading::Instance->IsEndless();
    ShowFigures(isRush ? m_playerFigures : Outcome().isWon ? m_winners : m_losers, m_heroes);
}

void UI_TradingResultPanel::cleanUpTradingScene() {
    Trading::Instance->allCustomer.clear();
    Trading::Instance->attractionCustomers.clear();
}

void UI_TradingResultPanel::setConfirmButtonActive() {
    m_confirmButton->SetActive(true);
    AdUnlockRewardButton->SetActive(Outcome().reward.HasFilmReward() && GoogleMobileAdsManager::Offers(Outcome().film));
}

/// The tune of the match gives way.
void UI_TradingResultPanel::Shown() {
    m_musicFade = 0;
    if (m_isFilled) ShowHeroes();  // they left the stage while a sheet was open
}

void UI_TradingResultPanel::Frame() {
    if (m_musicFade >= MusicFades) return;
    m_musicFade += clock::Delta();
    AudioManager::Instance->SetMusicVolume(1 - std::clamp(m_musicFade / MusicFades, 0.0f, 1.0f));
}

void UI_TradingResultPanel::Hidden() {
    Overflow::Tell();  // who leaves early hears it all the same
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(1);
}

// --- What is tapped

void UI_TradingResultPanel::OnExitButtonClick() {
    if (!lockInput) Bus::TriggerEvent(EventName::ExitLevel);
}

/// The film may end more than once, or after the player has gone: it pays once, and only what is still open.
void UI_TradingResultPanel::ClaimLockedRewardByAds() {
    if (lockInput) return;
    const auto give = [panel = Ref<UI_TradingResultPanel>(this)] {
        if (!panel || !Outcome().reward.HasFilmReward()) return;
        Outcome().reward.PayForFilm();
        FileBasedPrefs::ManualySave();
        panel->AdUnlockRewardButton->SetActive(false);
        Bus::TriggerEvent(EventName::UnlockByAd);
        panel->After(0.4f, [] { PlaySound(SoundType::Generic_Unlock_Slot); });
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(give, Outcome().film);
}

}  // namespace tundrel

/*
 * Turns the progress of loading into a knitted scarf. In each frame Progress picks one element, or
 * none; Frame then hides the bar or, after some patience, lets Show ease towards the new share and
 * Knit place the parts. StyleCheck fills styleList in a queued action, and until then no look
 * counts as missing. All times are unscaled, so the bar also moves while game time stands still.
 */
#include "scenes/loading_bar_behavior.h"

#include <cmath>

#include "core/loca_helper.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/rect.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<LoadingBarBehavior> known;

namespace {

constexpr float Patience = 1.2f;  // seconds before somebody begins to knit
constexpr float Below = 260;      // the bar comes up from there

}  // namespace

// A tag that isn't in the table gives an empty text, so the line under the scarf stays blank.
std::string LoadingBarBehavior::MapTagToFunny(const std::string& tag) {
    constexpr std::pair<const char*, const char*> messages[] = {{"Scene", "CleaningYourFarm"},
                                                                {"SceneObject", "WakingUpYourAlpacas"},
                                                                {"Object", "FeedingYourAlpacas"},
                                                                {"Download", "DownloadingNecessaryContent"}};
    for (const auto& [known, message] : messages)
        if (tag == known) return LocaHelper::GetLoadingMessage(message);
    return "";
}

std::optional<BarElement> LoadingBarBehavior::Mix(float scene, float sceneObjects, float objects, int download,
                                                  bool mustDownload) {
    constexpr float Third = 0.33333334f;
    const bool isDownloading = mustDownload && download < 100;
    // No bar before a scene has begun, or once the objects are done and no needed download is
    // open. With mustDownload and 40 percent the bar stays, even if all objects are there.
    if (scene < 0 || (objects >= 1 && !isDownloading)) return std::nullopt;
    // Each stage fills a third and counts once the one before has reached 1: a finished scene with
    // half of its scene objects gives (0.5 + 1) / 3 = 0.5. The download isn't part of the thirds;
    // it has the whole bar for itself, so 40 percent shows 0.4.
    if (scene < 1) return BarElement{"", "Scene", scene * Third};
    if (sceneObjects < 1) return BarElement{"", "SceneObject", (sceneObjects + 1) * Third};
    if (objects < 1) return BarElement{"", "Object", (objects + 2) * Third};
    return BarElement{"", "Download", float(download) / 100};
}

void LoadingBarBehavior::Created() {
    VersionText->SetText("v " + app::Version());
    Inventory::QueueAction(*this, [this] { StyleCheck(); });
    Hide();
}

void LoadingBarBehavior::StyleCheck() {
    const auto server = FirebaseManager::Instance;
    // Without a server the list stays empty, and Mix then waits for no download.
    if (server) styleList = server->ConvertedAssets(GameDataManager::Instance->GetRequiredAssetsByStyle(true));
}

std::optional<BarElement> LoadingBarBehavior::Progress() const {
    const auto server = FirebaseManager::Instance;
    if (GameDataManager::Instance->IsDownloadScreen) {
        const int all = server ? server->GetDownloadPercentage("", true) : 0;
        // At 0 percent there is no bar yet; at 100 it stays full until the download screen ends.
        return all == 0 ? std::nullopt : std::optional(BarElement{"", "Download", float(all) / 100});
    }
    return Mix(LoadingProgress::GetSceneLoadingBarElement().Percentage,
               LoadingProgress::GetSceneObjectBarElement().Percentage,
               LoadingProgress::GetObjectBarElement().Percentage, server ? server->GetDownloadPercentage(styleList) : 0,
               !styleList.empty());
}

void LoadingBarBehavior::Frame() {
    m_waited += clock::UnscaledDelta();
    const auto progress = Progress();
    if (!progress) return Hide();
    // Hide doesn't set m_waited back, so the patience is spent once in the life of this bar.
    if (m_waited > Patience) Show(*progress);
}

void LoadingBarBehavior::Hide() {
    BarObject->SetActive(false);
    DownloadGoOnlineMessage->SetActive(false);
    // The next scarf starts from nothing rather than where the last one ended.
    m_shown = 0;
}

void LoadingBarBehavior::Show(const BarElement& progress) {
    // This part runs when the bar appears, not in every frame; otherwise the bar would be put back
    // below again and again and never come up.
    if (!BarObject->IsActiveSelf()) {
        BarObject->SetActive(true);
        Rect& bar = *BarObject->Get<Rect>();
        bar.SetPosition({0, -Below});
        Tween::Move(bar, {0, 0}, 0.3f).Ease(Ease::OutBack).RealTime();
        const std::string id = FirebaseManager::GetFirebaseID();
        FirebaseIDText->SetText(id == "no ID" ? "" : "ID:" + id);
    }
    const bool waitsForNet = progress.Tag == "Download" && !app::IsOnline();
    DownloadGoOnlineMessage->SetActive(waitsForNet);
    TagText->SetText(MapTagToFunny(progress.Tag));
    // Goes a part of the remaining way: with a frame of 0.02 s it is a tenth, so from 0 towards
    // 0.5 the first step reaches 0.05. The limit of 1 keeps a long frame from shooting past the
    // goal.
    m_shown += (progress.Percentage - m_shown) * std::min(1.0f, clock::UnscaledDelta() * 5);
    Knit(m_shown);
    // Without a net the beat is 0: the needles stand upright and the mouth stays closed. Otherwise
    // the needles swing about twice a second, and so does the chewing.
    const float beat = waitsForNet ? 0 : float(clock::UnscaledNow());
    m_needles->SetRotationZ(8 * std::sin(beat * 12.6f));
    m_eater->Find("Chews")->SetActive(std::fmod(beat, 0.5f) > 0.25f);
}

/// The scarf grows, the thread gets shorter and its ball smaller. Who stands on the ball keeps the balance.
void LoadingBarBehavior::Knit(float share) {
    constexpr float Wide = 780, Left = -Wide / 2, End = Wide / 2, Low = 28;
    // At a share of 0.5 the edge is at 0, the thread is 390 + 30 - 0 = 420 wide and the ball has
    // the scale 0.8. At 1 the thread still has 30 and the ball 0.5, so neither vanishes.
    const float edge = Left + Wide * share, ball = 0.5f + 0.6f * (1 - share);
    FillBar->SetFillAmount(share);
    m_needles->Get<Rect>()->SetPosition({edge + 5, 0});
    Rect& thread = *m_thread->Get<Rect>();
    thread.SetPosition({edge, 0});
    thread.SetWidth(End + 30 - edge);
    m_ball->SetScale(Vec3(ball));
    m_ball->SetRotationZ(share * 900);
    // The height follows the scale, so the ball sinks as it shrinks, and the chick, at twice that
    // height, sinks with it.
    m_ball->Get<Rect>()->SetPosition({End + 26, 38 * ball - Low});
    m_chick->Get<Rect>()->SetPosition({End + 28, 76 * ball - Low});
    m_chick->SetRotationZ(9 * std::sin(share * 60));
}

}  // namespace tundrel

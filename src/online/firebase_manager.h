#pragma once

#include <string>
#include <vector>

#include "core/report.h"
#include "online/backend/bundle_downloads.h"
#include "online/backend/cloud_save.h"
#include "online/backend/farmers_league.h"
#include "online/backend/gifts.h"
#include "online/backend/neighbourhood.h"

namespace tundrel {

/// The game's one line to its far side: signs the player in, and asks what is new for him. Its bases do the rest, each
/// one duty. A game without a network goes on as it is; what failed is asked again later, more and more seldom.
class FirebaseManager : public engine::Component,
                        public CloudSave,
                        public Gifts,
                        public FarmersLeague,
                        public Neighbourhood,
                        public BundleDownloads {
public:
    static engine::Ref<FirebaseManager> Instance;

    // --- The start, and who plays
    /// Ends when the player is signed in, or when it is clear that the game begins without that.
    engine::Routine CheckUpdates();
    /// The player has proved who he is elsewhere: his farm is tied to that, or he gets back the one that already is.
    void CheckSignIn(const engine::Credential& credential);
    void LogoutFirebaseAuth();
    /// Under which the far side knows the player; "no ID" while nobody is signed in.
    static std::string GetFirebaseID();
    float LastInitTime = 0;

    /// The player leaves: the cloud gets his farm, and visitors see it as it is now. They also do after each upload.
    void ShareFarm();

    // --- Told to the player at a quiet moment: prompts.cpp
    /// For each frame. One thing at a time, and nothing but a question while the player is busy.
    void CheckOnlineState(bool isQuiet);
    enum VersionUpdateState { NonInit, NoChanges, NeededUpdate, AvailableUpdate, WaitingInput };
    VersionUpdateState m_checkedVersion = NonInit;
    bool HasParcel() const;                                         ///< a farm or a gift waits for the player
    bool IsFarmOffered() const;                                     ///< one that would take the place of this one
    void checkForVersionAndRedeem();                                ///< asks for the settings of the day and for a gift
    void SetForcedVersionUpdate() { m_forcedVersionCheck = true; }  ///< asks again at the next quiet moment
    bool triggerNextTimeStartup = false;                            ///< the player comes back after a long time
    /// Announced for the shop for diamonds, which hasn't taken them over yet.
    std::vector<FireConfigPremiumEvent> PremiumEvents;

    bool HasAskedForReview() const;
    void SaveAskingForReview();
    void AcceptTos();
    /// Each shows its panel if it has to, and ends once the player has answered.
    engine::Routine CheckSaveStateAndAcceptTos(engine::Ref<engine::Object> panel);
    engine::Routine CheckSaveStateAndAcceptUnflagDeletion(engine::Ref<engine::Object> panel);

    // --- Reports
    static void sendFirebaseAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters = {});
    static void sendEngineAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters = {});
    /// To those who want to know where players come from. A purchase also saves the farm to the cloud.
    static void sendAppsflyEvent(const std::string& name);

    // --- Bundles that are fetched when they are needed
    static bool CheckItemBundle(const std::string& itemTypeName, bool addItemTag);  ///< is it on this device?
    static bool CheckStyleBundle(const std::string& skin, const std::string& category, bool addItemTag);
    /// Ask for it, and end when it is there. With addItemTag false the name is that of the bundle itself.
    static engine::Routine CheckBundleItemWait(std::string itemTypeName, bool addItemTag);
    static engine::Routine CheckBundleStyleWait(std::string skin, std::string category, bool addItemTag);
    static void CheckOnDemandBundles(const std::vector<std::string>& assets, const std::string& tag);

private:
    void Created() override;
    void Started() override { Start(CheckUpdates()); }
    void Frame() override;
    void Resumed() override;
    engine::Component& Host() override { return *this; }
    engine::Backend& GetBackend() override;
    LeaguePlayer* GetLeaguePlayer() override;
    void StoreRecord();

    void init();
    engine::Routine StartBackend();
    void StartUpSignin();
    void InitialAnonymousLogin();
    void InitialCredentialLogin(const engine::Credential& credential);
    engine::Routine SignIn(engine::Credential credential);
    engine::Routine linkCredential(engine::Credential credential);
    void Adopt(const engine::Answer<engine::User>& answer);
    void UpdateServerTimeOffset();
    engine::Routine GetUserCountry();
    void KeepTrying();
    bool HasSharedAccount() override;
    void OnSaveOffered() override;
    void OnSaveApplied() override { SwitchToDownload(); }
    void OnUpload() override { m_isFarmToBeShown = true; }
    void ShowFarm();

    engine::Routine FetchConfiguration();
    void ReadConfiguration();
    void TellNext(bool isQuiet);
    void CheckStartupValidation();
    engine::Routine WaitForTutorial();
    engine::Routine waitForTutorialVersion(VersionUpdateState state);
    engine::Routine waitForTutorial();
    engine::Routine waitForTutorialReview();
    engine::Routine waitForConvertTicketFlag();

    bool m_isFarmToBeShown = false;  // to others, as soon as it stands
    bool m_isStarting = false, m_hasFailedToStart = false, m_isSigningIn = false;
    double m_nextTry = 0, m_pause = 0;  // until what failed is asked again
    bool m_wasOnline = true;
    bool m_forcedVersionCheck = true;
    bool ConvertTicketFlagIsWaiting = false;
    std::string m_countryAddress;  // who knows in which country this device is; nobody is asked without it
    std::string countryCode;
    bool isInEU = false;

    BOOST_DESCRIBE_CLASS(FirebaseManager, (engine::Component), (), (), (m_countryAddress))
};

}  // namespace tundrel

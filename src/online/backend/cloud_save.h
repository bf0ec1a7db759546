#pragma once

#include <functional>
#include <optional>
#include <string>

#include "online/backend/backend_session.h"

namespace tundrel {

/// The farm follows its player from phone to phone. The cloud holds one copy of the save and how far it has come. Each
/// phone remembers on which farm it last agreed with the cloud: if both have changed since then, the player decides.
/// Nothing is written before it is known what lies there, or while another phone has written something else.
class CloudSave : public virtual BackendSession {
public:
    std::optional<FireRealDataRatingSet> ratingSet;  ///< how far the farm in the cloud is; none: not known yet
    bool BestNextMomentSubmitData = false;           ///< upload as soon as the farm stands

    /// Uploads the farm if it is ahead of the cloud's; with overriteRights in any case.
    void SubmitDataToFirebase(bool overriteRights);

    /// The player's farm from the cloud: he is asked whether he wants to go on with it.
    std::optional<std::string> offeredSave;
    std::int64_t offeredXP = 0;  ///< how far it has come
    /// Until then this farm may give way to that of another phone, with all that the player was given. True after a
    /// minute in any case: nobody waits for a far side that doesn't answer.
    bool HasLookedForFarm();
    void DropOfferedSave();  ///< he has answered
    /// Goes on with a save from elsewhere; that of this phone lies in the backup until the next start. False if it
    /// can't be read: then all stays as it is.
    bool ApplySave(const std::string& text);

    bool IsFlaggedToDelete() const { return firebaseSaveFile.FTD; }
    void FlagToDelete(std::function<void(bool isMarked)> done);  ///< false: it could not be written
    /// The account stays. Who has marked it himself is asked first: see CheckSaveStateAndAcceptUnflagDeletion.
    void UnFlagToDelete();

protected:
    bool m_mayStay = true;  ///< the player has not marked it, or has come back and knows that it stays
    std::optional<FireRealDataRatingSet> m_answered;  ///< about this farm he was asked since he has signed in
    void CheckSavegameLookup();                       ///< after each sign-in: compares both farms
    void LookAgain();                                 ///< the player comes back, and may have been on another phone
    bool NeedsSavegameLookup() const;                 ///< it has failed, or another phone was faster
    void DriveUpload(float seconds);                  ///< each frame
    static bool StandsFarm();
    virtual bool HasSharedAccount() = 0;  ///< could another phone use it?
    virtual void OnSaveOffered() = 0;
    virtual void OnSaveApplied() = 0;
    virtual void OnUpload() = 0;  ///< the cloud gets the farm

private:
    engine::Routine DelayedSavegameCheck();
    engine::Routine DownloadSaveAndApply(bool asks);
    engine::Routine Upload(FireRealDataRatingSet local);

    /// The farm on which phone and cloud agree, and the one that was sent last: perhaps it has arrived.
    struct Agreement {
        std::string uid;
        FireRealDataRatingSet agreed, sent;
        BOOST_DESCRIBE_CLASS(Agreement, (), (uid, agreed, sent), (), ())
    };
    Agreement LoadAgreement() const;
    void Agree(const FireRealDataRatingSet& on);

    engine::Value m_cloud;  // the record of ratingSet
    bool m_isAsking = false;
    bool m_isBusy = false;  // reads or writes
    float m_unsure = 0;     // seconds since it was known last what lies there
    float bestTimeCounter = 0;
};

}  // namespace tundrel

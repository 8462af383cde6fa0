/*
 * Wraps the engine's asynchronous GamesServices calls for sign-in, achievements, scores and
 * snapshots. A sign-in runs through SignIn, succescallback and OnAuthenticated, which tells
 * listeners and, on success, has DataCr load its cloud copy. That load comes back through
 * loadSnapshot, which opens and reads the snapshot with LoadSnapshotBytes and hands the result to
 * DataCr's events. Answers can arrive later through callbacks, so these capture strings by value
 * and test references before using them. One instance is kept across scenes; a second one removes
 * itself.
 */
#include "game/save/cloud/MyGooglePlayServices.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "game/save/DataCr.h"

DESCRIBE(MyGooglePlayServices, SilientInFromButton, AuthAllways, SignInOnce, showAchievements, showLeaderboards)

namespace {

const std::string Service = "The games service";

std::string Name(ServiceStatus status) { return std::string(NameOf(status)); }

void Tell(const MyGooglePlayServices::Failed& listener, const std::string& error) {
    if (listener) listener(error);
    else Log::Error(error);
}

}

void MyGooglePlayServices::OnCreate() {
    // A second copy, such as one in a scene loaded again, must not replace the first. It still
    // gets OnDestroy and perhaps Start, which is why both compare instance with this.
    if (instance) {
        Destroy(Ref<Component>(this));
        return;
    }
    instance = this;
    Scenes::Keep(object);
}

void MyGooglePlayServices::OnDestroy() {
    if (instance == this) instance = nullptr;
}

void MyGooglePlayServices::Start() {
    if (instance == this) SilentInNaStart();
}

// --- Signing in ------------------------------------------------------------------------------------------------------

void MyGooglePlayServices::SilentInNaStart() {
    Log::Message("SilientIn");
    SignInUserWithPlayGamesServices();
}

void MyGooglePlayServices::SilientInFromButton() { SilentInNaStart(); }

void MyGooglePlayServices::SignInOnce() {
    Log::Message("authenticate");
    SignInUserWithPlayGamesServices();
}

void MyGooglePlayServices::AuthAllways() {
    Log::Message("AuthAllways");
    SignInUserManuallyWithPlayGamesServices();
}

void MyGooglePlayServices::SignInUserWithPlayGamesServices() { SignIn(false); }
void MyGooglePlayServices::SignInUserManuallyWithPlayGamesServices() { SignIn(true); }

void MyGooglePlayServices::SignIn(bool mayAsk) {
    // Drops a request while another is unanswered, also a manual one during a silent attempt.
    // OnAuthenticated lifts the lock on success and failure alike.
    if (authenticationInProgress) return;
    authenticationInProgress = true;
    // The Ref lets a late answer be ignored when this component has been destroyed.
    GamesServices::SignIn(mayAsk, [self = Ref<MyGooglePlayServices>(this)](ServiceStatus status) {
        if (self) self->succescallback(status);
    });
}

void MyGooglePlayServices::succescallback(ServiceStatus status) {
    bool success = status == ServiceStatus::Success;
    Log::Message(success ? "succescallback" : "succescallback " + Name(status));
    OnAuthenticated(status);
}

void MyGooglePlayServices::OnAuthenticated(ServiceStatus stat) {
    Log::Message(">>>>>>>>>>>>>ZALOGOWANY<<<<<<<<<<<<" + Name(stat));
    authenticationFinished = true;
    // Cleared before the event is raised, so that a listener can start a new attempt at once.
    authenticationInProgress = false;
    bool success = stat == ServiceStatus::Success;
    AuthenticationChanged.Raise(success);
    if (success && DataCr::instance) DataCr::instance->authenticationSucceededEvent();
}

bool MyGooglePlayServices::isSignedIn() {
    Log::Message("Sprawdzam Czy isSignedIn");
    // Asks the service each time instead of relying on the result of the last attempt, which may
    // no longer hold.
    bool answer = GamesServices::SignedIn();
    Log::Message(std::string("Sprawdzam Czy isSignedIn __ ") + (answer ? "True" : "False"));
    return answer;
}

// --- Achievements and scores -----------------------------------------------------------------------------------------

void MyGooglePlayServices::unlockAchievement(const std::string& achivmentId) {
    // The id is copied into the callback, since the caller's string may be gone by the time of the
    // answer.
    GamesServices::Unlock(achivmentId, [achivmentId](bool) { Log::Message("<<<<UnlockAchivment>>>> " + achivmentId); });
}

void MyGooglePlayServices::submitScore(const std::string& leadearborrdId, int64_t score) {
    GamesServices::SubmitScore(leadearborrdId, score, [leadearborrdId](bool) { Log::Message("<<<<<<Submit Score >>>>>> " + leadearborrdId); });
}

// --- Saved games -----------------------------------------------------------------------------------------------------

void MyGooglePlayServices::saveSnapshot(const std::string& SnapShotName, const std::string& data, const std::string& description) {
    // Saving takes two calls: open by name, then commit the data to the opened snapshot. There is
    // no sign-in test here, so the caller makes it, as SendDataToCloud does. The outcome goes only
    // to the log.
    Log::Message("SavedGameOpenedSAVING  " + SnapShotName);
    GamesServices::OpenSnapshot(SnapShotName, [data, description](ServiceStatus status, std::optional<Snapshot> snapshot) {
        Log::Message("SavedGameOpenedSAVING _tutaj" + Name(status));
        if (status != ServiceStatus::Success) return Log::Error(Service + " save open failed: " + Name(status));
        if (!snapshot) return Log::Error(Service + " save failed: snapshot metadata is null.");
        Log::Message("SavedGameOpenedSAVING Success");
        // Must be set before the commit, which is given this metadata.
        snapshot->description = description;
        GamesServices::CommitSnapshot(*snapshot, data, [](ServiceStatus committed) {
            if (committed == ServiceStatus::Success) Log::Message(">>>>>>>>>>>>GRA ZAPISANA POPRAWiNie<<<<<<<<<");
            else Log::Error(Service + " save commit failed: " + Name(committed));
        });
    });
}

void MyGooglePlayServices::loadSnapshot(const std::string& SnapShotName) {
    // By the time of the answer another slot may be played; its game must not be mixed with this one.
    auto stillPlayed = [SnapShotName] { return DataCr::instance && DataCr::instance->SnapshotName() == SnapShotName; };
    LoadSnapshotBytes(
        SnapShotName,
        [stillPlayed](const std::string& bytes) {
            if (stillPlayed()) DataCr::instance->loadSnapshotSucceededEvent(bytes);
        },
        [stillPlayed, self = Ref<MyGooglePlayServices>(this)](const std::string& error) {
            // NotifyCloudLoadFailed is a member, hence the extra test of self; the success path
            // goes straight to DataCr.
            if (self && stillPlayed()) self->NotifyCloudLoadFailed(error);
        });
}

void MyGooglePlayServices::NotifyCloudLoadFailed(const std::string& error) {
    Log::Error(error);
    if (DataCr::instance) DataCr::instance->loadSnapshotFailedEvent(error);
}

void MyGooglePlayServices::LoadSnapshotBytes(const std::string& snapshotName, std::function<void(const std::string&)> onSuccess,
                                             Failed onFailure) {
    // This failure is reported before the method returns; those below come from the service's
    // callbacks.
    if (!isSignedIn()) return Tell(onFailure, Service + " user is not signed in.");
    Log::Message("loadSnapshot " + snapshotName);
    GamesServices::OpenSnapshot(snapshotName, [onSuccess, onFailure](ServiceStatus status, std::optional<Snapshot> snapshot) {
        Log::Message("OnSavedGameOpened: " + Name(status));
        if (status != ServiceStatus::Success) return Tell(onFailure, Service + " snapshot open failed: " + Name(status));
        if (!snapshot) return Tell(onFailure, Service + " returned success with null snapshot metadata.");
        GamesServices::ReadSnapshot(*snapshot, [onSuccess, onFailure](ServiceStatus read, std::string bytes) {
            // Empty bytes still count as success; DataCr takes them to mean that the slot has no
            // copy yet.
            if (read != ServiceStatus::Success) Tell(onFailure, Service + " snapshot read failed: " + Name(read));
            else if (onSuccess) onSuccess(bytes);
        });
    });
}

// Without listeners the failures end up in the log through Tell.
void MyGooglePlayServices::deleteSnapshot(const std::string& SnapShootName) { DeleteSnapshot(SnapShootName, nullptr, nullptr); }

void MyGooglePlayServices::DeleteSnapshot(const std::string& snapshotName, Done onSuccess, Failed onFailure) {
    if (IsBlank(snapshotName)) return Tell(onFailure, Service + " snapshot name is empty.");
    if (!isSignedIn()) return Tell(onFailure, Service + " is not signed in.");
    // Deleting needs the Snapshot entry and not just a name, so the list is fetched and searched
    // first.
    GamesServices::ListSnapshots([snapshotName, onSuccess, onFailure](ServiceStatus status, std::vector<Snapshot> snapshots) {
        if (status != ServiceStatus::Success) return Tell(onFailure, Service + " snapshot list failed: " + Name(status));
        for (const Snapshot& snapshot : snapshots) {
            // The loop goes on after a match, so each entry with this name is deleted.
            if (snapshot.name == snapshotName) GamesServices::DeleteSnapshot(snapshot);
        }
        if (onSuccess) onSuccess();
    });
}

#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/services/GamesServices.h"

// The game's own layer over the games service: signs the player in, keeps copies of saved games there, reports
// achievements and scores. Failures are told to the caller, or logged where nobody asked.
class MyGooglePlayServices : public Component {
public:
    static inline Ref<MyGooglePlayServices> instance;              // survives scene changes
    static inline Event<bool> AuthenticationChanged;               // after each attempt to sign in: whether it worked

    static inline Event<> ShowsAchievements, ShowsLeaderboards;    // the stand-in has no screens of its own

    using Done = std::function<void()>;
    using Failed = std::function<void(const std::string& error)>;

    bool AuthenticationFinished() const { return authenticationFinished; }   // at least one attempt
    bool isSignedIn();

    void SilentInNaStart();
    void SignInUserWithPlayGamesServices();             // without asking
    void SignInUserManuallyWithPlayGamesServices();     // the service may show its own screen
    void SilientInFromButton();
    void SignInOnce();
    void AuthAllways();                                 // the title screen's button

    void unlockAchievement(const std::string& achivmentId);
    void submitScore(const std::string& leadearborrdId, int64_t score);
    void showAchievements() { ShowsAchievements.Raise(); }
    void showLeaderboards() { ShowsLeaderboards.Raise(); }

    // Saved games by name. Of two copies the one saved last counts. The first two report to the save store.
    void saveSnapshot(const std::string& SnapShotName, const std::string& data, const std::string& description);
    void loadSnapshot(const std::string& SnapShotName);
    void LoadSnapshotBytes(const std::string& snapshotName, std::function<void(const std::string& bytes)> onSuccess, Failed onFailure);
    void NotifyCloudLoadFailed(const std::string& error);
    void deleteSnapshot(const std::string& SnapShootName);
    void DeleteSnapshot(const std::string& snapshotName, Done onSuccess, Failed onFailure);   // an unknown one counts as deleted

    void OnCreate();
    void Start();
    void OnDestroy();

private:
    void SignIn(bool mayAsk);
    void succescallback(ServiceStatus status);
    void OnAuthenticated(ServiceStatus stat);

    bool authenticationFinished = false, authenticationInProgress = false;
};

#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"

// Asks the player's consent before any ad, and decides whether ads may be used. One flow at a time: fresh consent
// information, then a form if one is required.
class GDPR_Script : public Component {
public:
    static inline bool StartupCompleted = false;     // a start-up flow ended with ads allowed
    static inline bool PrivacyOptionsOpen = false;   // the form is on the screen

    static bool CanUseAds();               // what every ad operation asks
    static bool CanRequestAdsNow();        // the consent service's own answer
    static bool PrivacyOptionsRequired();  // the settings then show a way to change the consent
    bool IsPrivacyOptionsRequired() const { return PrivacyOptionsRequired(); }
    static void ResetSession();            // when the program starts

    Routine PrepareAds();   // the start-up flow; afterwards CanUseAds tells
    void StartConsentProcess(std::function<void(bool)> onCompleted);   // starts a flow or joins the running one
    static void ShowPrivacyOptionsAsync(std::function<void(bool completed)> answer);
    void ShowPrivacyOptionsForm() { ShowPrivacyOptionsAsync(nullptr); }
    Routine ResumeAdsAfterPrivacyOptions();
    void RunOnMainThread(std::function<void()> action);   // one a frame; from any thread

    void OnCreate();
    void Update();
    void OnDestroy();

private:
    void OnConsentInfoUpdated(const std::optional<std::string>& error);
    void OnFormDismissed(const std::optional<std::string>& error);
    Routine WaitForConsentUpdate();
    void CompleteConsentFlow(const std::string& result, bool allowCachedConsent);

    static inline Ref<GDPR_Script> _startupOwner, _activeInstance;
    static inline bool _sessionConsentFlowCompleted = false;

    std::vector<std::function<void(bool)>> _onConsentFlowCompleted;
    bool _consentFlowInProgress = false, _consentFlowCompleted = false, _allowCachedConsent = false, _waitingForUpdate = false;
    std::mutex guard;
    std::deque<std::function<void()>> _mainThreadActions;
    bool _destroyed = false;
};

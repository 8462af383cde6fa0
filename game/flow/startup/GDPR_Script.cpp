/*
 * Runs the consent flow and decides from its result whether ads may be used. PrepareAds starts a
 * flow, which refreshes the consent information, shows a form if one is required and ends in
 * CompleteConsentFlow, where the waiting callbacks get one common answer. The consent service's
 * replies to the flow are queued and run by Update, one a frame. Static fields hold what outlasts
 * a scene, such as who owns the start-up. Later changes go through the privacy options, which hold
 * ads back while open and may resume the start-up.
 */
#include "game/flow/startup/GDPR_Script.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/services/Consent.h"
#include "engine/time/Time.h"
#include "game/flow/startup/ObslugaReklam.h"

DESCRIBE(GDPR_Script, ShowPrivacyOptionsForm)

namespace {

constexpr double LongestUpdate = 30;   // s of real time

std::string Flag(bool value) { return value ? "True" : "False"; }

// Ends the start-up of its owner however the routine ends.
struct Ownership {
    Ref<GDPR_Script>& owner;
    const int id;
    // Compares ids, so that an owner that has taken over in the meantime keeps its place.
    ~Ownership() {
        if (owner.Id() == id) owner = nullptr;
    }
};

const EngineHook reset(Engine::Moment::BeforeFirstScene, GDPR_Script::ResetSession);

}

bool GDPR_Script::CanRequestAdsNow() { return Consent::CanRequestAds(); }
bool GDPR_Script::PrivacyOptionsRequired() { return Consent::PrivacyOptionsRequired(); }
// The service is asked on each call, so a consent withdrawn later counts at once, although
// StartupCompleted stays true.
bool GDPR_Script::CanUseAds() { return StartupCompleted && !PrivacyOptionsOpen && CanRequestAdsNow(); }

void GDPR_Script::ResetSession() {
    _startupOwner = _activeInstance = nullptr;
    StartupCompleted = PrivacyOptionsOpen = _sessionConsentFlowCompleted = false;
}

void GDPR_Script::OnCreate() { _activeInstance = this; }

void GDPR_Script::OnDestroy() {
    if (_activeInstance == this) _activeInstance = nullptr;
    if (_startupOwner == this) _startupOwner = nullptr;
    _onConsentFlowCompleted.clear();
    std::lock_guard lock(guard);
    // Set under the same lock that RunOnMainThread takes, so no thread can add an action after the
    // queue has been emptied.
    _destroyed = true;
    _mainThreadActions.clear();
}

void GDPR_Script::RunOnMainThread(std::function<void()> action) {
    std::lock_guard lock(guard);
    if (action && !_destroyed) _mainThreadActions.push_back(std::move(action));
}

void GDPR_Script::Update() {
    std::function<void()> action;
    {
        // The lock covers only the taking. The action runs without it, because it may call
        // RunOnMainThread itself, and the mutex can't be locked twice by one thread.
        std::lock_guard lock(guard);
        if (_mainThreadActions.empty()) return;
        action = std::move(_mainThreadActions.front());
        _mainThreadActions.pop_front();
    }
    action();
}

// --- The start-up flow -----------------------------------------------------------------------------------------------

Routine GDPR_Script::PrepareAds() {
    while (_startupOwner) co_await NextFrame();
    // Another component may have finished the start-up during the wait.
    if (StartupCompleted) co_return;
    _startupOwner = this;
    // Frees the place at each way out of the routine. If it stayed taken, every later PrepareAds
    // would wait without end.
    Ownership ownership{_startupOwner, Id()};
    // Shared with the callback, which may outlive this routine's own variables.
    auto answer = std::make_shared<std::optional<bool>>();
    StartConsentProcess([answer](bool allowed) { *answer = allowed; });
    while (!*answer) co_await NextFrame();
    // The service is asked again, since the answer was worked out at least one frame earlier.
    if (**answer && CanRequestAdsNow()) StartupCompleted = true;
}

void GDPR_Script::StartConsentProcess(std::function<void(bool)> onCompleted) {
    // An earlier flow of this session is enough: no new refresh or form, only the service's
    // present answer through the queue.
    if (_sessionConsentFlowCompleted) {
        RunOnMainThread([onCompleted] {
            if (onCompleted) onCompleted(CanRequestAdsNow());
        });
        return;
    }
    if (_consentFlowCompleted) {
        // After a time-out _allowCachedConsent is false, so the answer is no, at once and without
        // a second flow.
        if (onCompleted) onCompleted(_allowCachedConsent && CanRequestAdsNow());
        return;
    }
    if (onCompleted) _onConsentFlowCompleted.push_back(std::move(onCompleted));
    if (_consentFlowInProgress) {
        Log::Message("[GDPR] Consent flow is already running; callback queued.");
        return;
    }
    // Set before the routine starts, as that ends as soon as _waitingForUpdate is false.
    _consentFlowInProgress = _waitingForUpdate = true;
    Log::Message("[GDPR] Updating consent information.");
    StartRoutine(WaitForConsentUpdate());
    try {
        // The first check covers a component that is gone when the service replies. The queued
        // part needs none, because OnDestroy empties the queue that would run it.
        Consent::Update(false, [self = Ref<GDPR_Script>(this)](std::optional<std::string> error) {
            if (self) self->RunOnMainThread([self, error] { self->OnConsentInfoUpdated(error); });
        });
    } catch (const std::exception& error) {
        Log::Exception(error, this);
        // With true, a consent the service still holds from before may allow ads although the
        // refresh failed.
        CompleteConsentFlow("update_exception", true);
    }
}

// Only the refresh is timed; a form waits for the player.
Routine GDPR_Script::WaitForConsentUpdate() {
    // Real time, so that a paused or slowed game does not stretch the limit.
    double deadline = Time::RealNow() + LongestUpdate;
    while (_waitingForUpdate && Time::RealNow() < deadline) co_await NextFrame();
    if (!_waitingForUpdate) co_return;
    Log::Warning("[Privacy] Consent update timed out; continuing without ads.");
    CompleteConsentFlow("update_timeout", false);
}

void GDPR_Script::OnConsentInfoUpdated(const std::optional<std::string>& error) {
    // A reply after the time-out is dropped here; otherwise a form could still open after the flow
    // has ended.
    if (_consentFlowCompleted || _destroyed) return;
    // Ends the timed wait before the form opens, or a player reading for more than 30 seconds
    // would run into the time-out.
    _waitingForUpdate = false;
    if (error) {
        Log::Error("[GDPR] Consent update failed: " + *error);
        return CompleteConsentFlow("update_error", true);
    }
    Log::Message(std::string("[GDPR] Consent information updated. Status: ") + Consent::StatusName());
    try {
        Consent::ShowFormIfRequired([self = Ref<GDPR_Script>(this)](std::optional<std::string> formError) {
            if (self) self->RunOnMainThread([self, formError] { self->OnFormDismissed(formError); });
        });
    } catch (const std::exception& failure) {
        Log::Exception(failure, this);
        CompleteConsentFlow("form_exception", true);
    }
}

void GDPR_Script::OnFormDismissed(const std::optional<std::string>& error) {
    if (error) Log::Error("[GDPR] Consent form failed: " + *error);
    CompleteConsentFlow(error ? "form_error" : "completed", true);
}

void GDPR_Script::CompleteConsentFlow(const std::string& result, bool allowCachedConsent) {
    // The first end counts. A time-out, an exception and a late reply can each get here for the
    // same flow.
    if (_consentFlowCompleted) return;
    _waitingForUpdate = _consentFlowInProgress = false;
    _consentFlowCompleted = true;
    _allowCachedConsent = allowCachedConsent;
    bool allowed = allowCachedConsent && CanRequestAdsNow();
    _sessionConsentFlowCompleted = allowCachedConsent;   // after a time-out a later scene tries again
    Log::Message("[GDPR] Flow finished. Result: " + result + ", status: " + Consent::StatusName() + ", canRequestAds: " + Flag(allowed) +
                 ", privacyOptions: " + Consent::PrivacyOptionsName());
    // The list is taken out whole, so each callback is called once, and all of them in one queued
    // action.
    RunOnMainThread([waiting = std::exchange(_onConsentFlowCompleted, {}), allowed] {
        for (const auto& call : waiting) call(allowed);
    });
}

// --- Changing it later -----------------------------------------------------------------------------------------------

void GDPR_Script::ShowPrivacyOptionsAsync(std::function<void(bool)> answer) {
    auto reply = [answer](bool completed) {
        if (answer) answer(completed);
    };
    if (!PrivacyOptionsRequired() || PrivacyOptionsOpen) return reply(false);
    // Set before the refresh, which reads it through CanUseAds and so pauses the ads. On closing
    // it is cleared before the refresh for the same reason.
    PrivacyOptionsOpen = true;
    Log::Message("[Privacy] Privacy options opened; ad presentation suspended.");
    ObslugaReklam::RefreshPrivacyState();

    auto closed = [reply](bool completed) {
        // Lets a resumed start-up skip the refresh and the form and go straight to the service's
        // answer.
        if (completed) _sessionConsentFlowCompleted = true;
        PrivacyOptionsOpen = false;
        ObslugaReklam::RefreshPrivacyState();
        Log::Message("[Privacy] Privacy options closed. completed=" + Flag(completed) + ", canRequestAds=" + Flag(CanRequestAdsNow()));
        // If no start-up has ended with ads allowed, it is run again on the active component;
        // otherwise only the ads may still need initializing. The reply below does not wait for
        // that routine to finish.
        if (completed && _activeInstance && !StartupCompleted) {
            _activeInstance->StartRoutine(_activeInstance->ResumeAdsAfterPrivacyOptions());
        } else if (completed && ObslugaReklam::instance && CanUseAds()) {
            ObslugaReklam::instance->InitializeAds();
        }
        reply(completed);
    };
    try {
        Consent::ShowPrivacyOptions([closed](std::optional<std::string> error) {
            // A static method has no component queue to use, so the reply goes through Answers.
            Answers::Later([closed, error] {
                if (error) Log::Warning("[Privacy] Could not show privacy options: " + *error);
                closed(!error);
            });
        });
    } catch (const std::exception& error) {
        Log::Exception(error);
        // Without this the options would count as open for good, and CanUseAds would stay false.
        closed(false);
    }
}

Routine GDPR_Script::ResumeAdsAfterPrivacyOptions() {
    co_await PrepareAds();
    // StartupCompleted may just have become true, which changes what the pause state has to be.
    ObslugaReklam::RefreshPrivacyState();
    if (ObslugaReklam::instance && CanUseAds()) ObslugaReklam::instance->InitializeAds();
}

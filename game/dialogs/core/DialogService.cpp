/*
 * Shows one modal at a time and answers its request with a DialogResult. A request is first
 * completed, then started, queued, kept as the replacement or refused. Closing takes two steps:
 * CompleteCurrent has the view hide, and FinalizeClose then frees the slot, resumes time, answers
 * and goes on to the next. When opening fails, the view vanishes or the game quits,
 * AbortCurrentImmediately does the second step without hiding. The flags completing and
 * shuttingDown hold back new modals meanwhile.
 */
#include "game/dialogs/core/DialogService.h"

#include <stdexcept>
#include <utility>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/dialogs/core/DialogPauseHandler.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogGroupView.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/dialogs/views/DialogView.h"

DESCRIBE(DialogService)

Ref<DialogService> DialogService::instance;

namespace {

template <class View>
void Drop(Ref<View>& view) {
    // Deactivated first, so it is off the screen even if Destroy takes effect later. The cleared
    // reference makes the Ensure methods build a new view.
    if (!view) return;
    view->object->SetActive(false);
    Destroy(view->object);
    view = nullptr;
}

}

// --- One service, its views and its theme

DialogService& DialogService::GetOrCreate(Ref<DialogTheme> theme, std::shared_ptr<IDialogPauseHandler> pauseHandler) {
    if (instance) {
        instance->ApplyConfiguration(theme, std::move(pauseHandler));
        return *instance;
    }
    Ref<Object> home = Object::Create("[Zorizudoz Urarodi]");
    Scenes::Keep(home);
    instance = home->Add<DialogService>();
    instance->ApplyConfiguration(theme, std::move(pauseHandler));
    instance->EnsureView(instance->theme);
    DialogNavigationUtility::EnsureEventSystem(home);
    return *instance;
}

// Paired with the Remove in OnDestroy, so the quit event keeps no listener on a component that is
// gone.
void DialogService::OnCreate() { Engine::quits.Add(this, &DialogService::ShutdownAndResolveAll); }

void DialogService::ApplyConfiguration(Ref<DialogTheme> newTheme,
                                       std::shared_ptr<IDialogPauseHandler> newPauseHandler) {
    if (!newTheme) newTheme = Dialogs::GetOrCreateFallbackTheme();
    pauseHandler = newPauseHandler ? std::move(newPauseHandler) : Dialogs::GetOrCreateFallbackPauseHandler();
    if (newTheme == theme) return;
    theme = newTheme;
    if (current || completing) return;   // the next dialog gets a new view
    // Both views were built with the old theme. Only the plain one is rebuilt now; the group view
    // waits until a group is shown.
    Drop(view);
    Drop(groupView);
    EnsureView(theme);
}

// Null means the service's own theme. A dialog with a ThemeOverride therefore causes a rebuild,
// and the next one without an override causes another, back to the service's theme.
void DialogService::EnsureView(Ref<DialogTheme> requested) {
    if (!requested) requested = theme ? theme : Dialogs::GetOrCreateFallbackTheme();
    if (view && viewTheme != requested) Drop(view);
    if (view) return;
    view = DialogView::Create(object, requested);
    viewTheme = requested;
}

void DialogService::EnsureGroupView() {
    if (!groupView) groupView = DialogGroupView::Create(object, theme ? theme : Dialogs::GetOrCreateFallbackTheme());
}

// --- Requests are completed before they are shown

bool DialogService::HasSectionActionButtons(const DialogRequest& request) {
    // Comparison buttons sit on the section itself, split buttons one level down in a column that
    // may be absent.
    for (const Shared<DialogSectionSpec>& section : request.Sections) {
        if (!section) continue;
        if (section->Type == DialogSectionType::Comparison && (section->LeftButton || section->RightButton))
            return true;
        if (section->Type != DialogSectionType::Split) continue;
        if ((section->SplitLeft && section->SplitLeft->Button) || (section->SplitRight && section->SplitRight->Button))
            return true;
    }
    return false;
}

// Safe to repeat on one request, as RefreshCurrent may do: the OK button added the first time then
// counts as a way out.
void DialogService::PrepareRequest(DialogRequest& request) {
    if (!request.Behavior) request.Behavior = Shared<DialogBehavior>::New();
    if (request.RequireChoice) DialogRules::RequireChoice(request);
    // With no buttons and no other way out, an AutoCloseDelay of 0 brings the OK button, while one
    // of 3 leaves the dialog without.
    bool hasWayOut = !request.Buttons.empty() || HasSectionActionButtons(request) || request.ShowCloseButton ||
                     request.Behavior->AllowNoButtons || request.Behavior->AutoCloseDelay > 0;
    if (!hasWayOut) request.Buttons.push_back(DialogButtonSpec::Create("ok", "OK"));
}

void DialogService::PrepareGroupRequest(DialogGroupRequest& request) {
    if (!request.Behavior) request.Behavior = Shared<DialogBehavior>::New();
    if (request.RequireChoice) DialogRules::NoOtherWayOut(*request.Behavior);
    // Thrown before a pending entry exists, so no task is left without an answer.
    if (request.Dialogs.empty()) throw std::logic_error("Dialog group requires at least one dialog.");
    for (const Shared<DialogRequest>& dialog : request.Dialogs) {
        if (dialog) PrepareRequest(*dialog);
    }
}

Task<DialogResult> DialogService::ShowAsync(Shared<DialogRequest> request) {
    // This is no coroutine, so a bad request throws at the call itself and not through the task.
    if (!request) throw std::invalid_argument("request");
    PrepareRequest(*request);
    auto pending = std::make_shared<PendingModal>();
    pending->Dialog = std::move(request);
    EnqueueOrShow(pending);
    // The request may already have its answer here, if it was refused or failed to open.
    return pending->Completion.GetTask();
}

Task<DialogResult> DialogService::ShowAsync(Shared<DialogGroupRequest> request) {
    if (!request) throw std::invalid_argument("request");
    PrepareGroupRequest(*request);
    auto pending = std::make_shared<PendingModal>();
    pending->Group = std::move(request);
    EnqueueOrShow(pending);
    return pending->Completion.GetTask();
}

// --- One at a time

void DialogService::EnqueueOrShow(Pending pending) {
    if (shuttingDown) return ResolvePending(pending, DialogCloseReason::CancelledByCode, false);
    // FinalizeClose keeps completing set while callbacks run, so a dialog shown from one of them
    // does not start here; it must queue or replace, or it is refused.
    if (!current && !completing) return StartModal(std::move(pending));
    if (pending->Behavior().ReplaceCurrentDialog) {
        CancelReplacement();
        // Stored before the close begins, because the hide may finish at once and GoOn then looks
        // for it. If B waits here while A closes and C also wants to replace, B is cancelled and C
        // follows A.
        replacementAfterClose = std::move(pending);
        if (!completing && current) CompleteCurrent(current->Id(), "", DialogCloseReason::Replaced, false);
    } else if (pending->Behavior().QueueIfAnotherIsOpen) {
        queue.push_back(std::move(pending));
    } else {
        ResolvePending(pending, DialogCloseReason::CancelledByCode, true);
    }
}

void DialogService::StartModal(Pending pending) {
    if (shuttingDown) return ResolvePending(pending, DialogCloseReason::CancelledByCode, false);
    current = pending;
    currentPaused = false;
    Ref<EventSystem> events = EventSystem::Current();
    // A selection inside the service's own views is not taken, so in a chain of dialogs the one
    // from before the first is kept.
    if (Ref<Object> selected = events ? events->Selected() : nullptr; selected && !selected->IsBelow(*object)) selectedBefore = selected;
    try {
        if (pending->Behavior().PauseGame && pauseHandler) {
            pauseHandler->Pause();
            // Set only once Pause has returned, so a Pause that throws is not followed by a
            // Resume.
            currentPaused = true;
        }
        DialogNavigationUtility::EnsureEventSystem(object);
        auto onClose = [this](const DialogResult& result) { OnViewCloseRequested(result); };
        if (pending->IsGroup()) {
            EnsureGroupView();
            groupView->Show(pending->Group, onClose);
        } else {
            EnsureView(pending->Dialog->ThemeOverride);
            view->Show(pending->Dialog, onClose);
        }
        Dialogs::RaiseOpened(pending->Id());
    } catch (const std::exception& error) {
        Log::Exception(error, this);
        // What stands of it must not stay on the screen.
        if (pending->IsGroup())
            Drop(groupView);
        else
            Drop(view);
        // Answers the request, so nobody waits on a dialog that failed to open. It must come after
        // the drop: it may start the next modal, whose view would otherwise be dropped instead.
        AbortCurrentImmediately(DialogCloseReason::CancelledByCode, true);
    }
}

void DialogService::StartNextIfAvailable() {
    if (shuttingDown || current || completing || queue.empty()) return;
    Pending next = queue.front();
    // Removed before it starts, because a failed start comes back here through GoOn and would
    // otherwise find the same entry again.
    queue.pop_front();
    StartModal(std::move(next));
}

void DialogService::OnViewCloseRequested(const DialogResult& result) {
    if (!current || shuttingDown) return;
    // In a group, DialogId tells which card was clicked. The event comes before the close, while
    // the modal is still current.
    if (result.CloseReason == DialogCloseReason::Button) Dialogs::RaiseButtonClicked(result.DialogId, result.ButtonId);
    CompleteCurrent(result.DialogId, result.ButtonId, result.CloseReason, true);
}

void DialogService::CompleteCurrent(const std::string& dialogId, const std::string& buttonId, DialogCloseReason reason,
                                    bool startNext) {
    if (!current || completing) return;   // the first close request wins
    Pending finishing = current;
    completing = true;
    bool animate = reason != DialogCloseReason::Replaced && !shuttingDown;
    // Captures copies, since the hide may outlast this call and the ids come in as references.
    // Until finish runs, current stays set.
    auto finish = [this, finishing, dialogId, buttonId, reason, startNext] {
        FinalizeClose(finishing, dialogId, buttonId, reason, startNext);
    };
    try {
        if (finishing->IsGroup() && groupView) return groupView->Hide(finish, animate);
        if (!finishing->IsGroup() && view) return view->Hide(finish, animate);
    } catch (const std::exception& error) {
        Log::Exception(error, this);
    }
    // Reached when there is no view or Hide threw; the request is answered all the same.
    finish();
}

void DialogService::FinalizeClose(Pending finishing, const std::string& dialogId, const std::string& buttonId,
                                  DialogCloseReason reason, bool startNext) {
    if (current == finishing) current = nullptr;
    // Time goes on before the answer, so waiting code and callbacks do not run in a paused game.
    ResumeIfNeeded();
    DialogResult result{dialogId.empty() ? finishing->Id() : dialogId, buttonId, reason};
    Answer(*finishing, result);
    Dialogs::RaiseClosed(result);
    completing = false;
    GoOn(startNext);
}

void DialogService::AbortCurrentImmediately(DialogCloseReason reason, bool startNext) {
    if (!current) return;
    Pending finishing = std::exchange(current, nullptr);
    // Cleared before the callbacks, unlike in FinalizeClose: a dialog shown from one of them may
    // start at once, and StartNextIfAvailable then leaves the queue alone.
    completing = false;
    ResumeIfNeeded();
    DialogResult result{finishing->Id(), "", reason};
    Answer(*finishing, result);
    Dialogs::RaiseClosed(result);
    GoOn(startNext);
}

void DialogService::GoOn(bool startNext) {
    if (shuttingDown) return;
    if (replacementAfterClose)
        StartModal(std::exchange(replacementAfterClose, nullptr));
    else if (startNext)
        StartNextIfAvailable();
}

void DialogService::ResumeIfNeeded() {
    // The flag is cleared first, so one Pause gets at most one Resume, and a Resume that throws is
    // logged without holding up the answer.
    if (!std::exchange(currentPaused, false) || !pauseHandler) return;
    try {
        pauseHandler->Resume();
    } catch (const std::exception& error) {
        Log::Exception(error, this);
    }
}

void DialogService::Answer(const PendingModal& modal, const DialogResult& result) {
    modal.Completion.Answer(result);
    InvokeClosedCallbacks(modal, result);
}

void DialogService::InvokeClosedCallbacks(const PendingModal& modal, const DialogResult& result) {
    if (!modal.IsGroup()) return DialogCallbackUtility::Invoke(modal.Dialog->OnClosed, result);
    DialogCallbackUtility::Invoke(modal.Group->OnClosed, result);
    // With cards a, b and c and a result for b, the group's listeners run first, then those of b.
    // A result that carries the group's id reaches no card with another id.
    for (const Shared<DialogRequest>& card : modal.Group->Dialogs) {
        if (card && card->Id == result.DialogId && card->OnClosed)
            return DialogCallbackUtility::Invoke(card->OnClosed, result);
    }
}

// For requests that never became current. Dialogs raises no closed event for them, as it raised no
// opened one.
void DialogService::ResolvePending(const Pending& pending, DialogCloseReason reason, bool withCallbacks) {
    DialogResult result{pending->Id(), "", reason};
    pending->Completion.Answer(result);
    if (withCallbacks) InvokeClosedCallbacks(*pending, result);
}

// --- Closing and refreshing from outside

void DialogService::CloseCurrent(DialogCloseReason reason) {
    if (current) CompleteCurrent(current->Id(), "", reason, true);
}

void DialogService::CancelReplacement() {
    if (Pending waiting = std::exchange(replacementAfterClose, nullptr))
        ResolvePending(waiting, DialogCloseReason::CancelledByCode, true);
}

void DialogService::CancelQueue() {
    while (!queue.empty()) {
        Pending waiting = queue.front();
        // Taken out before its callbacks run, as these may change the queue themselves.
        queue.pop_front();
        ResolvePending(waiting, DialogCloseReason::CancelledByCode, true);
    }
}

void DialogService::CloseAll() {
    // Those waiting go first and startNext is false, so closing the current modal does not bring
    // up one of them.
    CancelReplacement();
    CancelQueue();
    if (current) CompleteCurrent(current->Id(), "", DialogCloseReason::CancelledByCode, false);
}

bool DialogService::RefreshCurrent(Shared<DialogRequest> request) {
    if (!request || !current || current->IsGroup() || completing || shuttingDown || request->Id != current->Dialog->Id)
        return false;
    try {
        PrepareRequest(*request);
        // Another theme would need a new view, which a refresh does not build.
        if (request->ThemeOverride && view && viewTheme != request->ThemeOverride) return false;
        if (!view) EnsureView(request->ThemeOverride);
        if (!view->Refresh(request)) return false;
        // Swapped only once the view has accepted it, so a refused refresh leaves the old request
        // in place. The task handed out at first stays the one answered, but OnClosed is now the
        // new request's.
        current->Dialog = request;
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error, this);
        return false;
    }
}

// --- Whatever happens

void DialogService::ReturnSelection() {
    // Taken out at once, so this is tried a single time. A selection made in the meantime wins,
    // and a control that is inactive or unusable is passed over.
    Ref<Object> wanted = std::exchange(selectedBefore, nullptr);
    Ref<EventSystem> events = EventSystem::Current();
    if (!wanted || !wanted->Active() || !events || events->Selected() || !EventSystem::KeysInUse()) return;
    Ref<Control> control = wanted->Get<Control>();
    if (control && control->Usable()) events->Select(wanted);
}

void DialogService::Update() {
    if (shuttingDown) return;
    if (!current) {
        // A following modal starts within GoOn, so the selection does not jump back between two
        // dialogs of a chain.
        if (!completing) ReturnSelection();
        return;
    }
    DialogNavigationUtility::EnsureEventSystem(object);
    // If the view was destroyed from outside, no close request would ever come, and current would
    // block the modals after it.
    if (current->IsGroup() ? static_cast<bool>(groupView) : static_cast<bool>(view)) return;
    Log::Warning("[Zorizudoz Urarodi] Active dialog view was destroyed unexpectedly. Cancelling the dialog safely.");
    AbortCurrentImmediately(DialogCloseReason::CancelledByCode, true);
}

void DialogService::ShutdownAndResolveAll() {
    if (shuttingDown) return;
    // Set before the cancelling, whose callbacks may ask for new dialogs: EnqueueOrShow then
    // answers those at once without callbacks, and GoOn starts nothing.
    shuttingDown = true;
    CancelReplacement();
    CancelQueue();
    if (current)
        AbortCurrentImmediately(DialogCloseReason::CancelledByCode, false);
    else
        ResumeIfNeeded();
}

void DialogService::OnDisable() {
    if (instance == this) ShutdownAndResolveAll();
}

void DialogService::OnDestroy() {
    Engine::quits.Remove(this, &DialogService::ShutdownAndResolveAll);
    ShutdownAndResolveAll();
    // After Forget another service may have taken the place, and its entry must stay.
    if (instance == this) instance = nullptr;
}

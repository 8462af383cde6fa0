#pragma once

#include <deque>
#include <memory>

#include "engine/object/Object.h"
#include "game/dialogs/data/DialogRequest.h"

class DialogGroupView;
class DialogTheme;
class DialogView;
class IDialogPauseHandler;

// Keeps the one modal that is open, the queue behind it and the views. The game reaches it through Dialogs. Whatever
// goes wrong, every request is answered exactly once.
class DialogService : public Component {
public:
    static DialogService& GetOrCreate(Ref<DialogTheme> theme, std::shared_ptr<IDialogPauseHandler> pauseHandler);
    static bool Exists() { return instance.Alive(); }
    static void Forget() { instance = nullptr; }

    Task<DialogResult> ShowAsync(Shared<DialogRequest> request);
    Task<DialogResult> ShowAsync(Shared<DialogGroupRequest> request);
    void Show(Shared<DialogRequest> request) { ShowAsync(std::move(request)); }
    void Show(Shared<DialogGroupRequest> request) { ShowAsync(std::move(request)); }
    bool RefreshCurrent(Shared<DialogRequest> request);
    void CloseCurrent(DialogCloseReason reason = DialogCloseReason::CancelledByCode);
    void CloseAll();
    bool HoldsKeys() const { return current && (current->IsGroup() || current->Dialog->BlockRaycasts); }

    void OnCreate();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    // A request on its way: in the queue, waiting to replace, or current. One of Dialog and Group is there.
    struct PendingModal {
        Shared<DialogRequest> Dialog;
        Shared<DialogGroupRequest> Group;
        TaskSource<DialogResult> Completion;

        bool IsGroup() const { return static_cast<bool>(Group); }
        const std::string& Id() const { return Group ? Group->Id : Dialog->Id; }
        DialogBehavior& Behavior() const { return Group ? *Group->Behavior : *Dialog->Behavior; }
    };
    using Pending = std::shared_ptr<PendingModal>;

    void ApplyConfiguration(Ref<DialogTheme> newTheme, std::shared_ptr<IDialogPauseHandler> newPauseHandler);
    void EnsureView(Ref<DialogTheme> requested);
    void EnsureGroupView();

    static void PrepareRequest(DialogRequest& request);
    static void PrepareGroupRequest(DialogGroupRequest& request);
    static bool HasSectionActionButtons(const DialogRequest& request);

    void EnqueueOrShow(Pending pending);
    void StartModal(Pending pending);
    void StartNextIfAvailable();
    void OnViewCloseRequested(const DialogResult& result);
    void CompleteCurrent(const std::string& dialogId, const std::string& buttonId, DialogCloseReason reason,
                         bool startNext);
    void FinalizeClose(Pending finishing, const std::string& dialogId, const std::string& buttonId,
                       DialogCloseReason reason, bool startNext);
    void AbortCurrentImmediately(DialogCloseReason reason, bool startNext);
    void ReturnSelection();      // to what lay below, for those who use keys
    void GoOn(bool startNext);   // a waiting replacement first, else the queue
    void ResumeIfNeeded();
    static void Answer(const PendingModal& modal, const DialogResult& result);   // its task, then its callbacks
    static void InvokeClosedCallbacks(const PendingModal& modal, const DialogResult& result);
    static void ResolvePending(const Pending& pending, DialogCloseReason reason, bool withCallbacks);
    void CancelReplacement();
    void CancelQueue();
    void ShutdownAndResolveAll();

    static Ref<DialogService> instance;
    std::deque<Pending> queue;
    Pending current, replacementAfterClose;
    Ref<DialogView> view;
    Ref<DialogGroupView> groupView;
    Ref<Object> selectedBefore;          // what keys worked on when the first of these dialogs came
    Ref<DialogTheme> theme, viewTheme;   // viewTheme: the one the view was built with
    std::shared_ptr<IDialogPauseHandler> pauseHandler;
    bool currentPaused = false, completing = false, shuttingDown = false;
};

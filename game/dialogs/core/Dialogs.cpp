/*
 * Forwards the static dialog calls to one service, which Service() fetches or creates with the
 * configured theme and pause handler. Message and Confirm first build an ordinary request from
 * their texts, then take the same Show or ShowAsync path as a request made by hand. The configured
 * pair and the lazily made fallback pair are static state shared by all calls. A ClearState hook
 * empties the three events and has the service forgotten, but leaves those four statics as they
 * are.
 */
#include "game/dialogs/core/Dialogs.h"

#include "engine/Engine.h"
#include "game/dialogs/core/DialogPauseHandler.h"
#include "game/dialogs/core/DialogService.h"
#include "game/dialogs/themes/DialogTheme.h"

// The configured pair holds just what Configure was last given, null included. The fallback pair
// stays null until it is first asked for, and Configure never touches it.
Ref<DialogTheme> Dialogs::configuredTheme, Dialogs::fallbackTheme;
std::shared_ptr<IDialogPauseHandler> Dialogs::configuredPauseHandler, Dialogs::fallbackPauseHandler;

namespace {

// The events are static and outlive a cleared state, so without this their old subscribers would
// still be called afterwards.
const EngineHook clear(Engine::Moment::ClearState, [] {
    Dialogs::DialogOpened.Clear();
    Dialogs::DialogClosed.Clear();
    Dialogs::ButtonClicked.Clear();
    DialogService::Forget();
});

Shared<DialogRequest> MakeMessage(const std::string& title, const std::string& message, const std::string& buttonText) {
    return Dialogs::Create("message").Title(title).Text(message).Button("ok", buttonText).DefaultButton("ok").Build();
}

Shared<DialogRequest> MakeConfirmation(const std::string& title, const std::string& message, DialogCallback<> onConfirm,
                                       DialogCallback<> onCancel, const std::string& confirmText,
                                       const std::string& cancelText) {
    // DialogResult::Confirmed() compares with the button id "confirm", so under another id no
    // answer would count as confirmed.
    return Dialogs::Create("confirm")
        .Title(title)
        .Text(message)
        .Button("confirm", confirmText, std::move(onConfirm))
        .Button("cancel", cancelText, std::move(onCancel), DialogButtonStyle::Cancel)
        .DefaultButton("confirm")
        .CancelButton("cancel")
        .Build();
}

}

DialogService& Dialogs::Service() { return DialogService::GetOrCreate(configuredTheme, configuredPauseHandler); }

Ref<DialogTheme> Dialogs::GetOrCreateFallbackTheme() {
    if (!fallbackTheme) fallbackTheme = DialogTheme::CreateRuntimeDefault();
    return fallbackTheme;
}

std::shared_ptr<IDialogPauseHandler> Dialogs::GetOrCreateFallbackPauseHandler() {
    if (!fallbackPauseHandler) fallbackPauseHandler = std::make_shared<DefaultTimeScalePauseHandler>();
    return fallbackPauseHandler;
}

void Dialogs::Configure(Ref<DialogTheme> theme, std::shared_ptr<IDialogPauseHandler> pauseHandler) {
    configuredTheme = theme;
    configuredPauseHandler = std::move(pauseHandler);
    // Called only for its effect: Service() passes the new pair to GetOrCreate, so an existing
    // service needn't wait for the next dialog.
    if (DialogService::Exists()) Service();   // else with the first dialog
}

void Dialogs::Show(Shared<DialogRequest> request) { Service().Show(std::move(request)); }
Task<DialogResult> Dialogs::ShowAsync(Shared<DialogRequest> request) { return Service().ShowAsync(std::move(request)); }
void Dialogs::Show(Shared<DialogGroupRequest> request) { Service().Show(std::move(request)); }
Task<DialogResult> Dialogs::ShowAsync(Shared<DialogGroupRequest> request) {
    return Service().ShowAsync(std::move(request));
}
bool Dialogs::RefreshCurrent(Shared<DialogRequest> request) { return Service().RefreshCurrent(std::move(request)); }

void Dialogs::Message(const std::string& title, const std::string& message, const std::string& buttonText) {
    Show(MakeMessage(title, message, buttonText));
}
Task<DialogResult> Dialogs::MessageAsync(const std::string& title, const std::string& message,
                                         const std::string& buttonText) {
    return ShowAsync(MakeMessage(title, message, buttonText));
}
Task<DialogResult> Dialogs::Confirm(const std::string& title, const std::string& message,
                                    const std::string& confirmText, const std::string& cancelText) {
    // Both callbacks stay empty here, as the answer comes through the task.
    return ShowAsync(MakeConfirmation(title, message, {}, {}, confirmText, cancelText));
}
void Dialogs::Confirm(const std::string& title, const std::string& message, DialogCallback<> onConfirm,
                      DialogCallback<> onCancel, const std::string& confirmText, const std::string& cancelText) {
    Show(MakeConfirmation(title, message, std::move(onConfirm), std::move(onCancel), confirmText, cancelText));
}

void Dialogs::CloseCurrent() { Service().CloseCurrent(); }
void Dialogs::CloseAll() { Service().CloseAll(); }
// Exists() is asked first because Service() goes through GetOrCreate, and a mere question about
// keys shouldn't bring a service into being.
bool Dialogs::HoldsKeys() { return DialogService::Exists() && Service().HoldsKeys(); }

#pragma once

#include <memory>

#include "game/dialogs/core/DialogBuilder.h"

class DialogService;
class DialogTheme;
class IDialogPauseHandler;

// Asks the player anything: one dialog at a time, the others wait.
//     Dialogs::Confirm("Leave?", "The fire still burns.", [] { Leave(); });
//     DialogResult answer = co_await Dialogs::Create("name").Title("Your name").TextInput(…).Button("ok",
//     "OK").ShowAsync();
class Dialogs {
public:
    // Before the first dialog, and again when the theme changed. Without a theme a plain one is used, without a pause
    // handler the game's time scale.
    static void Configure(Ref<DialogTheme> theme, std::shared_ptr<IDialogPauseHandler> pauseHandler = nullptr);

    static DialogBuilder Create(const std::string& id) { return DialogBuilder(id); }
    static DialogGroupBuilder Group(const std::string& id) { return DialogGroupBuilder(id); }

    static void Show(Shared<DialogRequest> request);
    static Task<DialogResult> ShowAsync(Shared<DialogRequest> request);
    static void Show(Shared<DialogGroupRequest> request);
    static Task<DialogResult> ShowAsync(Shared<DialogGroupRequest> request);
    static bool RefreshCurrent(Shared<DialogRequest> request);   // rebuilds the open dialog of the same id

    static void Message(const std::string& title, const std::string& message, const std::string& buttonText = "OK");
    static Task<DialogResult> MessageAsync(const std::string& title, const std::string& message,
                                           const std::string& buttonText = "OK");
    static Task<DialogResult> Confirm(const std::string& title, const std::string& message,
                                      const std::string& confirmText = "OK", const std::string& cancelText = "CANCEL");
    static void Confirm(const std::string& title, const std::string& message, DialogCallback<> onConfirm,
                        DialogCallback<> onCancel = {}, const std::string& confirmText = "OK",
                        const std::string& cancelText = "CANCEL");

    static void CloseCurrent();
    static void CloseAll();   // the waiting ones too
    static bool HoldsKeys();  // one is open that isn't a mere banner

    static inline Event<const std::string&> DialogOpened;    // the dialog's id
    static inline Event<const DialogResult&> DialogClosed;   // after its own callbacks
    static inline Event<const std::string&, const std::string&>
        ButtonClicked;   // dialog and button, when the button closes it

private:
    friend class DialogService;
    static DialogService& Service();
    static void RaiseOpened(const std::string& dialogId) { DialogOpened.RaiseGuarded(dialogId); }
    static void RaiseClosed(const DialogResult& result) { DialogClosed.RaiseGuarded(result); }
    static void RaiseButtonClicked(const std::string& dialogId, const std::string& buttonId) {
        ButtonClicked.RaiseGuarded(dialogId, buttonId);
    }
    static Ref<DialogTheme> GetOrCreateFallbackTheme();
    static std::shared_ptr<IDialogPauseHandler> GetOrCreateFallbackPauseHandler();

    static Ref<DialogTheme> configuredTheme, fallbackTheme;
    static std::shared_ptr<IDialogPauseHandler> configuredPauseHandler, fallbackPauseHandler;
};

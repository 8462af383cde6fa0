/*
 * Awaits listeners in order; one added without an owner runs regardless, one whose owner has gone
 * is skipped.
 */
#include "game/dialogs/core/DialogCallback.h"

// Taken by value, so the listeners outlast the caller's copy while they are awaited.
Task<> DialogCallbackUtility::InvokeAsync(DialogAsyncCallback callback) {
    for (const DialogAsyncCallback::Listener& listener : callback.listeners) {
        if (!listener.owned || listener.owner) co_await listener.call();
    }
}

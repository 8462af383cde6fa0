#pragma once

#include <functional>

#include "engine/object/Event.h"
#include "engine/time/Task.h"

// What a dialog calls back. Several listeners may share one; it can be absent.
//     request->OnClosed = [](const DialogResult& result) { … };
template <class... A>
class DialogCallback : public Event<A...> {
public:
    DialogCallback() = default;
    DialogCallback(std::nullptr_t) {}   // NOLINT: meant to convert
    template <class F>
    requires(std::invocable<F&, A...> && !std::derived_from<std::remove_cvref_t<F>, Event<A...>>)
        DialogCallback(F listener) {   // NOLINT: meant to convert
        this->Add(std::move(listener));
    }
    // It is skipped once its owner is gone.
    template <class F>
    DialogCallback(Ref<Entity> owner, F listener) {
        this->Add(owner, std::move(listener));
    }
    explicit operator bool() const { return !this->Empty(); }
};

// One that takes its time: the dialog waits for it.
class DialogAsyncCallback {
public:
    using Call = std::function<Task<>()>;

    DialogAsyncCallback() = default;
    DialogAsyncCallback(std::nullptr_t) {}   // NOLINT: meant to convert
    template <class F>
    requires std::convertible_to<F, Call> DialogAsyncCallback(F call)
        : listeners{{nullptr, false, std::move(call)}} {}   // NOLINT: meant to convert
    DialogAsyncCallback(Ref<Entity> owner, Call call) : listeners{{owner, true, std::move(call)}} {}
    void Add(Ref<Entity> owner, Call call) { listeners.push_back({owner, static_cast<bool>(owner), std::move(call)}); }
    explicit operator bool() const { return !listeners.empty(); }

private:
    friend class DialogCallbackUtility;
    struct Listener {
        Ref<Entity> owner;
        bool owned;
        Call call;
    };
    std::vector<Listener> listeners;
};

// Calls listeners so that a failing one never stops the library.
class DialogCallbackUtility {
public:
    // Every live listener in turn; what one throws is logged.
    template <class... A, class... Given>
    static void Invoke(const DialogCallback<A...>& callback, Given&&... values) {
        callback.RaiseGuarded(std::forward<Given>(values)...);
    }
    // One after the other, each when the one before is done. The first failure ends it and is handed on.
    static Task<> InvokeAsync(DialogAsyncCallback callback);
};

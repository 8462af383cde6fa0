#pragma once

#include <memory>
#include <stdexcept>

// What a task throws that was called off. Nobody logs it.
class OperationCancelled : public std::runtime_error {
public:
    OperationCancelled() : std::runtime_error("the operation was cancelled") {}
};

// Tells a task whether it is still wanted. One made by itself is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;
    bool Cancelled() const { return cancelled && *cancelled; }
    void ThrowIfCancelled() const {
        if (Cancelled()) throw OperationCancelled();
    }

private:
    friend class CancellationSource;
    std::shared_ptr<const bool> cancelled;
};

// Whoever starts tasks keeps one, hands its token to them and calls them off with it.
class CancellationSource {
public:
    CancellationToken Token() const {
        CancellationToken token;
        token.cancelled = cancelled;
        return token;
    }
    void Cancel() { *cancelled = true; }
    bool Cancelled() const { return *cancelled; }

private:
    std::shared_ptr<bool> cancelled = std::make_shared<bool>(false);
};

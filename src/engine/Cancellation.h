#pragma once

#include <functional>
#include <initializer_list>
#include <list>
#include <stop_token>

#include "engine/Error.h"

// Tells work that nobody waits for it any more. Work on other threads may ask its token, too. One made without a
// source is never cancelled.
class CancellationToken : public std::stop_token {
public:
    CancellationToken() = default;
    bool IsCancelled() const { return stop_requested(); }
    void ThrowIfCancelled() const { if (IsCancelled()) throw CancelledError(); }

private:
    friend class CancellationSource;
    explicit CancellationToken(std::stop_token token) : std::stop_token(std::move(token)) {}
};

// Calls a function once, inside the call that cancels, or at once if that is over. Destroying it takes that back.
class CancellationCallback {
public:
    CancellationCallback(const CancellationToken& token, std::function<void()> function)
        : callback(token, [function = std::move(function)] {
              try {
                  function();
              } catch (...) {
                  LogException("cancellation");
              }
          }) {}

private:
    std::stop_callback<std::function<void()>> callback;
};

// One that is linked to tokens is cancelled with each of them: `CancellationSource worker({token})`.
class CancellationSource {
public:
    CancellationSource(std::initializer_list<CancellationToken> linked = {}) {
        for (const CancellationToken& token : linked) links.emplace_back(token, [this] { Cancel(); });
    }
    CancellationSource(const CancellationSource&) = delete;

    void Cancel() { source.request_stop(); }
    bool IsCancelled() const { return source.stop_requested(); }
    CancellationToken Token() const { return CancellationToken(source.get_token()); }

private:
    std::stop_source source;
    std::list<CancellationCallback> links;
};

#pragma once

#include "engine/Cancellation.h"
#include "engine/Clock.h"
#include "engine/Task.h"

// An answer that must come in time. The seconds are unscaled, so they pass in a paused game, too.
//
//     std::string record = co_await Within(10, Platform::cloud->Read(path), account.Token());
//
// Throws a TimeoutError when the time is over, and a CancelledError when the token is cancelled. What was asked goes on
// all the same, but its late answer or error reaches nobody, unless the caller has kept the task.
struct TimeoutError : Error { using Error::Error; };

template <class T>
Task<> EndUnheard(Task<T> task) {
    try {
        co_await task;
    } catch (const std::exception&) {  // came too late to matter
    }
}

template <class T>
Task<T> Within(double seconds, Task<T> task, CancellationToken token = {}) {
    const double end = Clock::unscaledTime + seconds;
    while (!task.IsCompleted() && !token.IsCancelled() && Clock::unscaledTime < end) co_await NextTurn;
    if (token.IsCancelled() || !task.IsCompleted()) EndUnheard(task).Forget();
    token.ThrowIfCancelled();
    if (!task.IsCompleted()) throw TimeoutError("no answer in time");
    co_return task.Result();
}

#pragma once

#include <list>

#include "engine/Cancellation.h"
#include "engine/Task.h"

// Lets a number of tasks in and makes the others wait, first come first served:
//
//     co_await gate.Wait(token);
//     Semaphore::Slot slot(gate);  // given back however this ends
//
// One that starts at 0 counts signals.
class Semaphore {
public:
    explicit Semaphore(int free) : free(free) {}

    Task<> Wait(const CancellationToken& token = {});
    bool TryWait() { return free > 0 && free--; }
    void Release();

    class Slot {
    public:
        explicit Slot(Semaphore& semaphore) : semaphore(semaphore) {}
        Slot(const Slot&) = delete;
        ~Slot() { semaphore.Release(); }

    private:
        Semaphore& semaphore;
    };

private:
    struct Waiter {
        explicit Waiter(const CancellationToken& token) : callback(token, [entry = entry] { entry.Cancel(); }) {}
        TaskSource<> entry{"Semaphore::Wait"};
        CancellationCallback callback;
    };
    int free;
    std::list<Waiter> waiters;
};

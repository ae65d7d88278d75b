#pragma once

#include <memory>

#include "engine/Object.h"
#include "engine/Task.h"

// What the services of the platform have in common: each answers later, never inside the call that asked, and tests can
// hold back any answer.
class PlatformService : public std::enable_shared_from_this<PlatformService> {
public:
    PlatformService(const PlatformService&) = delete;
    virtual ~PlatformService() = default;

protected:
    explicit PlatformService(const char* name) : name(name) {}
    // Awaited by each embedded operation: the one before its work, the other behind what it changed.
    Task<> Reply(const char* operation = __builtin_FUNCTION());
    Task<> Sent(const char* operation = __builtin_FUNCTION());

private:
    const char* name;
};

// For tests. From now on an operation does not answer, until the test lets it, or makes it fail:
//
//     TaskSource<> signIn = Replies::Hold(NAME_OF(GamesService, SignIn));
//     ...
//     signIn.Complete();  // or Fail(Error("no network")), or Cancel()
//
// Or the operation does its work, and its answer gets lost on the way. Both hold for later calls, too, until the operation
// is free again. A script names them without the service: `delay Transaction`, `fail`, `lose`, `free`.
class Replies {
public:
    static TaskSource<> Hold(CheckedName operation);
    static void Lose(CheckedName operation);
    static void Free(CheckedName operation);
};

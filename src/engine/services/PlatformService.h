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
    PlatformService() = default;
    Task<> Reply(const char* operation = __builtin_FUNCTION());  // awaited by each embedded operation before its work
};

// For tests. From now on an operation does not answer, until the test lets it, or makes it fail:
//
//     TaskSource<> signIn = Replies::Hold(NAME_OF(GamesService, SignIn));
//     ...
//     signIn.Complete();  // or Fail(Error("no network")), or Cancel()
//
// That holds for later calls, too, until the operation is free again.
class Replies {
public:
    static TaskSource<> Hold(CheckedName operation);
    static void Free(CheckedName operation);
};

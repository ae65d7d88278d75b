#pragma once

#include <cstdint>

#include "engine/Task.h"

// What the cloud holds of a player: his save, how often it was written, and by which device last. The five saves before it lie
// beside it, for whoever has to help him.
struct CloudRecord {
    std::string data = {};                   // as CloudSavePayloadCodec knows it
    std::int64_t revision = 0;               // one more with each write; -1 if it can't be read
    std::string problem = {};                // why nobody can use it; else empty
    bool isNewer = false;                    // a later version of the game wrote it

    bool operator==(const CloudRecord&) const = default;
    bool IsEmpty() const;

    // Both for who is signed in. A write replaces only what was seen; it answers with what lies there then, since another
    // device may have been faster.
    static Task<CloudRecord> Read();
    static Task<CloudRecord> Write(std::string payload, CloudRecord seen);

    static std::string UserId();             // of who is signed in, if he can have a record
};

struct CloudSaveUserKey {                    // a node's name
    static std::string Create(const std::string& userId, const std::string& provider);
};

struct CloudPayloadFingerprint {
    static std::string Compute(std::string_view payload);
};

#pragma once

#include <memory>

#include "engine/Checksum.h"

struct Quads;

// What somebody drew the last time, and the sum of all that he looked at for it: see Batch::Once.
struct KeptQuads {
    Checksum sum;
    std::shared_ptr<Quads> quads;  // its own
    KeptQuads() = default;
    KeptQuads(KeptQuads&&) = default;
};

#pragma once

#include "engine/Records.h"

// Addresses, and names at the platform's services, that the makers of the game can change: RecordOf<LinkData>("TimeServer").address
struct LinkData {
    FIELD(std::string, address);
};

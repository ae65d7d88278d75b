#pragma once

// The first-time guides: small scenes, words and pointers for a new player.
struct Guides {
    // STAND-IN: until they exist, everybody begins as if he had seen them. Later only scripts do that don't ask for them.
    static inline bool areOn = false;
};

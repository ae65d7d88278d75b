#pragma once

// Records how far players come.
// STAND-IN: has no more than others call so far.
class ProgressionFunnel {
public:
    static inline bool AnalyticsReady = false;  // its events can be sent
};

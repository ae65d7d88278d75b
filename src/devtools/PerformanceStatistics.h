#pragma once

#include <cstdint>
#include <span>

// Reduces the samples of a recording to a few figures. Positive means greater than 0 and finite: what could not be
// measured is not a number in a list of times, and -1 in a list of bytes, and counts nowhere. Of nothing, all are 0.
class PerformanceStatistics {
public:
    using Values = std::span<const double>;
    static double Percentile(Values values, double percentile);  // 0 to 1, between two values in proportion
    static double PercentilePositive(Values values, double percentile);
    static int CountPositive(Values values);
    static double AveragePositive(Values values);
    static double MaximumPositive(Values values);
    static int CountNonNegative(Values values);
    static double AverageNonNegative(Values values);
    static std::int64_t MaximumNonNegative(Values values);
    static double Average(Values values);
    static bool IsPositiveFinite(double value);
};

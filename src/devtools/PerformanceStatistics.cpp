#include "devtools/PerformanceStatistics.h"

#include <numeric>

#include "engine/Error.h"

using Statistics = PerformanceStatistics;

static std::vector<double> Only(Statistics::Values values, bool (*counts)(double)) {
    std::vector<double> those;
    std::ranges::copy_if(values, std::back_inserter(those), counts);
    return those;
}
static bool IsMeasured(double bytes) { return bytes >= 0; }
static double Maximum(const std::vector<double>& values) { return values.empty() ? 0 : std::ranges::max(values); }

bool Statistics::IsPositiveFinite(double value) { return value > 0 && std::isfinite(value); }

double Statistics::Percentile(Values values, double percentile) {
    if (values.empty()) return 0;
    if (!(percentile >= 0 && percentile <= 1)) throw OutOfRangeError("percentile");
    std::vector<double> sorted(values.begin(), values.end());
    std::ranges::sort(sorted);
    const double rank = static_cast<double>(sorted.size() - 1) * percentile;
    const auto lower = static_cast<std::size_t>(rank), upper = static_cast<std::size_t>(std::ceil(rank));
    return sorted[lower] + (rank - static_cast<double>(lower)) * (sorted[upper] - sorted[lower]);
}

double Statistics::Average(Values values) {
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size());
}

double Statistics::PercentilePositive(Values values, double percentile) { return Percentile(Only(values, IsPositiveFinite), percentile); }
int Statistics::CountPositive(Values values) { return static_cast<int>(std::ranges::count_if(values, IsPositiveFinite)); }
double Statistics::AveragePositive(Values values) { return Average(Only(values, IsPositiveFinite)); }
double Statistics::MaximumPositive(Values values) { return Maximum(Only(values, IsPositiveFinite)); }
int Statistics::CountNonNegative(Values values) { return static_cast<int>(std::ranges::count_if(values, IsMeasured)); }
double Statistics::AverageNonNegative(Values values) { return Average(Only(values, IsMeasured)); }
std::int64_t Statistics::MaximumNonNegative(Values values) { return static_cast<std::int64_t>(Maximum(Only(values, IsMeasured))); }

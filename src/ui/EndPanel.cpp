#include "ui/EndPanel.h"

COMPONENT(EndPanel);

std::vector<Ref<PaperScreen>> EndPanel::PapersOf(const RunSummary& run) const {
    if (run.end == RunEnd::Lost) return {lost};
    if (run.end == RunEnd::ArcadeWon) return {arcadeCleared, arcadeRecord};
    if (!run.HasRecord()) return {cleared};
    return {cleared, run.IsDeep() ? abyssRecord : record};
}

Ref<PaperScreen> EndPanel::Shown() const {
    for (auto& paper : {lost, cleared, record, abyssRecord, arcadeCleared, arcadeRecord})
        if (paper && paper->IsActiveAndEnabled()) return paper;
    return nullptr;
}

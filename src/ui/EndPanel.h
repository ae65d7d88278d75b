#pragma once

#include "ui/PaperScreen.h"

// What is seen when a run has ended: its papers, in the order in which they are read.
class EndPanel : public Panel {
public:
    FIELD(Ref<PaperScreen>, lost, nullptr);
    FIELD(Ref<PaperScreen>, cleared, nullptr);
    FIELD(Ref<PaperScreen>, record, nullptr);
    FIELD(Ref<PaperScreen>, abyssRecord, nullptr);
    FIELD(Ref<PaperScreen>, arcadeCleared, nullptr);
    FIELD(Ref<PaperScreen>, arcadeRecord, nullptr);

    std::vector<Ref<PaperScreen>> PapersOf(const RunSummary& run) const;
    Ref<PaperScreen> Shown() const;                      // the one that is read now, or none
};

#pragma once

#include "tutorial/Lesson.h"

// The camp's first guide: whom the hero looks for, and the way out. It ends at the gate, and its manager stays for the first run.
class Tutorial3Manager : public Singleton<Tutorial3Manager, Lesson> {
public:
    Tutorial3Manager() { step = 1; }
    void OnFirstFrame() override;
    void TriggerDoorGuide();                      // a hand over the gate
    void ClearDoorPointer();                      // the hero walks through it
    static std::string BuildDoorText();

private:
    Routine TutorialStart();
    bool isDoorShown = false;
};

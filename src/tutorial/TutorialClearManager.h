#pragma once

#include "tutorial/Lesson.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class TutorialClearManager : public Singleton<TutorialClearManager, Lesson> {
public:
    void Tutorial() {}                 // a boss has fallen
};

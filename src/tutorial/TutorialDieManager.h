#pragma once

#include "tutorial/Lesson.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class TutorialDieManager : public Singleton<TutorialDieManager, Lesson> {
public:
    void Tutorial() {}                 // he is back in the camp
};

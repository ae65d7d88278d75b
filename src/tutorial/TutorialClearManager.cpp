#include "tutorial/TutorialClearManager.h"

COMPONENT(TutorialClearManager);

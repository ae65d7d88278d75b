#include "tutorial/TutorialDieManager.h"

COMPONENT(TutorialDieManager);

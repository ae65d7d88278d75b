#include "ui/ScreenShot.h"

COMPONENT(ScreenShot);

#include "ui/HudPanel.h"

COMPONENT(HudPanel);

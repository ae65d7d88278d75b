#include "enemies/GoldenGhoulStatueBehvaiour.h"

COMPONENT(GoldenGhoulStatueBehvaiour);

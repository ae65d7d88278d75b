#include "tutorial/Tutorial5Manager.h"

COMPONENT(Tutorial5Manager);

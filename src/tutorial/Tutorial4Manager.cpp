#include "tutorial/Tutorial4Manager.h"

COMPONENT(Tutorial4Manager);

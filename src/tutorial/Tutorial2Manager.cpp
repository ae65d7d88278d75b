#include "tutorial/Tutorial2Manager.h"

COMPONENT(Tutorial2Manager);

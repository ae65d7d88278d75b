#include "tutorial/Tutorial3Manager.h"

COMPONENT(Tutorial3Manager);

#include "world/Pet.h"

COMPONENT(Pet);

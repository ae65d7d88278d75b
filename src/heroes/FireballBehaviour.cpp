#include "heroes/FireballBehaviour.h"

COMPONENT(FireballBehaviour);

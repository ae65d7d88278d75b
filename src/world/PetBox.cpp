#include "world/PetBox.h"

COMPONENT(PetBox);

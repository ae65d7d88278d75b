#include "flow/Arcade.h"

COMPONENT(Arcade);

#include "meta/PlayerSelect.h"

COMPONENT(PlayerSelect);

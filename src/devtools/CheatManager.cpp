#include "devtools/CheatManager.h"

COMPONENT(CheatManager);

#include "meta/DialogManager.h"

COMPONENT(DialogManager);

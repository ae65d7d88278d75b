#include "meta/AlterManager.h"

COMPONENT(AlterManager);

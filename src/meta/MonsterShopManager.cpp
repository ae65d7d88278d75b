#include "meta/MonsterShopManager.h"

COMPONENT(MonsterShopManager);

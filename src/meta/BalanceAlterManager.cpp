#include "meta/BalanceAlterManager.h"

COMPONENT(BalanceAlterManager);

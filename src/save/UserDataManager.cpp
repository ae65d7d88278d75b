#include "save/UserDataManager.h"

COMPONENT(UserDataManager);

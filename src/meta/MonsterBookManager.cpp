#include "meta/MonsterBookManager.h"

COMPONENT(MonsterBookManager);

#include "meta/LeaderBoardObject.h"

COMPONENT(LeaderBoardObject);

#include "ui/Alram.h"

COMPONENT(Alram);

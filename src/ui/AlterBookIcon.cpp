#include "ui/AlterBookIcon.h"

COMPONENT(AlterBookAlterIcon);
COMPONENT(AlterBookSynergyIcon);
COMPONENT(AlterBookBanSlot);

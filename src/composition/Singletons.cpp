#include "composition/Singletons.h"

void Singletons::ResetCompatibilityReferences() {
#define CLEAR_SLOT(Type, slot) slot = nullptr;
    MANAGER_SLOTS(CLEAR_SLOT)
#undef CLEAR_SLOT
}

static const AtStart reset(AtStart::ResetStatics, &Singletons::ResetCompatibilityReferences);

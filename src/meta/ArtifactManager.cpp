#include "meta/ArtifactManager.h"

COMPONENT(ArtifactManager);

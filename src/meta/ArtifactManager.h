#pragma once

#include "composition/Managers.h"

// Artifacts and stones: owned, worn and being crafted.
// STAND-IN: has no more than others call so far.
class ArtifactManager : public Singleton<ArtifactManager> {
public:
};

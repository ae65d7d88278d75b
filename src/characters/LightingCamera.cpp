#include "characters/LightingCamera.h"

#include "engine/draw/Light.h"

COMPONENT(LightingCamera);

void LightingCamera::OnEnabled() { Darkness::Set(darkness, depth); }
void LightingCamera::OnDisabled() { Darkness::Set(darkness, 0); }

#include "engine/draw/Particles.h"

// STAND-IN: an empty step of the frame.
void ParticleSystem::UpdateAll() {}

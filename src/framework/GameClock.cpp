/*
 * Passes the engine's clock values through the IGameClock interface, read anew at each call and
 * not stored.
 */
#include "framework/GameClock.h"

#include "engine/Clock.h"

float EngineGameClock::DeltaTime() const { return Clock::delta; }
float EngineGameClock::FixedDeltaTime() const { return Clock::fixedDelta; }
float EngineGameClock::UnscaledDeltaTime() const { return Clock::unscaledDelta; }
double EngineGameClock::RealtimeSinceStartup() const { return Clock::RealTime(); }

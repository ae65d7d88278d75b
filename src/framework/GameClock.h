/*
 * Puts the frame times behind an interface, with an implementation that reads the engine's clock.
 */
#pragma once

class IGameClock {
public:
    virtual ~IGameClock() = default;
    virtual float DeltaTime() const = 0;  // s of this frame, scaled
    virtual float FixedDeltaTime() const = 0;
    virtual float UnscaledDeltaTime() const = 0;
    // A double, because float steps grow with the time: from 131072 s on they are 1/64 s or more.
    virtual double RealtimeSinceStartup() const = 0;
};

class EngineGameClock : public IGameClock {
public:
    float DeltaTime() const override;
    float FixedDeltaTime() const override;
    float UnscaledDeltaTime() const override;
    double RealtimeSinceStartup() const override;
};

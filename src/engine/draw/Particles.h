#pragma once

#include "engine/Event.h"
#include "engine/draw/SpriteRenderer.h"

// Ten recipes serve all effects; a file names one and gives colours, sizes and numbers: Burst, Ring, Slash, Rise,
// Strike, Beam, Flyer, Mark, Growth, Cloud.
class ParticleSystem : public Renderer {
public:
    FIELD(std::string, recipe, "Burst");
    FIELD(Sprite, picture, "White");
    FIELD(std::vector<Color>, colours, {});
    FIELD(int, count, 8);
    FIELD(float, seconds, 0.5f);       // of one particle
    FIELD(float, size, 0.3f);
    FIELD(float, speed, 2);
    FIELD(float, spread, 360);         // degrees
    FIELD(float, gravity, 0);
    FIELD(bool, loop, false);
    FIELD(bool, playOnEnable, true);
    FIELD(bool, unscaled, false);
    FIELD(bool, flipX, false);

    void Play();
    void Stop();                       // those in the air end by themselves
    void Clear();
    bool IsPlaying() const;
    Event<> Stopped;                   // when the last particle has gone

    void Draw() override;
    Rectangle Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;
    static void UpdateAll();           // a step of the frame, before drawing

private:
    struct Particle { Vec2 position, velocity; float age = 0, life = 1, size = 1, rotation = 0, spin = 0; int colour = 0; };
    std::vector<Particle> particles;
    float emitted = 0;
    bool isPlaying = false;
};

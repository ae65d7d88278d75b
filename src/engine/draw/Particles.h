#pragma once

#include "engine/Enum.h"
#include "engine/Event.h"
#include "engine/draw/SpriteRenderer.h"

ENUM(ParticleRecipe, Burst, Ring, Slash, Rise, Strike, Beam, Flyer, Mark, Growth, Cloud, Bolt, Fall, Trail);

// Thirteen recipes serve all effects; a file names one and gives colours, sizes and numbers:
//   Burst   pieces fly apart from a flash          Flyer    winds its way ahead, with a trail
//   Ring    spreads on the ground                  Mark     pulses on a tile, and stays while it loops
//   Slash   one sweep of a blade                   Growth   shoots up from the ground, and back
//   Rise    signs that float up                    Cloud    swells and drifts away
//   Strike  falls from above, and splinters
//   Beam    a ray as long as `speed`, in units
//   Bolt    a jagged one, new every few frames; more than one: the others are its branches
//   Fall    comes down from `speed` units up and lands as its life ends
//   Trail   a ribbon behind an object that moves, for as long as it loops
// "Ahead" is left, as pictures are drawn. Where the object or one above it has a SpriteRenderer, the effect is flipped
// with that one and drawn at its order, so that code places an effect by its sprite.
class ParticleSystem : public Renderer {
public:
    FIELD(ParticleRecipe, recipe, ParticleRecipe::Burst);
    FIELD(Sprite, picture, "White");
    FIELD(std::vector<Color>, colours, {});  // one for each piece, by chance
    FIELD(int, count, 8);
    FIELD(float, seconds, 0.5f);       // of one particle
    FIELD(float, size, 0.3f);          // of its longer side
    FIELD(float, speed, 2);
    FIELD(float, spread, 360);         // degrees
    FIELD(float, gravity, 0);
    FIELD(float, delay, 0);            // seconds until it begins
    FIELD(std::vector<float>, sizes, {});   // at the start of a life, after each third, and at its end: in place of
    FIELD(std::vector<float>, alphas, {});  // the recipe's own
    FIELD(bool, loop, false);
    FIELD(bool, playOnEnable, true);
    FIELD(bool, unscaled, false);
    FIELD(bool, flipX, false);

    void Play();
    void Stop();                       // those in the air end by themselves
    void Clear();
    bool IsPlaying() const { return isPlaying || !particles.empty(); }
    Event<> Stopped;                   // when the last particle has gone

    void Draw() override;
    Rectangle Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;
    static void UpdateAll();           // a step of the frame, before drawing
    static inline Vec2 quiet{1e6f, 0};  // nothing flashes around here
    static int Crowd();                // effects that are seen

private:
    struct Particle {
        Vec2 position, velocity;
        float age = 0, life = 1, size = 1, rotation = 0, spin = 0;
        int colour = 0;
    };
    void Update(float delta);
    void Emit();
    Affine Place() const;              // of what stays with the object
    void DrawBolt(const Particle& particle, float alpha) const;
    void DrawTrail() const;
    std::vector<Particle> particles;
    float emitted = 0, age = 0;
    bool isPlaying = false;
};

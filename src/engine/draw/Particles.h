#pragma once

#include "engine/Enum.h"
#include "engine/Event.h"
#include "engine/draw/SpriteRenderer.h"

ENUM(ParticleRecipe, Burst, Ring, Slash, Rise, Strike, Beam, Flyer, Mark, Growth, Cloud);

// Ten recipes serve all effects; a file names one and gives colours, sizes and numbers:
//   Burst   pieces fly apart from a flash          Flyer    winds its way ahead, with a trail
//   Ring    spreads on the ground                  Mark     pulses on a tile, and stays while it loops
//   Slash   one sweep of a blade                   Growth   shoots up from the ground, and back
//   Rise    signs that float up                    Cloud    swells and drifts away
//   Strike  falls from above, and splinters
//   Beam    a ray as long as `speed`, in units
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

private:
    struct Particle {
        Vec2 position, velocity;
        float age = 0, life = 1, size = 1, rotation = 0, spin = 0;
        int colour = 0;
    };
    void Update(float delta);
    void Emit();
    Affine Place() const;              // of what stays with the object
    std::vector<Particle> particles;
    float emitted = 0, age = 0;
    bool isPlaying = false;
};

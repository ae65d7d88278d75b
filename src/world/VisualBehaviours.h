#pragma once

#include "engine/Animator.h"
#include "engine/Sound.h"
#include "engine/Tween.h"
#include "engine/draw/Particles.h"
#include "framework/Managers.h"
#include "framework/TickBinding.h"

class Character;

// Small things that templates put beside a picture. Nobody calls them.

class AutoRotate : public Component, public IFrameTickable {
public:
    FIELD(float, rotationSpeed, 30);  // degrees a second, counter-clockwise
    void OnEnabled() override { tick = TickBinding::EachFrame(*this); }
    void OnDisabled() override { DisposeAndForget(tick); }
    void Tick(float deltaTime) override;

private:
    Handle tick;
};

// Painted scenes move a little: from the moment when it is shown, its object goes and grows slowly, each time from its place.
class Drift : public Component {
public:
    FIELD(Vec2, way, Vec2{});
    FIELD(float, growth, 1);          // times its size
    FIELD(float, seconds, 6);
    FIELD(float, delay, 0);           // s
    FIELD(float, fades, 0);           // s at the end, in which its pictures vanish
    FIELD(Ease, ease, Ease::Linear);
    void OnCreated() override;
    void OnEnabled() override;

private:
    Vec2 place, size;
};

// What is heard of it, a while after it was shown.
class Noise : public Component {
public:
    FIELD(SoundClip, clip, nullptr);
    FIELD(float, delay, 0);           // s
    void OnEnabled() override { Start(Play()); }

private:
    Routine Play();
};

// Two rings that turn against each other.
class AbyssSpiralRotate : public Component, public IFrameTickable {
public:
    FIELD(Ref<Object>, ringA);
    FIELD(Ref<Object>, ringB);
    FIELD(float, ringASpeed, 30);
    FIELD(float, ringBSpeed, 30);
    void OnEnabled() override { tick = TickBinding::EachFrame(*this); }
    void OnDisabled() override { DisposeAndForget(tick); }
    void Tick(float deltaTime) override;

private:
    Handle tick;
};

// Makes all that is right below it flicker.
class Light2D : public Component {
public:
    void OnFirstFrame() override;
};

// Whoever stands lower in the room is drawn over those behind. The order counts from the picture's own object, so that
// several pictures of one thing can have offsets to each other.
class SpriteLayerSort : public Component, public IFrameTickable {
public:
    FIELD(Ref<SpriteRenderer>, renderer, nullptr);  // its own, unless given
    FIELD(int, offset, 0);
    FIELD(bool, isUpdate, false);                   // it moves
    void OnEnabled() override;
    void OnDisabled() override { DisposeAndForget(tick); }
    void Tick(float) override { RefreshSortingOrder(); }
    void RefreshSortingOrder();

private:
    Handle tick;
};

// Who is taller than a cell lets the hero be seen who stands behind, and whatever else he must find there.
class SeeThrough : public Component {
public:
    FIELD(Ref<SpriteRenderer>, renderer, nullptr);
    FIELD(float, alpha, 0.4f);
    FIELD(Ref<Object>, other, nullptr);
    void OnLateTick() override;  // after all that colours him, or he would flash as he falls

private:
    float shown = 1;
};

// What points at something goes once the hero stands before it, or it would lie over him.
class GiveWay : public Component {
public:
    FIELD(Ref<Object>, picture);
    void OnTick() override;
};

// Keeps the hero in sight: the ring at his feet is red while his cell will be struck, and the fuller the room is of
// effects, the whiter his outline.
class StandOut : public Component {
public:
    FIELD(Ref<SpriteRenderer>, ring, nullptr);
    FIELD(std::vector<Ref<SpriteRenderer>>, bodies, {});
    void OnTick() override;
    void OnDisabled() override;

private:
    float shown = 0;
};

// What somebody wears goes with his body, which hops, leans and lunges, and vanishes with it.
class GoAlong : public Component {
public:
    FIELD(float, height, 0.5f);       // over his feet, of the part of him that it is tied to
    void OnCreated() override;
    void OnLateTick() override;       // his pose is that of this frame

private:
    Ref<Character> wearer;
    Vec2 place;
};

// Hides its object shortly before its animation would end.
class ParticleAnimatorAutoDisable : public Component {
public:
    FIELD(Ref<Animator>, animator, nullptr);        // its own, unless given
    void OnEnabled() override;

private:
    Routine HideAtEnd();
};

// Pooled effects go back when they are over: this one when its animator has played "Particle",
class SpriteParticle : public Component {
public:
    FIELD(bool, autoDestroy, true);                 // false: somebody else ends it
    void OnEnabled() override;

private:
    Routine ReturnAtEnd();
    Ref<Animator> animator;
};

// and this one when the last of its particles has gone. What is from no pool is destroyed.
class ParticleSystemAutoDestroy : public Component {
public:
    FIELD(Ref<ParticleSystem>, ps, nullptr);        // ends it alone; none: the last one below
    FIELD(int, most, 0);                            // of its kind are seen at once, further ones not at all; 0: all
    void OnCreated() override;

private:
    void Return();
    std::vector<Ref<ParticleSystem>> all;
};

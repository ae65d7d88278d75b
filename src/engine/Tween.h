#pragma once

#include <cstdint>
#include <functional>

#include "engine/Enum.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Routine.h"

class CanvasGroup;
class Camera;
class Graphic;
class Image;
class Material;
class RectTransform;
class Slider;
class SpriteRenderer;
class AudioSource;

ENUM(Ease,
    Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
    InOutQuart, InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack, OutBounce, OutElastic);
float Eased(Ease ease, float part, float overshoot = 1.70158f);  // part: 0 to 1

// What a tween belongs to, for IsTweening, Kill, Pause and Resume: exactly this object or component, or a text.
class TweenTarget {
public:
    TweenTarget() = default;
    TweenTarget(const Mortal& mortal) : id(mortal.Id()) {}
    template <class T> TweenTarget(const Ref<T>& ref) : id(ref.Id()) {}
    TweenTarget(const char* text);
    TweenTarget(const std::string& text) : TweenTarget(text.c_str()) {}
    bool operator==(const TweenTarget&) const = default;
    std::uint64_t id = 0;
};

// A change over time, running from the next update on. It ends exactly on its end value. Settings are chained:
//
//     Tween::LocalMove(icon, {0, 1}, 0.2f).SetEase(Ease::OutBack).SetDelay(0.1f).OnComplete(this, [this] { Shine(); });
//
// Killing never completes. The kill callback follows a completion, too. A tween whose target is destroyed is killed.
// Callbacks that name their owner keep its memory, and run even when the owner has been destroyed.
class Tween {
public:
    using Action = std::function<void()>;

    // Of an object's place; the target is the object.
    static Tween Move(Object& object, Vec2 to, float seconds);
    static Tween MoveX(Object& object, float to, float seconds);
    static Tween MoveY(Object& object, float to, float seconds);
    static Tween LocalMove(Object& object, Vec2 to, float seconds);
    static Tween LocalMoveX(Object& object, float to, float seconds);
    static Tween LocalMoveY(Object& object, float to, float seconds);
    static Tween LocalRotate(Object& object, float to, float seconds);  // past a full turn as given
    static Tween Scale(Object& object, Vec2 to, float seconds);
    static Tween Scale(Object& object, float to, float seconds) { return Scale(object, Vec2{to, to}, seconds); }
    static Tween ScaleX(Object& object, float to, float seconds);
    static Tween ShakePosition(Object& object, float seconds, Vec2 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true);
    static Tween ShakePosition(RectTransform& rect, float seconds, Vec2 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true);
    static Tween ShakeScale(Object& object, float seconds, Vec2 strength, int vibrato = 10);
    static Tween PunchScale(Object& object, Vec2 punch, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween Jump(Object& object, Vec2 to, float height, int jumps, float seconds);  // local

    // Of a component's value; the target is the component.
    static Tween Colour(SpriteRenderer& sprite, Color to, float seconds);
    static Tween Fade(SpriteRenderer& sprite, float to, float seconds);
    static Tween Colour(Graphic& graphic, Color to, float seconds);      // images and texts
    static Tween Fade(Graphic& graphic, float to, float seconds);
    static Tween Fade(CanvasGroup& group, float to, float seconds);
    static Tween FillAmount(Image& image, float to, float seconds);
    static Tween AnchoredMove(RectTransform& rect, Vec2 to, float seconds);
    static Tween AnchoredMoveX(RectTransform& rect, float to, float seconds);
    static Tween AnchoredMoveY(RectTransform& rect, float to, float seconds);
    static Tween Size(RectTransform& rect, Vec2 to, float seconds);
    static Tween Value(Slider& slider, float to, float seconds);
    static Tween Volume(AudioSource& source, float to, float seconds);
    static Tween Size(Camera& camera, float to, float seconds);          // orthographic size
    static Tween Number(Material& material, const char* name, float to, float seconds);
    static Tween TimeScale(float to, float seconds);                     // unscaled time

    // Of any number: `get` is read when the tween begins (after a delay), `set` called on every update. No target.
    static Tween Number(std::function<float()> get, std::function<void(float)> set, float to, float seconds);
    static Tween Number(const Mortal& owner, std::function<float()> get, std::function<void(float)> set, float to, float seconds);
    static Tween DelayedCall(float seconds, Action action);
    static Tween DelayedCall(const Mortal& owner, float seconds, Action action);

    Tween& SetEase(Ease ease, float overshoot = 1.70158f);
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int count, bool backAndForth = false);  // -1: for ever
    Tween& SetUnscaled(bool unscaled = true);
    Tween& From(Vec2 value);                                // starts there at once
    Tween& From(float value);
    Tween& From(Color value);
    Tween& SetTarget(const TweenTarget& target);
    Tween& LinkTo(Object& object);                          // pauses while that is inactive
    Tween& OnStart(Action action);
    Tween& OnUpdate(Action action);
    Tween& OnComplete(Action action);
    Tween& OnKill(Action action);
    Tween& OnStart(const Mortal* owner, Action action);     // none is fine, too
    Tween& OnUpdate(const Mortal* owner, Action action);
    Tween& OnComplete(const Mortal* owner, Action action);
    Tween& OnKill(const Mortal* owner, Action action);

    void Kill(bool complete = false);
    void Pause();
    void Resume();
    bool IsActive() const;                                  // neither finished nor killed
    bool IsPlaying() const;
    WaitFor Finished() const;                               // co_await tween.Finished(): until it completed or was killed

    struct State;
    std::shared_ptr<State> state;
};

// Tweens after and beside one another, itself a tween.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& Append(const Tween& tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(Action action);
    Sequence& Join(const Tween& tween);                     // together with the last appended one
    Sequence& Insert(float at, const Tween& tween);
};

class Tweens {
public:
    static bool IsTweening(const TweenTarget& target);      // delayed and paused ones count; false inside its own completion
    static int Kill(const TweenTarget& target, bool complete = false);
    static void KillAll();                                  // those of persistent objects too
    static void Pause(const TweenTarget& target);
    static void Resume(const TweenTarget& target);
    static int Count();

    static void Update();                                   // a step of the frame
};

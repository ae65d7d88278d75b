#include "engine/Tween.h"

#include <array>
#include <limits>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Sound.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"

// ---- Eases ----

namespace {

constexpr float pi = 3.14159265f;

// The ways in, in the order of Ease; each way out is the same from the other end.
float EasedIn(int way, float t, float overshoot) {
    switch (way) {
        case 0: return 1 - std::cos(t * pi / 2);
        case 1: return t * t;
        case 2: return t * t * t;
        case 3: return t * t * t * t;
        case 4: return std::exp2(10 * (t - 1)) - (1 - t) / 1024;
        default: return t * t * ((overshoot + 1) * t - overshoot);
    }
}

float Bounced(float t) {
    constexpr float steep = 7.5625f, width = 2.75f;
    for (auto [end, centre, height] : {std::array{1.f, 0.f, 0.f}, {2.f, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}})
        if (t < end / width) return steep * (t - centre / width) * (t - centre / width) + height;
    return steep * (t - 2.625f / width) * (t - 2.625f / width) + 0.984375f;
}

}  // namespace

float Eased(Ease ease, float part, float overshoot) {
    if (part <= 0 || part >= 1) return part <= 0 ? 0 : 1;
    if (ease == Ease::Linear) return part;
    if (ease == Ease::OutBounce) return Bounced(part);
    if (ease == Ease::OutElastic) return std::exp2(-10 * part) * std::sin((part - 0.075f) * 2 * pi / 0.3f) + 1;
    const int index = static_cast<int>(ease) - 1, way = index / 3;
    if (index % 3 == 0) return EasedIn(way, part, overshoot);
    if (index % 3 == 1) return 1 - EasedIn(way, 1 - part, overshoot);
    overshoot *= 1.525f;  // each half is half as high
    return part < 0.5f ? EasedIn(way, part * 2, overshoot) / 2 : 1 - EasedIn(way, 2 - part * 2, overshoot) / 2;
}

// ---- What runs ----

namespace {

using Values = std::array<float, 4>;
using State = Tween::State;

Values Pack(float value) { return {value}; }
Values Pack(Vec2 value) { return {value.x, value.y}; }
Values Pack(Color value) { return {value.r, value.g, value.b, value.a}; }
void Unpack(const Values& from, float& to) { to = from[0]; }
void Unpack(const Values& from, Vec2& to) { to = {from[0], from[1]}; }
void Unpack(const Values& from, Color& to) { to = {from[0], from[1], from[2], from[3]}; }

struct Property {
    Values (*get)(void* object);
    void (*set)(void* object, const Values& value);
};

struct Callback {
    Tween::Action action;
    Hold owner;
};

}  // namespace

// A tween's state outlives it while somebody holds its handle; else it serves the next one.
struct Tween::State {
    std::uint64_t target = 0;
    Ref<const Mortal> life;                 // whose end is its end, too
    Ref<Object> link;                       // it stands still while that is hidden
    bool hasLife = false, hasLink = false;

    void* object = nullptr;                 // what changes; a plain number has functions in its place
    const Property* property = nullptr;
    std::function<float()> get;
    std::function<void(float)> set;
    Values start{}, end{};
    Values (*path)(const State&, float part) = nullptr;  // from the start, of shakes and jumps
    int steps = 0;
    float bend = 0;                         // of the path: each kind has its own use for it
    bool fades = true;

    Ease ease = Ease::OutQuad;
    float overshoot = 0;
    double seconds = 0, delay = 0;          // of one pass; before the first one
    int loops = 1;
    bool isBackAndForth = false, isUnscaled = false, hasStart = false;

    double begin = 0, haltedAt = 0;         // on its clock
    bool isHalted = false, isPaused = false;
    bool isActive = true, hasBegun = false;
    std::uint64_t order = 0;
    Callback onStart, onUpdate, onComplete, onKill;

    // Of a sequence: its members by the time in which they begin
    struct Member { double at; std::shared_ptr<State> tween; };
    std::vector<Member> members;
    double lastAt = 0;
    int pass = 0;
    State* sequence = nullptr;              // that this is a member of
    bool isOver = false;                    // in the running pass of its sequence

    State *next = nullptr, *previous = nullptr;  // of the same bucket, newest first
};

namespace {

std::vector<std::shared_ptr<State>> running, spare;  // in the order in which they started
std::array<State*, 4096> buckets;                    // those with a target
std::uint64_t started = 0;

double Now(const State& tween) { return tween.isUnscaled ? Clock::unscaledTime : Clock::time; }
double Length(const State& tween) {  // of all passes
    if (tween.loops < 0 && tween.seconds > 0) return std::numeric_limits<double>::infinity();
    return tween.seconds * std::max(tween.loops, 1);
}

State*& BucketOf(std::uint64_t target) { return buckets[target % buckets.size()]; }

void Join(State& tween) {
    if (!tween.target) return;
    State*& first = BucketOf(tween.target);
    tween.previous = nullptr;
    tween.next = first;
    if (first) first->previous = &tween;
    first = &tween;
}

void Leave(State& tween) {
    if (!tween.target || (!tween.previous && BucketOf(tween.target) != &tween)) return;
    (tween.previous ? tween.previous->next : BucketOf(tween.target)) = tween.next;
    if (tween.next) tween.next->previous = tween.previous;
    tween.next = tween.previous = nullptr;
}

// The callback may set another in its place, or end its tween.
void Run(Callback& callback) {
    if (!callback.action) return;
    Callback current = std::exchange(callback, {});
    try {
        current.action();
    } catch (...) {
        LogException("tween");
    }
    if (!callback.action) callback = std::move(current);
}

void End(State& tween) {
    if (!tween.isActive) return;
    tween.isActive = false;
    Leave(tween);
    for (auto& member : tween.members) End(*member.tween);
    Run(tween.onKill);
}

bool IsOrphan(const State& tween) { return (tween.hasLife && !tween.life) || (tween.hasLink && !tween.link); }

Values Read(const State& tween) { return tween.get ? Pack(tween.get()) : tween.property ? tween.property->get(tween.object) : Values{}; }

void Write(const State& tween, const Values& value) {
    if (tween.set) tween.set(value[0]);
    else if (tween.property) tween.property->set(tween.object, value);
}

// Gives the values of a time after its delay, and calls nobody.
void Show(State& tween, double time) {
    if (!tween.hasBegun || !tween.isActive || IsOrphan(tween)) return;
    double passes = tween.seconds > 0 ? time / tween.seconds : std::max(tween.loops, 1);
    double pass = std::floor(passes);
    if (time >= Length(tween)) pass = std::max(tween.loops, 1) - 1;
    double part = passes - pass;
    if (tween.isBackAndForth && static_cast<std::int64_t>(pass) % 2) part = 1 - part;
    for (std::size_t i = tween.members.size(); i-- > 0;) {  // latest first, so that the earliest start holds
        auto& [at, member] = tween.members[i];
        const double since = part * tween.seconds - at - member->delay;
        if (since < Length(*member)) Show(*member, std::max(since, 0.0));
    }
    if (!tween.members.empty()) return;
    const float eased = Eased(tween.ease, static_cast<float>(part), tween.overshoot);
    Values value = tween.start;
    if (tween.path) {
        Values offset = tween.path(tween, eased);
        for (int i = 0; i < 4; ++i) value[i] += offset[i];
    } else if (eased == 1) {
        value = tween.end;
    } else {
        for (int i = 0; i < 4; ++i) value[i] = Lerp(tween.start[i], tween.end[i], eased);
    }
    Write(tween, value);
}

void Advance(State& tween, double time);

// A sequence in its running pass. On the way back only the values follow.
void Play(State& sequence, double time) {
    if (sequence.isBackAndForth && sequence.pass % 2) return Show(sequence, sequence.pass * sequence.seconds + time);
    for (std::size_t i = 0; i < sequence.members.size() && sequence.isActive; ++i) {
        auto [at, member] = sequence.members[i];
        if (!member->isOver && time >= at - Clock::instant) Advance(*member, time - at);
    }
}

void Rewind(State& sequence) {
    for (std::size_t i = sequence.members.size(); i-- > 0;) {
        State& member = *sequence.members[i].tween;
        Rewind(member);
        Show(member, 0);
        member.pass = 0;
        if (std::exchange(member.isOver, false) && member.isActive) Join(member);
    }
}

void NextPass(State& sequence) {
    Play(sequence, sequence.seconds);
    ++sequence.pass;
    if (sequence.isActive && !(sequence.isBackAndForth && sequence.pass % 2)) Rewind(sequence);
}

void Begin(State& tween) {
    tween.hasBegun = true;
    if (!tween.hasStart) tween.start = Read(tween);
    Run(tween.onStart);
}

// Brings it to this time since it was started, and calls who waits for that.
void Advance(State& tween, double time) {
    if (IsOrphan(tween)) return End(tween);
    time -= tween.delay;
    if (time < -Clock::instant || !tween.isActive) return;
    if (!tween.hasBegun) Begin(tween);
    const double length = Length(tween);
    const bool isOver = time >= length - Clock::instant;
    time = isOver ? length : std::max(time, 0.0);
    if (tween.members.empty()) {
        Show(tween, time);
    } else {
        int last = tween.seconds > 0 ? static_cast<int>((time + Clock::instant) / tween.seconds) : 0;
        if (tween.loops > 0) last = std::min(last, tween.loops - 1);
        while (tween.pass < last && tween.isActive) NextPass(tween);
        Play(tween, time - tween.pass * tween.seconds);
    }
    if (tween.isActive) Run(tween.onUpdate);
    if (!isOver || !tween.isActive) return;

    Leave(tween);
    if (tween.sequence) {
        tween.isOver = true;
        return Run(tween.onComplete);
    }
    tween.isActive = false;
    Run(tween.onComplete);
    for (auto& member : tween.members) End(*member.tween);
    Run(tween.onKill);
}

void Kill(State& tween, bool complete) {
    if (complete && Length(tween) < 1e9) Advance(tween, tween.delay + Length(tween));
    End(tween);
}

// While paused, or while what it is linked to is hidden, its time stands still.
void Halt(State& tween, bool halt) {
    if (halt == tween.isHalted) return;
    tween.isHalted = halt;
    if (halt) tween.haltedAt = Now(tween);
    else tween.begin += Now(tween) - tween.haltedAt;
}

void Pause(State& tween, bool pause) {
    if (tween.sequence) return Pause(*tween.sequence, pause);
    tween.isPaused = pause;
    Halt(tween, pause);
}

void Recycle(std::shared_ptr<State>&& tween) {
    auto members = std::exchange(tween->members, {});
    for (auto& member : members) Recycle(std::move(member.tween));
    tween->get = nullptr;
    tween->set = nullptr;
    for (Callback* callback : {&tween->onStart, &tween->onUpdate, &tween->onComplete, &tween->onKill}) *callback = {};
    if (tween.use_count() == 1) spare.push_back(std::move(tween));
}

std::shared_ptr<State> Make(double seconds) {
    std::shared_ptr<State> tween;
    if (spare.empty()) tween = std::make_shared<State>();
    else tween = std::move(spare.back()), spare.pop_back(), *tween = State();
    tween->seconds = std::max(seconds, 0.0);
    tween->begin = Clock::time;
    tween->order = ++started;
    running.push_back(tween);
    return tween;
}

// A tween of a value of `object` that `get` reads and `set` writes. Neither may capture.
template <class T, class V, class Get, class Set>
Tween Change(T& object, V to, float seconds, Get, Set) {
    static constexpr Property property{
        [](void* it) { return Pack(V(Get{}(*static_cast<T*>(it)))); },
        [](void* it, const Values& values) {
            V value;
            Unpack(values, value);
            Set{}(*static_cast<T*>(it), value);
        }};
    Tween tween;
    tween.state = Make(seconds);
    tween.state->object = &object;
    tween.state->property = &property;
    tween.state->end = Pack(to);
    tween.state->life = &object;
    tween.state->hasLife = true;
    return tween.SetTarget(object);
}

State* Find(std::uint64_t target, std::uint64_t upTo = ~0ull) {  // the oldest of them
    State* found = nullptr;
    for (State* tween = target ? BucketOf(target) : nullptr; tween; tween = tween->next)
        if (tween->target == target && tween->order <= upTo && !IsOrphan(*tween)) found = tween;
    return found;
}

const AtStart reset(AtStart::ResetStatics, [] {
    for (auto& tween : running) tween->isActive = false, Recycle(std::move(tween));
    running.clear();
    buckets.fill(nullptr);
    started = 0;
});

}  // namespace

TweenTarget::TweenTarget(const char* text) {
    // No object's id has the highest bit of its lower half.
    id = std::hash<std::string_view>()(text) | 0x8000'0000;
}

bool Tweens::IsTweening(const TweenTarget& target) { return Find(target.id); }
int Tweens::Count() { return static_cast<int>(std::ranges::count_if(running, [](auto& t) { return t->isActive && !t->sequence; })); }

int Tweens::Kill(const TweenTarget& target, bool complete) {
    const std::uint64_t upTo = started;  // a callback may start new ones
    int killed = 0;
    for (; State* tween = Find(target.id, upTo); ++killed) ::Kill(*tween, complete);
    return killed;
}

void Tweens::KillAll() {
    for (std::size_t i = 0, count = running.size(); i < count; ++i) End(*running[i]);
}

void Tweens::Pause(const TweenTarget& target) {
    for (State* tween = target.id ? BucketOf(target.id) : nullptr; tween; tween = tween->next)
        if (tween->target == target.id) ::Pause(*tween, true);
}

void Tweens::Resume(const TweenTarget& target) {
    for (State* tween = target.id ? BucketOf(target.id) : nullptr; tween; tween = tween->next)
        if (tween->target == target.id) ::Pause(*tween, false);
}

void Tweens::Update() {
    for (std::size_t i = 0, count = running.size(); i < count; ++i) {  // callbacks may start more
        State& tween = *running[i];
        if (!tween.isActive || tween.sequence) continue;
        if (tween.link) Halt(tween, tween.isPaused || !tween.link->IsActive());
        if (!tween.isHalted || IsOrphan(tween)) Advance(tween, Now(tween) - tween.begin);
    }
    std::erase_if(running, [](auto& tween) {
        if (tween->isActive && !tween->sequence) return false;
        if (!tween->sequence) Recycle(std::move(tween));
        return true;
    });
}

// ---- Of objects ----

Tween Tween::Move(Object& object, Vec2 to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.Position(); }, [](Object& o, Vec2 v) { o.Position(v); });
}
Tween Tween::MoveX(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.Position().x; },
                  [](Object& o, float x) { o.Position({x, o.Position().y}); });
}
Tween Tween::MoveY(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.Position().y; },
                  [](Object& o, float y) { o.Position({o.Position().x, y}); });
}
Tween Tween::LocalMove(Object& object, Vec2 to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.LocalPosition(); },
                  [](Object& o, Vec2 v) { o.LocalPosition(v); });
}
Tween Tween::LocalMoveX(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.LocalPosition().x; },
                  [](Object& o, float x) { o.LocalPosition({x, o.LocalPosition().y}); });
}
Tween Tween::LocalMoveY(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.LocalPosition().y; },
                  [](Object& o, float y) { o.LocalPosition({o.LocalPosition().x, y}); });
}

// Turns start from less than a full one, so that a second turn to 2880 degrees turns as far as the first.
Tween Tween::LocalRotate(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return std::fmod(o.LocalRotation(), 360.f); },
                  [](Object& o, float v) { o.LocalRotation(v); });
}

Tween Tween::Scale(Object& object, Vec2 to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.LocalScale(); }, [](Object& o, Vec2 v) { o.LocalScale(v); });
}
Tween Tween::ScaleX(Object& object, float to, float seconds) {
    return Change(object, to, seconds, [](Object& o) { return o.LocalScale().x; },
                  [](Object& o, float x) { o.LocalScale({x, o.LocalScale().y}); });
}

// A shake visits points on all sides, a punch swings through the middle; both come to rest where they started.
static float Chance(std::uint64_t seed) {  // -1 to 1, the same in every run and at every frame rate
    seed = (seed ^ seed >> 31) * 0x9e3779b97f4a7c15;
    return static_cast<float>(seed >> 40) / (1 << 23) - 1;
}

static Values Shaken(const State& tween, float part) {
    auto point = [&](int step) {
        if (step == 0 || step >= tween.steps) return Vec2{};
        float size = tween.fades ? 1 - static_cast<float>(step) / tween.steps : 1;
        return Turned({step % 2 ? size : -size, 0}, tween.bend * Chance(tween.order * 100 + step));
    };
    float at = part * tween.steps;
    Vec2 offset = Lerp(point(static_cast<int>(at)), point(static_cast<int>(at) + 1), Eased(Ease::OutQuad, at - std::floor(at)));
    return {offset.x * tween.end[0], (tween.bend == 0 ? offset.x : offset.y) * tween.end[1]};
}

static Values Punched(const State& tween, float part) {
    float swing = (1 - part) * std::sin(part * tween.steps * pi / 2);
    if (swing < 0) swing *= tween.bend;
    return {swing * tween.end[0], swing * tween.end[1]};
}

static Values Jumped(const State& tween, float part) {
    float hop = part * tween.steps;
    hop -= std::floor(hop);
    return {(tween.end[0] - tween.start[0]) * part, (tween.end[1] - tween.start[1]) * part + 4 * tween.bend * hop * (1 - hop)};
}

static Tween Along(Tween tween, Values (*path)(const State&, float), int steps, float bend, bool fades = true) {
    State& state = *tween.state;
    state.path = path;
    state.steps = std::max(steps, 1);
    state.bend = bend;
    state.fades = fades;
    return tween.SetEase(Ease::Linear);
}

// Vibrato counts the points of a second.
static int Points(int vibrato, float seconds) { return std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds)); }

Tween Tween::ShakePosition(Object& object, float seconds, Vec2 strength, int vibrato, float randomness, bool fadeOut) {
    return Along(LocalMove(object, strength, seconds), Shaken, Points(vibrato, seconds), randomness, fadeOut);
}
Tween Tween::ShakePosition(RectTransform& rect, float seconds, Vec2 strength, int vibrato, float randomness, bool fadeOut) {
    return Along(AnchoredMove(rect, strength, seconds), Shaken, Points(vibrato, seconds), randomness, fadeOut);
}
Tween Tween::ShakeScale(Object& object, float seconds, Vec2 strength, int vibrato) {
    return Along(Scale(object, strength, seconds), Shaken, Points(vibrato, seconds), 90);
}
Tween Tween::PunchScale(Object& object, Vec2 punch, float seconds, int vibrato, float elasticity) {
    return Along(Scale(object, punch, seconds), Punched, Points(vibrato, seconds), elasticity);
}
Tween Tween::Jump(Object& object, Vec2 to, float height, int jumps, float seconds) {
    return Along(LocalMove(object, to, seconds), Jumped, jumps, height);
}

// ---- Of components ----

Tween Tween::Colour(SpriteRenderer& sprite, Color to, float seconds) {
    return Change(sprite, to, seconds, [](auto& s) { return s.colour; }, [](auto& s, Color v) { s.colour = v; });
}
Tween Tween::Fade(SpriteRenderer& sprite, float to, float seconds) {
    return Change(sprite, to, seconds, [](auto& s) { return s.colour.a; }, [](auto& s, float v) { s.colour.a = v; });
}
Tween Tween::Colour(Graphic& graphic, Color to, float seconds) {
    return Change(graphic, to, seconds, [](auto& g) { return g.colour; }, [](auto& g, Color v) { g.colour = v; });
}
Tween Tween::Fade(Graphic& graphic, float to, float seconds) {
    return Change(graphic, to, seconds, [](auto& g) { return g.colour.a; }, [](auto& g, float v) { g.colour.a = v; });
}
Tween Tween::Fade(CanvasGroup& group, float to, float seconds) {
    return Change(group, to, seconds, [](auto& g) { return g.alpha; }, [](auto& g, float v) { g.alpha = v; });
}
Tween Tween::FillAmount(Image& image, float to, float seconds) {
    return Change(image, to, seconds, [](auto& i) { return i.fillAmount; },
                  [](auto& i, float v) { i.fillAmount = v; });
}
Tween Tween::AnchoredMove(RectTransform& rect, Vec2 to, float seconds) {
    return Change(rect, to, seconds, [](auto& r) { return r.AnchoredPosition(); }, [](auto& r, Vec2 v) { r.AnchoredPosition(v); });
}
Tween Tween::AnchoredMoveX(RectTransform& rect, float to, float seconds) {
    return Change(rect, to, seconds, [](auto& r) { return r.AnchoredPosition().x; },
                  [](auto& r, float x) { r.AnchoredPosition({x, r.AnchoredPosition().y}); });
}
Tween Tween::AnchoredMoveY(RectTransform& rect, float to, float seconds) {
    return Change(rect, to, seconds, [](auto& r) { return r.AnchoredPosition().y; },
                  [](auto& r, float y) { r.AnchoredPosition({r.AnchoredPosition().x, y}); });
}
Tween Tween::Size(RectTransform& rect, Vec2 to, float seconds) {
    return Change(rect, to, seconds, [](auto& r) { return r.SizeDelta(); }, [](auto& r, Vec2 v) { r.SizeDelta(v); });
}
Tween Tween::Value(Slider& slider, float to, float seconds) {
    return Change(slider, to, seconds, [](auto& s) { return s.Value(); }, [](auto& s, float v) { s.Value(v); });
}
Tween Tween::Volume(AudioSource& source, float to, float seconds) {
    return Change(source, to, seconds, [](auto& s) { return s.Volume(); }, [](auto& s, float v) { s.Volume(v); });
}
Tween Tween::Size(Camera& camera, float to, float seconds) {
    return Change(camera, to, seconds, [](auto& c) { return c.size; }, [](auto& c, float v) { c.size = v; });
}
Tween Tween::Number(Material& material, const char* name, float to, float seconds) {
    return Number(material, [&material, name] { return material.Number(name); },
                  [&material, name](float value) { material.Number(name, value); }, to, seconds);
}
Tween Tween::TimeScale(float to, float seconds) {
    return Number([] { return Clock::timeScale; }, [](float value) { Clock::timeScale = value; }, to, seconds).SetUnscaled();
}

// ---- Of numbers, and calls ----

Tween Tween::Number(std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
    Tween tween;
    tween.state = Make(seconds);
    tween.state->get = std::move(get);
    tween.state->set = std::move(set);
    tween.state->end = {to};
    return tween;
}
Tween Tween::Number(const Mortal& owner, std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
    Tween tween = Number(std::move(get), std::move(set), to, seconds);
    tween.state->life = &owner;
    tween.state->hasLife = true;
    return tween.SetTarget(owner);
}
Tween Tween::DelayedCall(float seconds, Action action) {
    Tween tween;
    tween.state = Make(0);
    return tween.SetDelay(seconds).OnComplete(std::move(action));
}
Tween Tween::DelayedCall(const Mortal& owner, float seconds, Action action) {
    Tween tween = DelayedCall(seconds, std::move(action));
    tween.state->life = &owner;
    tween.state->hasLife = true;
    return tween.SetTarget(owner);
}

// ---- Settings ----

namespace {

// A handle that names no tween yet begins an empty sequence.
State& StateOf(Tween& tween) {
    if (!tween.state) tween.state = Make(0);
    return *tween.state;
}

Hold HoldOf(const Mortal* owner) { return owner ? Hold(owner) : Hold(); }

Tween& StartFrom(Tween& tween, const Values& value) {
    State& state = StateOf(tween);
    state.start = value;
    state.hasStart = true;
    Write(state, value);
    return tween;
}

}  // namespace

Tween& Tween::SetEase(Ease ease, float overshoot) {
    StateOf(*this).ease = ease;
    state->overshoot = overshoot;
    return *this;
}
Tween& Tween::SetDelay(float seconds) { return StateOf(*this).delay = seconds, *this; }
Tween& Tween::SetLoops(int count, bool backAndForth) {
    StateOf(*this).loops = count == 0 ? 1 : count;
    state->isBackAndForth = backAndForth;
    return *this;
}
Tween& Tween::SetUnscaled(bool unscaled) {
    StateOf(*this).isUnscaled = unscaled;
    state->begin = Now(*state);
    return *this;
}
Tween& Tween::From(Vec2 value) { return StartFrom(*this, Pack(value)); }
Tween& Tween::From(float value) { return StartFrom(*this, {value, value, value, value}); }  // one number counts for both axes
Tween& Tween::From(Color value) { return StartFrom(*this, Pack(value)); }
Tween& Tween::SetTarget(const TweenTarget& target) {
    Leave(StateOf(*this));
    state->target = target.id;
    if (state->isActive) Join(*state);
    return *this;
}
Tween& Tween::LinkTo(Object& object) {
    StateOf(*this).link = &object;
    state->hasLink = true;
    return *this;
}

Tween& Tween::OnStart(Action action) { return OnStart(nullptr, std::move(action)); }
Tween& Tween::OnUpdate(Action action) { return OnUpdate(nullptr, std::move(action)); }
Tween& Tween::OnComplete(Action action) { return OnComplete(nullptr, std::move(action)); }
Tween& Tween::OnKill(Action action) { return OnKill(nullptr, std::move(action)); }
Tween& Tween::OnStart(const Mortal* owner, Action action) { return StateOf(*this).onStart = {std::move(action), HoldOf(owner)}, *this; }
Tween& Tween::OnUpdate(const Mortal* owner, Action action) { return StateOf(*this).onUpdate = {std::move(action), HoldOf(owner)}, *this; }
Tween& Tween::OnComplete(const Mortal* owner, Action action) { return StateOf(*this).onComplete = {std::move(action), HoldOf(owner)}, *this; }
Tween& Tween::OnKill(const Mortal* owner, Action action) { return StateOf(*this).onKill = {std::move(action), HoldOf(owner)}, *this; }

void Tween::Kill(bool complete) { if (state) ::Kill(*state, complete); }
void Tween::Pause() { if (state) ::Pause(*state, true); }
void Tween::Resume() { if (state) ::Pause(*state, false); }
bool Tween::IsActive() const { return state && state->isActive; }
bool Tween::IsPlaying() const { return IsActive() && !state->isHalted; }
WaitFor Tween::Finished() const {
    return Until([tween = *this] { return !tween.IsActive(); });
}

// ---- Sequences ----

Sequence::Sequence() = default;

static Sequence& Add(Sequence& sequence, double at, const Tween& tween) {
    if (!tween.state || Length(*tween.state) > 1e9) throw ArgumentError("tween", "only one that ends can be a part of a sequence");
    State& state = StateOf(sequence);
    auto place = std::ranges::upper_bound(state.members, at, {}, &State::Member::at);
    state.members.insert(place, {at, tween.state});
    tween.state->sequence = &state;
    state.lastAt = at;
    state.seconds = std::max(state.seconds, at + tween.state->delay + Length(*tween.state));
    return sequence;
}

Sequence& Sequence::Append(const Tween& tween) { return Add(*this, StateOf(*this).seconds, tween); }
Sequence& Sequence::AppendCallback(Action action) { return Append(DelayedCall(0, std::move(action))); }
Sequence& Sequence::AppendInterval(float seconds) {
    Tween pause;
    pause.state = Make(seconds);
    return Append(pause);
}
Sequence& Sequence::Join(const Tween& tween) { return Add(*this, StateOf(*this).lastAt, tween); }
Sequence& Sequence::Insert(float at, const Tween& tween) { return Add(*this, at, tween); }

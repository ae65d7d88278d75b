#include "engine/draw/Particles.h"

#include <algorithm>
#include <random>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/Batch.h"

COMPONENT(ParticleSystem);

namespace {

// Values at the start of a life, after each third, and at its end.
struct Curve {
    float keys[4];
    // A template's own, where it has one.
    Curve Or(const std::vector<float>& own) const { return own.size() == 4 ? Curve{{own[0], own[1], own[2], own[3]}} : *this; }
    float At(float part) const {
        const float place = std::clamp(part, 0.0f, 1.0f) * 3;
        const int key = std::min(2, static_cast<int>(place));
        return Lerp(keys[key], keys[key + 1], place - static_cast<float>(key));
    }
};

using enum ParticleRecipe;

struct Recipe {
    float apart;           // share of a life over which they start; 0: all at once
    float area;            // they start this far around, in sizes
    float heading;         // degrees, the middle of the spread
    float drag;            // share of the speed lost in a second
    Curve size, alpha;
    float turn, spin;      // degrees, and degrees a second, at most
    float sweep;           // degrees in a life, the same for all
    float sway;            // sideways, in sizes
    bool isRough;          // sizes and lives differ
    bool staysBehind;      // when the object moves on
    float flash;           // a glow at the start, in sizes
};
constexpr Recipe recipes[] = {
    //            apart area head drag  size                    alpha             turn spin sweep sway rough stays flash
    /* Burst  */ {0,    .2f, 180, 4,    {1, .9f, .6f, .1f},     {1, 1, .9f, 0},   180, 240, 0,    0,    1,    1,    5},
    /* Ring   */ {.5f,  0,   180, 0,    {.1f, .7f, .92f, 1},    {1, .8f, .4f, 0}, 0,   0,   0,    0,    0,    0,    0},
    /* Slash  */ {.3f,  0,   180, 0,    {.8f, 1, 1.06f, 1.1f},  {1, 1, .5f, 0},   0,   0,   70,   0,    0,    0,    0},
    /* Rise   */ {.8f,  1,   90,  1,    {.2f, 1.1f, 1, .9f},    {1, 1, .9f, 0},   0,   0,   0,    .25f, 1,    1,    0},
    /* Strike */ {0,    0,   90,  0,    {1, 1, 1, 1},           {1, 1, .6f, 0},   0,   0,   0,    0,    0,    1,    2},
    /* Beam   */ {0,    0,   180, 0,    {.3f, 1, .8f, 0},       {1, 1, 1, .6f},   0,   0,   0,    0,    0,    0,    2},
    /* Flyer  */ {1,    .3f, 180, 0,    {.5f, 1, 1, .7f},       {.6f, 1, 1, 0},   0,   0,   0,    .5f,  1,    1,    0},
    /* Mark   */ {0,    0,   180, 0,    {.8f, 1, 1, 1},         {0, 1, .8f, 0},   0,   0,   0,    0,    0,    0,    0},
    /* Growth */ {.4f,  .9f, 90,  0,    {0, 1.1f, 1, 0},        {1, 1, 1, 1},     8,   0,   0,    0,    1,    0,    0},
    /* Cloud  */ {.7f,  .6f, 90,  1.5f, {.5f, .9f, 1.1f, 1.3f}, {0, .8f, .5f, 0}, 180, 30,  0,    0,    1,    1,    0},
    /* Bolt   */ {0,    0,   180, 0,    {1, 1, .8f, .5f},       {1, 1, .8f, 0},   0,   0,   0,    0,    0,    0,    0},
    /* Fall   */ {0,    0,   180, 0,    {.7f, .8f, .9f, 1},     {1, 1, 1, 1},     0,   0,   0,    0,    0,    0,    0},
    /* Trail  */ {1,    0,   180, 0,    {1, 1, 1, 1},           {1, 1, 1, 1},     0,   0,   0,    0,    0,    1,    0},
};

// Lightning and the like are there at once; all else falls.
bool IsTall(const Sprite& picture) { return picture.Size().y > picture.Size().x * 1.6f; }

std::vector<ParticleSystem*> playing;

// Chance of its own: whether an effect is seen must not change the game.
std::minstd_rand chance;
float Random(float min, float max) { return min + (max - min) * static_cast<float>(chance() & 0xffffff) / 0xffffff; }

const AtStart reset(AtStart::ResetStatics, [] { playing.clear(), chance.seed(1); });

constexpr float fallTime = 0.35f;   // share of its life until what falls has landed
constexpr float fallHeight = 4;     // units
constexpr float flashTime = 0.18f;  // s
constexpr int mostFlashes = 4;      // in a picture; more would whiten the room
int flashes = 0, crowd = 0;         // crowd: effects that are seen
constexpr float quietRadius = 1.6f;  // units
constexpr float early = 0.001f;     // of its life, so that one that loops comes in the frame in which the last one goes

// The fuller the room, the paler what lies on its floor, and the halo of lightning.
float Calm() { return std::clamp(1.2f - static_cast<float>(crowd) / 70, 0.55f, 1.0f); }

// A strip of one picture through many points, without gaps or seams where it bends.
struct Joint { Vec2 at; float width; Color colour; };
void Ribbon(const Sprite& picture, const std::vector<Joint>& joints) {
    if (joints.size() < 2 || picture->parts.empty()) return;
    const SpritePart& part = picture->parts[0];
    const float across = part.source.Centre().x, low = part.source.min.y, high = part.source.Max().y;
    auto side = [&](std::size_t i) {
        const Vec2 way = joints[std::min(i + 1, joints.size() - 1)].at - joints[i > 0 ? i - 1 : 0].at;
        return Turned(way.Normalized(), 90) * (joints[i].width / 2);
    };
    for (std::size_t i = 0; i + 1 < joints.size(); ++i) {
        const Joint &from = joints[i], &to = joints[i + 1];
        const Vec2 a = side(i), b = side(i + 1);
        Batch::Quad({{from.at - a, {across, low}, from.colour}, {to.at - b, {across, low}, to.colour},
                     {from.at + a, {across, high}, from.colour}, {to.at + b, {across, high}, to.colour}}, part.page);
    }
}

// A number between -1 and 1 that is always the same for the same question.
float Scatter(int a, int b) {
    std::uint32_t n = static_cast<std::uint32_t>(a) * 747796405u + static_cast<std::uint32_t>(b) * 2891336453u;
    n = (n ^ n >> 15) * 2246822519u, n ^= n >> 13;
    return static_cast<float>(n & 0xffff) / 32768 - 1;
}

}  // namespace

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    leader = ThisObject().FindAbove<SpriteRenderer>();
    playing.push_back(this);
    if (playOnEnable) Play();
}

void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    std::ranges::replace(playing, this, nullptr);
    Clear();
}

void ParticleSystem::Play() {
    isPlaying = true;
    emitted = 0, age = -delay;
}
int ParticleSystem::Crowd() { return crowd; }
void ParticleSystem::Stop() { isPlaying = false; }
void ParticleSystem::Clear() {
    isPlaying = false;
    particles.clear();
}

Affine ParticleSystem::Place() const {
    const auto sprite = leader.As<SpriteRenderer>();
    const bool isFlipped = flipX != (sprite && sprite->flipX);
    return ThisObject().ToWorld() * Affine{{isFlipped ? -1.0f : 1.0f, 0}, {0, 1}, {}};
}

void ParticleSystem::Emit() {
    const Recipe& how = recipes[Int(recipe)];
    const bool isDebris = recipe == Strike && emitted > 0;  // of what falls first
    Particle particle;
    const float heading =
        isDebris ? Random(20, 160) : how.heading + Random(-spread, spread) / 2 * (how.isRough ? 1.0f : 0.0f);
    const float rough = how.isRough || isDebris ? Random(0.7f, 1.15f) : 1;
    if (count > 1)  // a single one stands in the middle
        particle.position = Turned({size * how.area * std::sqrt(Random(0, 1)), 0}, Random(0, 360));
    if (recipe == Growth) particle.position.y *= 0.4f;  // it grows on a floor seen from the side
    if (recipe != Beam && recipe != Strike && recipe != Mark && recipe != Growth && recipe != Bolt && recipe != Fall) particle.velocity = Turned({speed * rough, 0}, heading);
    if (isDebris)
        particle.velocity = Turned({std::max(speed, 2.0f) * rough, 0}, heading),
        particle.age = IsTall(picture) ? 0 : -fallTime * seconds;
    particle.life = seconds * (how.isRough ? Random(0.75f, 1.1f) : 1);
    particle.size = size * rough * (isDebris ? 0.3f : 1);
    particle.rotation = Random(-how.turn, how.turn) / 2;
    particle.spin = isDebris ? Random(-400, 400) : Random(-how.spin, how.spin);
    particle.colour = colours.empty() ? 0 : static_cast<int>(chance() % colours.size());
    if (how.staysBehind) {
        const Affine place = Place();
        particle.position = place * particle.position;
        particle.velocity = place.Direction(particle.velocity);
    }
    particles.push_back(particle);
}

void ParticleSystem::Update(float delta) {
    if (!IsPlaying()) return;
    const Recipe& how = recipes[Int(recipe)];
    age += delta;
    if (age < 0) return;
    if (isPlaying && recipe == Trail) {
        const Vec2 here = ThisObject().Position();
        if (particles.empty() || Distance(particles.back().position, here) > 0.06f)
            particles.push_back({here, {}, 0, seconds, size, 0, 0, 0});
        else particles.back().age = 0;  // it rests
        if (!loop && age >= seconds) isPlaying = false;
    } else if (isPlaying) {
        const float all = static_cast<float>(count);
        const float pause = std::max(seconds, 0.01f) / all;
        const float due = loop             ? age / pause + 1 + early
                          : how.apart == 0 ? all
                                           : std::min(all, 1 + age * all / (how.apart * seconds));
        for (; emitted + 1 <= due && particles.size() < 500; ++emitted) {
            Emit();
            if (loop) particles.back().age += std::max(age - emitted * pause, 0.0f) - delta;  // the frame came a little late
        }
        if (!loop && emitted >= all) isPlaying = false;
    }
    const float kept = std::exp(-how.drag * delta);
    for (Particle& particle : particles) {
        particle.age += delta;
        if (particle.age < 0) continue;
        particle.velocity = particle.velocity * kept -
                            Vec2{0, (particle.spin != 0 && recipe == Strike ? gravity + 9 : gravity) * delta};
        particle.position += particle.velocity * delta;
        particle.rotation += particle.spin * delta;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life * (1 - early); });
    if (!IsPlaying()) Stopped.RaiseGuarded();
}

// By index: a listener may hide this effect, or show another.
void ParticleSystem::UpdateAll() {
    flashes = 0;
    crowd = static_cast<int>(std::ranges::count_if(playing, [](ParticleSystem* system) { return system && system->IsPlaying(); }));
    for (std::size_t i = 0; i < playing.size(); ++i)
        if (ParticleSystem* system = playing[i]) system->Update(system->unscaled ? Clock::unscaledDelta : Clock::delta);
    std::erase(playing, nullptr);
}

Rectangle ParticleSystem::Bounds() const {
    if (particles.empty()) return {};
    const Vec2 scale = ThisObject().Scale();
    const float reach = (std::abs(speed) * std::max(1.0f, seconds) + size * 6 + fallHeight) *
                        std::max(std::abs(scale.x), std::abs(scale.y));
    return {ThisObject().Position() - Vec2{reach, reach}, Vec2{reach, reach} * 2};
}

// Two strips: light in its colour, and a thin white core.
void ParticleSystem::DrawBolt(const Particle& particle, float alpha) const {
    const Affine place = Place();
    const int shape = static_cast<int>(particle.age / 0.05f) + static_cast<int>(ThisObject().Id() % 1000) * 64;
    const Color colour = colours.empty() ? white : colours[0];
    const bool isFromAbove = count > 1;  // its far end is lost in the dark
    auto draw = [&](Vec2 from, Vec2 to, float width, int seed) {
        const Vec2 way = to - from;
        const int steps = std::max(2, static_cast<int>(way.Length() / 0.32f));
        static std::vector<Joint> halo, core;
        halo.clear(), core.clear();
        for (int i = 0; i <= steps; ++i) {
            const float part = static_cast<float>(i) / static_cast<float>(steps);
            const float off = i == 0 || i == steps ? 0 : Scatter(seed, i) * std::min(0.2f, way.Length() * 0.12f);
            const Vec2 at = place * (from + way * part + Turned(way.Normalized(), 90) * off);
            const float seen = alpha * (isFromAbove ? std::min(1.0f, (1 - part) * 2.5f) : 1);
            halo.push_back({at, width, colour.WithAlpha(seen * Calm())});
            core.push_back({at, width * 0.35f, Lerp(white, colour, 0.35f).WithAlpha(seen)});
        }
        Ribbon(picture, halo);
        Ribbon(picture, core);
    };
    const Vec2 end{-speed, 0};
    draw({}, end, particle.size, shape);
    for (int branch = 1; branch < count; ++branch) {
        const Vec2 root = end * (0.35f + 0.2f * static_cast<float>(branch) + 0.1f * Scatter(shape, 90 + branch));
        draw(root, root + Turned(Vec2{0.7f, 0}, branch % 2 ? 35 : -35), particle.size * 0.5f, shape + 7 * branch);
    }
}

void ParticleSystem::DrawTrail() const {
    const Color colour = colours.empty() ? white : colours[0];
    static std::vector<Joint> joints;
    joints.clear();
    for (const Particle& particle : particles) {
        const float left = 1 - particle.age / particle.life;
        joints.push_back({particle.position, size * left, colour.WithAlpha(colour.a * left)});
    }
    if (isPlaying) joints.push_back({ThisObject().Position(), size, colour});
    Ribbon(picture, joints);
}

void ParticleSystem::Draw() {
    if (!picture) return;
    if (recipe == Trail) return DrawTrail();
    const Recipe& how = recipes[Int(recipe)];
    const Affine place = Place();
    const Vec2 whole = picture.Size();
    const float unit = 1 / std::max({whole.x, whole.y, 0.001f});
    const bool looksAhead = whole.x > whole.y * 1.6f || recipe == Flyer;
    // What stays behind keeps the size of the object, no more.
    const float grown = place.y.Length();
    const Affine space =
        how.staysBehind ? Affine{{place.x.x < 0 && !looksAhead ? -grown : grown, 0}, {0, grown}, {}} : place;

    static const Sprite glow = "Effect_Glow", spark = "Effect_Spark", trail = "Effect_Trail";
    if (how.flash > 0 && !particles.empty()) {
        const float since = age - (recipe == Strike && !IsTall(picture) ? fallTime * seconds : 0);
        if (since >= 0 && since < flashTime && Distance(place.origin, quiet) > quietRadius && flashes++ < mostFlashes) {
            const float part = since / flashTime, width = size * how.flash * (0.6f + 0.4f * part);
            const Color colour = colours.empty() ? white : Lerp(white, colours[0], 0.6f);
            Batch::Picture(glow, place, {{-width / 2, -width / 2}, {width, width}},
                           colour.WithAlpha((1 - part) * 0.8f));
        }
    }

    const float calm = sortingLayer == "Trap" ? Calm() : 1;
    const Curve sizeCurve = how.size.Or(sizes), alphaCurve = how.alpha.Or(alphas);
    for (const Particle& particle : particles) {
        if (particle.age < 0) continue;
        const float part = particle.age / particle.life;
        if (recipe == Bolt) {
            DrawBolt(particle, alphaCurve.At(part));
            continue;
        }
        float grow = sizeCurve.At(part), alpha = alphaCurve.At(part) * calm;
        Color colour = colours.empty() ? white : colours[static_cast<std::size_t>(particle.colour)];
        colour = Lerp(white, colour, std::min(1.0f, 0.4f + part * 4));  // all begins a little hotter
        Vec2 at = particle.position;
        float rotation = particle.rotation + how.sweep * (part - 0.5f);
        if (how.sway > 0 && (count > 1 || recipe == Flyer)) {
            const Vec2 way = particle.velocity.Normalized();
            at += Vec2{-way.y, way.x} * (std::sin(particle.age * 7 + particle.size * 90) * how.sway * particle.size);
        }
        if (looksAhead && particle.velocity != Vec2{})
            rotation = std::atan2(-particle.velocity.y, -particle.velocity.x) / degrees;

        const float scale = particle.size * unit * grow;
        Affine placed = how.staysBehind ? Affine::Of(at, rotation, {space.x.x * scale, space.y.y * scale})
                                        : space * Affine::Of(at, rotation, {scale, scale});
        if (recipe == Beam) {
            placed = space;
            const float width = size * grow;
            Batch::Picture(picture, placed, {{-speed, -width / 2}, {speed, width}}, colour.WithAlpha(colour.a * alpha));
            continue;
        }
        if (recipe == Strike && particle.spin == 0) {
            const bool isTall = IsTall(picture);
            const float height = isTall ? 0 : fallHeight * std::max(0.0f, 1 - part / fallTime);
            if (!isTall && part > fallTime) alpha *= std::max(0.0f, 1 - (part - fallTime) * 4);
            if (isTall) alpha *= std::fmod(particle.age, 0.08f) < 0.055f ? 1.0f : 0.35f;
            placed.origin += Vec2{0, (height + whole.y * scale / 2) * grown};
        }
        if (recipe == Fall) placed.origin += Vec2{0.35f, 1} * (speed * (1 - part * (0.6f + 0.4f * part)));
        if (recipe == Mark && alphas.empty()) alpha *= 0.65f + 0.35f * std::sin(particle.age * 14);
        if (recipe == Growth) {
            placed = space * Affine::Of(at, rotation, {particle.size * unit * std::min(1.0f, grow * 1.5f), scale});
            placed.origin += placed.Direction({0, whole.y * picture->pivot.y});
        }
        if (recipe == Flyer) {
            const float length = particle.size * 2.2f * std::min(1.0f, part * 4);
            Batch::Picture(trail, Affine::Of(at, rotation, {grown, grown}),
                           {{0, -particle.size / 3}, {length, particle.size / 1.5f}},
                           colour.WithAlpha(colour.a * alpha * 0.6f));
        }
        const bool isSplinter = recipe == Strike && particle.spin != 0 && IsTall(picture);
        if (isSplinter) placed = Affine::Of(at, rotation, {particle.size * 1.5f, particle.size * 1.5f});
        Batch::Picture(isSplinter ? spark : picture, placed, colour.WithAlpha(colour.a * alpha));
    }
}

#include "world/VisualBehaviours.h"

#include "characters/Character.h"
#include "characters/Player.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "flow/GameManager.h"
#include "framework/Managers.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(AutoRotate);
COMPONENT(Drift);
COMPONENT(Noise);
COMPONENT(AbyssSpiralRotate);
COMPONENT(Light2D);
COMPONENT(SpriteLayerSort);
COMPONENT(SeeThrough);
COMPONENT(GiveWay);
COMPONENT(StandOut);
COMPONENT(GoAlong);
COMPONENT(ParticleAnimatorAutoDisable);
COMPONENT(SpriteParticle);
COMPONENT(ParticleSystemAutoDestroy);

static void Turn(Object& object, float degreesOn) { object.LocalRotation(std::fmod(object.LocalRotation() + degreesOn, 360.f)); }

void AutoRotate::Tick(float deltaTime) { Turn(ThisObject(), rotationSpeed * deltaTime); }

void Drift::OnCreated() { place = ThisObject().LocalPosition(), size = ThisObject().LocalScale(); }

void Drift::OnEnabled() {
    Object& object = ThisObject();
    Tweens::Kill(object);
    object.LocalPosition(place);
    object.LocalScale(size);
    Tween::LocalMove(object, place + way, seconds).SetEase(ease).SetDelay(delay);
    Tween::Scale(object, size * growth, seconds).SetEase(ease).SetDelay(delay);
    if (fades > 0)
        for (auto& picture : object.AllBelow<SpriteRenderer>()) Tween::Fade(*picture, 0, fades).SetDelay(delay + seconds - fades);
}

Routine Noise::Play() {
    co_await Seconds(delay);
    services.Sound->PlayOneShotSFX(clip);
}

void AbyssSpiralRotate::Tick(float deltaTime) {
    Turn(*ringA, ringASpeed * deltaTime);
    Turn(*ringB, -ringBSpeed * deltaTime);
}

void Light2D::OnFirstFrame() {
    for (Object* light : ThisObject().Children())
        Tween::ShakeScale(*light, 5, {0.05f, 0.05f}, 2).SetLoops(-1).LinkTo(*light);
}

void SpriteLayerSort::OnEnabled() {
    if (!renderer) renderer = Beside<SpriteRenderer>();
    if (!renderer) return;
    RefreshSortingOrder();
    if (isUpdate) tick = TickBinding::EachFrame(*this);
}

void SpriteLayerSort::RefreshSortingOrder() { renderer->sortingOrder = Character::DepthAt(ThisObject().Position().y) + offset; }

void SeeThrough::OnLateTick() {
    auto hero = services.Game->CurPlayer();
    if (!hero || !renderer) return;
    auto hides = [this, size = renderer->sprite.Size()](const Object& who) {
        const Vec2 way = who.Position() - ThisObject().Position();
        return way.y > 0.4f && way.y < size.y - 0.2f && std::abs(way.x) < size.x * 0.3f;
    };
    const bool isInTheWay = hides(hero->ThisObject()) || (other && other->IsActive() && hides(*other));
    const float goal = isInTheWay ? alpha : 1, step = Clock::delta * 5;  // 0.12 s
    shown = shown < goal ? std::min(goal, shown + step) : std::max(goal, shown - step);
    renderer->colour.a = shown;
}

void GiveWay::OnTick() {
    constexpr float near = 1.5f;   // cells
    const auto hero = services.Game->CurPlayer();
    picture->SetActive(!hero || Distance(hero->ThisObject().Position(), ThisObject().Position()) > near);
}

void StandOut::OnTick() {
    constexpr float calm = 8, crowded = 16;  // effects
    const Vec2 here = ThisObject().Position();
    ParticleSystem::quiet = here;
    if (ring) ring->sprite = Danger::IsAt(here) ? "Here_Danger" : "Here";
    const float goal = std::clamp((static_cast<float>(ParticleSystem::Crowd()) - calm) / (crowded - calm), 0.0f, 1.0f);
    shown += std::clamp(goal - shown, -2 * Clock::delta, 8 * Clock::delta);
    for (auto& body : bodies) if (body) body->outline = Color::Hex(0xdff6ff).WithAlpha(shown);
}

void StandOut::OnDisabled() { ParticleSystem::quiet = {1e6f, 0}; }

void GoAlong::OnCreated() { wearer = ThisObject().FindAbove<Character>(), place = ThisObject().LocalPosition(); }

void GoAlong::OnLateTick() {
    const SpriteRenderer& body = *wearer->thisRenderer;
    const Vec2 part{0, height}, away = Affine::Of(body.pose.offset, body.pose.rotation, body.pose.scale) * part - part;
    const bool isMirrored = ThisObject().Parent()->LocalScale().x < 0;  // some turn with him already
    ThisObject().LocalPosition(place + Vec2{body.flipX != isMirrored ? -away.x : away.x, away.y});
    if (auto picture = Beside<SpriteRenderer>()) picture->pose.tint.a = body.pose.tint.a;
}

void ParticleAnimatorAutoDisable::OnEnabled() {
    if (!animator) animator = Beside<Animator>();
    if (animator) Start(HideAtEnd());
}

Routine ParticleAnimatorAutoDisable::HideAtEnd() {
    co_await Until([this] { return animator->NormalizedTime() >= 0.9f; });
    ThisObject().SetActive(false);
}

static void ReturnOrDestroy(Object& effect) {
    if (!services.ObjectPools->TryReturnOwnedInstance(&effect)) effect.Destroy();
}

void SpriteParticle::OnEnabled() {
    if (!animator) animator = ThisObject().FindBelow<Animator>();
    if (autoDestroy && animator) Start(ReturnAtEnd());
}

Routine SpriteParticle::ReturnAtEnd() {
    animator->SetBool("Particle", true);
    co_await PlayedAnimation(animator, "Particle");
    ReturnOrDestroy(ThisObject());
}

void ParticleSystemAutoDestroy::OnCreated() {
    all = ps ? std::vector{ps} : ThisObject().AllBelow<ParticleSystem>();
    for (auto& system : all) system->Stopped.Add(this, &ParticleSystemAutoDestroy::Return);
    if (all.empty()) Log::Warning("[ParticleSystemAutoDestroy] ParticleSystem is missing on " + ThisObject().name + ".");
}

void ParticleSystemAutoDestroy::Return() {
    if (std::ranges::none_of(all, [](auto& system) { return system->IsPlaying(); })) ReturnOrDestroy(ThisObject());
}

#include "world/DamageText.h"

#include <limits>

#include "characters/Foes.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(DamageText);

struct Look { Color colour; float pop; };  // how far it grows
static Look LookOf(DamageTarget target) {
    switch (target) {
    case DamageTarget::playerHP: return {{1, 0.6f, 0.54f, 1}, 1.8f};
    case DamageTarget::playerShield: return {{0.5f, 0.84f, 1, 1}, 1.8f};
    case DamageTarget::playerBackHit: return {{0.99609375f, 0.15625f, 0.8125f, 1}, 2.5f};
    case DamageTarget::gold: return {{1, 0.84f, 0.31f, 1}, 1.5f};
    default: return {{0.93f, 0.9f, 1, 1}, 1.15f};
    }
}

static bool IsOfHero(DamageTarget target) { return target == DamageTarget::playerHP || target == DamageTarget::playerShield; }
static bool IsOfMonster(DamageTarget target) { return target == DamageTarget::enemy || target == DamageTarget::playerBackHit; }

static float WiderSide(Vec2 place) { return place.x * 2 < static_cast<float>(services.Grid->numOfX) ? 1 : -1; }

// Who stands right below the hero has his number on the hero's chest, so it starts beside him.
static float WayAround(Vec2 place) {
    const Ref<Player> hero = services.Game->CurPlayer();
    if (!hero) return 0;
    const Vec2 off = hero->ThisObject().Position() - place;
    return std::abs(off.x) > 0.5f || off.y < 0.5f || off.y > 1.5f ? 0 : WiderSide(place);
}

// Where there is no room over the hero, what he loses or finds stands beside him, not over a foe whose loss it would seem.
static float FreeSide(Vec2 place) {
    const float side = WiderSide(place);
    const Ref<Player> hero = services.Game->CurPlayer();
    return hero && hero->ThisNode && FoeAt(hero->ThisNode->GetNode(static_cast<int>(side), 0)) ? -side : side;
}

// In a room's upper row it stays below the display.
static float HighestPlace() {
    constexpr float half = 0.25f;  // of a number's height
    const bool isDisplayed = services.Ui && services.Ui->hud && services.Game->mainCamera;
    return isDisplayed ? services.Ui->Hud().LowerEdge() - half : std::numeric_limits<float>::max();
}

void DamageText::Show(int amount, DamageTarget target, Vec2 place) {
    kind = target, sum = amount, victim = place;
    highest = HighestPlace();
    const float above = IsOfHero(target) ? 1.2f : 0.6f;  // over the bar that shows what is left
    const bool hasRoom = IsOfMonster(target) || place.y + above < highest;
    way = IsOfMonster(target) ? WayAround(place) : hasRoom ? 0 : FreeSide(place);
    ThisObject().LocalPosition({place.x + way * 0.7f, hasRoom ? place.y + above : std::min(place.y + 0.6f, highest)});
    Write();
}

// Those that can still be read, the oldest first. The more there are, the longer each one takes what follows.
static std::vector<DamageText*> readable;
static const AtStart reset(AtStart::ResetStatics, [] { readable.clear(); });
constexpr float readTime = 0.4f;  // s

Ref<Object> DamageText::TryAdd(int amount, DamageTarget target, Vec2 place) {
    constexpr float atOnce = 0.25f;  // s; until it has risen, the next one would cover it
    constexpr std::size_t many = 30;
    if (!IsOfMonster(target)) return nullptr;
    const float patience = readable.size() > many ? readTime : atOnce;
    for (DamageText* one : readable) {
        if (one->timer > patience || !IsOfMonster(one->kind) || Distance(place, one->victim) > 0.5f) continue;
        one->sum += amount;
        one->kind = std::max(one->kind, target);  // a blow from behind is seen as one
        one->Paint(LookOf(one->kind).colour);
        one->Write();
        return &one->ThisObject();
    }
    return nullptr;
}

void DamageText::Write() {
    const char* sign = kind == DamageTarget::gold ? "+" : IsOfHero(kind) && sum > 0 ? "-" : "";
    Beside<WorldText>()->Text(sign + std::to_string(sum));
}

void DamageText::OnEnabled() {
    const Look look = LookOf(kind);
    timer = 0;
    readable.push_back(this);
    Beside<WorldText>()->colour = colour = look.colour;
    ThisObject().LocalScale(scale);
    if (autoDestroy) Start(ActiveParticle());
    Start(TextAnimation(look.pop));
}

void DamageText::OnDisabled() {
    std::erase(readable, this);
    Tweens::Kill(ThisObject());
}

Routine DamageText::ActiveParticle() {
    co_await Seconds(1);
    services.ObjectPools->PushToPool(&ThisObject());
}

Routine DamageText::TextAnimation(float pop) {
    auto chance = [](int from, int to) { return static_cast<float>(Random::Range(from, to)) * 0.01f; };
    co_await NextFrame;
    Object& object = ThisObject();
    Tween::Scale(object, scale * pop, 0.15f);
    const float drift = chance(-40, 40);
    Tween::LocalMoveX(object, object.LocalPosition().x + (way == 0 ? drift : way * std::abs(drift)), 1);
    const float start = object.LocalPosition().y;
    Tween::LocalMoveY(object, std::clamp(highest, start, start + chance(60, 80)), 0.4f).SetEase(Ease::OutExpo);
    co_await Seconds(0.3f);
    Tween::Scale(object, 0.05f, 0.7f);
    co_await Seconds(0.1f);
    Tween::LocalMoveY(object, object.LocalPosition().y + chance(-80, -60), 0.4f).SetEase(Ease::InQuad);
}

// Full colour while it is read, then away within as much.
void DamageText::OnTick() {
    timer += Clock::delta;
    if (timer > readTime) std::erase(readable, this);
    const float faded = std::clamp(timer / readTime - 1, 0.0f, 1.0f);
    const Color gone{1, 1, 1, 0};
    Beside<WorldText>()->colour = {colour.r + (gone.r - colour.r) * faded, colour.g + (gone.g - colour.g) * faded,
                                   colour.b + (gone.b - colour.b) * faded, colour.a + (gone.a - colour.a) * faded};
}

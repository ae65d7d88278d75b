#include "characters/FollowCamera.h"

#include <algorithm>
#include <cmath>

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"

COMPONENT(FollowCamera);

// Units. The rig stays this far inside the room, and one behind the hero.
constexpr float xAreaSize = 3, yAreaSize = 5, checkSize = 1;
// Higher in a hall, once the hero is in: the boss's bar hides its upper wall. With a folded menu the pad lies on the lower one.
constexpr float belowBossBar = 1.2f, belowBossBarFolded = 0.95f;
constexpr int widestStill = 10;                // columns of a room that the camera does not follow sideways
constexpr float stageEffectInterval = 0.1f;    // s

FollowCamera::FollowCamera() = default;

void FollowCamera::OnCreated() {
    Singleton::OnCreated();
    offset = downOffsetSize;
    if (night) usualNight = night->background.a;
}

void FollowCamera::OnEnabled() { stageEffectTick = TickBinding::Every(stageEffectInterval, *this); }

void FollowCamera::OnDisabled() {
    DisposeAndForget(stageEffectTick);
    underPanelOffsetTween.Kill();
}

void FollowCamera::OnFirstFrame() {
    if (!hasExplicitOffset) offset = downOffsetSize;
    if (ThisObject().ChildCount() == 0) return;
    if (auto camera = ThisObject().Child(0).Find<Camera>()) camera->background = lobbyColor;
}

// ---- Following ----

Vec2 FollowCamera::GetFollowPosition() {
    Ref<Player> hero = services.Game->CurPlayer();
    Ref<Map> room = services.Grid->curMap;
    if (!hero || !room) return ThisObject().Position();
    constexpr int firstFloorRoom = 16;
    const bool isHall = services.Grid->isBossMap;  // all of it is in sight
    const bool isWide = !isHall && (room->numOfX > widestStill || (services.Grid->IsInAbyss() && room->mapIndex >= firstFloorRoom));
    const float still = isHall && room->numOfX > widestStill ? static_cast<float>(room->numOfX / 2) - checkSize : xAreaSize;
    const bool isTall = room->numOfY > tallestStill;
    const Vec2 place = hero->ThisObject().Position();
    const float unfolded = std::clamp((offset.y - downOffsetSize.y) / (GetUnderPanelUpOffset().y - downOffsetSize.y), 0.0f, 1.0f);
    const float higher = isHall ? std::lerp(belowBossBarFolded, belowBossBar, unfolded) * std::clamp(place.y, 0.0f, 1.0f) : 0;
    return offset + Vec2{isWide ? std::max(place.x - checkSize, xAreaSize) : still,
                         (isTall ? std::max(place.y - checkSize, yAreaSize) : yAreaSize) + higher};
}

void FollowCamera::OnLateTick() {
    if (services.Game->FloorStart()) ThisObject().Position(GetFollowPosition());
}

void FollowCamera::LowFrequencyTick(float) {
    if (!abyssEffect) return;
    if (const bool isAbyss = services.Grid->IsInAbyss(); abyssEffect->ActiveSelf() != isAbyss) abyssEffect->SetActive(isAbyss);
}

// ---- Room for a panel below ----

void FollowCamera::Offset(Vec2 value) {
    offset = value;
    hasExplicitOffset = true;
}

Vec2 FollowCamera::GetUnderPanelUpOffset() const {
    return Lerp(downOffsetSize, upOffsetSize, std::clamp(underPanelUpOffsetFactor, 0.0f, 1.0f)) - Vec2{0, underPanelBottomClearance};
}

void FollowCamera::SetUnderPanelExpanded(bool expanded, float duration) {
    const Vec2 from = offset, to = expanded ? GetUnderPanelUpOffset() : downOffsetSize;
    hasExplicitOffset = true;
    underPanelOffsetTween.Kill();
    if (duration <= 0 || !IsActiveAndEnabled()) {
        offset = to;
        return;
    }
    underPanelOffsetTween = Tween::Number(*this, [] { return 0.0f; }, [=, this](float part) { offset = Lerp(from, to, part); }, 1, duration);
    underPanelOffsetTween.SetUnscaled();  // panels also open in a pause
}

void FollowCamera::DeepenNight(bool isDeep) {
    if (night) night->background.a = isDeep ? deepNight : usualNight;
}

// ---- Shaking ----

// The camera swings from one side of its rest to the other, and ends there. The first swing starts at rest, so it is half
// as long.
void FollowCamera::Shake(int index) {
    if (index < 0 || static_cast<std::size_t>(index) >= shakeTypes.size() || ThisObject().ChildCount() == 0) return;
    const std::pair now{Clock::frame, index};
    if (std::exchange(lastShake, now) == now) return;  // many can be hit at once
    const CameraShakeType& type = shakeTypes[static_cast<std::size_t>(index)];
    Object& lens = ThisObject().Child(0);
    Tweens::Kill(lens);
    lens.LocalPosition({});
    const float half = type.shakeTime / static_cast<float>(2 * type.shakeCount - 1);
    for (int i = 0; i < type.shakeCount; ++i) {
        const Vec2 way = type.shakeDirection == ShakeDirection::Vertical ? Vec2{0, 1} : Turned({1, 0}, Random::Range(0.0f, 360.0f));
        Tween swing = Tween::LocalMove(lens, way * (i % 2 == 0 ? type.shakePower : -type.shakePower), i == 0 ? half : 2 * half);
        if (i > 0) swing.SetDelay(static_cast<float>(2 * i - 1) * half);
        if (i > 0 && i == type.shakeCount - 1) swing.OnComplete(&lens, [&lens] { lens.LocalPosition({}); });
    }
}

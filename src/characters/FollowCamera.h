#pragma once

#include "engine/Tween.h"
#include "framework/Managers.h"
#include "framework/TickBinding.h"

class Camera;

ENUM(ShakeDirection, Vertical, Horizontal);
ENUM(ShakeType, Attack, Earthquake, EnemyAttack);

struct CameraShakeType {
    FIELD(float, shakeTime, 0.2f);   // s, in all
    FIELD(int, shakeCount, 4);
    FIELD(float, shakePower, 0.1f);  // units from rest
    FIELD(ShakeDirection, shakeDirection, ShakeDirection::Vertical);
};

// Follows the hero. The rig moves; its first child carries the camera and shakes.
class FollowCamera : public Singleton<FollowCamera>, public ILowFrequencyTickable {
public:
    FollowCamera();
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnLateTick() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    Vec2 GetFollowPosition();                 // where the rig belongs now
    void SetUnderPanelExpanded(bool expanded, float duration);  // the room stays in sight above a panel
    Vec2 GetUnderPanelUpOffset() const;
    Vec2 Offset() const { return offset; }
    void Offset(Vec2 value);
    void Shake(int index);                    // by ShakeType
    void DeepenNight(bool isDeep);            // where no light is, little can be seen

    // Of the camp, and of a run from its first room on
    static inline const Color lobbyColor = Color::Hex(0x0a1422), stageColor = Color::Hex(0x0a1422);
    FIELD(Vec2, upOffsetSize, (Vec2{1, -1.5f}));
    FIELD(Vec2, downOffsetSize, (Vec2{1, 0}));
    FIELD(float, underPanelUpOffsetFactor, 1);
    FIELD(float, underPanelBottomClearance, 0.5f);
    FIELD(int, tallestStill, 0);              // rows of a room that is seen whole, so that the camera needn't follow upwards
    FIELD(std::vector<CameraShakeType>, shakeTypes, {});
    FIELD(Ref<Object>, abyssEffect, nullptr);
    FIELD(Ref<Camera>, night, nullptr);
    FIELD(float, deepNight, 0.8f);            // of the light is missing

private:
    float usualNight = 0;
    Vec2 offset{1, 0};
    bool hasExplicitOffset = false;
    Tween underPanelOffsetTween;
    Handle stageEffectTick;
    std::pair<std::int64_t, int> lastShake{-1, 0};  // frame, kind
};

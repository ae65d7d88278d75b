#include "flow/ArcadeWaveMapStage.h"

#include "dungeon/PaletteSwapManager.h"
#include "dungeon/RoomExits.h"
#include "dungeon/Tile.h"
#include "engine/Animator.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "world/SoundManager.h"

COMPONENT(ArcadeWaveMapStage);

constexpr float pressTime = 0.3f, soundTime = 0.12f;  // s, after the step
constexpr float lockStart = 0.8f, lockEnd = 1, lockTime = 1;

bool IsStartButton(const Tile& tile) {
    return tile.TileTrigger == TileTrigger::Arcade && tile.triggerObj && tile.triggerObj->name.find("PushBtn") != std::string::npos;
}

ArcadeWaveMapStage::ArcadeWaveMapStage() : MapStage(MapType::MapSpecialEnemy) {}  // altars and door wait until nobody is left

void ArcadeWaveMapStage::OnEnabled() {
    MapStage::OnEnabled();
    services.PaletteSwap->PaintBeyond(*this);  // other rooms do it as somebody first comes through their door
    if (startButtonAnim) startButtonAnim->SetBool("Press", isPressed);
    ShowWay();
}

void ArcadeWaveMapStage::DoorSetting() {
    for (auto& door : DoorList) MarkExit(*services.Grid, *door);
}

void ArcadeWaveMapStage::ShowWay() {
    const ArcadeManager& arcade = *services.Arcade;
    if (BossRoomPointer) BossRoomPointer->SetActive(!arcade.IsWaveModeBossRoomUnLock && !arcade.isBossClear);
}

// ---- Its button ----

void ArcadeWaveMapStage::SetStartButton(bool isDown) {
    isPressed = isDown;
    Start(ButtonPress());
}

Routine ArcadeWaveMapStage::ButtonPress() {
    co_await Seconds(pressTime);
    if (startButtonAnim) startButtonAnim->SetBool("Press", isPressed);
}

void ArcadeWaveMapStage::ButtonPressSound() { Start(ButtonPressSoundOn()); }

Routine ArcadeWaveMapStage::ButtonPressSoundOn() {
    co_await Seconds(soundTime);
    services.Sound->PlayOneShotSFX(services.Sound->arcadeWaveStartSFX);
}

void ArcadeWaveMapStage::Locked() {
    if (!buttonLockOjbect || buttonLockOjbect->ActiveSelf()) return;
    Object& sign = *buttonLockOjbect;
    sign.SetActive(true);
    sign.LocalPosition({0, lockStart});
    Tween::LocalMoveY(sign, lockEnd, lockTime).LinkTo(sign).OnComplete(&sign, [&sign] { sign.SetActive(false); });
}

#pragma once

#include "dungeon/Door.h"
#include "dungeon/MapStage.h"

class Animator;

bool IsStartButton(const Tile& tile);  // whoever steps on it lets a wave come

// The arena of the arcade's waves. A button on its floor lets them come, and its door leads to whichever boss waits.
class ArcadeWaveMapStage : public MapStage {
public:
    ArcadeWaveMapStage();
    void OnEnabled() override;
    void DoorSetting() override;
    bool IsPlayable() const { return startButtonAnim && !ThisObject().AllBelow<Door>().empty(); }  // also of its template

    void SetStartButton(bool isDown);
    void ButtonPressSound();
    void Locked();                             // shows that it can't be pressed now
    void ShowWay();                            // to the boss who waits
    bool isPressed = true;                     // and in the way, until it comes up

    FIELD(Ref<Animator>, startButtonAnim);
    FIELD(Ref<Object>, buttonLockOjbect);
    FIELD(Ref<Object>, BossRoomPointer);

private:
    Routine ButtonPress();
    Routine ButtonPressSoundOn();
};

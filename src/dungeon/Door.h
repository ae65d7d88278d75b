#pragma once

#include "dungeon/Trap.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/TickBinding.h"

// An exit toward the next room, with a lock. It stays shut while the room is not cleared, and a better lock until a key
// opens it. An open door's cell can be walked on, and leads on.
class Door : public Trap_Door, public ILowFrequencyTickable {
public:
    Door();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    void SetNormal();
    void SetSpecial();
    void SetWarning();
    void LockOnOff();   // looks at its locks again
    bool KeyUnLock();   // false in a boss room and between waves, where no key helps: then none is spent
    void EmptyKey();    // the hero has no key for it: it rattles, and he says what would help
    Routine LockOff();

    FIELD(::Direction, direction, ::Direction::Up);  // the wall it stands in
    FIELD(LockType, lockType, LockType::Bronze);
    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(std::vector<Sprite>, directionDoorSprite, {});     // up, down, side
    FIELD(std::vector<Sprite>, directionSpecialSprite, {});  // in the metal of its key
    FIELD(std::vector<Sprite>, directionGoldenSprite, {});
    FIELD(std::vector<Sprite>, directionWarningSprite, {});
    FIELD(std::vector<Ref<Object>>, lockObject, {});         // by LockType
    FIELD(std::vector<Ref<Animator>>, lockAnimator, {});
    FIELD(Ref<Object>, way, nullptr);                        // its light, when it leads on

    bool isEnemyLock = false, isKeyUnLock = false, isUnLock = true, unlockAnimation = false;

private:
    Routine InitializeLockUpdates();
    void StopLockUpdates();
    void ShowWay();
    void NoticeSilver() const;
    bool IsRoomClear() const;
    bool MayOpen() const;
    bool OpensByClearing() const;              // else only by its key
    const char* WhyShut() const;               // the text; none while a guide speaks
    Handle lockTick;
    RoutineHandle lockInitialization;
    bool restorePendingUnlock = false;
};

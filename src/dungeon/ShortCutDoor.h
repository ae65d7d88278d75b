#pragma once

#include "dungeon/Trap.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/WorldText.h"

enum class MonsterType : int;

// A door that jumps to a later stage, once that was reached before and the price is paid.
class ShortCutDoor : public Trap_Door {
public:
    ShortCutDoor();
    void OnCreated() override;
    void OnEnabled() override;
    void SetNormal();
    void KeyUnLock();
    std::string Missing() const;              // what would open it; empty: it is only a matter of gold

    FIELD(::Direction, direction, ::Direction::Up);
    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(std::vector<Sprite>, directionDoorSprite, {});
    FIELD(Ref<Object>, stageLockObject, nullptr);
    FIELD(Ref<Animator>, stageLockAnimator, nullptr);
    FIELD(Ref<Object>, goldLockObject, nullptr);
    FIELD(Ref<WorldText>, unlockPriceText, nullptr);
    FIELD(int, unlockPrice, 2000);
    FIELD(Ref<SpriteRenderer>, likeness, nullptr);  // on the wall beside it, of whoever rules behind it

    bool isStageUnLock = false, isUnLock = false;

private:
    MonsterType guard{};                      // who must have fallen once
};

#pragma once

#include "bosses/Boss.h"
#include "engine/Sound.h"

// The hand of a boss who never moves himself. It hunts like others, but strikes all around without turning, and floats
// over holes.
class BossHand : public Boss {
public:
    BossHand() { blowShape = BlowShape::Around; }
    bool IsBossHere() const override { return false; }
    bool CountsAsBoss() const override { return true; }
    bool SharesHarm() const override { return false; }
    bool SplitsHarm() const override { return false; }
    bool WandersTo(Tile& tile) const override { return tile.IsMovableTileEnemy(); }
    void Face(const NodeRef&) override {}
};

// One with a skill. Every few seconds, if the hero stands in its row or column, all cells that way light up, as far as
// the next wall. What happens there a second later is each hand's own. Without him in line, or while another hand does so, it loses its turn.
class AimingHand : public BossHand {
public:
    void Return(Vec2 place);                           // the fallen live again
    void Revive() override;                                     // it rises, and neither acts nor can be hurt before it stands
    bool Thinks() const override { return !rise.IsRunning(); }
    bool SparesHero() const override;                  // so that they never shut him in
    bool Chase() override;

    FIELD(float, skillTime, 5);                        // s, before each
    FIELD(SoundClip, windUp, nullptr);

protected:
    void StartAttacks() override;
    virtual Routine Strike(std::vector<NodeRef> line) = 0;
    Routine Charge();
    static constexpr float chargeTime = 1;             // s

private:
    bool IsAtHim() const;
    Routine Aim();
    Routine Rise();
    RoutineHandle rise;
    bool isAiming = false;
};

// Flies along the line as a fist, and strikes all around where it lands. It stops at whom it hits on the way.
class LeftHand : public AimingHand {
public:
    void OnEnabled() override;

protected:
    Routine Strike(std::vector<NodeRef> line) override;
};

// Shines along the line. Who steps into it while it does is hurt, too.
class RightHand : public AimingHand {
public:
    RightHand() { skillTime = 7; }
    void OnEnabled() override;

protected:
    Routine Strike(std::vector<NodeRef> line) override;
};

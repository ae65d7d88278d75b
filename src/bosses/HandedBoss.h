#pragma once

#include "bosses/Boss.h"

// A body that never moves, behind its hands. While one of them lives it fills three cells and nothing hurts it; when all
// have fallen, it is bare. Its hands stand beside it in the room, and its template's `hands` name them.
class HandedBoss : public Boss {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    bool Thinks() const override { return false; }
    bool IsAttackAbleVision() const override { return !IsDefence(); }
    std::vector<Ref<Enemy>> DefendingHands() const override;
    bool IsDefence() const { return isDefence; }

    FIELD(std::vector<Ref<Enemy>>, hands, {});
    FIELD(Ref<Collider>, boxCollider, nullptr);

protected:
    void Guard(bool isOn);                             // "Defence", its width, and the cells beside it
    std::vector<NodeRef> SideCells() const;            // left, right
    void SwitchHands(bool isOn);

private:
    bool isDefence = true;
    Vec2 guardedSize{2.5f, 0.5f};
};

// It hunts like others, but strikes all around without turning, and floats over holes.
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

#pragma once

#include "bosses/BossHand.h"

// A body that never moves, behind its hands. While one of them lives it fills three cells and nothing hurts it; when all
// have fallen, it is bare. Its template holds them where they begin; while it lives they are beside it in the room. It
// strikes from where it stands: which cells, each one says itself.
class HandedBoss : public Boss {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    bool Thinks() const override { return false; }
    bool IsAttackAble() const override { return !IsDefence(); }
    std::vector<Ref<Enemy>> DefendingHands() const override;
    bool IsDefence() const { return isDefence; }

    FIELD(std::vector<Ref<AimingHand>>, hands, {});
    FIELD(Ref<Object>, guard, nullptr);                // shows that it can't be hurt, on the cells beside it

protected:
    void StartAttacks() override { Attack(Targetting()); }
    void ResetScene(bool isOn) override;
    void Fallen() override;
    virtual std::vector<NodeRef> Targets();            // what it strikes now; none: it waits. At first, where the hero stands
    virtual float StrikePause();                       // s; bare, it strikes twice as often
    virtual Routine Strike(std::vector<NodeRef> cells);
    virtual Particles StrikeEffect() const { return Particles::StoneEdge; }
    void Guard(bool isOn);                             // "Defence", its width, and the cells beside it
    void ReviveHands();                                // and behind them it is safe again
    std::vector<NodeRef> SideCells() const;            // left, right

private:
    void PlaceHands();
    Routine Targetting();
    void MakeRoom();
    bool isDefence = true;
    Vec2 guardedSize{2.5f, 0.5f};
    std::vector<Vec2> places;                          // of the hands, from the body
};

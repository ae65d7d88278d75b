#pragma once

#include "bosses/Boss.h"
#include "enemies/EnemyMove.h"
#include "framework/TickBinding.h"

class AbyssMasterProjectile;

// The master of the abyss. Beside him he stomps, from afar he pierces a line, and each time more lines follow. His spears
// mark three cells, whose rows and columns burst together. Now and then beads fly to him: those that reach him make his
// next blow stronger than any armour.
class Boss_AbyssMaster : public Boss {
public:
    Boss_AbyssMaster() { blowShape = BlowShape::Line; }
    void OnCreated() override;
    void Face(const NodeRef& target) override;
    std::vector<NodeRef> BlowCells(const NodeRef& target) override;
    float SwingTime() const override { return isStomp ? stompTime : Boss::SwingTime(); }
    Routine Blow() override;
    void Pierce();                                     // the ray of his trident
    bool IsAttackAble() const override { return !IsSkill; }
    int Phase() const override { return IsSkill; }
    void BeadEnded(AbyssMasterProjectile& bead, bool hasArrived);

    FIELD(std::vector<Ref<Object>>, abyssMasterMark, {});   // stand in the room
    FIELD(Ref<Object>, barrior, nullptr);                   // while his beads fly, nothing reaches him
    FIELD(std::vector<Ref<AbyssMasterProjectile>>, skillProjectiles, {});
    FIELD(float, abyssSpearTime, 5);                        // s, before each spear, and before the marks burst
    FIELD(float, abyssThunderTime, 3);                      // s
    FIELD(float, teleportTime, 5);                          // s
    FIELD(float, skillTime, 40);                            // s
    FIELD(int, skillDamage, 5);
    FIELD(float, ArrowSpeed, 1);                            // of the beads, in units per second
    bool IsSkill = false;
    OPERATIONS(Pierce);

protected:
    void StartAttacks() override;
    void ResetScene(bool isOn) override;
    void Fallen() override;
    void SentBack() override;

private:
    static constexpr float stompTime = 0.8f;                // s, until his foot comes down
    struct BeadSkill;
    Routine Burst(Area area);
    Routine NextSpear();
    Routine AbyssSpear(int number);
    Routine AbyssSpearExplosion();
    Routine AbyssThunder();
    Routine Attack1();
    Routine Attack2();
    Routine Teleport();
    Routine CallBeads();
    void TeleportLater();
    void CallBeadsLater();
    void Vanish();
    void HideMarks();
    static void ShowRay(const NodeRef& from, ::Direction way) { Boss::ShowRay(Particles::AbyssMasterPiercing, 8, from, way); }
    void TakeTheMiddle();
    void RecallBeads();

    bool isStomp = false;
    int abyssSpearCount = 0;
    int usedSkillProjectiles = 0;                           // their flight has ended
    std::vector<Ref<Object>> getSkillProjectiles;           // those that have reached him
    RoutineHandle randomTeleport, beads;
};

// It flies straight to its master. Whoever is in its way catches it.
class AbyssMasterProjectile : public EnemyCombatRuntimeBehaviour, public IFixedTickable {
public:
    void OnEnabled() override { tick = TickBinding::EachFixedStep(*this); }
    void OnDisabled() override;
    void FixedTick(float fixedDeltaTime) override;
    void OnTriggerEnter(Collider& other) override;
    void Launch(Vec2 from);                                 // to where he is now

    FIELD(LayerMask, checkLayer, {});                       // of the hero and of monsters: all else destroys it
    Ref<Boss_AbyssMaster> abyssMaster;

private:
    Vec2 moveDir;                                           // none: it doesn't fly
    Handle tick;
};

#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "world/SoundManager.h"

namespace {

// He strikes three in a row. A kill wins a cube, and a cube pays for a leap to the farthest foe, or to a bronze door.
class Player_Quby : public Player {
public:
    void OnInit() override;
    DamageTerms Damage() const override { return {.bonus = HasUltimateB() ? 0.1f * static_cast<float>(Tokens()) : 0}; }

    FIELD(bool, isPassiveLv3, false);        // each third blow rolls ink ahead
    FIELD(bool, isPassiveLv5, false);        // whom he strikes is inked
    int passiveLv3Count = 0;
};

class Player_Quby_Attack : public AttackOf<Player_Quby> {
public:
    void OnDisabled() override;
    void AimAround(const NodeRef& struck) override;
    void Attack(Character& target, int damage) override;
    void SkillAttack(Character& target) override { Strike(target, Blow::OfSkill(hero->GetDamage())); }
    const char* Lacks() const override { return hero->HasUltimateA() || hero->Tokens() > 0 ? nullptr : "Quby_Lacks"; }

private:
    void OnSurvivor(Character& target, const Blow& blow) override;
    void OnKill(Character&, const Blow&) override { if (!isBeside && hero->Tokens() < 3) hero->tokens->Count(hero->Tokens() + 1); }
    bool PaySkill() override;
    void BeginSkill() override;
    void CastSkill() override { skillTarget = FindTarget(); }
    void EndSkill() override;
    bool EndsWithAnimation() const override { return true; }
    void QubyTeleport() { LandBeside(std::exchange(skillTarget, nullptr)); }
    std::array<NodeRef, 2> Beside(const NodeRef& struck) const;
    void StrikeBeside(const NodeRef& cell);
    NodeRef FindTarget() const;
    Routine SkillEndImmotal();
    void EndSafety();

    std::vector<NodeRef> subAttackNodeList;  // his next blow strikes there, too
    bool isBeside = false;                   // it does so now
    bool isSafe = false;                     // his leap protects him, and a little longer
    NodeRef skillTarget;
    OPERATIONS(QubyTeleport);
};

COMPONENT(Player_Quby);
COMPONENT(Player_Quby_Attack);

void Player_Quby::OnInit() {
    passiveLv3Count = 0;
    tokens->Count(0);
    tokens->fadeTime = HasUltimateB() ? 20 : 0;  // they strengthen him, and wither
}

// ---- His blows ----

std::array<NodeRef, 2> Player_Quby_Attack::Beside(const NodeRef& struck) const {
    const bool isUpright = hero->Direction() == Direction::Up || hero->Direction() == Direction::Down;
    if (isUpright) return {struck->GetRightNode(), struck->GetLeftNode()};
    return {struck->GetUpperNode(), struck->GetUnderNode()};
}

void Player_Quby_Attack::AimAround(const NodeRef& struck) {
    subAttackNodeList.clear();
    for (const NodeRef& cell : Beside(struck))
        if (const Foe foe = FoeAt(cell); !foe.isCore && Lands(foe)) subAttackNodeList.push_back(cell);
}

void Player_Quby_Attack::Attack(Character& target, int damage) {
    const NodeRef struck = target.ThisNode;
    HeroAttack::Attack(target, damage);
    for (const NodeRef& cell : Beside(struck))
        if (cell && cell->tile->triggerObj) BreakObstacle(*cell->tile->triggerObj, cell);
    for (const NodeRef& cell : std::exchange(subAttackNodeList, {})) StrikeBeside(cell);
    if (!hero->isPassiveLv3 || ++hero->passiveLv3Count < 3) return;
    hero->passiveLv3Count = 0;
    Gust(hero->Direction(), Particles::InkBomb, [this](Character& foe) { SkillAttack(foe); });
}

void Player_Quby_Attack::StrikeBeside(const NodeRef& cell) {
    const Ref<Character> foe = cell->tile->ActiveCharacter();
    if (!foe) return;
    const NodeRef& here = hero->ThisNode;
    const bool isUpright = hero->Direction() == Direction::Up || hero->Direction() == Direction::Down;
    isBeside = true;
    Strike(*foe, {.damage = hero->GetDamage(), .frenzyOrb = false, .iceSword = false, .pet = false,
                  .from = isUpright ? here->GetNode(cell->x > here->x ? 1 : -1, 0) : here->GetNode(0, cell->y > here->y ? 1 : -1)});
    isBeside = false;
}

void Player_Quby_Attack::OnSurvivor(Character& target, const Blow& blow) {
    if (hero->isPassiveLv5 && !blow.isSkill && target.thisEnemy && !target.isInked) target.thisEnemy->Inked();
}

// ---- His leap ----

bool Player_Quby_Attack::PaySkill() {
    if (!hero->HasUltimateA()) hero->tokens->Count(hero->Tokens() - 1);
    return true;
}

void Player_Quby_Attack::BeginSkill() {
    HeroAttack::BeginSkill();
    Stop(NAME(SkillEndImmotal));             // of the leap before
    hero->skillOn = hero->IsImmotal = isSafe = true;
}

void Player_Quby_Attack::EndSkill() {
    HeroAttack::EndSkill();
    hero->skillOn = false;
    Start(SkillEndImmotal());
}

Routine Player_Quby_Attack::SkillEndImmotal() {
    co_await Seconds(0.2);
    EndSafety();
}

void Player_Quby_Attack::EndSafety() { if (std::exchange(isSafe, false)) hero->IsImmotal = false; }

void Player_Quby_Attack::OnDisabled() {
    AttackOf::OnDisabled();
    EndSafety();
}

NodeRef Player_Quby_Attack::FindTarget() const {
    const Map& room = *services.Grid->curMap;
    const bool isUpright = hero->Direction() == Direction::Up || hero->Direction() == Direction::Down;
    if (isUpright && !hero->HasUltimateA()) {
        Ref<Door> way;
        for (auto& door : room.DoorList) {
            const bool leadsBack = door.Id() == room.entranceDoor.Id();  // he came in by it: only if there is no other one
            if (door && door->lockType == LockType::Bronze && !(way && leadsBack)) way = door;
        }
        return way ? services.Grid->GetNode(way->ThisObject().Position()) : nullptr;
    }
    const Node& here = *hero->ThisNode;
    NodeRef farthest;
    int most = 0;
    const auto measure = [&](Enemy&, const NodeRef& place) {
        const int steps = std::abs(place->x - here.x) + std::abs(place->y - here.y);
        if (steps > most) farthest = place, most = steps;
    };
    ForEachFoe(Around(hero->ThisNode, wholeRoom), measure, Monsters);
    ForEachFoe(Around(hero->ThisNode, wholeRoom), measure, GhostKing | Flashing | Immortal);
    return farthest;
}

}  // namespace

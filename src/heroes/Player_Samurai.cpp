#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Collider.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

constexpr float stancePause = 1 / 3.0f;              // s, from blow to blow, unless his stance is a master's

// He has two stances: his cuts hang in the air, or he cuts in two.
class Player_Samurai : public Player {
public:
    void OnInit() override { ShowStance(); }
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    DamageTerms Damage() const override { return {.bonus = passiveLevel3DamageRate - 1}; }
    float GetAttackDelay() override;
    float OwnAttackDelay() const override { return std::max(Data().attackDelayTime, stancePause); }
    bool GainsAttackSpeed() const override { return isShadowQuick || isDevideQuick; }
    bool WardsOff() override;
    int ShapeLoss(int damage) override { return curStance == SamuraiStance::Devide ? 2 * damage : damage; }
    void ChangeStance();
    void SetKatachiBlink() { _katachiBlinkElapsed = 0; }

    FIELD(std::vector<Ref<SpriteRenderer>>, StanceKatachi, {});  // a mark for each stance
    FIELD(std::vector<Particles>, AttackProjectilesType, {Particles::SamuraiSlash});  // by skin
    FIELD(float, devideAttackRate, 1.5f);
    FIELD(float, stanceDamageRate, 1);               // for a while after each change
    FIELD(bool, isShadowQuick, false);               // nothing slows his blows in this stance
    FIELD(bool, isDevideQuick, false);               // nor in the other, but there he wards nothing off any more
    FIELD(bool, cutsWholeLine, false);               // out of the shadow
    FIELD(float, DevideCounterTime, 0.22f);          // s, while a blow begins in which nothing hurts him

    SamuraiStance curStance = SamuraiStance::Shadow;
    bool isDevideCounterAttack = false;
    OPERATIONS(SetKatachiBlink);

    void ShowStance();

private:
    Routine passiveLevel3DamageUpCo();
    float passiveLevel3DamageRate = 1, _katachiBlinkElapsed = 0;
};

class Player_Samurai_Attack : public AttackOf<Player_Samurai> {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void Attack(Character& target, int damage) override;
    void SkillAttack(Character&) override;
    void ShapeDamage(int& damage, DamageTarget& number) override;
    void Cut(const Foe& foe, const NodeRef& guarded = nullptr);  // from afar. One who faces that cell can parry
    void CutThing(Object& thing, const NodeRef& cell);

protected:
    bool PaySkill() override { return hero->CanAct(); }
    void BeginSkill() override;
    void CastSkill() override { Target = hero; }     // he needs nobody ahead
    void EndSkill() override;
    bool EndsWithAnimation() const override { return true; }

private:
    void SetCounterAttack();
    Routine CounterAttackCo();
    void Disappear();
    void CutLine();

    bool isDevideAttack = false;
    Foe skillTarget;
    OPERATIONS(SetCounterAttack, Disappear);
};

// A cut that hangs in the air for a moment, and strikes whoever touches it.
class SamuraiSlashAttack : public PlayerCombatRuntimeBehaviour {
public:
    void OnTriggerEnter(Collider& other) override;
    Ref<Player_Samurai_Attack> samurai;
    NodeRef firstNode;
};

COMPONENT(Player_Samurai);
COMPONENT(Player_Samurai_Attack);
COMPONENT(SamuraiSlashAttack);

}  // namespace

// ---- The two stances ----

constexpr const char* movements[] = {"SamuraiShadow", "SamuraiDevide"};

void Player_Samurai::ShowStance() {
    thisAnimator->SetController(movements[Int(curStance)]);
    for (std::size_t i = 0; i < StanceKatachi.size(); ++i) StanceKatachi[i]->ThisObject().SetActive(static_cast<int>(i) == Int(curStance));
    SetKatachiBlink();
}

void Player_Samurai::ChangeStance() {
    curStance = curStance == SamuraiStance::Devide ? SamuraiStance::Shadow : SamuraiStance::Devide;
    ShowStance();
    if (stanceDamageRate > 1) {
        Stop(NAME(passiveLevel3DamageUpCo));
        Start(passiveLevel3DamageUpCo());
    }
    AnimaitonSpeedInit();
}

Routine Player_Samurai::passiveLevel3DamageUpCo() {
    passiveLevel3DamageRate = stanceDamageRate;
    co_await Seconds(5);
    passiveLevel3DamageRate = 1;
}

void Player_Samurai::OnDisabled() {
    passiveLevel3DamageRate = 1;
    Player::OnDisabled();
}

// The mark comes out slowly after each change, and stays. Its banner stays on his back when he turns.
void Player_Samurai::FrameTick(float deltaTime) {
    constexpr float outAfter = 90;                   // s: the sine's highest point
    Player::FrameTick(deltaTime);
    _katachiBlinkElapsed = std::min(_katachiBlinkElapsed + deltaTime, outAfter);
    const float alpha = 0.5f * std::sin(_katachiBlinkElapsed * degrees) + 0.2f;
    for (auto& mark : StanceKatachi) {
        mark->colour = white.WithAlpha(alpha);
        mark->ThisObject().LocalScale({thisRenderer->flipX ? -1.0f : 1.0f, 1});
        mark->ThisObject().Child(0).SetActive(ExistHP());  // or it would fly over who lies dead
    }
}

float Player_Samurai::GetAttackDelay() {
    const bool isQuick = curStance == SamuraiStance::Shadow ? isShadowQuick : isDevideQuick;
    return std::max(AttackDelayTime / AttackSpeedRateOfMode(0), isQuick ? 0.1f : stancePause);
}

bool Player_Samurai::WardsOff() {
    if (!isDevideCounterAttack || isDevideQuick) return false;
    ShowGuard(*this);
    return true;
}

void Player_Samurai_Attack::SetCounterAttack() {
    Stop(NAME(CounterAttackCo));
    Start(CounterAttackCo());
}

Routine Player_Samurai_Attack::CounterAttackCo() {
    hero->isDevideCounterAttack = true;
    co_await Seconds(hero->DevideCounterTime);
    hero->isDevideCounterAttack = false;
}

// In another skin his stance is still the same.
void Player_Samurai_Attack::OnEnabled() {
    HeroAttack::OnEnabled();
    Beside<Animator>()->SetController(movements[Int(hero->curStance)]);
}

void Player_Samurai_Attack::OnDisabled() {
    hero->isDevideCounterAttack = false;
    HeroAttack::OnDisabled();
}

// ---- Blows ----

void Player_Samurai_Attack::ShapeDamage(int& damage, DamageTarget& number) {
    if (!isDevideAttack) return;
    damage = MyMath::CeilToInt(hero->devideAttackRate * static_cast<float>(damage));
    number = DamageTarget::playerBackHit;
}

void Player_Samurai_Attack::Attack(Character& target, int damage) {
    if (hero->curStance == SamuraiStance::Devide) {
        isDevideAttack = true;
        Strike(target, {.damage = damage});
        isDevideAttack = false;
        return;
    }
    if (hero->cutsWholeLine) {
        CutLine();
    } else {
        const Vec2 place = FoeOf(*target.thisEnemy).cell->position;
        services.ObjectPools->Launch<SamuraiSlashAttack>(hero->OfSkin(hero->AttackProjectilesType), place, [&](SamuraiSlashAttack& slash) {
            constexpr float turns[] = {0, 180, 90, -90};
            slash.samurai = this;
            slash.firstNode = target.ThisNode;
            slash.ThisObject().Rotation(turns[Int(hero->Direction())]);
        });
    }
    EndBlow();
}

// ---- Cuts from afar ----

void Player_Samurai_Attack::Cut(const Foe& foe, const NodeRef& guarded) {
    Enemy& enemy = *foe.enemy;
    if (!enemy.ExistHP()) return;
    const int layers = static_cast<int>(attackCheckLayer.bits);
    Tile& tile = *foe.cell->tile;
    if (foe.isCore ? foe.Guards() : !(guarded ? tile.IsAttackableTile(guarded, layers, 100) : tile.IsAttackableTile(layers, 100.0f))) return;
    const Vec2 place = foe.isCore ? foe.cell->position : enemy.ThisObject().Position();
    if (foe.isCore && enemy.IsBlinkTrap) return void(services.ObjectPools->PopFromPool(Particles::Miss, place));

    if (!enemy.IsSafeFromEffects()) {
        const int damage = hero->GetDamage() + (foe.isCore ? 0 : FrenzyOrb());
        services.Buffs->OrbFrenzyDamageText = true;
        ::Strike(*hero, enemy, {.damage = damage, .frenzyOrb = false, .iceSword = false, .palmLeafFan = !foe.isCore, .sound = false,
                                .particle = Particles::Total, .place = place}, *this);
    }
    services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero->playerType);
    services.ObjectPools->PopFromPool(Particles::Slash_04, place);
}

void Player_Samurai_Attack::CutThing(Object& thing, const NodeRef& cell) {
    const Vec2 place = thing.Position();
    if (!BreakObstacle(thing, cell)) return;
    services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero->playerType);
    services.ObjectPools->PopFromPool(Particles::Slash_04, place);
}

void Player_Samurai_Attack::CutLine() {
    const Direction way = hero->Direction();
    NodeRef cell = hero->ThisNode->GetNode(way);
    if (!cell) return;
    const Ref<Object> light = services.ObjectPools->PopFromPool(Particles::Piercing, cell->position);
    float length = 0;
    for (; cell; cell = cell->GetNode(way), ++length) {
        if (const Foe foe = FoeAt(cell)) Cut(foe);
        else if (cell->tile->TileTrigger == TileTrigger::Obstacle && cell->tile->triggerObj) CutThing(*cell->tile->triggerObj, cell);
    }
    if (!light) return;
    light->Rotation(TurnTo(way));
    light->LocalScale({length / 2, 1});              // it is drawn two cells long
}

void SamuraiSlashAttack::OnTriggerEnter(Collider& other) {
    if (!samurai || !samurai->IsActiveAndEnabled()) return;
    Object& thing = other.ThisObject();
    const NodeRef cell = services.Grid->GetNode(thing.Position());
    if (const auto enemy = thing.Find<Enemy>()) samurai->Cut({enemy, enemy->ThisNode}, firstNode);  // the ghost king himself feels nothing
    else if (const Foe foe = FoeAt(cell); foe.isCore) samurai->Cut(foe);
    else if (cell) samurai->CutThing(thing, cell);
}

// ---- The skill: he vanishes, stands beside the nearest foe in his other stance, and cuts all around him ----

void Player_Samurai_Attack::BeginSkill() {
    hero->thisAnimator->SetController(movements[1 - Int(hero->curStance)]);
    HeroAttack::BeginSkill();
    hero->skillOn = hero->IsImmotal = true;
}

void Player_Samurai_Attack::Disappear() {
    skillTarget = KingOrNearest([&](const Enemy&, const Node& cell) {
        return static_cast<float>(std::abs(cell.x - hero->ThisNode->x) + std::abs(cell.y - hero->ThisNode->y));
    });
    if (LandBeside(skillTarget.cell)) hero->ChangeStance();
}

void Player_Samurai_Attack::SkillAttack(Character&) {
    const Foe foe = std::exchange(skillTarget, {});
    if (foe.isCore) {
        const Vec2 place = foe.cell->position;
        if (foe.enemy->IsSafeFromEffects()) services.ObjectPools->PopFromPool(Particles::Miss, place);
        else ::Strike(*hero, *foe.enemy, {.damage = hero->GetDamage(), .isSkill = true, .frenzyOrb = false, .iceSword = false, .lifeSteal = false, .pet = false,
                                          .palmLeafFan = false, .place = place}, *this);
    }
    const NodeRef here = hero->ThisNode;
    if (foe) ForEachFoe(Around(here, 1), [&](Enemy& victim, const NodeRef& cell) {
        if (cell == here) return;
        Blow cut = Blow::OfArea(hero->GetDamage());
        cut.icicle = cut.book = false;
        victim.BlinkTrap(0);
        ::Strike(*hero, victim, cut, *this);
    }, Monsters | Ghosts | AskGhosts);
    EndBlow();
}

void Player_Samurai_Attack::EndSkill() {
    HeroAttack::EndSkill();
    hero->skillOn = hero->IsImmotal = false;
    hero->ShowStance();                              // he may not have come to change it
}

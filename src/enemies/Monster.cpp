#include "enemies/Monster.h"

#include "characters/Player.h"
#include "data/EnemyData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/EnemyMove.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "meta/Infomation.h"

// States hold nothing: each exists once and serves all monsters.
struct Monster::Idle : State<Monster> {
    void Enter(Monster&) override;
    void Excute(Monster&) override;
    void Exit(Monster& monster) override { monster.idleToMove.Stop(); }
};
struct Monster::Move : State<Monster> {
    void Enter(Monster&) override;
    void Excute(Monster&) override;
};
struct Monster::Targetting : State<Monster> {
    void Enter(Monster& monster) override { monster.firstAttackTime = 0; }
    void Excute(Monster&) override;
    void Exit(Monster& monster) override { monster.thisEnemyMove->StopMove(); }
};
struct Monster::Fight : State<Monster> {
    void Enter(Monster&) override;
    void Excute(Monster& monster) override { monster.Chase(); }
    void Exit(Monster& monster) override {
        monster.fight.Stop();
        if (!monster.thisAnimator->GetBool("Attack")) monster.warning.Stop();  // who is pushed in the middle of his blow still lands it
        for (const char* pose : {"Ready", "Rest"}) monster.thisAnimator->SetBool(pose, false);
    }
};
struct Monster::Skill : State<Monster> {
    void Enter(Monster& monster) override { monster.thisEnemyMove->StopMove(); }
};
struct Monster::Die : State<Monster> {};

template <class S>
static void Go(Monster& monster) { monster.stateMachine.ChangeState(&StateOf<S>()); }

void Monster::FrameTick(float deltaTime) {
    Enemy::FrameTick(deltaTime);
    if (!Thinks()) return;
    const bool isSentBack = TickStateMachine<Monster>(stateMachine, {.idle = &StateOf<Idle>(), .die = &StateOf<Die>(), .respectInterruptions = !IsUnstoppable(),
                                                                     .returnToIdleWhenPaused = IsUnstoppable()});
    if (isSentBack) SentBack();
}

bool Monster::IsBusy() const {
    const State<Monster>* state = stateMachine.GetCurrentState();
    return state == &StateOf<Fight>() || state == &StateOf<Skill>() || state == &StateOf<Die>();
}

bool Monster::Notices(bool asksWalker) {
    if (!services.Game->PlayerFindable() || (asksWalker && !thisEnemyMove->Moveable)) return false;
    const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
    return Distance(hero->position, ThisNode->position) <= static_cast<float>(GetTargettingDistance()) && !services.Grid->curMap->PlayerInSafeArea();
}

bool Monster::Sees(int distance) const {
    if (!services.Game->PlayerFindable()) return false;
    const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
    return hero && ThisNode && Distance(hero->position, ThisNode->position) <= static_cast<float>(distance) &&
           hero->tile->TileTrigger == TileTrigger::Empty && !services.Grid->curMap->PlayerInSafeArea();
}

// ---- Waiting ----

void Monster::Idle::Enter(Monster& monster) {
    monster.firstAttackTime = 0;
    monster.isMoveable = false;
    monster.Rest();
    monster.idleToMove = monster.Start(monster.IdleToMove());
}

Routine Monster::IdleToMove() {
    if (!IsUnstoppable()) co_await WaitWhileCrowdControlled();
    co_await Seconds(GetMoveDelay());
    isMoveable = true;
}

void Monster::Idle::Excute(Monster& monster) {
    if (!monster.isMoveable || monster.Wakes()) return;
    if (monster.StrikesFromAfar() && monster.TakesAim(false)) return;
    if (monster.Hunts(false)) Go<Targetting>(monster);
    else if (monster.Wanders()) Go<Move>(monster);
}

// ---- Wandering ----

// To one of the 16 cells that lie one or two steps aside and one or two steps up or down from home.
void Monster::Move::Enter(Monster& monster) {
    if (monster.StrikesFromAfar()) {
        monster.firstAttackTime = 0;
        if (monster.thisEnemyMove->Moveable && monster.TakesAim(false)) return;
    }
    if (monster.Hunts(true)) return Go<Targetting>(monster);
    std::vector<Vec2> goals;
    for (float x : {-2.0f, -1.0f, 1.0f, 2.0f})
        for (float y : {-2.0f, -1.0f, 1.0f, 2.0f})
            if (Vec2 goal = monster.initPosition + Vec2{x, y}; !services.Grid->curMap->InSafeArea(goal.x, goal.y)) goals.push_back(goal);
    if (goals.empty()) return Go<Idle>(monster);
    NodeRef goal = services.Grid->GetNode(Random::Of(goals));
    if (goal && monster.WandersTo(*goal->tile)) monster.thisEnemyMove->Find(goal);
    else monster.moveToMove = monster.Start(monster.MoveToMove());
}

Routine Monster::MoveToMove() {
    co_await Seconds(0.1f);
    auto* state = stateMachine.GetCurrentState();
    const bool isIdle = state == &StateOf<Idle>() || state == &StateOf<Move>();  // a chase or a blow goes on
    if (isIdle && CanAct()) Go<Move>(*this);
}

void Monster::Move::Excute(Monster& monster) {
    if (monster.thisEnemyMove->Finish()) Go<Idle>(monster);
    if (monster.StrikesFromAfar() && monster.thisEnemyMove->Moveable && monster.TakesAim(false)) return;
    if (!monster.Hunts(true)) return;
    monster.thisEnemyMove->StopMove();
    Go<Targetting>(monster);
}

// ---- Closing in ----

NodeRef Monster::Approach(bool alongRow) {
    NodeRef node = services.Game->CurPlayer()->ThisNode;
    const int reach = GetAttackDistance(), way = alongRow ? ThisNode->x - node->x : ThisNode->y - node->y;
    const int step = way > 0 ? 1 : -1;
    for (int i = 0; reach >= 2 && way != 0 && i < reach; ++i) {
        NodeRef next = alongRow ? node->GetNode(step, 0) : node->GetNode(0, step);
        if (!next || !next->tile->IsFloorTileEnemy()) break;
        node = next;
        if (alongRow ? node->x == ThisNode->x : node->y == ThisNode->y) break;
    }
    return node;
}

bool Monster::Attackable() {
    const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
    const int dx = ThisNode->x - hero->x, dy = ThisNode->y - hero->y;
    if ((dx != 0) == (dy != 0)) return true;  // not in line: there is none
    const int stepX = (dx > 0) - (dx < 0), stepY = (dy > 0) - (dy < 0);
    for (int i = 1; i <= GetAttackDistance(); ++i) {
        NodeRef node = hero->GetNode(stepX * i, stepY * i);
        if (!node || !node->tile->IsEmptyTile()) return node == ThisNode;  // the first thing in the way must be itself
    }
    return true;
}

bool Monster::StandsReady(bool needsFreeLine) {
    Player& hero = *services.Game->CurPlayer();
    const NodeRef& node = hero.ThisNode;
    const int dx = std::abs(node->x - ThisNode->x), dy = std::abs(node->y - ThisNode->y), reach = GetAttackDistance();
    if (!((dx <= reach && dy == 0) || (dy <= reach && dx == 0))) return false;
    const Vec2 off = hero.ThisObject().Position() - node->position;
    return off.x * off.x + off.y * off.y < Infomation::attackDistance && (needsFreeLine ? Attackable() : !services.Grid->curMap->PlayerInSafeArea());
}

bool Monster::TakesAim(bool needsFreeLine) {
    if (!services.Game->PlayerFindable() || !StandsReady(needsFreeLine)) return false;
    firstAttackTime += Clock::smoothDelta;
    if (firstAttackTime > Data().attackFirstWaitTime) {
        thisEnemyMove->StopMove();
        Go<Fight>(*this);
    }
    return true;
}

void Monster::Targetting::Excute(Monster& monster) {
    EnemyMove& walker = *monster.thisEnemyMove;
    auto lose = [&] {
        walker.StopMove();
        Go<Idle>(monster);
    };
    if (!services.Game->PlayerFindable() || services.Grid->curMap->PlayerInSafeArea()) return lose();
    const NodeRef column = monster.Approach(false), row = monster.Approach(true);
    const Vec2 place = monster.ThisNode->position;
    const NodeRef goal = Distance(place, row->position) < Distance(place, column->position) ? row : column;
    if (!walker.HasPath(goal)) return lose();
    if (monster.Chase()) return;
    if (!walker.Moveable) {
        monster.firstAttackTime = 0;
        return;
    }
    const bool isNear = !monster.GivesUp() || monster.Notices(false);
    if (!isNear && !monster.StrikesFromAfar()) return lose();
    if (monster.TakesAim()) return;
    if (!isNear) return lose();
    walker.Find(goal);
    walker.StopMove();  // a step at a time: he may have moved
}

// ---- A blow ----

void Monster::Face(const NodeRef& target) {
    using enum ::Direction;
    if (target->x != ThisNode->x) Direction(target->x < ThisNode->x ? Left : Right);
    else if (target->y != ThisNode->y) Direction(target->y > ThisNode->y ? Up : Down);
}

void Monster::Fight::Enter(Monster& monster) {
    const NodeRef target = services.Game->CurPlayer()->ThisNode;
    monster.Face(target);
    monster.AttackNode = monster.BlowCells(target);
    monster.fight = monster.Start(monster.FightAnimation());
}

Routine Monster::FightAnimation() {
    if (const float wait = Data().attackWaitTime; wait > 0) {
        warning = Start(Announce(wait + SwingTime()));
        thisAnimator->SetBool("Ready", true);
        co_await Seconds(wait);
        thisAnimator->SetBool("Ready", false);
    }
    co_await Blow();
    thisAnimator->SetBool("Rest", true);
    co_await Seconds(GetAttackDelay());
    if (!ExistHP()) co_return;
    fight = {};  // the state's end must not stop this routine
    if (WaitsAfterBlows()) Wait();
    else HuntOn();
}

void Monster::Wait() { Go<Idle>(*this); }
void Monster::HuntOn() {
    if (services.Game->PlayerFindable() && !services.Grid->curMap->PlayerInSafeArea() && !SparesHero()) Go<Targetting>(*this);
    else Wait();
}

Routine Monster::Blow() {
    thisAnimator->SetBool("Attack", true);
    co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
}

// ---- A skill ----

RoutineHandle Monster::UseSkill(Routine skill, bool huntsOn) {
    EnsureAiTickStarted();  // the first thought of one that has just woken up must not cut this off
    Go<Skill>(*this);
    return Start(Perform(std::move(skill), huntsOn, ++skillCount));
}

Routine Monster::Perform(Routine skill, bool huntsOn, int number) {
    auto isAtIt = [this, number] { return number == skillCount && stateMachine.GetCurrentState() == &StateOf<Skill>(); };
    if (!thisEnemyMove->Moveable) co_await Until([this] { return thisEnemyMove->Moveable; });
    if (!ExistHP() || !isAtIt()) co_return;  // it lost its turn on the way
    co_await std::move(skill);
    if (!ExistHP() || !isAtIt()) co_return;
    if (huntsOn) HuntOn();
    else Go<Idle>(*this);
}

// ---- Those that never move ----

void Enemy_Rooted::OnEnabled() {
    Monster::OnEnabled();
    Start(ActAgain());
}

Routine Enemy_Rooted::ActAgain() {
    co_await Until([this] { return IsPlayRunning(); });
    co_await Seconds(Data().attackFirstWaitTime);
    while (ExistHP() && Act()) co_await Seconds(GetAttackDelay() > 2 ? GetAttackDelay() - 1 : 1);
}

// ---- The kinds that are nothing but this. Their numbers, pictures and loot stand in their templates. ----

COMPONENT(Monster);
struct Enemy_SlimeBaby : Enemy_Melee {};
struct Enemy_DarkKnight : Enemy_Melee {};
struct Enemy_RoyalKnight : Enemy_Melee {};
struct Enemy_Frog : Enemy_Melee { Enemy_Frog() { frogCount = 2; } };
struct Enemy_AbyssBeast : Enemy_Melee { Enemy_AbyssBeast() { frogCount = 3; } };

struct Enemy_Slime : Enemy_Melee {     // falls apart into smaller ones
    FIELD(int, babyCount, 2);
    FIELD(std::string, babySlime, "");
    void HPDecrease() override {       // first, so that the room isn't won before they are there
        if (!ExistHP() && !babySlime.empty()) TrySpawnDeathBabySlimesOnce(babyCount, true, babySlime);
        Enemy_Melee::HPDecrease();
    }
};
COMPONENT(Enemy_Slime);
COMPONENT(Enemy_SlimeBaby);
COMPONENT(Enemy_Frog);
COMPONENT(Enemy_AbyssBeast);
COMPONENT(Enemy_DarkKnight);
COMPONENT(Enemy_RoyalKnight);

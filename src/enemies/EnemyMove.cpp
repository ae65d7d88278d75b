#include "enemies/EnemyMove.h"

#include "dungeon/AStar.h"
#include "dungeon/Tile.h"
#include "enemies/Monster.h"
#include "enemies/MonsterTraits.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "world/ObjectPoolManager.h"

COMPONENT(EnemyMove);

EnemyCombatRuntimeBehaviour::EnemyCombatRuntimeBehaviour() = default;
EnemyMove::EnemyMove() = default;

void EnemyMove::OnCreated() {
    enemy = Beside<Enemy>();
    if (ThisObject().ChildCount() > 0) body = &ThisObject().Child(0);
}

void EnemyMove::OnEnabled() { EndWalk(); }

int EnemyMove::StepsInARow() const {
    auto monster = dynamic_cast<const Monster*>(&*enemy);
    return monster ? monster->frogCount : 1;
}

void EnemyMove::EndWalk() {
    isStop = false;
    Moveable = finish = true;
    if (enemy) stepsLeft = StepsInARow();
}

void EnemyMove::StopMoveDie() {
    isStop = true;
    walk.Stop();
    Tweens::Kill(ThisObject());
}

// ---- The way ----

bool EnemyMove::IsAirborne() const { return ThisObject().tag != "Enemy"; }

std::vector<NodeRef> EnemyMove::Search(const NodeRef& goal) const {
    const int order = Random::Range(0, 2);
    return IsAirborne() ? AStar::FindPathAir(enemy->ThisNode, goal, order) : AStar::FindPath(enemy->ThisNode, goal, order);
}

int EnemyMove::GetPathCount(const NodeRef& node) const {
    if (!enemy || !node || !enemy->ThisNode || node == enemy->ThisNode) return 0;
    const auto cells = Search(node).size();
    return cells > 1 ? static_cast<int>(cells) : 0;
}

bool EnemyMove::Find(const NodeRef& node) {
    if (!finish || enemy->MoveDebuff || Tweens::IsTweening(ThisObject())) return false;
    finish = false;
    target = node;
    return WalkOn();
}

bool EnemyMove::WalkOn() {
    const std::vector<NodeRef> path = Search(target);
    if (path.size() < 2 || !enemy->ExistHP()) {
        EndWalk();
        return false;
    }
    walk = Start(MovePath(path[1]));
    return true;
}

// ---- A step ----

void EnemyMove::Face(const NodeRef& next) {
    const NodeRef& own = enemy->ThisNode;
    using enum Direction;
    enemy->Direction(next->y > own->y ? Up : next->y < own->y ? Down : next->x < own->x ? Left : Right);
    if (next->x == own->x && TraitsOf(enemy->enemyType).isRightHand && enemy->thisRenderer) enemy->thisRenderer->flipX = true;
}

// The cell is taken before the body gets there, so that nobody else steps on it.
void EnemyMove::Enter(const NodeRef& next) {
    enemy->ReleaseNode(enemy->ThisNode);
    enemy->PrevNode = enemy->ThisNode;
    enemy->ThisNode = next;
    enemy->OccupyNode(next);
    enemy->SortAt(next->position.y);
}

Routine EnemyMove::MovePath(NodeRef next) {
    Object& object = ThisObject();
    const bool isFree = IsAirborne() ? next->tile->IsMovableTileEnemy() : next->tile->IsFloorTileEnemy();
    if (!isFree) {
        if (IsAirborne()) Face(next);
        co_await Refuse();
        co_return;
    }
    Face(next);
    Enter(next);
    if (body) Tweens::Kill(*body);  // a push may have ended the last step, but not its hop
    Moveable = false;
    const bool slides = IsAirborne() || TraitsOf(enemy->enemyType).slides;
    const float seconds = 1 / std::max(enemy->GetMoveSpeed(), 0.05f);
    Tweens::Kill(object);
    Tween glide = Tween::Move(object, next->position, seconds).SetEase(Ease::Linear);
    if (slides) {
        glide.OnComplete(this, [this] { Moveable = true; });
        co_await Seconds(seconds + enemy->GetMoveDelay());
    } else {
        services.ObjectPools->PopFromPool(Particles::Jump, object.Position());
        if (body) Tween::LocalMoveY(*body, body->LocalPosition().y + 0.2f, seconds / 2).SetLoops(2, true).OnKill(this, [this, rest = body->LocalPosition()] {
            if (body) body->LocalPosition(rest);  // gone with its room
            Moveable = true;
        });
        const bool pauses = --stepsLeft <= 0;
        if (pauses) stepsLeft = StepsInARow();
        co_await Seconds(seconds + (pauses ? enemy->GetMoveDelay() : 0));
    }
    co_await enemy->WaitWhileCrowdControlled();
    if (isStop) {
        finish = true;
        isStop = false;
    } else {
        WalkOn();
    }
}

// Somebody was faster: back to the middle of its own cell.
Routine EnemyMove::Refuse() {
    const float seconds = 1 / std::max(enemy->GetMoveSpeed(), 0.05f);
    Tweens::Kill(ThisObject());
    Tween::Move(ThisObject(), enemy->ThisNode->position, seconds).SetEase(Ease::Linear);
    co_await Seconds(seconds);
    EndWalk();
}

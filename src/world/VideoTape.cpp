#include "world/VideoTape.h"

#include "bosses/Boss_Arc.h"
#include "characters/Player.h"
#include "dungeon/Tile.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"

COMPONENT(VideoTape);

void VideoTape::OnEnabled() {
    animator->SetBool("Destroy", false);
    renderer->sortingOrder = Character::DepthAt(ThisObject().Position().y) + 10;
}

void VideoTape::OnDisabled() { Tweens::Kill(ThisObject()); }

static bool HoldsArc(const NodeRef& cell) { return cell && cell->tile->ActiveCharacter().As<Boss_Arc>(); }
static bool IsOpen(const NodeRef& cell) { return HoldsArc(cell) || (cell && cell->tile->IsSpawnTile()); }

void VideoTape::PushVideoTape() {
    const NodeRef own = footprint->Cell(), hero = services.Game->CurPlayer()->ThisNode;
    if (!own || !hero || Tweens::IsTweening(ThisObject()) || animator->GetBool("Destroy") || (own->x == hero->x) == (own->y == hero->y)) return;
    const int dx = (own->x > hero->x) - (own->x < hero->x), dy = (own->y > hero->y) - (own->y < hero->y);
    const NodeRef next = own->GetNode(dx, dy);
    if (!next) return;

    // In a corner it would be lost, so it breaks and comes anew. Only at the foot of Arc's stage it can be pushed on, aside.
    const bool isBelowStage = dy > 0 && own->x >= 3 && own->x <= 9;
    if (!IsOpen(next) && isBelowStage) return;
    const bool isLost = !IsOpen(next) || !IsOpen(own->GetNode(2 * dx, 2 * dy));
    ForceMove(next, isLost && !isBelowStage && !HoldsArc(next));
}

void VideoTape::ForceMove(const NodeRef& next, bool isRespawn) {
    Tweens::Kill(ThisObject());
    footprint->StandOn(next);
    renderer->sortingOrder = Character::DepthAt(next->position.y) + 10;
    Tween::Move(ThisObject(), next->position, Distance(ThisObject().Position(), next->position) / moveSpeed)
        .SetEase(Ease::Linear)
        .OnComplete(this, [=, this] { Arrive(next, isRespawn); });
}

void VideoTape::Arrive(const NodeRef& cell, bool isRespawn) const {
    const Ref<Boss_Arc> arc = Boss_Arc::Here();
    if (!arc) return;
    if (isRespawn) arc->VideoTapeRespawn();
    else if (HoldsArc(cell)) arc->VideoTapeDamaged();
}

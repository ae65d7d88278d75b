#include "characters/Foes.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "flow/GameManager.h"
#include "meta/ArtifactManager.h"
#include "ui/ArtifactTexts.h"
#include "ui/IconEffects.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

constexpr float stepTime = 0.1f;                  // s, from cell to cell

// Up to a wall, or whatever blocks; only the ghost king's core lets it through.
static Routine Cut(NodeRef from, Direction way) {
    while (const NodeRef cell = from ? from->GetNode(way) : nullptr) {
        const Foe foe = FoeAt(cell);
        if (cell->tile->IsBlockedTile() && !foe.isCore) break;
        services.ObjectPools->PopFromPool(Particles::WindBreak, cell->position);
        Player& hero = *services.Game->CurPlayer();
        if (foe.isCore || cell->tile->IsAttackableTile(from, hero.thisPlayerAttack->attackCheckLayer, hero.Accuracy)) {
            Hurt(*foe.enemy, hero.GetDamage());
            if (foe.enemy && foe.enemy->ExistHP()) foe.enemy->Blink();
        }
        co_await Seconds(stepTime);
        from = cell;
    }
}

void ArtifactManager::DarkSlash() {
    const Player& hero = *services.Game->CurPlayer();
    Start(Cut(hero.ThisNode, hero.Direction()));
}

void ArtifactManager::ArtifactEffect(int index) { services.Ui->Get<IconEffects>().PlayInMiddle(ArtifactPicture(index)); }

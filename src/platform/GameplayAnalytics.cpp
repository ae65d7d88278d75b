#include "platform/GameplayAnalytics.h"

#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "platform/Analytics.h"
#include "platform/ProgressionFunnel.h"

static bool IsSomewhere() { return services.Analytics && services.Grid && services.Grid->curMap; }
static std::string StageName() { return services.Grid->curMap->StageName(); }
static int Floor() { return services.Grid->curMap->floor; }
static std::string Known(const std::string& text) { return text.empty() ? "Unknown" : text; }

void GameplayAnalytics::TrackItemAcquired(ItemType itemType, int itemCount, const char* acquisitionMethod) {
    if (services.Analytics) services.Analytics->ItemAcquired("Item", Name(itemType), std::max(itemCount, 1), acquisitionMethod ? acquisitionMethod : "Unknown");
}

void GameplayAnalytics::TrackEnemyDefeated(const Enemy& enemy) {
    const auto name = Name(enemy.enemyType);
    ProgressionFunnel::StageMilestone("first_enemy_defeated", name);
    if (enemy.isBoss) ProgressionFunnel::StageMilestone("boss_defeated", name);
    if (!IsSomewhere()) return;
    services.Analytics->EnemyKilled(name, StageName(), Floor(), enemy.isBoss);
    if (enemy.isBoss) services.Analytics->BossDefeated(name, StageName(), Floor());
}

void GameplayAnalytics::TrackPlayerDeath(const std::string& cause) {
    ProgressionFunnel::RecordCurrent("died", Known(cause));
    if (IsSomewhere()) services.Analytics->PlayerDied(StageName(), Floor(), Known(cause));
}

void GameplayAnalytics::TrackPlayerRevive(const std::string& reviveType) {
    ProgressionFunnel::RecordCurrent("revived", Known(reviveType));
    if (IsSomewhere()) services.Analytics->PlayerRevived(Known(reviveType), StageName(), Floor());
}

#include <fmt/format.h>

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/Infomation.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/Store.h"
#include "engine/Tween.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AchieveManager.h"
#include "services/GameplayAnalytics.h"
#include "ui/ScreenShot.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

static bool IsNamed(const Enemy& enemy, const char* part) { return enemy.ThisObject().name.find(part) != std::string::npos; }

// ---- What a loss of HP leads to ----

void Enemy::HPDecrease() {
    Character::HPDecrease();
    if (enemyServices.FollowCamera) enemyServices.FollowCamera->Shake(2);
    if (!ExistHP()) HPReachedNothing();
}

void Enemy::HPReachedNothing() {
    if (BoxCollider2D) BoxCollider2D->Enabled(false);
    if (auto& sounds = services.Sound->enemyDie; static_cast<std::size_t>(enemyType) < sounds.size()) services.Sound->PlayOneShotSFX(sounds[static_cast<std::size_t>(enemyType)]);
    // STAND-IN: under one blessing, every death lets an explosive slime loose.
    Map& room = *services.Grid->curMap;
    RemoveFromMapRegistries(room);
    if (room.enemyList.empty() && !services.ObjectPools->HasPendingSummonEnemyMarkers()) {
        services.Buffs->PocketOn();
        const bool leavesMore = IsNamed(*this, "Slime") && !IsNamed(*this, "Baby");  // its young go on
        if (services.Game->bossClear && !std::exchange(bossClearEffect, bossClearEffect || !leavesMore) && !leavesMore &&
            room.ThisObject().name.find("Middle") == std::string::npos)
            ClearBossRoom();
    }
    HideBar();
    if (ThisObject().tag == "GhostEnemy") enemyServices.Achievements->AchieveCountAdd(Achieve::GhostKillCount, 1);
    if (isBoss) {
        enemyServices.ScreenCapture->Start(enemyServices.ScreenCapture->TakeScreenShot(0.5f));
        const int stage = services.Grid->selectedStage;
        const bool isWave = enemyServices.Arcade && enemyServices.Arcade->IsWaveMode;
        if (!isWave && ((stage <= 8 && services.Grid->GetCurStageCount() > 0) || (stage >= 10 && stage <= 12) || stage == 1)) DropCampFire();
        enemyServices.Achievements->AchieveCountAdd(Achieve::ClearBossCount, 1);  // STAND-IN: and what this boss alone counts
        services.Progression->ClearBoss = Name(enemyType);
    }
    Reward();
}

void Enemy::HideBar() {
    auto& ui = enemyServices.Ui;
    if (isBoss || enemyType == MonsterType::GoldenGhoul) {
        if (!ui || !ui->hud || !ui->Hud().bossHPGauge) return;
        HudPanel& hud = ui->Hud();
        Tween::Value(*hud.bossHPGauge, 0, 0.5f).OnComplete(this, [this, &hud] {
            if (!ExistHP() && hud.bossHPGaugeObject) hud.bossHPGaugeObject->SetActive(false);
        });
    } else if (hpBarGauge) {
        Tween::ScaleX(*hpBarGauge, 0, 0.5f).OnComplete(this, [this] {
            if (!ExistHP() && hpBarObject) hpBarObject->SetActive(false);
        });
    }
}

// A breath of slow motion, and the boss's name.
void Enemy::ClearBossRoom() {
    auto room = services.Grid->curMap->Beside<MapBossStage>();
    Ref<Player> hero = services.Game->CurPlayer();
    services.ObjectPools->PopFromPool(Particles::BossKill, ThisObject().Position());
    hero->IsImmotal = true;
    services.Sound->PlayOneShotSFX(services.Sound->bossClearSFX);
    Clock::timeScale = 0.2f;
    if (enemyType != MonsterType::AbyssEye) Tween::Volume(*services.Sound->musicAudio, 0, 1);

    Ref<HudPanel> hud = enemyServices.Ui->hud;
    if (hud && hud->bossNameText)
        hud->bossNameText->Set(fmt::format("<size=50%>{}</size>\n{}", enemyServices.Strings->GetString("BossClear"), room ? enemyServices.Strings->GetString(room->bossName) : ""));
    // Whatever cuts this short, a new floor say, the hero can be hurt again.
    auto end = [hud, hero] {
        if (hero) hero->IsImmotal = false;
        if (!hud || !hud->bossPanel) return;
        Object& panel = hud->bossPanel->ThisObject();
        panel.LocalPosition({0, 0});
        panel.SetActive(false);
        hud->bossNameText->Set("");
    };
    Tween::TimeScale(1, 0).SetDelay(0.4f).SetTarget("BossClear").OnComplete(nullptr, [hud, end] {
        if (!hud || !hud->bossPanel) return end();
        Object& panel = hud->bossPanel->ThisObject();
        panel.SetActive(true);
        hud->bossPanel->alpha = 1;
        Tween::LocalMoveY(panel, 10, 0.5f).SetDelay(1);
        Tween::Fade(*hud->bossPanel, 0, 0.5f).SetDelay(1).OnKill(nullptr, end);
    });
}

// ---- What it was worth ----

void Enemy::Reward() {
    GameplayAnalytics::TrackEnemyDefeated(*this);
    auto arcade = enemyServices.Arcade.Get();
    if (!arcade || !arcade->IsArcadeMode) {
        if (ThisNode && ThisNode->tile->IsItemDropTile()) ItemDrop();
        Infomation& profile = *services.Progression;
        const PlayerType hero = services.Game->selectedPlayerType;
        profile.AddPlusExperience(hero, Data().plusExperience);
        if (services.Grid->selectedStage > 8) {
            const AbyssManager& abyss = *enemyServices.Abyss;
            float& experience = profile.playerAbyssExperience[hero];
            experience += (abyss.AbyssLevelEnemyExperienceRate * static_cast<float>(std::max(abyss.AbyssLevel, 0)) + 1) * static_cast<float>(Data().experience);
            Store::SetFloat("PlayerAbyssExp_" + std::string(Name(hero)), experience);
            profile.AbyssLevelInit(hero);
        }
    }
    // STAND-IN: wave shards of the arcade, and what the monster book learns.
    services.Buffs->EnemyDie(*this);
    if (!IsNamed(*this, "Baby")) ++services.Game->stageKill;
    if (auto pet = services.Game->CurPet()) pet->DestoryEnemy();
}

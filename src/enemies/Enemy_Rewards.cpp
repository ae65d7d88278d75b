#include <fmt/format.h>

#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterBookManager.h"
#include "platform/GameplayAnalytics.h"
#include "tutorial/TutorialClearManager.h"
#include "ui/HudPanel.h"
#include "ui/ScreenShot.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

// ---- What a loss of HP leads to ----

void Enemy::HPDecrease() {
    Character::HPDecrease();
    services.FollowCamera->Shake(2);
    if (!ExistHP()) HPReachedNothing();
}

void Enemy::HPReachedNothing() {
    if (BoxCollider2D) BoxCollider2D->Enabled(false);
    if (const SoundClip& voice = Data().voice) services.Sound->PlayOneShotSFX(voice);
    else services.Sound->PlayOneShotSFX(services.Sound->enemyDie, enemyType);
    if (services.Buffs->Has(SynergyType::SlimeExplosion) && !explosionBabySlime.empty() && !isBoss && !IsNamed("Slime")) TrySpawnDeathBabySlimesOnce(1, true, explosionBabySlime);
    if (services.Buffs->Has(AlterType::Jelly) && !isBoss && !IsYoung() && Chance(static_cast<float>(services.Buffs->Data().jellyRate)))
        SpawnPooledBabySlimes(1, true, "BabySlime");  // first, so that the room isn't won before it is there
    LeaveFight();
    HideBar();
    if (isBoss) {
        if (!ComesBack()) BossFell();
    } else {
        if (ThisObject().tag == "GhostEnemy") services.Achievements->AchieveCountAdd(Achieve::GhostKillCount, 1);
        if (hunterMark && hunterMark->IsActive()) services.Game->CurPlayer()->thisPlayerAttack->HuntedFoeDied(ThisObject().Position());
        SpreadPlague();
    }
    if (ComesBack()) return;
    Reward();
    for (auto& sign : {abyssBarrior, backAttackedMark, scar, hunterMark, fuse, enemyBuff, enemyDebuff})  // around it, and over its head, which falls
        if (sign) sign->SetActive(false);
}

void Enemy::LeaveFight() {
    Map& room = *services.Grid->curMap;
    const bool isFought = isBoss || room.HasFoes();  // else it was won before, and only those who serve the hero were left
    RemoveFromMapRegistries(room);
    if (!isFought || room.HasFoes()) return;
    room.Stop(NAME(WinLater));  // somebody came after all, and this was him
    if (room.ExpectsFoes()) room.Start(WinLater());
    else WinRoom();
}

void Enemy::WinRoom() {
    services.Buffs->PocketOn();
    services.Ui->StageNameSet();  // a hall advised while somebody was awaited
    if (auto& move = services.Game->CurPlayer()->thisPlayerMove) move->ConnectCheck();  // an altar beside him may now be read
    const bool leavesYoung = IsNamed("Slime") && !IsYoung();  // they go on
    const bool isOnTheWay = services.Grid->curMap->IsMiddleBossRoom();
    if (isOnTheWay) services.Sound->BGMPlay(nullptr);  // nobody celebrates half-way, but the fight is over
    if (services.Game->bossClear && !bossClearEffect && !leavesYoung && !ComesBack() && !isOnTheWay) ClearBossRoom();
}

// Somebody may come yet. This runs on the room, which outlasts the monster.
Routine Enemy::WinLater() {
    co_await While([] { return services.Grid->curMap->ExpectsFoes(); });
    if (services.Grid->curMap->HasFoes()) co_return;
    WinRoom();
    if (!ThisObject().IsActive()) LastOfTheRoom();  // else it follows when it has fallen
}

void Enemy::HideBar() {
    if (HasBossBar()) {
        auto& ui = services.Ui;
        if (!ui->hud || !ui->Hud().bossHPGauge) return;
        Tween::Value(*ui->Hud().bossHPGauge, 0, 0.5f).OnComplete(this, [this, hud = Ref(&ui->Hud())] {
            if (!ExistHP() && hud && hud->bossHPGaugeObject) hud->bossHPGaugeObject->SetActive(false);
        });
    } else if (hpBarGauge) {
        Tween::ScaleX(*hpBarGauge, 0, 0.5f).OnComplete(this, [this] {
            if (!ExistHP() && hpBarObject) hpBarObject->SetActive(false);
        });
    }
}

// The plague that ran in it leaps on to others.
void Enemy::SpreadPlague() {
    if (!poisonBead.IsRunning()) return;
    std::exchange(poisonBead, {}).Stop();
    const Map& room = *services.Grid->curMap;
    const std::size_t others = room.enemyList.size() + room.ghostList.size();
    for (std::size_t i = 0; ThisNode && i < std::min<std::size_t>(others, 2); ++i) services.Buffs->PoisonBead(ThisNode->position);
}

void Enemy::BossFell() {
    using enum MonsterType;
    const Ref<Player> winner = services.Game->CurPlayer();
    const bool isAbove = winner && ThisObject().Position().y > winner->ThisObject().Position().y;
    services.ScreenCapture->Start(services.ScreenCapture->TakeScreenShot(0.5f, isAbove));
    services.Ui->StageNameSet();  // the hall's advice was about him, not about those who are left
    const int stage = services.Grid->selectedStage;
    const bool isWave = services.Arcade->PlaysWaves();
    const bool isGuided(services.TutorialClear);  // who has won his first hall lights a fire there
    if (!isWave && ((stage <= 8 && services.Grid->GetCurStageCount() > 0) || (stage >= 10 && stage <= 12) || stage == 1 || isGuided)) DropCampFire();

    services.Progression->ClearBoss = Name(enemyType);  // the paper of a run that ends here names it
    const PlayerType hero = services.Game->selectedPlayerType;
    auto count = [](Achieve what) { services.Achievements->AchieveCountAdd(what, 1); };
    count(Achieve::ClearBossCount);
    if (enemyType == GhostKing) count(Achieve::GhostKillCount);
    if (enemyType == Gorgon) count(Achieve::ClearGorgonCount);
    if (enemyType == VoidKnight) count(Achieve::ClearVoidKnightCount);
    if (enemyType == Gaurdian) count(Achieve::ClearGaurdianCount);
    if (IsDungeonMaster()) {
        count(Achieve::ClearFakeBossCount);
        const bool isHardest = !services.Grid->IsInAbyss() && services.DungeonMaster->DungeonLevel() == DungeonMasterManager::dungeonMaxLevel;
        if (isHardest) services.Progression->MedalUnlock(hero, MedalType::Royal);
    }
    if (enemyType == AbyssEye) {
        AbyssManager& abyss = *services.Abyss;
        if (abyss.IsHardcore()) services.Progression->MedalUnlock(hero, MedalType::Hardcore);
        abyss.AbyssClear = 1;
        abyss.RaiseLimit();
        // Who hurried back down from the camp hasn't been given the last one yet.
        if (abyss.AbyssEyeClear) services.Inventory->AddItem(InventoryItemType::AbyssEye, 1);
        abyss.AbyssEyeClear = true;
        services.Grid->AbyssMiddleSaveClear();
        services.Transitions->BeginAbyssEndingPresentation();
    }
}

// A breath of slow motion, and the boss's name.
void Enemy::ClearBossRoom() {
    bossClearEffect = true;
    auto room = services.Grid->curMap->Beside<MapBossStage>();
    Ref<Player> hero = services.Game->CurPlayer();
    services.ObjectPools->PopFromPool(Particles::BossKill, ThisObject().Position());
    hero->IsImmotal = true;
    services.Sound->PlayOneShotSFX(services.Sound->bossClearSFX);
    Clock::timeScale = 0.2f;
    if (enemyType != MonsterType::AbyssEye) {
        const auto music = services.Sound->musicAudio;
        Tween::Volume(*music, 0, 1).OnComplete(&*music, [music] { music->Stop(); });  // or another volume would bring it back
    }

    const Ref<HudPanel> hud = services.Ui->hud.As<HudPanel>();
    const Enemy& boss = room && room->boss ? *room->boss : *this;  // his guards may outlive him
    const std::string name = !boss.form.empty() ? boss.KnownAs() : room ? room->bossName : "";
    if (hud && hud->bossNameText)
        hud->bossNameText->Set(fmt::format("<size=50%>{}</size>\n{}", services.Strings->GetString("BossClear"), services.Strings->GetString(name)));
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
    const ArcadeManager& arcade = *services.Arcade;
    if (!arcade.PlaysArcade()) {
        if (enemyType == MonsterType::GoldenGhoul) {
            ScatterGold();
            ++services.Game->GoldenGhoulKillCount;
        } else if (ThisNode && ThisNode->tile->IsItemDropTile()) {
            ItemDrop();
        }
        GainExperience();
    } else if (arcade.PlaysWaves() && !arcade.isEliteWave && arcadeWaveShardCount > 0 && Chance(arcade.WaveShardDropRate)) {  // young ones carry none
        ItemDrop(DropItem::WaveShard, arcadeWaveShardCount, arcadeWaveShardCount);
    }
    if (IsDungeonMaster()) {
        auto keys = services.Inventory->Key();
        keys[Int(LockType::Royal)] = 1;
        services.Inventory->Key(keys);
        services.Inventory->SetItem(InventoryItemType::RoyalKey, 1);
    }
    FillBook();
    services.Buffs->EnemyDie(*this);
    if (!IsYoung()) ++services.Game->stageKill;
    if (auto pet = services.Game->CurPet()) pet->DestoryEnemy();
}

void Enemy::GainExperience() {
    Infomation& profile = *services.Progression;
    const PlayerType hero = services.Game->selectedPlayerType;
    profile.AddPlusExperience(hero, Data().plusExperience);
    if (!services.Grid->IsInAbyss()) return;
    const AbyssManager& abyss = *services.Abyss;
    profile.playerAbyssExperience[hero] +=
        (abyss.AbyssLevelEnemyExperienceRate * static_cast<float>(std::max<int>(abyss.AbyssLevel, 0)) + 1) * static_cast<float>(Data().experience);
    profile.AbyssLevelInit(hero);
}

// Once the scholar is free, he writes down what was slain.
void Enemy::FillBook() {
    if (!Infomation::IsFree(NPCType::MonsterScholar) || ThisObject().tag == "GhostEnemy") return;
    if (enemyType == MonsterType::AbyssEyeHand || enemyType == MonsterType::ArcadeEnemyBox) return;
    for (const char* unlisted : {"Mimic", "Baby", "ScaryCrow", "XmasTree"})
        if (IsNamed(unlisted)) return;
    services.MonsterBook->Slay(enemyType);
}

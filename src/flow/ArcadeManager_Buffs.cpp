#include <fmt/format.h>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Trap_Alter.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AlterManager.h"
#include "meta/ArtifactManager.h"
#include "ui/BlessingRow.h"
#include "ui/GainText.h"
#include "ui/UIManager.h"
#include "ui/WaveBuffPanel.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

using enum ArcadeWaveBuffType;

constexpr float masterChance = 8, silverChance = 22;  // percent
constexpr float untilOffer = 0.8f;                     // s, so that a won wave can be seen

static Player& Hero() { return *services.Game->CurPlayer(); }
static void Show(Particles effect) { services.ObjectPools->PopFromPool(effect, Hero().ThisObject().Position()); }
static void ChangeAltars() { for (auto& altar : std::vector(services.Grid->curMap->AlterList)) altar->AlterChange(); }

// ---- The offer ----

Routine ArcadeManager::ChooseBuff() {
    isBuffChagne = false;
    RollBuffs();
    isWaveBuffSelect = true;
    co_await Seconds(untilOffer);
    co_await Until([] { return services.Game->FloorStart() && Hero().ExistHP(); });  // who has won may still burn
    services.Ui->Get<WaveBuffPanel>().Open();
    co_await While([this] { return isWaveBuffSelect; });
}

// No two are alike, and none is one that was just refused. Two kinds work once in each grade.
void ArcadeManager::RollBuffs() {
    std::vector<ArcadeWaveBuff> barred(arcadeWaveBuffList.begin(), arcadeWaveBuffList.end());
    for (const ArcadeWaveBuff& buff : selectedArcadeWaveBuffList)
        if (buff.buffType == QuickSweep || buff.buffType == BuffAttackUp) barred.push_back(buff);
    for (ArcadeWaveBuff& offer : arcadeWaveBuffList) {
        const float roll = Random::Range(0.0f, 100.0f);
        const int grade = roll < masterChance ? 2 : roll < masterChance + silverChance ? 1 : 0;
        std::vector<ArcadeWaveBuff> left;
        for (ArcadeWaveBuffType type : Kinds<ArcadeWaveBuffType>())
            if (const ArcadeWaveBuff buff{type, grade}; !buff.Values().empty() && !std::ranges::count(barred, buff)) left.push_back(buff);
        barred.push_back(offer = Random::Of(left));
    }
}

void ArcadeManager::SetWaveBuff() {
    if (isWaveBuffSelect && !std::exchange(isBuffChagne, true)) RollBuffs();
}

// ---- What they do ----

static int OwnedShield(float rate) {
    return MyMath::FloorToInt(rate * static_cast<float>(services.Artifacts->artifactShield + services.Artifacts->stoneShield));
}

void ArcadeManager::SelectWaveBuff(ArcadeWaveBuff buff) {
    if (!std::exchange(isWaveBuffSelect, false)) return;
    selectedArcadeWaveBuffList.push_back(buff);
    services.Sound->PlayOneShotSFX(services.Sound->arcadeWaveBuffSFX);
    Show(Particles::ItemLoot);

    const int value = buff.Values()[0];
    const float share = static_cast<float>(value) / 100;
    switch (buff.buffType) {
    case AttackUp: arcadeDamagePlus += value; break;
    case NormalDamageUp: arcadeNormalDamagePlus += value; break;
    case BossDamageUp: arcadeBossDamagePlus += value; break;
    case BuffAttackUp: arcadeDamagePlus += static_cast<int>(services.Buffs->run.slots.size()) / value; break;
    case HPUp: Give(Hero(), {.maxHP = value}); break;
    case ShardUp: waveShardCount += value; break;
    case ShardDropRate: WaveShardDropRate += static_cast<float>(value); break;
    case QuickSweep: break;  // asked for when a wave is won
    case SpeedUp: ArcadeAttackSpeedPlus += share, ArcadeMoveSpeedPlus += share; break;
    case StoneStat: {
        const int before = OwnedShield(ArcadeStoneArtifactStatRate);
        ArcadeStoneArtifactStatRate = std::min(ArcadeStoneArtifactStatRate + share, 1.0f);
        Hero().SetShield(Hero().Shield() + OwnedShield(ArcadeStoneArtifactStatRate) - before);
        Hero().HPChange();
        break;
    }
    case AlterChange: waveShardCount += value, ChangeAltars(); break;
    case RandomAlter:
        if (const AlterType gift = services.Alter->DrawGift(); gift != noBlessing) {
            services.Buffs->AlterOn(gift);
            TellGained(gift);
        }
        break;
    case Total: break;
    }
    if (buff.buffType == AttackUp || buff.buffType == BuffAttackUp) Show(Particles::AttackUp);
    Hero().AnimaitonSpeedInit();
}

int ArcadeManager::GetAttackDamage() const {
    if (PlaysRage()) return rageDamage;
    return PlaysWaves() ? arcadeDamagePlus + (isEliteWave ? arcadeBossDamagePlus : arcadeNormalDamagePlus) : 0;
}

// ---- Their texts ----

std::string ArcadeManager::GetWaveBuffName(ArcadeWaveBuff buff) {
    return fmt::format("{} Lv.{}", services.Strings->GetString("ArcadeWaveBuffType_" + std::string(Name(buff.buffType))), buff.level + 1);
}

std::string ArcadeManager::GetWaveBuffText(ArcadeWaveBuff buff) {
    const std::vector<int>& values = buff.Values();
    if (values.empty()) return "";
    const Gain health{.maxHP = values[0]};
    if (buff.buffType == HPUp && WorthOf(Hero(), health).maxHP == 0) return GainText(health);  // to some it is something else
    const char* also = buff.buffType == AlterChange && values[0] > 0 ? "_Master" : "";
    return services.Strings->GetString(fmt::format("ArcadeWaveBuffType_{}{}_Info", Name(buff.buffType), also), values[0], values.back());
}

#include "meta/ArtifactKinds.h"

using enum RaisedStat::Unit;
using Data = ArtifactData;
using Stats = ArtifactStats;

const std::array<StoneKind, ArtifactManager::stones> stoneKinds = {{
    {{"Attack", "UI_Sword", Points}, &Data::stone1Attack, &Stats::stoneAttack, {1, 0.35f, 0.29f}},
    {{"DefenseRate", "UI_Guard", Percent}, &Data::stone2DefaenseRate, &Stats::stoneDefenseRate, {0.3f, 0.6f, 1}},
    {{"MoveSpeed", "UI_Boots", Share}, &Data::stone3MoveSpeed, &Stats::stoneMoveSpeed, {0.33f, 0.8f, 1}},
    {{"AttackSpeed", "UI_QuickSlash", Share}, &Data::stone4AttackSpeed, &Stats::stoneAttackSpeed, {0.6f, 1, 0.3f}},
    {{"VampireRate", "UI_Heart", Percent}, &Data::stone5VampireRate, &Stats::stoneVampireRate, {1, 0.3f, 0.85f}},
    {{"BossDamageRate", "UI_Crown", Share}, &Data::stone6BossDamageRate, &Stats::stoneBossDamageRate, {1, 0.75f, 0.3f}},
    {{"GoldPlusRate", "UI_Coin", Share}, &Data::stone7GoldPlusRate, &Stats::stoneGoldPlusRate, {0.84f, 1, 0.33f}},
    {{"Shield", "UI_Shield", Points}, &Data::stone8Sheld, &Stats::stoneShield, {0.33f, 1, 0.6f}},
}};

static ArtifactGift Gift(float adds, float chance = 0, float strength = 0) { return {adds, chance, strength}; }

const std::array<ArtifactKind, ArtifactManager::artifacts> artifactKinds = {{
    {{"Attack", "UI_Sword", Points}, [](const Data& data, int level) {
        if (level < 1) return Gift(data.artifact1PieceAttack);
        return Gift(data.artifact1Attack + data.artifact1UpgradeAttack * (level - 1), data.artifact1StonedRate, data.artifact1StonedTime);
    }},
    {{"Shield", "UI_Shield", Points}, [](const Data& data, int level) {
        if (level < 1) return Gift(data.artifact2PieceShield);
        return Gift(0, data.artifact2ReflectRate + data.artifact2UpgradeReflectRate * (level - 1), data.artifact2ReflectDamageRate);
    }},
    {{"MoveSpeed", "UI_Boots", Share}, [](const Data& data, int level) {
        if (level < 1) return Gift(data.artifact3PieceMoveSpeed);
        return Gift(data.artifact3MoveSpeed, data.artifact3DarkSlashRate + data.artifact3UpgradeDarkSlashRate * (level - 1), data.artifact3DarkSlashDamageRate);
    }},
    {{"DefenseRate", "UI_Guard", Percent}, [](const Data& data, int level) {
        if (level < 1) return Gift(data.artifact4PieceDefenseRate);
        return Gift(data.artifact4DefenseRate, data.artifact4ReviveRate + data.artifact4ReviveUpgradeRate * (level - 1));
    }},
}};

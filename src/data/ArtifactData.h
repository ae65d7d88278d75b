#pragma once

#include "engine/Records.h"

// The four artifacts, made of pieces, and the eight stones.
struct ArtifactData {
    FIELD(int, maxPieceCount, 10);
    FIELD(int, maxArtifactLevel, 5);
    FIELD(int, makingArtifactTime, 10);  // minutes
    FIELD(int, makeArtifactPrice, 5000);

    // What the pieces give before the artifact is made.
    FIELD(int, artifact1PieceAttack, 2);
    FIELD(int, artifact2PieceShield, 1);
    FIELD(float, artifact3PieceMoveSpeed, 0.1f);
    FIELD(int, artifact4PieceDefenseRate, 5);

    FIELD(int, artifact1Attack, 3);
    FIELD(int, artifact1StonedRate, 5);    // %
    FIELD(float, artifact1StonedTime, 1);  // s
    FIELD(int, artifact1UpgradeAttack, 1);
    FIELD(int, artifact2ReflectRate, 5);   // %
    FIELD(int, artifact2UpgradeReflectRate, 1);
    FIELD(int, artifact2ReflectDamageRate, 10);
    FIELD(float, artifact3MoveSpeed, 0.3f);
    FIELD(float, artifact3DarkSlashRate, 10);  // %
    FIELD(float, artifact3UpgradeDarkSlashRate, 1);
    FIELD(int, artifact3DarkSlashDamageRate, 100);
    FIELD(int, artifact4DefenseRate, 10);
    FIELD(int, artifact4ReviveRate, 30);       // %
    FIELD(float, artifact4ReviveUpgradeRate, 1);
    FIELD(int, artifact4ReviveHP, 2);

    // Per level.
    FIELD(int, stoneMaxLevel, 50);
    FIELD(float, stone1Attack, 0.2f);
    FIELD(float, stone2DefaenseRate, 0.2f);
    FIELD(float, stone3MoveSpeed, 0.005f);
    FIELD(float, stone4AttackSpeed, 0.005f);
    FIELD(float, stone5VampireRate, 0.05f);
    FIELD(float, stone6BossDamageRate, 0.01f);
    FIELD(float, stone7GoldPlusRate, 0.02f);
    FIELD(float, stone8Sheld, 0.1f);
};

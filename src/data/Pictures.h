#pragma once

#include <string>

#include "engine/Enum.h"

enum class AlterType : int;
enum class ArcadeCampfireSkin : int;
enum class ArcadeMode : int;
enum class ArcadeTorchSkin : int;
enum class ArcadeWaveBuffType : int;
enum class Achieve : int;
enum class BalanceAlterType : int;
enum class DarkShamanCardType : int;
enum class DropItem : int;
enum class DungeonMaster : int;
enum class GateType : int;
enum class InventoryItemGrade : int;
enum class InventoryItemType : int;
enum class ItemType : int;
enum class LockType : int;
enum class MedalType : int;
enum class MonsterShopItemType : int;
enum class MonsterType : int;
enum class MysticCardType : int;
enum class NPCType : int;
enum class PetType : int;
enum class SpiritBuffType : int;
enum class SynergyType : int;
enum class UnderPanel : int;

// The picture of a value begins with this, and its name follows. Heroes, boxes, altars and projectiles have none.
template <class E>
constexpr const char* PicturePrefix(E) { return ""; }
constexpr const char* PicturePrefix(AlterType) { return "Alter_"; }
constexpr const char* PicturePrefix(ArcadeCampfireSkin) { return "CampFire_"; }
constexpr const char* PicturePrefix(ArcadeMode) { return "ArcadeMode_"; }
constexpr const char* PicturePrefix(ArcadeTorchSkin) { return "Torch_"; }
constexpr const char* PicturePrefix(ArcadeWaveBuffType) { return "ArcadeWaveBuff_"; }
constexpr const char* PicturePrefix(Achieve) { return "Achieve_"; }
constexpr const char* PicturePrefix(BalanceAlterType) { return "BalanceAlter_"; }
constexpr const char* PicturePrefix(DarkShamanCardType) { return "DarkShamanCard_"; }
constexpr const char* PicturePrefix(DropItem) { return "Item_"; }
constexpr const char* PicturePrefix(DungeonMaster) { return "NPC_DungeonMaster_"; }
constexpr const char* PicturePrefix(GateType) { return "Gate_"; }
constexpr const char* PicturePrefix(InventoryItemGrade) { return "InventoryItemGrade_"; }
constexpr const char* PicturePrefix(ItemType) { return "Item_"; }
constexpr const char* PicturePrefix(LockType) { return "Lock_"; }
constexpr const char* PicturePrefix(MedalType) { return "Medal_"; }
constexpr const char* PicturePrefix(MonsterShopItemType) { return "Item_"; }
constexpr const char* PicturePrefix(MonsterType) { return "Monster_"; }
constexpr const char* PicturePrefix(MysticCardType) { return "MysticCard_"; }
constexpr const char* PicturePrefix(NPCType) { return "NPC_"; }
constexpr const char* PicturePrefix(PetType) { return "Pet_"; }
constexpr const char* PicturePrefix(SpiritBuffType) { return "SpiritBuff_"; }
constexpr const char* PicturePrefix(SynergyType) { return "Synergy_"; }
constexpr const char* PicturePrefix(UnderPanel) { return "UnderPanel_"; }

// PictureOf(MonsterType::Slime) is "Monster_Slime".
template <class E>
std::string PictureOf(E value) { return std::string(PicturePrefix(value)).append(Name(value)); }

// Its artifacts are pieces, and counted from 0.
template <class E>
    requires std::is_same_v<E, InventoryItemType>
std::string PictureOf(E value) {
    std::string name(Name(value));
    if (name.starts_with("Artifact")) ++name.back(), name += "_Piece";
    return "Item_" + name;
}

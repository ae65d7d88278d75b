#pragma once

enum class InventoryItemGrade : int;
enum class InventoryItemType : int;
enum class ItemType : int;

struct InventoryItemData {
    InventoryItemType type;
    InventoryItemGrade grade;
};

struct InventoryItem {
    InventoryItemData itemData;
    int count = 0;
};

struct LevelUpMaterial {
    ItemType itemType;
    int needCount;
};

// What one level of a character in the camp costs.
struct NPCLevelUpMaterialData {
    std::vector<LevelUpMaterial> materials;
};

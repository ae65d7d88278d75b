#include "world/NPCManager.h"

#include "data/ItemTypes.h"
#include "data/NPCTypes.h"

COMPONENT(NPCManager);

const NPCLevelUpMaterialData* NPCManager::LevelUpData(NPCType npc, int level) const {
    using enum ItemType;
    static const NPCLevelUpMaterialData levels[] = {
        {{{MonsterEssence1, 5}, {MonsterEssence2, 5}, {Gold, 100}}}, {{{MonsterEssence1, 10}, {MonsterEssence2, 10}, {Gold, 200}}},
        {{{MonsterEssence1, 15}, {MonsterEssence2, 15}, {Gold, 300}}}, {{{MonsterEssence1, 20}, {MonsterEssence2, 20}, {Gold, 400}}}};
    const bool hasLevels = npc <= NPCType::FortuneTeller && level >= 0 && level < static_cast<int>(std::size(levels));
    return hasLevels ? &levels[level] : nullptr;
}

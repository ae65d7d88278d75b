#include "meta/DialogManager.h"

#include <fmt/format.h>

#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/MysticManager.h"
#include "ui/AbyssLevelPanel.h"
#include "ui/AbyssRunPanel.h"
#include "ui/DungeonMasterPanel.h"
#include "ui/KeyExchangePanel.h"
#include "ui/MonsterShopPanel.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/NPC.h"

COMPONENT(DialogManager);

void DialogManager::Play(NPCType npc) {
    const std::string line = services.Strings->GetString(fmt::format("NPC_{}_Greeting", Name(npc)));
    const std::string hero = services.Strings->GetString(std::string(Name(services.Game->selectedPlayerType)));
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    talk.Talk(npc, {"Portrait_" + NPC::PictureOf(npc), NPC::NameOf(npc), fmt::format(fmt::runtime(line), hero), {"Farewell"}},
              [&talk](int) { talk.End(); });
    if (!services.Grid->npcCage) AnswerFunc(npc);  // whom he has just freed has nothing to offer yet
}

void DialogManager::AnswerFunc(NPCType npc) {
    if (npc == NPCType::Knight) services.Ui->Get<KeyExchangePanel>().Open();
    if (npc == NPCType::BlackSmith) services.Ui->Get<DungeonMasterPanel>().Open();
    if (npc == NPCType::MonsterScholar) services.Ui->Get<MonsterShopPanel>().Open();
    if (npc == NPCType::HardcoreMystic) services.Ui->Get<AbyssLevelPanel>().Open();
    if (npc == NPCType::Priest && GridManager::AbyssMiddleSaveSelectedStage.IsStored() && !services.Arcade->PlaysArcade()) services.Ui->Get<AbyssRunPanel>().Open();
    if (npc == NPCType::Mystic) services.Mystic->OpenMystic();
}

#include "meta/DialogManager.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AlterBook.h"
#include "meta/DarkShamanManager.h"
#include "meta/Infomation.h"
#include "meta/MysticManager.h"
#include "ui/AbyssLevelPanel.h"
#include "ui/AbyssRunPanel.h"
#include "ui/DungeonMasterPanel.h"
#include "ui/KeyExchangePanel.h"
#include "ui/MakingPanel.h"
#include "ui/MonsterShopPanel.h"
#include "ui/ShopPanel.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/NPC.h"

COMPONENT(DialogManager);

void DialogManager::AnswerFunc(NPCType npc) {
    if (npc == NPCType::DungeonMaster) services.Ui->Get<ShopPanel>().Open();
    if (npc == NPCType::Knight) services.Ui->Get<KeyExchangePanel>().Open();
    if (npc == NPCType::BlackSmith) services.Ui->Get<DungeonMasterPanel>().Open();
    if (npc == NPCType::MonsterScholar) services.Ui->Get<MonsterShopPanel>().Open();
    if (npc == NPCType::HardcoreMystic) services.Ui->Get<AbyssLevelPanel>().Open();
    if (npc == NPCType::Priest && GridManager::AbyssMiddleSaveSelectedStage.IsStored() && !services.Arcade->PlaysArcade()) services.Ui->Get<AbyssRunPanel>().Open();
    if (npc == NPCType::FortuneTeller) services.Ui->Get<MakingPanel>().Open();
    if (npc == NPCType::Shaman) services.AlterBook->OpenAlterBook();
    if (npc == NPCType::Mystic) services.Mystic->OpenMystic();
    if (npc == NPCType::DarkShaman) services.DarkShaman->DarkShamanOpen();
}

void DialogManager::Begin(NPCType npc, int meeting) {
    const DialogData& says = RecordOf<DialogData>(Name(npc));
    isFirstMeeting = meeting >= 0 && meeting < static_cast<int>(says.dialog.size());
    dialog = isFirstMeeting ? &says.dialog[static_cast<std::size_t>(meeting)] : &says.repeatDialog;
    type = npc;
    nextLine = 0;
    SayNext();
    if (!isFirstMeeting && npc != NPCType::Shaman) AnswerFunc(npc);  // her book opens only for who asks
}

void DialogManager::OpenNPCEscape(NPCType npc) {
    const std::string hero = services.Strings->GetString(std::string(Name(services.Game->selectedPlayerType)));
    const std::string line = services.Strings->GetString(fmt::format("NPC_{}_Escape", Name(npc)), hero);
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    talk.Talk(npc, {"Portrait_" + NPC::PictureOf(npc), NPC::NameOf(npc), line, {"Farewell"}}, [&talk](int) { talk.End(); });
}

static std::string NameFor(CharacterType character, NPCType speaker) {
    if (character == CharacterType::DungeonMaster) return NPC::NameOf(NPCType::DungeonMaster);
    if (character == CharacterType::PlayerCharacter) return services.Strings->GetString(services.Progression->CurPlayerSkinName());
    return NPC::NameOf(speaker);
}

void DialogManager::SayNext() {
    const DialogData::Chat& chat = (*dialog)[nextLine++];
    std::string line = services.Strings->GetString(chat.chatId);
    if (chat.characterType != CharacterType::None) line = services.Strings->Fill(line, {NameFor(chat.characterType, type)});
    const std::vector<std::string> usual{isFirstMeeting ? "TalkNext" : "Farewell"};
    services.Ui->Get<TalkPanel>().Talk(
        type, {"Portrait_" + NPC::PictureOf(type), NPC::NameOf(type), line, chat.answerId.empty() ? usual : chat.answerId},
        [this](int place) { Answer(place); });
}

// Who says farewell before the end hears all of it again the next time.
void DialogManager::Answer(int place) {
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    const bool isFarewell = !isFirstMeeting && dialog->back().answerId.empty();
    if (place == TalkPanel::farewell || isFarewell) return talk.End();
    if (isFirstMeeting && talk.FinishLine()) return;  // he was in haste to read it, not to miss it
    if (nextLine < dialog->size()) return SayNext();
    const bool leadsOn = !isFirstMeeting || RecordOf<DialogData>(Name(type)).isInCludeRepeatDialogAnswer;
    if (isFirstMeeting) dialogIndex[type] = -1;
    if (leadsOn) AnswerFunc(type);
    if (IsShown(&talk.ThisObject())) talk.End();  // no service has taken its place
}

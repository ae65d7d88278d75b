#include "meta/DialogManager.h"

#include <fmt/format.h>

#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Engine.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/RunSummary.h"
#include "meta/AlterBook.h"
#include "meta/DarkShamanManager.h"
#include "meta/Infomation.h"
#include "meta/MysticManager.h"
#include "platform/Manager.h"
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

// ---- Greetings ----

constexpr int muchGold = 20000;
constexpr double longAway = 7 * 24 * 3600;     // s, since he last played

// What somebody can have a greeting for
ENUM(News, NewHero, LongAway, Won, Fell, Rich, Home);

struct LastRun {
    bool isWon;
    std::string foe;                           // who fell last, or struck the hero down; nobody where he gave up
    PlayerType hero;
};
static std::optional<LastRun> lastRun;
static bool wasAway = false;                   // for long, and he has played no run since
static const AtStart reset(AtStart::ResetStatics, [] { lastRun.reset(), wasAway = false; });

static Saved<std::vector<std::string>> greetings{"Greetings"};  // that were said, the latest at the end
static Saved<DateTime> lastPlayed{"LastPlayed"};

static std::string Foe() { return lastRun ? services.Strings->GetString(lastRun->foe) : ""; }

void DialogManager::Hear(const RunSummary& run) {
    const bool isWon = run.end != RunEnd::Lost;
    lastRun = {isWon, isWon ? run.boss : run.GaveUp() ? "" : run.cause, services.Game->selectedPlayerType};
    wasAway = false;
}

// Gifts of the day don't tell: he can leave them, and gets none without a network.
static void NoteThatHePlays() {
    const DateTime now = services.ServerTime->ServerTimeUtcNow();
    wasAway |= lastPlayed.IsStored() && now - lastPlayed->ToUtc() > longAway;
    lastPlayed = now;
}

static bool IsTrue(News news) {
    const bool hasFoe = lastRun && !lastRun->foe.empty();
    switch (news) {
    case News::NewHero: return lastRun && lastRun->hero != services.Game->selectedPlayerType;
    case News::LongAway: return wasAway;
    case News::Won: return hasFoe && lastRun->isWon;
    case News::Fell: return hasFoe && !lastRun->isWon;
    case News::Rich: return services.Progression->Gold() >= muchGold;
    case News::Home: return services.Grid->IsAtHome();
    }
    return false;
}

// The one that wasn't said for the longest time: so none comes twice in a row, and what seldom happens is spoken of at once.
std::string DialogManager::Greeting(const std::string& first) {
    NoteThatHePlays();
    std::vector<std::string> fitting;
    for (News news : All<News>())
        if (IsTrue(news)) fitting.push_back(fmt::format("{}_{}", first, Name(news)));
    fitting.push_back(first);
    for (int i = 2; i < 10; ++i) fitting.push_back(first + std::to_string(i));
    std::erase_if(fitting, [&](auto& text) { return text != first && !services.Strings->Find(text); });

    std::vector<std::string> said = greetings;
    const bool isStranger = std::ranges::none_of(said, [&](auto& text) { return text.starts_with(first); });
    if (isStranger) fitting = {first};         // he begins with himself; news are for who knows him
    auto age = [&](auto& text) { return std::ranges::find(said.rbegin(), said.rend(), text) - said.rbegin(); };
    const std::string next = *std::ranges::max_element(fitting, {}, age);
    std::erase(said, next);
    said.push_back(next);
    greetings = said;
    return next;
}

// ---- Talks ----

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
    const std::string text = services.Strings->GetString(isFirstMeeting ? chat.chatId : Greeting(chat.chatId));
    const std::string line = services.Strings->Fill(text, {NameFor(chat.characterType, type), Foe()});
    const std::vector<std::string> usual{isFirstMeeting ? "TalkNext" : "Farewell"};
    services.Ui->Get<TalkPanel>().Talk(
        type, {"Portrait_" + NPC::PictureOf(type), NPC::NameOf(type), line, chat.answerId.empty() ? usual : chat.answerId},
        [this](int place) { Answer(place); });
}

// Who went away in the middle of it hears all of it at home, but not that they will meet there.
static bool IsSaidHere(const DialogData::Chat& chat) { return !services.Grid->IsAtHome() || std::ranges::count(chat.answerId, "TalkCamp") == 0; }

// Who says farewell before the end hears all of it again the next time.
void DialogManager::Answer(int place) {
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    const bool isFarewell = !isFirstMeeting && dialog->back().answerId.empty();
    if (place == TalkPanel::farewell || isFarewell) return talk.End();
    if (isFirstMeeting && talk.FinishLine()) return;  // he was in haste to read it, not to miss it
    if (nextLine < dialog->size() && IsSaidHere((*dialog)[nextLine])) return SayNext();
    const bool leadsOn = !isFirstMeeting || RecordOf<DialogData>(Name(type)).isInCludeRepeatDialogAnswer;
    if (isFirstMeeting) dialogIndex[type] = -1;
    if (leadsOn) AnswerFunc(type);
    if (IsShown(&talk.ThisObject())) talk.End();  // no service has taken its place
}

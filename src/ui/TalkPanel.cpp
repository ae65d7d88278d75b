#include "ui/TalkPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/Fill.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Script.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/PelkorInput.h"
#include "tutorial/TutorialPetManager.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"
#include "ui/ValueText.h"
#include "world/NPCManager.h"

COMPONENT(TalkPanel);

// "Portrait_NPC_Knight" speaks with Voice_Knight.
static SoundClip VoiceOf(const Sprite& speaker) {
    const std::string& picture = speaker.Name();
    const std::string voice = "Voice_" + picture.substr(picture.rfind('_') + 1);
    return SoundClip::Exists(voice) ? SoundClip(voice) : nullptr;
}

void TalkPanel::Show(const Line& said) {
    above->sprite = said.speaker;
    title->Set(said.name);
    line->Set("");
    levelUp->SetActive(false);
    const bool canLeave = said.answers.size() > 1;
    leave->SetActive(canLeave);
    RectTransform::Of(*answers[0])->size.x = canLeave ? 109 : 132;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        answers[i]->SetActive(i + canLeave < said.answers.size());
        if (answers[i]->ActiveSelf()) answers[i]->Child("Label")->Find<Text>()->Key(said.answers[i]);
    }
    const std::string_view who = Name(services.Game->selectedNPC);
    const bool hasOffer = services.Game->selectedNPC != NPCType::Priest || !services.Arcade->PlaysArcade();  // no curse lies on its abyss
    for (Object* own : more->Children())
        if (Parse<NPCType>(own->name)) own->SetActive(hasOffer && own->name == who);
    more->SetActive(true);
    readOn->SetActive(false);
    Open();
}

// ---- The people ----

void TalkPanel::Talk(NPCType npc, const Line& said, std::function<void(int)> answered) {
    services.Game->selectedNPC = npc;
    onAnswer = std::move(answered);
    last = said;
    typing.Stop();                             // of the line before
    Show(said);
    typing = Start(services.Texts->TextControl(line, {said.text}, true, true, VoiceOf(said.speaker)));
}

void TalkPanel::Back() {
    if (IsShown(levelUp)) return CloseNPCLevelUp();
    Answer(IsShown(leave) ? farewell : 0);
}

void TalkPanel::Answer(int place) {
    if (services.Game->selectedNPC == NPCType::Total) return;  // it is closing
    if (auto answer = onAnswer) answer(place);                 // which may begin another line
}

void TalkPanel::Resume() {
    if (services.Game->selectedNPC == NPCType::Total) return;
    line->Set(last.text);
    line->VisibleCharacters(-1);               // he was interrupted
    Open();
}

bool TalkPanel::FinishLine() {
    const bool isTyping = typing.IsRunning();  // also for a moment after the touch that has ended it
    typing.Stop();
    return isTyping;
}

void TalkPanel::End() {
    if (std::exchange(services.Game->selectedNPC, NPCType::Total) == NPCType::Total) return;
    Close();
    if (services.TutorialPet) services.TutorialPet->Tutorial();
}

void TalkPanel::OpenNPCLevelUp() {
    const NPCType npc = services.Game->selectedNPC;
    const NPCLevelUpMaterialData* next = services.People->LevelUpData(npc, services.People->NPCLevel(npc));
    if (!next) return;
    typing.Stop();
    Show({last.speaker, last.name, ""});
    levelUp->SetActive(true);
    for (int i = 0; i < levelUp->ChildCount(); ++i) {
        const auto [item, count] = next->materials.at(static_cast<std::size_t>(i));
        levelUp->Child(i).Child("Icon")->Find<Image>()->sprite = services.Ui->GetItemSprite(item, count);
        ValueText& held = *levelUp->Child(i).Child("Count")->Find<ValueText>();
        held.of = ShownValue::Find(Name(item));
        held.needed = count;
    }
    const std::string text = services.Strings->GetString(fmt::format("NPC_{}_LevelUp", Name(npc)));
    typing = Start(services.Texts->TextControl(line, {text}, true, true, VoiceOf(last.speaker)));
}

void TalkPanel::CloseNPCLevelUp() {
    if (services.Game->selectedNPC != NPCType::Total) Talk(services.Game->selectedNPC, Line(last), onAnswer);
}

// ---- Others ----

RoutineHandle TalkPanel::Say(const Sprite& speaker, const std::string& name, std::vector<std::string> lines) {
    Show({speaker, services.Strings->GetString(name), ""});
    more->SetActive(false);
    readOn->SetActive(true);
    return Start(SayAll(std::move(lines)));
}

Routine TalkPanel::SayAll(std::vector<std::string> lines) {
    for (const std::string& text : lines) co_await SayOne(services.Strings->GetString(text));
    Close();
}

// A touch in the middle of the line skips the rest of it. Who doesn't touch has time to read it, and nothing passes him by
// while the game is paused.
Routine TalkPanel::SayOne(std::string text) {
    const double start = Clock::RealTime();
    const Ref<Object> arrow = readOn->Child("Next");
    arrow->SetActive(false);
    co_await services.Texts->TextControl(line, {text}, true, true, VoiceOf(above->sprite));
    const double length = services.Texts->intervalForCharacterDisplay * line->Characters(), spent = Clock::RealTime() - start;
    if (spent < length && Clock::timeScale > 0) co_return;
    arrow->SetActive(true);
    const double end = Clock::time - length + 1 + ReadingTime(text);  // he has read along
    co_await Until([end] { return Clock::timeScale > 0 && (Clock::time > end || PelkorInput::AnyInputIsPressed()); });
    co_await While([] { return PelkorInput::AnyInputIsPressed(); });
}

// ---- For programs that play ----

static const ScriptState talkState([](nlohmann::json& state) {
    if (!services.Game || services.Game->selectedNPC == NPCType::Total) return;
    const TalkPanel& talk = services.Ui->Get<TalkPanel>();
    nlohmann::json answers = nlohmann::json::array();  // a service has none
    for (auto& answer : talk.answers)
        if (answer->IsActive()) answers.push_back(answer->Child("Label")->Find<Text>()->Get());
    state["talk"] = {{"npc", Name(services.Game->selectedNPC)}, {"line", talk.Said()}, {"answers", answers}};
});

#pragma once

#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Saved.h"
#include "engine/ui/Canvas.h"
#include "tutorial/Lesson.h"

// The first scene that a new player sees: the story in pictures. Then he chooses who goes in, and whom that hero shall look for.
class Tutorial1Manager : public Singleton<Tutorial1Manager, Lesson> {
public:
    Tutorial1Manager() { step = 1; }
    void OnFirstFrame() override;
    void OnTick() override;
    void LoadScene() { loadScene = true; }           // the next one, which it holds ready

    void OpeningSkip();
    void SelectPlayer(PlayerType hero);
    void SelectPlayerYes() { answer = Answer::Yes; }
    void SelectPlayerNo() { answer = Answer::No; }
    void SelectDungeonMaster(DungeonMaster master);
    void SelectDungeonMasterYes() { answer = Answer::Yes; }
    void SelectDungeonMasterNo() { answer = Answer::No; }
    OPERATIONS(OpeningSkip, SelectPlayer, SelectPlayerYes, SelectPlayerNo, SelectDungeonMaster, SelectDungeonMasterYes, SelectDungeonMasterNo);

    FIELD(std::vector<Ref<Object>>, pictures, {});    // all that is seen behind the words
    FIELD(std::vector<std::string>, story, {});       // those that tell it, in their order
    FIELD(Ref<Image>, veil, nullptr);
    FIELD(Ref<Object>, opening, nullptr);
    FIELD(Ref<Object>, openingSkipButton, nullptr);
    FIELD(Ref<Text>, words, nullptr);                 // below the story's pictures
    FIELD(Ref<Text>, tutorialText, nullptr);
    FIELD(Ref<Object>, readOn, nullptr);              // an arrow: the next touch leads on
    FIELD(Ref<CanvasGroup>, playerSelectCanvasGroup, nullptr);
    FIELD(Ref<CanvasGroup>, playerSelectYesNoCanvasGroup, nullptr);
    FIELD(Ref<CanvasGroup>, dungeonMasterSelectCanvasGroup, nullptr);
    FIELD(Ref<CanvasGroup>, dungeonMasterSelectYesNoCanvasGroup, nullptr);

protected:
    Text& Label(Speaker) override;

private:
    Routine OpeningStart();
    Routine TutorialStart();
    WaitFor ReadOn();
    Routine Choose(Ref<CanvasGroup> all, Ref<CanvasGroup> yesNo, std::string question, std::string areYouSure);
    void TakePlayer();
    void See(const std::string& picture);
    Routine Change(std::string picture);
    void Light(const std::string& name);              // of those who can be chosen, the others lie in the dark; "": nobody does

    static inline Saved<int> selectedPlayerIndex{"SelectedPlayerIndex"};
    enum class Answer { None, Chosen, Yes, No } answer = Answer::None;
    std::string chosen;                               // by name
    PlayerType selectedPlayer = PlayerType::SwordMan;
    DungeonMaster selectedDungeonMaster = DungeonMaster::Prince;
    bool loadScene = false;
    RoutineHandle running, changing;
};

#include "tutorial/Tutorial1Manager.h"

#include "data/PlayerGachaData.h"
#include "data/StringManager.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/SceneFlow.h"
#include "meta/Infomation.h"
#include "platform/ProgressionFunnel.h"
#include "world/SoundManager.h"

COMPONENT(Tutorial1Manager);

// Seconds
constexpr float openingTime = 29;      // of all its pictures
constexpr float veilTime = 0.35f;      // between two of them, each way
constexpr float panelTime = 0.5f;

void Tutorial1Manager::OnFirstFrame() {
    services.Sound->BGMPlay(services.Sound->tutorialBGM);
    services.Transitions->ScreenFadeInBlack();
    running = Start(OpeningStart());
}

// The back key, as everywhere
void Tutorial1Manager::OnTick() {
    if (!Input::WasPressed("Escape")) return;
    if (openingSkipButton->IsActive()) OpeningSkip();
    else if (answer == Answer::Chosen) answer = Answer::No;
}

// ---- The story ----

Routine Tutorial1Manager::OpeningStart() {
    ProgressionFunnel::Record("onboarding", "opening", -1, "reached", -1);
    opening->SetActive(true);
    openingSkipButton->SetActive(true);
    for (const std::string& picture : story) {
        See(picture);
        co_await Seconds(veilTime);
        words->Key("Opening_" + picture);
        co_await Seconds(openingTime / static_cast<float>(story.size()) - veilTime);
    }
    opening->SetActive(false);
    openingSkipButton->SetActive(false);
    Start(TutorialStart());
}

void Tutorial1Manager::OpeningSkip() {
    ProgressionFunnel::Record("onboarding", "opening", -1, "skipped", -1);
    running.Stop();
    opening->SetActive(false);
    openingSkipButton->SetActive(false);
    Start(TutorialStart());
}

void Tutorial1Manager::See(const std::string& picture) {
    changing.Stop();
    changing = Start(Change(picture));
}

Routine Tutorial1Manager::Change(std::string name) {
    Tweens::Kill(veil);
    if (std::ranges::none_of(pictures, [&](auto& picture) { return picture->ActiveSelf() && picture->name == name; })) {
        Tween::Fade(*veil, 1, veilTime);
        co_await Seconds(veilTime);
        for (auto& picture : pictures) picture->SetActive(picture->name == name);
    }
    Tween::Fade(*veil, 0, veilTime);
}

// ---- What follows ----

Text& Tutorial1Manager::Label(Speaker) {
    tutorialText->ThisObject().Parent()->SetActive(true);
    readOn->SetActive(false);
    return *tutorialText;
}

WaitFor Tutorial1Manager::ReadOn() {
    readOn->SetActive(true);
    return Press();
}

Routine Tutorial1Manager::TutorialStart() {
    Reached();
    See("Camp");
    co_await Say(Speaker::Narrator, "Tutorial1_Text1");
    Start(services.Transitions->HandOver({.scene = SceneRouteCatalog::Tutorial2SceneName, .mayEnter = [this](float) { return loadScene; }, .seconds = 1}));
    co_await ReadOn();
    See("Skills");
    tutorialTextIndex(3);
    co_await Say(Speaker::Narrator, "Tutorial1_Text3");

    co_await Choose(playerSelectCanvasGroup, playerSelectYesNoCanvasGroup, "Tutorial1_Text3", "Tutorial1_Text4");
    const Words hero = TextOf(chosen);
    TakePlayer();
    for (auto& picture : pictures)
        if (const auto leaving = picture->name == "Farewell" ? picture->Child("Company/" + chosen) : nullptr) leaving->SetActive(false);
    See("Farewell");
    co_await Say(Speaker::Narrator, "Tutorial1_Text5", hero);
    co_await ReadOn();
    See("Night");
    co_await Say(Speaker::Narrator, "Tutorial1_Text6");
    co_await ReadOn();
    See("Cages");
    co_await Say(Speaker::Narrator, "Tutorial1_Text7");

    co_await Choose(dungeonMasterSelectCanvasGroup, dungeonMasterSelectYesNoCanvasGroup, "Tutorial1_Text7", "Tutorial1_Text8");
    services.Progression->DungeonMasterType(selectedDungeonMaster);
    co_await Say(Speaker::Narrator, "Tutorial1_Text9", hero);
    co_await ReadOn();
    co_await Say(Speaker::Narrator, "Tutorial1_Text10", &MasterName);
    co_await ReadOn();
    tutorialTextIndex(11);
    services.Progression->tutorial = 1;
    Completed();
    LoadScene();
}

// ---- The choices ----

static void Show(CanvasGroup& panel) {
    panel.ThisObject().SetActive(true);
    Tweens::Kill(panel);
    Tween::Fade(panel, 1, panelTime).OnComplete(&panel, [&panel] { panel.blocksTouches = true; });
}

static void Hide(CanvasGroup& panel) {
    panel.blocksTouches = false;
    Tweens::Kill(panel);
    Tween::Fade(panel, 0, panelTime).OnComplete(&panel, [&panel] { panel.ThisObject().SetActive(false); });
}

void Tutorial1Manager::SelectPlayer(PlayerType hero) {
    selectedPlayer = hero;
    chosen = Name(hero);
    answer = Answer::Chosen;
}

void Tutorial1Manager::SelectDungeonMaster(DungeonMaster master) {
    selectedDungeonMaster = master;
    chosen = Name(master);
    answer = Answer::Chosen;
}

// Offers them all, asks back, and offers them again until he is sure.
Routine Tutorial1Manager::Choose(Ref<CanvasGroup> all, Ref<CanvasGroup> yesNo, std::string question, std::string areYouSure) {
    for (;;) {
        answer = Answer::None;
        Show(*all);
        co_await Answered([this] { return answer == Answer::Chosen; });
        Hide(*all);
        Light(chosen);
        co_await SayText(Speaker::Narrator, TextOf(areYouSure, TextOf(chosen)));
        Show(*yesNo);
        co_await Answered([this] { return answer != Answer::Chosen; });
        Hide(*yesNo);
        if (answer == Answer::Yes) co_return;
        Light("");
        co_await SayText(Speaker::Narrator, question);
    }
}

void Tutorial1Manager::Light(const std::string& name) {
    constexpr float dark = 0.8f, fade = 0.3f;
    for (auto& picture : pictures)
        for (Object* one : picture->Children())
            if (const Ref<Object> shade = one->Child("Shade"); shade && shade->IsActive())
                Tween::Fade(*shade->Find<SpriteRenderer>(), name.empty() || one->name == name ? 0 : dark, fade);
}

// Who left this scene early has chosen before. He wins one hero, not one each time.
void Tutorial1Manager::TakePlayer() {
    if (const PlayerType before = GameManager::storedPlayerType; before != PlayerType::Total)
        Infomation::playerUnlock[before] = RecordOf<PlayerGachaData>().opensAllHeroes ? 2 : 0;
    Infomation::playerUnlock[selectedPlayer] = 1;
    GameManager::storedPlayerType = selectedPlayer;
    selectedPlayerIndex = Int(selectedPlayer);
}

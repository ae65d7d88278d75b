#include "tutorial/Tutorial2Manager.h"

#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/SceneFlow.h"
#include "meta/InventoryManager.h"
#include "platform/Analytics.h"
#include "ui/BottomMenu.h"
#include "ui/TextController.h"
#include "ui/TouchGuide.h"
#include "ui/UIManager.h"
#include "world/Item.h"

COMPONENT(Tutorial2Manager);

using Touch = TouchGuide::Touch;
static void Ask(Touch what) { services.Ui->Get<TouchGuide>().Ask(what); }

// ---- In, and out ----

void Tutorial2Manager::OnFirstFrame() {
    services.Transitions->ScreenFadeInBlack();
    services.Transitions->screenTransitionBlackImage->takesTouches = false;  // "Skip" can be touched at once
    // The door opens for him, whatever becomes of the ghoul's key.
    services.Inventory->AddItemWithoutPresentation(InventoryItemType::SilverKey, 1 - services.Inventory->GetItemCount(InventoryItemType::SilverKey));
    Start(services.Transitions->HandOver({.scene = SceneRouteCatalog::GameSceneName, .mayEnter = [this](float) { return isLeaving; },
                                          .cover = TransitionManager::Cover::Floor, .seconds = 0.5f}));
    ComeClose();
    Start(TutorialStart());
}

void Tutorial2Manager::OnDestroyed() {
    if (services.Transitions) services.Transitions->screenTransitionBlackImage->takesTouches = true;  // it outlives this scene
    if (services.Analytics && Store::GetInt("TutorialSkip") == 0) services.Analytics->TutorialAbandoned(StepName(), step, "SceneDestroyed");
}

bool Tutorial2Manager::IsDialogueInputLocked() const { return step == 1 || (services.Texts && services.Texts->isTextControl); }

// ---- What he is asked for ----

// A step is counted when he arrives.
WaitFor Tutorial2Manager::Stepped(int lesson) {
    Ask(Touch::Step);
    return HeroDid([this, lesson] {
        if (step > lesson) Ask(Touch::Nothing);
        return step > lesson;
    });
}

static bool IsRoomWon() {
    const auto& room = services.Grid->curMap;
    return room && room->IsWon();
}

static Ref<Item> FallenKey() {
    for (auto& item : services.Grid->curMap->itemList)
        if (item->itemType == ItemType::SilverKey) return item;
    return nullptr;
}

static bool IsKeyTaken() {
    const Ref<Item> key = FallenKey();
    if (key && key->ThisObject().Position().y < services.Game->CurPlayer()->ThisObject().Position().y - 0.5f) key->Magnet();  // he can't turn back
    return !key;
}

// ---- The script ----

Routine Tutorial2Manager::TutorialStart() {
    Reached();
    co_await Seconds(1);
    co_await LookIntoCloud();
    co_await WakeUp();
    if (IsAsked()) co_await Answered([this] { return !IsAsked(); });
    co_await SayText(Speaker::Hero, "Tutorial2_Text1");
    co_await Press();
    co_await LearnToStep();
    co_await LearnToFight();
    co_await LookIntoBag();
}

// Praise waits for no touch of its own.
static Lesson::Words Both(const char* praise, const char* text) {
    return [praise, text] { return services.Strings->GetString(praise) + "\n" + services.Strings->GetString(text); };
}

Routine Tutorial2Manager::LearnToStep() {
    Analytics& analytics = *services.Analytics;
    co_await SayText(Speaker::Narrator, "Tutorial2_Text2");
    analytics.TutorialStepStarted(StepName(), 2, "SwipeUpHighlight");
    tutorialTextIndex(2);
    co_await Stepped(2);
    analytics.TutorialStepCompleted(StepName(), 2, "");
    analytics.TutorialStepStarted(StepName(), 3, "Text3");

    Ask(Touch::Fold);
    co_await SayText(Speaker::Narrator, Both("Tutorial2_Text3", "Tutorial2_Text4"));
    tutorialTextIndex(5);
    co_await HeroDid([this] { return step > 5 || services.Ui->IsMenuFolded; });
    tutorialTextIndex(8);                      // reports know each step by its number, so some are left out
    Ask(Touch::Nothing);
    co_await Say(Speaker::Narrator, "Tutorial2_Text6");
    co_await Stepped(9);
}

Routine Tutorial2Manager::LearnToFight() {
    tutorialTextIndex(13);
    co_await SayText(Speaker::Hero, "Tutorial2_Text8");
    co_await Press();
    tutorialTextIndex(17);
    co_await SayText(Speaker::Narrator, "Tutorial2_Text21");
    tutorialTextIndex(19);
    Ask(Touch::Step);
    co_await HeroDid(&IsRoomWon);
    Ask(Touch::Nothing);
    isDoorFree = true;
    co_await SayText(Speaker::Narrator, Both("Tutorial2_Text20", "Tutorial2_Text12"));
    if (const Ref<Item> key = FallenKey()) Point(key->ThisObject().Position() + Vec2{0, 1.5f});
    tutorialTextIndex(20);
    co_await HeroDid(&IsKeyTaken);
    tutorialTextIndex(21);
    StopPointing();
    Silence();
    co_await Seconds(0.1);
}

static Routine FoldMenu(bool isFolded) {
    while (services.Ui->IsMenuFolded != isFolded) {
        co_await Seconds(0.3);
        services.Ui->Get<BottomMenu>().SwipeButtonOnOff();  // not while it still slides
    }
}

Routine Tutorial2Manager::LookIntoBag() {
    BottomMenu& menu = services.Ui->Get<BottomMenu>();
    const bool wasFolded = services.Ui->IsMenuFolded;
    tutorialTextIndex(24);
    menu.ShowTab(UnderPanel::Inventroy);
    co_await FoldMenu(false);
    Ask(Touch::SilverKey);
    tutorialTextIndex(25);
    co_await Say(Speaker::Narrator, "Tutorial2_Text13");
    co_await Press();
    tutorialTextIndex(29);
    services.Analytics->TutorialStepCompleted(StepName(), 29, "");
    services.Analytics->TutorialStepCompleted(StepName(), 30, "TutorialComplete");
    menu.ShowTab(UnderPanel::Controller);
    Ask(Touch::Nothing);
    Silence();
    co_await FoldMenu(wasFolded);              // or it would hide half of the door
    co_await Seconds(0.1);
    tutorialTextIndex(30);
    Completed();

    const Map& room = *services.Grid->curMap;
    Ref<Object> hand;
    if (!room.DoorList.empty()) {
        hand = &PointingHand(room.DoorList.front()->ThisObject().Position() + Vec2{1.9f, 0});  // from its side: he stands right below
        hand->LocalRotation(-90);
    }
    co_await HeroDid([this] { return isLeaving; });
    if (hand) hand->Destroy();
}

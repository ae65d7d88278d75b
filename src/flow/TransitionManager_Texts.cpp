#include <fmt/format.h>

#include "bosses/Boss.h"
#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/Yielders.h"
#include "ui/HudPanel.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

// ---- The name of the area that the hero enters ----

void TransitionManager::ShowNextAreaText(const std::string& text, float totalDuration) {
    if (text.empty()) return ResetFloorText(false);
    constexpr float in = 0.3f, out = 0.6f, leastHold = 1.5f;  // s
    PrepareFloorText(text);
    StartFloorTextAnimation(in, std::max(std::max(totalDuration, 1.0f) - in - out, leastHold), out);
}

void TransitionManager::ShowFloorLabel(const std::string& text) {
    PrepareFloorText(text);
    StartFloorTextAnimation(0.08f, 0.27f, 0.15f);  // s, while the curtain opens
}

void TransitionManager::PrepareFloorText(const std::string& text) {
    floorTextSequence.Kill();
    Object& label = floorTransitionTextObejct->ThisObject();
    label.SetActive(true);
    Tweens::Kill(*floorTransitionTextObejct);
    Tweens::Kill(label);
    floorTransitionTextObejct->alpha = 0;
    label.LocalPosition({0, 0});
    floorTransitionText->Set(text);
    floorTransitionShadowText->Set(text);
}

void TransitionManager::StartFloorTextAnimation(float in, float hold, float out) {
    Object& label = floorTransitionTextObejct->ThisObject();
    const float y = label.LocalPosition().y;
    Sequence sequence;
    sequence.Append(Tween::Fade(*floorTransitionTextObejct, 1, in)).Join(Tween::LocalMoveY(label, y + 6, in).SetEase(Ease::OutQuad));
    sequence.AppendInterval(hold);
    sequence.Append(Tween::Fade(*floorTransitionTextObejct, 0, out)).Join(Tween::LocalMoveY(label, y + 12, out).SetEase(Ease::InQuad));
    sequence.OnKill(this, [this, sequence] { EndFloorText(sequence); });  // after its end, too
    floorTextSequence = sequence;
}

void TransitionManager::EndFloorText(const Sequence& sequence) {
    if (floorTextSequence.state != sequence.state) return;  // a newer text took its place
    floorTextSequence = {};
    ResetFloorText(true);
}

void TransitionManager::ResetFloorText(bool force) {
    if (floorTextSequence.IsActive() && !force) return;
    std::exchange(floorTextSequence, {}).Kill();
    if (!floorTransitionTextObejct) return;
    Object& label = floorTransitionTextObejct->ThisObject();
    Tweens::Kill(*floorTransitionTextObejct);
    Tweens::Kill(label);
    label.LocalPosition({0, 0});
    floorTransitionTextObejct->alpha = 0;
    label.SetActive(false);
    floorTransitionText->Set("");
    floorTransitionShadowText->Set("");
}

// ---- A boss ----

static float CardTime(MonsterType boss) {  // s
    using enum MonsterType;
    return boss == DarkKnightGeneral || boss == Rich || boss == FrogKing || boss == GhostKing || boss == SlimeKing ? 1 : 3;
}

// What is said in his hall before he fights, line by line: "Boss_Prince_Greeting1". Most say nothing.
static std::vector<std::string> GreetingIn(const std::string& hall) {
    std::vector<std::string> lines;
    for (int i = 1;; ++i) {
        const std::string line = fmt::format("Boss{}_Greeting{}", hall.substr(std::min(hall.find('_'), hall.size())), i);
        if (!services.Strings->Find(line)) return lines;
        lines.push_back(line);
    }
}

// The hall may go meanwhile, when somebody gives up: then nothing is left to do.
Routine TransitionManager::BossEnter() {
    auto room = services.Grid->curMap->Beside<MapBossStage>();
    Ref<Enemy> boss = room->boss;
    const MonsterType type = boss->enemyType;
    const Ref<HudPanel> hud = services.Ui->hud.As<HudPanel>();
    const std::string who = boss->KnownAs(), portrait = "Portrait_Monster_" + who;
    const Ref<Object> card = hud->bossEnter ? hud->bossEnter->Child(who) : nullptr;
    if (card) Sprite(portrait).Prepare();
    LightWholeRoom();
    const Ref<Object> camera = &services.FollowCamera->ThisObject();
    Tweens::Kill(*camera);
    Tween::LocalMoveY(*camera, camera->LocalPosition().y + (type == MonsterType::AbyssEye ? 2.0f : 3.0f), 1);
    co_await Seconds(1);
    if (!room || isPopup) co_return;

    if (const std::vector<std::string> words = GreetingIn(room->ThisObject().name); !words.empty()) {
        co_await services.Ui->Get<TalkPanel>().Say(portrait, who, words);
        if (!room || isPopup) co_return;
    }

    if (card) {
        hud->bossEnter->SetActive(true);
        card->SetActive(true);
        services.Sound->PlayOneShotSFX(services.Sound->bossEnterSFX);
        if (const auto himself = boss.As<Boss>()) services.Sound->PlayOneShotSFX(himself->cry);
        co_await Seconds(0.5f);
        bossEnterStart = true;
        co_await Seconds(CardTime(type));
        bossEnterStart = false;
        Clock::timeScale = 1;
        if (card) card->SetActive(false), hud->bossEnter->SetActive(false);  // also when he is back at his fire already
        if (!room) co_return;
    } else {
        hud->bossNameText->Set(room->StageName());
        hud->bossPanel->ThisObject().SetActive(true);
        hud->bossPanel->alpha = 1;
        if (room->IsMiddleBossRoom()) {
            co_await Seconds(1);
        } else if (boss) {
            services.Sound->PlayOneShotSFX(services.Sound->bossEnterSFX);
            const char* opening = type == MonsterType::AbyssEye ? "VoidCrash" : type == MonsterType::Arc ? "Encounter" : "Attack";
            if (boss->thisAnimator && !boss->thisAnimator->IsState(opening)) boss->thisAnimator->Play(opening);
            co_await Yielders::WaitForAnimation(boss->thisAnimator, opening);
            co_await Seconds(0.7f);
        }
        if (!room) co_return;
    }

    Tween::Move(*camera, services.FollowCamera->GetFollowPosition(), 1);
    Tween::LocalMoveY(hud->bossPanel->ThisObject(), 10, 0.5f);
    Tween::Fade(*hud->bossPanel, 0, 0.5f).OnComplete(&*hud, [hud] {
        Object& panel = hud->bossPanel->ThisObject();
        Tweens::Kill(panel);
        panel.LocalPosition({0, 0});
        panel.SetActive(false);
        hud->bossNameText->Set("");
    });
    if (const auto hero = services.Game->CurPlayer(); hero && type != MonsterType::Arc) hero->Shine();
    co_await Seconds(1);
    if (room && !isPopup) HoldFloor(false);  // else he has given up meanwhile
}

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapTutorial.h"
#include "engine/Animator.h"
#include "engine/Asset.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "tutorial/Tutorial2Manager.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"

// It is night, and the camera lies close to the sleeper. Then it draws back, and torch after torch shows him the only way.

constexpr float closeView = 0.6f;     // of what it usually sees
constexpr float drawBackTime = 3.5f;  // s
constexpr float aheadOfWaking = 1.5f; // s, that it draws back before he stirs
constexpr float rising = 1.5f;        // s, until he stands
constexpr float deepNight = 0.92f, dusk = 0.52f;  // of the light is missing, at first and from then on
constexpr float faintLight = 0.4f, firstGlimpse = 1.2f;  // of his own, and s until it is there
constexpr Vec2 overHim{0, 0.6f};      // where it looks

void Tutorial2Manager::ComeClose() {
    const GameManager& game = *services.Game;
    Player& hero = *game.CurPlayer();
    hero.thisAnimator->SetBool("Sleep", true);
    hero.thisAnimator->Play("Sleep");
    dream = &Assets::Template("Dream").Copy(hero.ThisObject().Position() + Vec2{0.35f, 0.4f});
    hero.lightTransform->LocalScale(0);
    Tween::Scale(*hero.lightTransform, faintLight, firstGlimpse);
    services.Ui->Get<BottomMenu>().Fold(true);
    if (auto room = services.Grid->curMap.As<MapTutorial>()) room->PutOutTorches();

    FollowCamera& rig = *services.FollowCamera;
    rig.night->background.a = deepNight;
    if (!game.mainCamera) return;
    usualView = game.mainCamera->size;
    game.mainCamera->size *= closeView;
    game.mainCamera->ThisObject().LocalPosition(hero.ThisObject().Position() + overHim - rig.GetFollowPosition());
}

Routine Tutorial2Manager::WakeUp() {
    if (const auto& camera = services.Game->mainCamera) {
        Tween::Size(*camera, usualView, drawBackTime).SetEase(Ease::OutQuad);
        Tween::LocalMove(camera->ThisObject(), {}, drawBackTime).SetEase(Ease::OutQuad);
    }
    const Ref<Camera> night = services.FollowCamera->night;
    Tween::Number(*night, [night] { return night->background.a; }, [night](float depth) { night->background.a = depth; }, dusk, drawBackTime).SetEase(Ease::InOutSine);
    if (auto room = services.Grid->curMap.As<MapTutorial>()) room->Start(room->LightTorches());
    co_await Seconds(aheadOfWaking);

    const Player& hero = *services.Game->CurPlayer();
    Tween::Scale(*hero.lightTransform, 1, rising);
    const Ref<Animator> body = hero.thisAnimator;
    dream->Destroy();
    body->SetBool("WakeUp", true);
    body->SetBool("Sleep", false);
    co_await Yielders::WaitForAnimation(body, "WakeUp");
    services.Ui->Get<BottomMenu>().Fold(false);
}

#include "flow/EndScene.h"

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "data/NPCTypes.h"
#include "data/PetTypes.h"
#include "data/Pictures.h"
#include "dungeon/Door.h"
#include "dungeon/FloorMood.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/GridManager.h"
#include "dungeon/Torch.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "engine/draw/Light.h"
#include "engine/draw/Tilemap.h"
#include "engine/draw/WorldText.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"
#include "world/VisualBehaviours.h"

COMPONENT(EndScene);

constexpr float fade = 1, textFade = 0.4f;  // s

RoutineHandle EndScene::Show(const std::string& name, const RunSummary& run) {
    const AssetHandle source = Assets::Load("Endings/" + name);
    EndScene& scene = *source.Template()->Copy().Find<EndScene>();
    scene.run = run;
    return scene.Start(scene.Whole());
}

Routine EndScene::Whole() {
    services.Game->ScreenFadeOut();  // from here on nobody pauses, until the camp is there
    Tween::Fade(*veil, 1, fade);
    co_await Seconds(fade);
    services.FollowCamera->ThisObject().SetActive(false);
    for (Object* part : services.Ui->Hud().ThisObject().Parent()->Children()) part->SetActive(false);  // the run is over
    stage->SetActive(true);
    skip->SetActive(canSkip);
    Tween::Fade(*veil, 0, fade);
    if (seconds == 0) {
        co_await Play();
    } else {
        Start(Play());
        co_await Seconds(seconds - fade);
        Veil(dark.WithAlpha(0), 1, fade);
        co_await Seconds(fade);
    }
    End();
}

void EndScene::Skip() { if (canSkip) End(); }

void EndScene::Step() { services.Sound->PlayOneShotSFX(services.Sound->playerMove, services.Game->selectedPlayerType); }

void EndScene::End() {
    services.Sound->BGMPlay(nullptr);
    ThisObject().Destroy();
}

void EndScene::OnDestroyed() {
    if (services.FollowCamera) services.FollowCamera->ThisObject().SetActive(true);
}

// ---- Who appears ----

Object& EndScene::Enter(const Sprite& picture, Vec2 at) {
    Object& who = figure->CopyInactive(&*stage);
    who.name = picture.Name();
    who.LocalPosition(at);
    who.Child("Picture")->Find<SpriteRenderer>()->sprite = picture;
    who.SetActive(true);
    cast.emplace_back(&who);
    return who;
}

Sprite EndScene::HeroPicture(PlayerType type) {
    const auto& skins = services.Game->playerList.at(static_cast<std::size_t>(Int(type)))->playerSkins;
    const auto worn = static_cast<std::size_t>(std::max(0, services.Progression->playerSkin[type]()));
    return skins.at(worn < skins.size() ? worn : 0).skinRenderer->sprite;
}

Object& EndScene::EnterHero(Vec2 at) {
    Object& hero = Enter(HeroPicture(services.Game->selectedPlayerType), at);
    if (!services.Game->CurPet()) return hero;
    Object& pet = Enter(PictureOf(services.Game->selectedPetType()), at + Vec2{0.8f, -0.15f});
    pet.Child("Picture")->Find<Animator>()->SetController("Pet");
    pet.SetParent(&hero);
    return hero;
}

DungeonMaster EndScene::Freed() {
    return services.Progression->DungeonMasterType() == DungeonMaster::Prince ? DungeonMaster::Princess : DungeonMaster::Prince;
}

void EndScene::Do(Object& who, const char* state, bool isOn) { who.Child("Picture")->Find<Animator>()->SetBool(state, isOn); }

void EndScene::Walk(Object& who, Vec2 to, float pace) {
    const Vec2 way = to - who.LocalPosition();
    if (std::abs(way.x) > 0.1f) who.Child("Picture")->Find<SpriteRenderer>()->flipX = way.x > 0;  // drawn looking left
    Do(who, "Walk");
    Tweens::Kill(who);
    Tween::LocalMove(who, to, way.Length() / pace).SetEase(Ease::Linear).OnComplete(&who, [this, &who] { Do(who, "Walk", false); });
}

void EndScene::Say(Object& who, const std::string& text, float howLong) {
    const Ref<Object> said = who.Child("Words");
    said->Find<WorldText>()->Text(text);
    said->SetActive(true);
    Tween::DelayedCall(*said, howLong, [said] { said->SetActive(false); });
}

void EndScene::Tell(const std::string& text, float howLong) {
    Tweens::Kill(words);
    words->Set(text);
    words->Alpha(0);
    Tween::Fade(*words, 1, textFade);
    Tween::Fade(*words, 0, textFade).SetDelay(howLong - textFade);
}

// ---- What is seen ----

Object& EndScene::Put(const Sprite& picture, Vec2 at, float scale) {
    Object& thing = Object::Make(picture.Name(), &*stage);
    thing.layer = Layers::Number("Eye");
    thing.LocalPosition(at);
    thing.LocalScale(scale);
    auto& renderer = thing.Add<SpriteRenderer>();
    renderer.sprite = picture;
    renderer.SortingLayer("Particle");
    return thing;
}

void EndScene::Look(Vec2 at, float howLong, Ease ease) {
    Tweens::Kill(lens->ThisObject());
    Tween::LocalMove(lens->ThisObject(), at, howLong).SetEase(ease);
}

void EndScene::Zoom(float size, float howLong) { Tween::Size(*lens, size, howLong).SetEase(Ease::InOutSine); }

void EndScene::Darken(float depth, float howLong) {
    Tween::Number(*this, [this] { return night->background.a; }, [this](float now) { night->background.a = now; }, depth, howLong);
}

void EndScene::Veil(Color from, float to, float howLong) {
    Tweens::Kill(veil);
    veil->colour = from;
    Tween::Fade(*veil, to, howLong);
}

static bool IsSeen(const Component& part) {
    return dynamic_cast<const Renderer*>(&part) || dynamic_cast<const Light*>(&part) || dynamic_cast<const Animator*>(&part) ||
           dynamic_cast<const Torch*>(&part) || dynamic_cast<const AutoRotate*>(&part) || dynamic_cast<const SpriteLayerSort*>(&part);
}

// Whoever may appear there by chance is the one that he has slain most often.
static MonsterType KindOf(const Component& part) {
    if (auto monster = dynamic_cast<const Enemy*>(&part)) return monster->enemyType;
    const auto random = dynamic_cast<const Trap_RandomEnemy*>(&part);
    if (!random || random->enemyTypeList.empty()) return MonsterType::Total;
    auto slain = [](const EnemyTypeData& entry) { return services.MonsterBook->monsterExperience[*Same<MonsterType>(entry.enemyType)](); };
    return *Same<MonsterType>(std::ranges::max(random->enemyTypeList, {}, slain).enemyType);
}

EndScene::Hall EndScene::Room(const std::string& name, int number, Vec2 at) {
    const AssetHandle file = Assets::Load("Map/" + name);
    Hall hall{&file.Template()->CopyInactive(&*stage), {}, {}};
    hall.room->LocalPosition(at);
    for (auto& part : hall.room->AllBelow<Component>()) {
        if (!part) continue;
        if (const MonsterType kind = KindOf(*part); kind != MonsterType::Total) {
            if (services.MonsterBook->monsterExperience[kind] > 0) {
                const auto monster = dynamic_cast<const Enemy*>(&*part);
                Object& spirit = Enter(monster ? "Monster_" + monster->KnownAs() : PictureOf(kind), at + part->ThisObject().LocalPosition());
                spirit.Child("Picture")->Find<SpriteRenderer>()->material = Material::Named("Spirit");
                hall.fallen.emplace_back(&spirit);
            }
            part->ThisObject().Destroy();
        } else if (auto door = dynamic_cast<Door*>(&*part)) {
            door->SetNormal();
            if (door->direction == Direction::Up) hall.way = door->way;
        }
        if (part && !IsSeen(*part)) part->Destroy();
    }
    const StageData& stageData = services.Grid->StageDataOf(number);
    for (auto& layer : hall.room->AllBelow<Tilemap>())
        for (auto& cell : layer->cells)
            if (const std::string& tile = cell.tile.Name(); !tile.starts_with("Shadow") && !tile.starts_with("Dusk")) cell.tile = stageData.palette + tile.substr(tile.find('_'));
    ShowStageMood(*hall.room, stageData.look);
    return hall;
}

#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/draw/Tilemap.h"
#include "flow/EndScene.h"
#include "flow/GameManager.h"
#include "world/SoundManager.h"

constexpr float untilTouch = 10;                     // s
constexpr float gathering = 6.5f;                    // s for all blessings together
constexpr float iconScale = 0.04f;                   // of a picture of the interface, in cells

// Both of the palace hold the eye of the abyss. All that the hero was given on the way goes into one blow; but it is the
// player who strikes it.
class LastMoment : public EndScene {
public:
    void Strike() { isStruck = true; }
    OPERATIONS(Strike);

    FIELD(Ref<Object>, eye, nullptr);
    FIELD(Ref<Object>, pupil, nullptr);
    FIELD(Ref<Object>, rings, nullptr);
    FIELD(Ref<Object>, burst, nullptr);
    FIELD(Ref<Object>, power, nullptr);
    FIELD(Ref<Object>, cut, nullptr);
    FIELD(Ref<Object>, rays, nullptr);
    FIELD(Ref<Object>, beams, nullptr);
    FIELD(Ref<RectTransform>, strike, nullptr);

private:
    Routine Play() override;
    Routine Give(Sprite blessing, float growth);
    Routine Fall(Ref<Object> hero);
    bool isStruck = false;
};
COMPONENT(LastMoment);

// It leaves him, and comes back as strength.
Routine LastMoment::Give(Sprite blessing, float growth) {
    Object& icon = Put(blessing, Vec2{4, 2.4f} + Turned({Random::Range(1.5f, 2.4f), 0}, Random::Range(-10.0f, 190.0f)), 0);
    Tween::Scale(icon, iconScale, 0.3f).SetEase(Ease::OutBack);
    co_await Seconds(0.7);
    Tween::LocalMove(icon, power->LocalPosition(), 0.4f).SetEase(Ease::InQuad);
    Tween::Scale(icon, iconScale * 0.3f, 0.4f).SetEase(Ease::InQuad);
    co_await Seconds(0.4);
    icon.Destroy();
    power->LocalScale(power->LocalScale().x + growth);
}

Routine LastMoment::Play() {
    const double end = Clock::time + untilTouch;
    moment = "Held";
    const Hall hall = Room("BossMap/BossMap_AbyssEye", run.stage, {});
    for (auto& fallen : hall.fallen) fallen->Destroy();
    for (auto& layer : hall.room->AllBelow<Tilemap>()) std::erase_if(layer->cells, [](auto& cell) { return cell.y >= 6; });  // it hangs in the void
    hall.room->SetActive(true);
    Object& hero = EnterHero({4, 2.2f});
    Do(hero, "Raise");
    lens->size = 7;
    lens->ThisObject().LocalPosition({4, 5.2f});
    Zoom(5.6f, untilTouch);
    Look({4, 5.6f}, untilTouch);

    co_await Seconds(1.2);
    const float count = static_cast<float>(std::max<std::size_t>(1, run.blessings.size()));
    for (auto& blessing : run.blessings) {
        Start(Give(blessing, 0.7f / count));
        co_await Seconds(std::min(0.8f, gathering / count));
    }
    co_await Until([end] { return Clock::time >= end; });

    moment = "Touch";
    strike->at = Canvas::Of(strike->ThisObject())->ToCanvas(lens->ToScreen(pupil->Position()));
    strike->ThisObject().SetActive(true);
    services.Sound->PlayOneShotSFX(services.Sound->skillChargeSFX);
    co_await Until([this] { return isStruck; });
    strike->ThisObject().SetActive(false);
    moment = "Struck";
    co_await Fall(&hero);
}

Routine LastMoment::Fall(Ref<Object> hero) {
    const auto animator = eye->Child("Picture")->Find<Animator>();
    services.Sound->PlayOneShotSFX(services.Sound->abyssEndingAttackSFX);
    Veil(white, 0, 0.4f);
    animator->SetBool("BossKillAnimationEnd", true);
    hero->LocalPosition({4.6f, 8});                  // he is through, and lands where he stood
    Do(*hero, "Raise", false);
    Tween::LocalMove(*hero, {4, 2.6f}, 0.45f).SetEase(Ease::InQuad).SetDelay(0.3f);
    power->SetActive(false);
    beams->SetActive(false);
    cut->SetActive(true);
    cut->LocalScale({1, 1});
    Tween::Scale(*cut, {9, 2.2f}, 0.12f).SetEase(Ease::OutQuad);
    Tween::Fade(*cut->Find<SpriteRenderer>(), 0, 0.8f).SetDelay(0.35f);
    co_await Seconds(0.8);
    for (Object* ray : rays->Children()) {
        services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
        ray->SetActive(true);
        co_await Seconds(0.4);
    }
    rays->SetActive(false);
    rings->SetActive(false);
    burst->SetActive(true);
    services.Sound->PlayOneShotSFX(services.Sound->bossClearSFX);
    Veil(white, 0, 1.2f);
    co_await PlayedAnimation(animator, "BossKillAnimationEnd");
    services.Sound->BGMPlay(nullptr);
    for (const char* who : {"Prince", "Princess"}) stage->Child(who)->Child("Picture")->Find<Animator>()->SetBool("Rest", true);
    Do(*hero, "Joy");
    co_await Seconds(1.8);                           // it is quiet
    Veil(dark.WithAlpha(0), 1, 0.6f);
    co_await Seconds(0.6);
}

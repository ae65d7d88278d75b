#include <fmt/format.h>

#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/EndScene.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "world/SoundManager.h"

constexpr double company = 9, gifts = 25.3, drawn = 45, dawn = 47.5;  // s: when each begins; the music turns with the gifts
constexpr float pace = 1.9f;                         // cells a second
const Color moonlight = Color::Hex(0x9a94a8);
constexpr float iconScale = 0.045f;                  // of a picture of the interface, in cells

// By night the hero lights a fire over the dungeon. All come whom this player has freed or won, and what he was given on his
// last way goes back into the sky. Then it is day.
class Epilogue : public EndScene {
public:
    FIELD(Ref<Object>, outside, nullptr);
    FIELD(Ref<Object>, moon, nullptr);
    FIELD(Ref<Object>, fire, nullptr);
    FIELD(Ref<Object>, glow, nullptr);
    FIELD(Ref<Object>, sparks, nullptr);
    FIELD(std::vector<Vec2>, crown, {});             // the corners of a figure in the sky

private:
    Routine Play() override;
    Routine Gather();
    Routine GiveBack(Ref<Object> hero);
    Routine Rise(Sprite gift, Vec2 from, Vec2 to);
    void DrawFigure();
    void Dawn();
    Object& Star(Vec2 at, float size);
    Vec2 OnCrown(float part) const;                  // 0 to 1, along it
    std::vector<Ref<Object>> sky;                    // what pales with the day
    std::vector<std::pair<Ref<SpriteRenderer>, Color>> byDay;
};
COMPONENT(Epilogue);

Routine Epilogue::Play() {
    const double start = Clock::time;
    auto at = [start](double second) { return Until([=] { return Clock::time >= start + second; }); };
    auto tell = [this](const char* key, float howLong) { Tell(services.Strings->GetString(key), howLong); };
    services.Sound->BGMPlay(services.Sound->epilogueBGM);
    moment = "Night";
    outside->Child("birds")->SetActive(false);
    for (int i = 0; i < 70; ++i) Star({Random::Range(-1.5f, 9.5f), Random::Range(9.6f, 18.0f)}, Random::Range(0.2f, 0.55f));
    for (auto& picture : outside->AllBelow<SpriteRenderer>()) {
        if (picture->ThisObject().IsBelow(*outside->Child("sun"))) continue;
        byDay.emplace_back(picture, picture->colour);
        picture->colour = picture->colour * moonlight;
    }
    lens->size = 6;
    lens->ThisObject().LocalPosition({4, 4.6f});

    Object& hero = EnterHero({4, -0.4f});
    Object& one = Enter(PictureOf(services.Progression->DungeonMasterType()), {3.8f, -1.8f});
    Object& other = Enter(PictureOf(Freed()), {4.2f, -3});
    Walk(hero, {2.6f, 2}, pace);
    Walk(one, {5.3f, 2.1f}, pace);
    Walk(other, {6.1f, 2.6f}, pace);
    outside->Child("sun")->LocalPosition({4, 6});    // behind the hills
    co_await at(1.5);
    tell("EpilogueQuiet", 3.5f);

    co_await at(4.6);
    Walk(hero, {3.1f, 2.1f}, pace);                  // to the fire
    co_await at(5);
    Do(hero, "Bow");
    co_await at(5.8);
    services.Sound->PlayOneShotSFX(services.Sound->campfireOnSFX);
    fire->Child("Picture")->Find<Animator>()->SetBool("On", true);
    sparks->SetActive(true);
    Tween::Scale(*glow, 1, 1.5f).SetEase(Ease::OutBack);
    co_await at(6.8);
    Do(hero, "Bow", false);

    co_await at(company);
    moment = "Company";
    Start(Gather());
    co_await at(gifts);
    moment = "Gifts";
    tell("EpilogueGifts", 5);
    Do(hero, "Raise");
    Zoom(8, 6);
    Look({4, 8.4f}, 6);
    Start(GiveBack(&hero));
    co_await at(drawn);
    Do(hero, "Raise", false);
    DrawFigure();

    co_await at(dawn);
    moment = "Dawn";
    Dawn();
    co_await at(dawn + 4);
    tell("EpilogueEnd", 6);
}

// ---- Who comes ----

Routine Epilogue::Gather() {
    const Infomation& profile = *services.Progression;
    std::vector<Sprite> all;
    for (NPCType npc : Kinds<NPCType>())
        if (npc != NPCType::DungeonMaster && profile.IsFree(npc)) all.push_back(PictureOf(npc));
    for (PlayerType type : Kinds<PlayerType>())
        if (type != services.Game->selectedPlayerType && profile.playerUnlock[type] > 0) all.push_back(HeroPicture(type));
    if (all.empty()) co_return;
    Tell(services.Strings->GetString("EpilogueCompany", all.size()), 5);
    const float away = lens->Sees().size.x / 2 + 1;  // out of sight
    const float each = std::min(0.9f, 13.0f / static_cast<float>(all.size()));
    for (std::size_t i = 0; i < all.size(); ++i) {
        constexpr int seats = 9;                     // in a row behind the fire
        const int row = static_cast<int>(i) / seats, seat = static_cast<int>(i) % seats;
        const float side = seat % 2 ? 1.0f : -1.0f, aside = static_cast<float>((seat + 1) / 2) * 0.95f + (row % 2 ? 0.47f : 0.0f);
        const Vec2 place{4 + side * aside, 4.05f + static_cast<float>(row) * 0.8f - 0.05f * aside * aside};
        Object& who = Enter(all[i], {4 + side * away, place.y});
        who.Child("Picture")->layer = 0;             // lit by the fire
        Walk(who, place, pace * 1.6f);
        co_await Seconds(each);
    }
}

// ---- What goes back ----

Vec2 Epilogue::OnCrown(float part) const {
    const float along = part * static_cast<float>(crown.size());
    const auto corner = std::min(static_cast<std::size_t>(along), crown.size() - 1);
    return Lerp(crown[corner], crown[(corner + 1) % crown.size()], along - static_cast<float>(corner));
}

Object& Epilogue::Star(Vec2 at, float size) {
    Object& star = Put("Effect_Spark", at, size);
    star.Find<SpriteRenderer>()->SortingLayer("Background");
    sky.emplace_back(&star);
    return star;
}

Routine Epilogue::Rise(Sprite gift, Vec2 from, Vec2 to) {
    Object& icon = Put(gift, from, iconScale);
    Tween::LocalMove(icon, to, 2.6f).SetEase(Ease::InOutSine);
    Tween::Fade(*icon.Find<SpriteRenderer>(), 0, 0.5f).SetDelay(2.2f);
    co_await Seconds(2.4);
    Tween::Scale(Star(to, 0), 0.75f, 0.6f).SetEase(Ease::OutBack);
    co_await Seconds(0.3);
    icon.Destroy();
}

Routine Epilogue::GiveBack(Ref<Object> hero) {
    co_await Seconds(2);
    const std::size_t count = run.blessings.size();
    const float each = std::min(0.8f, 14.0f / static_cast<float>(std::max<std::size_t>(1, count)));
    for (std::size_t i = 0; i < count; ++i) {
        Start(Rise(run.blessings[i], hero->LocalPosition() + Vec2{-0.3f, 1.3f}, OnCrown(static_cast<float>(i) / static_cast<float>(count))));
        co_await Seconds(each);
    }
}

void Epilogue::DrawFigure() {
    for (std::size_t i = 0; i < crown.size(); ++i) {
        const Vec2 from = crown[i], way = crown[(i + 1) % crown.size()] - from;
        Tween::Scale(Star(from, 0), 1, 0.8f).SetEase(Ease::OutBack);
        Object& line = Star(from + way / 2, 1);
        line.LocalRotation(std::atan2(way.y, way.x) * 57.29578f);
        line.LocalScale({way.Length(), 0.035f});
        auto& picture = *line.Find<SpriteRenderer>();
        picture.sprite = "White";
        picture.colour = Color::Hex(0xcfe0ff).WithAlpha(0);
        Tween::Fade(picture, 0.5f, 1.5f);
    }
}

void Epilogue::Dawn() {
    constexpr float howLong = 9;
    Darken(0, howLong);
    Look({4, 7.4f}, howLong);
    for (auto& star : sky) Tween::Fade(*star->Find<SpriteRenderer>(), 0, howLong * 0.6f);
    Tween::Fade(*moon->Find<SpriteRenderer>(), 0, howLong * 0.6f);
    Object& sun = *outside->Child("sun");
    Tween::LocalMove(sun, {4, 10.2f}, howLong + 2).SetEase(Ease::OutSine);
    for (auto& [picture, colour] : byDay) Tween::Colour(*picture, colour, howLong).SetEase(Ease::InQuad);
    auto red = [this](const char* part, unsigned colour) { outside->Child(part)->Find<SpriteRenderer>()->colour = Color::Hex(colour); };
    red("sky", 0xe88a8a);
    red("haze", 0xffb46a);
}

#include <fmt/format.h>

#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/Torch.h"
#include "engine/draw/Light.h"
#include "flow/EndScene.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "world/SoundManager.h"

constexpr int height = 10;                           // cells of a hall
constexpr float climb = 5, pace = 1.9f;              // s for each hall; cells a second, in the open
constexpr float held = 2, behind = 0.9f;          // s until the barrier breaks; between the two
constexpr float dazzle = 0.9f;                       // s at the last door

// Who sat on the throne is free, and walks up through all that the hero has come down: the palace, the halls of the branch that
// he took, the cellars. Behind the last door is daylight.
class StoryEnd : public EndScene {
public:
    FIELD(std::vector<std::string>, halls, {});      // a room for each stage, from the first
    FIELD(Ref<Object>, outside, nullptr);
    FIELD(Ref<Object>, barrier, nullptr);

private:
    Routine Play() override;
    Routine Climb(Ref<Object> who, float late);
    Routine GoFree(Ref<Object> fallen, Ref<Object> freed);
    std::vector<Hall> Halls(const std::vector<int>& stages);
    void LightFires(Object& hall, bool isLit);
};
COMPONENT(StoryEnd);

void StoryEnd::LightFires(Object& hall, bool isLit) {
    for (auto& torch : hall.AllBelow<Torch>()) {
        for (auto& light : torch->ThisObject().AllBelow<Light>()) light->ThisObject().SetActive(isLit);
        for (auto& flame : torch->ThisObject().AllBelow<SpriteRenderer>()) flame->colour = isLit ? white : Color::Hex(0x4a4458);
    }
}

Routine StoryEnd::Climb(Ref<Object> who, float late) {
    constexpr float door = 0.15f;                    // s to fade into it
    const auto picture = who->Child("Picture")->Find<SpriteRenderer>();
    co_await Seconds(held + late);
    for (int hall = 0; hall < 4; ++hall) {
        const Vec2 exit{4, static_cast<float>(hall * height) + 9.1f};
        const float time = climb - door - (hall == 0 ? held : 0);
        Walk(*who, exit, (exit.y - who->LocalPosition().y) / time);
        co_await Seconds(time);
        Tween::Fade(*picture, 0, door);
        co_await Seconds(door);
        who->LocalPosition(exit + Vec2{0, 1.5f});
        Tween::Fade(*picture, 1, door);
    }
}

// Whoever fell on the way down lets them pass, and goes, too.
Routine StoryEnd::GoFree(Ref<Object> fallen, Ref<Object> freed) {
    co_await Until([=] { return freed->LocalPosition().y > fallen->LocalPosition().y - 4; });
    Do(*fallen, "Bow");
    co_await Seconds(0.7);
    Do(*fallen, "Vanish");
    fallen->Child("Shadow")->SetActive(false);
}

std::vector<StoryEnd::Hall> StoryEnd::Halls(const std::vector<int>& stages) {
    std::vector<Hall> all;
    for (const int stage : stages) {
        const float above = static_cast<float>(height) * static_cast<float>(all.size());
        const Hall& hall = all.emplace_back(Room(halls.at(static_cast<std::size_t>(stage) - 1), stage, {0, above}));
        LightFires(*hall.room, false);
        hall.room->SetActive(true);
    }
    return all;
}

Routine StoryEnd::Play() {
    const int branch = 2 * (run.route < 3 ? run.route : 0) + 2;
    const std::vector<int> stages{8, branch + 1, branch, 1};
    const std::vector<Hall> way = Halls(stages);
    Object& freed = Enter(PictureOf(Freed()), {4, 2.8f});
    Object& hero = EnterHero({4, 1.2f});

    lens->size = 6.3f;
    lens->ThisObject().LocalPosition({4, 4.6f});
    way.back().way->SetActive(true);                 // seen from afar
    Tween::DelayedCall(*this, held, [this] { Look({4, 40.4f}, 4 * climb - held, Ease::Linear); });
    Start(Climb(&freed, 0));
    Start(Climb(&hero, behind));
    Tween::Scale(*barrier, 3, 0.4f).SetDelay(held).SetEase(Ease::OutQuad).OnStart(this, [] { services.Sound->PlayOneShotSFX(services.Sound->cageOpenSFX); });
    Tween::Fade(*barrier->FindBelow<SpriteRenderer>(), 0, 0.4f).SetDelay(held);
    for (std::size_t i = 0; i < way.size(); ++i) {
        moment = fmt::format("Stage{}", stages[i]);
        Tell(services.Strings->GetString(moment), 3);
        LightFires(*way[i].room, true);
        services.Sound->PlayOneShotSFX(services.Sound->campfireOnSFX);
        for (auto& fallen : way[i].fallen) Start(GoFree(fallen, &freed));
        co_await Seconds(i + 1 < way.size() ? climb : climb - dazzle);
    }
    Veil(white.WithAlpha(0), 1, dazzle);
    co_await Seconds(dazzle);

    moment = "Daylight";
    services.Sound->BGMPlay(services.Sound->epilogueBGM);
    Veil(white, 0, 2);
    Darken(0, 0);
    for (auto& hall : way) hall.room->SetActive(false);
    outside->SetActive(true);
    lens->size = 8;
    lens->ThisObject().LocalPosition({4, 45.8f});
    Tween::LocalMove(*outside->Child("birds"), {12, 13}, 14);
    Object& waiting = Enter(PictureOf(services.Progression->DungeonMasterType()), {6.2f, 43.6f});
    Tell(services.Strings->GetString("StoryEndSteps", run.steps), 3);
    co_await Seconds(1.2);
    Walk(freed, {3.5f, 42.6f}, pace);
    Walk(hero, {5, 40.9f}, pace);
    co_await Seconds(0.6);
    Walk(waiting, {4.9f, 42.6f}, pace);
    Look({4.2f, 44.6f}, 2.5f);
    Zoom(5, 2.5f);
    co_await Seconds(1);
    Do(freed, "Joy");
    Do(waiting, "Joy");
    const std::string speech = "StoryEnd" + std::string(Name(Freed()));
    Say(freed, services.Strings->GetString(speech), 2.9f);
    co_await Seconds(0.9);
    Do(freed, "Joy", false);
    co_await Seconds(2.1);
    Say(waiting, services.Strings->GetString(speech + "Answer"), 3);
    Do(waiting, "Joy", false);
    co_await Seconds(0.9);
    Walk(freed, {4.1f, 42.6f}, 1);
    Do(hero, "Joy");
}

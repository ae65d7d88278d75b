#pragma once

#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Animator.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "flow/RunSummary.h"

// A scene that ends a run: what is seen stands in content/templates/Endings/, what happens is a routine, read downwards. It is
// made when it begins, and when it is over or skipped it goes with all that it has brought.
//
//     co_await EndScene::Show("StoryEnd", run);
class EndScene : public Component {
public:
    static RoutineHandle Show(const std::string& name, const RunSummary& run);  // covers the screen, then plays
    void Skip();
    void Step();                                 // somebody walks
    void OnDestroyed() override;
    OPERATIONS(Skip, Step);

    FIELD(float, seconds, 0);                    // from the first picture to the last; 0: as long as it plays
    FIELD(bool, canSkip, true);
    FIELD(Ref<Object>, stage, nullptr);
    FIELD(Ref<Camera>, lens, nullptr);
    FIELD(Ref<Camera>, night, nullptr);          // how dark it is
    FIELD(Ref<Object>, figure, nullptr);
    FIELD(Ref<Image>, veil, nullptr);
    FIELD(Ref<Text>, words, nullptr);
    FIELD(Ref<Object>, skip, nullptr);

    std::string moment;                          // what is told now, and who is seen: for programs
    std::vector<Ref<Object>> cast;

protected:
    virtual Routine Play() { co_return; }

    // Who appears. Places are those of the stage.
    Object& Enter(const Sprite& picture, Vec2 at);
    Object& EnterHero(Vec2 at);                  // with his pet
    static Sprite HeroPicture(PlayerType type);  // in the skin that he wears
    static DungeonMaster Freed();                // who sat on the throne; the other one has sent the hero
    void Walk(Object& who, Vec2 to, float pace);  // cells a second
    void Do(Object& who, const char* state, bool isOn = true);
    void Say(Object& who, const std::string& text, float howLong);
    void Tell(const std::string& text, float howLong);

    // What is seen
    Object& Put(const Sprite& picture, Vec2 at, float scale);  // something that shines through the night
    void Look(Vec2 at, float howLong, Ease ease = Ease::InOutSine);
    void Zoom(float size, float howLong);        // half the height that is seen
    void Darken(float depth, float howLong);     // 0: day, 1: black night
    void Veil(Color from, float to, float howLong);  // covers the picture; `to` is its alpha
    static inline const Color dark = Color::Hex(0x07040f);

    // A room in a stage's colours as a picture: what it shows, without what it does. Of its monsters, only the spirits of those
    // are left whom this player has slain.
    struct Hall {
        Ref<Object> room, way;                   // hidden; the light that falls through its upper door
        std::vector<Ref<Object>> fallen;
    };
    Hall Room(const std::string& name, int number, Vec2 at);

    RunSummary run;

private:
    Routine Whole();
    void End();
};

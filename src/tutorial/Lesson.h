#pragma once

#include <initializer_list>

#include "framework/Managers.h"
#include "ui/SpeechPanel.h"

// A first-time guide: somebody speaks, the hero does it, somebody speaks on. Its script is one routine that is read downwards:
//
//     Point({2, 9}), Point({6, 9});
//     co_await Say(Speaker::Narrator, "Tutorial4_Text2");                        // step 2 when it has been typed
//     co_await HeroDid([this] { return tutorialTextIndex() > 2 || IsAltarUsed(); });
//     tutorialTextIndex(3);
//     StopPointing();
//     co_await Say(Speaker::Hero, "Tutorial4_Text3", &MasterName);               // step 4
//     co_await Press();
//     Hush();                                                                    // step 5
//
// Others hold back touches, doors and fires by the number of its step, and raise it by Done. Set a step before you wait for it,
// and let each wait ask the world, too: who is quick does a thing before the guide asks for it.
class Lesson : public Component {
public:
    int tutorialTextIndex() const { return step; }
    void tutorialTextIndex(int next);             // a change is noted in the funnel
    void Done(std::initializer_list<int> steps);  // the hero did what one of these waits for: one step on
    std::string StepName() const;                 // "Tutorial4", of Tutorial4Manager
    static bool IsSpeaking();                     // a touch is for the one who speaks, or only moves the hero
    static bool HasSpoken();                      // since the program's start: he has heard enough advice
    bool HasWords() const { return said != nullptr; }  // they still lie over the room

    void OnDisabled() override { Rest(); }

    using Words = std::function<std::string()>;   // asked again when he chooses another language while he reads

protected:
    enum class Hurry { Allowed, Refused };        // whether a touch shows the whole line at once
    Routine Say(Speaker speaker, std::string key, Words name = {}, Hurry hurry = Hurry::Allowed);  // typed, a frame, one step on
    Routine SayText(Speaker speaker, Words text, Hurry hurry = Hurry::Allowed);                    // without the step
    Routine SayText(Speaker speaker, std::string key) { return SayText(speaker, TextOf(std::move(key))); }
    static Words TextOf(std::string key, Words name = {});
    void Hush();                                  // the speech goes, one step on
    void Silence();                               // without the step
    void Rest();                                  // no speech and no hands, and it waits for nothing
    virtual Text& Label(Speaker speaker);         // where it is typed; a scene without an interface has its own

    Routine WhileHeWalks();                       // the last words stay for a moment, and hold up nobody

    // What a step can wait for. Programs that play are told which it is.
    WaitFor Press();                              // any touch or key
    WaitFor Moment();                             // as Press, but it leads on by itself: for praise, which asks for nothing
    WaitFor HeroDid(std::function<bool()> what);
    WaitFor HeroCame(std::function<bool()> there);  // as HeroDid; with his first step the words go, or they could lie over it
    WaitFor Answered(std::function<bool()> what); // by one of the buttons on the screen

    Routine SendToFire(std::function<bool()> wasThere);  // points at the room's camp fire: two steps on, also where there is none

    void Point(Vec2 place);                       // a hand that bobs down from here
    void PointAt(const Object& what);             // from above, or from below where that would be out of sight
    void StopPointing();

    void Reached();                               // notes in the funnel that it has begun
    void Completed();                             // and that it was ended
    static bool HasLeftCamp();
    static std::string MasterName();              // whom he chose to look for
    static std::string OtherMasterName();

    int step = 0;

private:
    friend struct GuideState;
    void Translate();
    std::function<bool()> Touched();              // to read on
    WaitFor Awaited(const char* what, std::function<bool()> isOver);
    static inline Ref<Lesson> current;            // who spoke last
    const char* waits = "";
    Ref<SpeechPanel> speech;
    Ref<Text> label;
    Words said;
    std::uint32_t saidIn = 0;                     // the language
    std::vector<Ref<Object>> points;
};

Object& PointingHand(Vec2 place, Object* parent = nullptr);
Object& PointingHand(const Object& what, Object* parent = nullptr);  // as PointAt

#pragma once

#include "engine/ui/Canvas.h"
#include "framework/Managers.h"

// A play without words, shown again and again: "Dodge" is content/templates/Plays/Dodge.xml, in cells around the middle of this
// element. Its pictures have the animators of the game, and its root says who does what and when:
//
//     <use template="Plays/Floor"> <Pantomime seconds="4.6"> <cues>
//         <cue at="0.9" who="Hero" does="Move" by="1 0"/>     a state begins, and he goes a cell to the right meanwhile
//         <cue at="2.4" who="Slime" does="Hurt"/>
//         <cue at="2.4" who="Cut"/>                           who was hidden appears
//         <cue at="2.6" who="Cut" leaves="true"/>
//     </cues> </Pantomime> ... </use>
//
// The object "Hero" looks like the one who plays, and moves like him.
class MovingPicture : public Component {
public:
    void OnEnabled() override { Show(play); }
    void OnDisabled() override;
    void Show(const std::string& name);

    FIELD(std::string, play, "");

private:
    Routine Perform();
    Ref<Object> stage;
};

class Pantomime : public Component {
public:
    struct Cue {
        FIELD(float, at, 0);                 // s
        FIELD(Ref<Object>, who);
        FIELD(std::string, does, "");        // a bool or trigger of his animator,
        FIELD(std::string, ends, "");        // and a bool that holds no more
        FIELD(Vec2, by, Vec2{});             // cells that he goes,
        FIELD(float, seconds, 0.6f);         // and how long that takes
        FIELD(bool, leaves, false);
    };
    FIELD(float, seconds, 4);                // until it begins again
    FIELD(std::vector<Cue>, cues);           // in their order
};

#pragma once

#include "engine/Fields.h"
#include "engine/Tween.h"
#include "engine/draw/Sprite.h"

// The states of an animator, as content/animators/ writes them:
//
//     <animator name="Archer" base="Monster">
//         <state name="Attack" seconds="0.6">              what it doesn't say stays as in the base
//             <pose at="0.4" lean="-8" weapon="-30"/>      drawn back after 0.4 of its length,
//             <pose at="0.5" lean="4" ease="OutBack"/>     let go,
//             <pose at="1"/>                               and at rest
//             <event at="0.5" call="Fire"/>
//         </state>
//     </animator>
//
// The order of the states is their rank: the first one, a fighter's death, breaks off all others, and the last one is
// where it begins and returns to. A new state ranks below the one written above it, else below the base's first.
//
// A state is entered by the bool of its name (`when` names another; "" none), or by a trigger, and clears it on leaving.
// It lasts `seconds`, times a float parameter if `speed` names one; then comes `next`, else what is set, else the last.
// With `loop` it starts over, with `hold` it stays in its last pose, until it is broken off or its bool is cleared.
//
// A pose says how the picture differs from the drawn one, seen as it is drawn, looking left:
//     x, y         moved, in tiles                lean      turned around the feet, in degrees, forward
//     squash       wider and lower by this part   width, height   by this part alone
//     lunge        moved towards the facing       flash     towards white, 0 to 1
//     tint, alpha  colours it                     shake     trembles by so many tiles
//     look         the number of its material that the animator's `look` names
//     sprite       another picture; "*_Open" is the object's own, opened
// and any of the `parts` that the animator names: the turn of that part alone, forward.
//
// <pick by="Dice" sprites="Dice_1 Dice_2"/> or tints="..." chooses by a parameter, from 0 up.
// <reaction name="Hit" .../> is a state that only adds its poses to those of the others. Its trigger starts it.
struct AnimatorController {
    struct Parameter {
        std::string name;
        enum Kind { Bool, Number, Trigger } kind;
        float initial = 0;
    };

    enum Channel { X, Y, Width, Height, Lean, Lunge, Flash, Red, Green, Blue, Alpha, Shake, Look, FirstPart };
    using Values = std::vector<float>;  // by channel; 0 is as drawn
    struct Key {
        float at = 0;
        Ease ease = Ease::InOutSine;
        std::string sprite;             // empty: the object's own
        Values values;
    };
    struct Cue {
        float at = 0;
        std::string call;
        Value argument;
    };

    struct State {
        std::string name, next;
        float seconds = 0;
        float blend = 0.07f;            // s, to come over from the pose before
        bool loop = false, hold = false;
        int when = -1, speed = -1, pickBy = -1;  // parameters
        std::vector<Sprite> pickSprites;
        std::vector<Color> pickTints;
        std::vector<Key> keys;
        std::vector<Cue> events, exits;

        // Time 0 is the start and 1 the end.
        const Key& Sample(float time, Values& shown) const;
    };

    static const AnimatorController* Find(std::string_view name);  // null when there is none
    int StateOf(std::string_view state) const;                     // -1 when there is none
    int ParameterOf(std::string_view parameter) const;

    std::string name;
    std::vector<Parameter> parameters;
    std::vector<std::string> parts;
    std::vector<State> states, reactions;
    std::string sprite;                 // in place of the object's own
    std::string look;
    int facing = -1;                    // the parameter that says where it looks,
    std::vector<Vec2> ways;             // and what its values mean

    // Adds what a file holds, or puts it in place of what had the same names. For tests, and for a look at all files.
    static void Read(const std::string& file, const std::string& text);
    static std::vector<std::string> Problems();  // of all files, with their places
};

#pragma once

#include "engine/Fields.h"
#include "engine/Tween.h"
#include "engine/draw/Sprite.h"

// The states of an animator, as content/animators/ holds them. Its README tells how they are written.
struct AnimatorController {
    struct Parameter {
        std::string name;
        enum Kind { Bool, Number, Trigger } kind;
        float initial = 0;
    };

    enum Channel { X, Y, Width, Height, Lean, Lunge, Flash, Red, Green, Blue, Alpha, Shake, Spin, Look, Smear, Ghosts, FirstPart };
    enum Movement { Turn, MoveX, MoveY, Size, Movements };  // of each part
    static constexpr std::size_t PartChannel(std::size_t part) { return FirstPart + Movements * part; }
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
    int ReactionOf(std::string_view reaction) const;
    int ParameterOf(std::string_view parameter) const;

    std::string name;
    std::vector<Parameter> parameters;
    std::vector<std::string> parts;
    std::vector<State> states, reactions;
    std::string sprite;                 // in place of the object's own
    bool leavesTraces = false;          // some pose has a smear or ghosts,
    Color trace = white;                // of this colour
    std::string look;
    int facing = -1;                    // the parameter that says where it looks,
    std::vector<Vec2> ways;             // and what its values mean

    // Adds what a file holds, or puts it in place of what had the same names. For tests, and for a look at all files.
    static void Read(const std::string& file, const std::string& text);
    static std::vector<std::string> Problems();  // of all files, with their places
};

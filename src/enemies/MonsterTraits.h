#pragma once

enum class MonsterType : int;

// What sets a kind of monster apart, beside its numbers.
struct MonsterTraits {
    bool isFrozenable = true;   // can be frozen, stoned and stunned
    bool isHittable = true;     // at all; some bosses have their own answer, too
    bool isPushable = true;
    bool isFellable = true;     // dies of what kills at once
    bool slides = false;        // glides where others hop
    bool isRightHand = false;   // its picture is drawn for the other side
    bool isWatchful = false;    // sees heroes who sneak
};
const MonsterTraits& TraitsOf(MonsterType type);

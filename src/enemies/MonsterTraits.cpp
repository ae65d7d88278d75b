#include "enemies/MonsterTraits.h"

#include <array>

#include "data/MonsterTypes.h"

using enum MonsterType;

static constexpr auto traits = [] {
    std::array<MonsterTraits, Count<MonsterType>> all{};
    auto of = [&](MonsterType type) -> MonsterTraits& { return all[static_cast<std::size_t>(type)]; };
    for (MonsterType type : {GhostKing, Gorgon, Prince, Princess, VoidKnight, Gaurdian, GaurdianLeftHand, GaurdianRightHand, AbyssMaster, Python,
                             PythonLeftHand, PythonRightHand, AbyssEye, AbyssEyeHand, ArcadeEnemyBox, MightyGorgon, MightyVoidKnight, MightyGaurdian,
                             MightyGaurdianLeftHand, MightyGaurdianRightHand, Arc, GoldenGhoul})
        of(type).isFrozenable = false;
    for (MonsterType type : {AbyssEye, ArcadeEnemyBox, Prince, Princess}) of(type).isHittable = false;
    for (MonsterType type : {Gaurdian, GaurdianLeftHand, GaurdianRightHand, Python, PythonLeftHand, PythonRightHand, AbyssEyeHand, MightyGaurdian,
                             MightyGaurdianLeftHand, MightyGaurdianRightHand, GoldenGhoul})
        of(type).isPushable = false;
    for (MonsterType type : {GaurdianLeftHand, GaurdianRightHand, ScaryCrow, PythonLeftHand, PythonRightHand, AbyssEyeHand, MightyGaurdianLeftHand,
                             MightyGaurdianRightHand, GoldenGhoul})
        of(type).isFellable = false;
    for (MonsterType type : {Gorgon, WillOfVoid, Thanatos, AbyssMaster}) of(type).slides = true;
    for (MonsterType type : {GaurdianRightHand, PythonRightHand, MightyGaurdianRightHand}) of(type).isRightHand = true;
    for (MonsterType type : {WhiteKnightGeneral, GaurdianLeftHand, GaurdianRightHand, PythonLeftHand, PythonRightHand, MightyGaurdianLeftHand,
                             MightyGaurdianRightHand})
        of(type).isWatchful = true;
    return all;
}();

const MonsterTraits& TraitsOf(MonsterType type) { return traits[static_cast<std::size_t>(type)]; }

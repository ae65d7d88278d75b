#pragma once

#include "framework/Managers.h"

enum class AlterType : int;

// What stands beside it exists in development builds alone.
class DevGuard : public Component {
public:
    void OnCreated() override;
};

// Short cuts for development: the next altar offers what the developer wants, whatever it would have offered.
class CheatManager : public Singleton<CheatManager> {
public:
    void OnTick() override;  // F12 opens the console
    void AlterCheat(AlterType kind) { cheatType = kind, isAlterCheat = true; }
    AlterType AlterTypeSelectCheat() { return isAlterCheat = false, cheatType; }  // once

    bool isAlterCheat = false;
    AlterType cheatType{};
};

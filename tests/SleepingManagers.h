#pragma once

#include "framework/Managers.h"

// The managers that the game's scene always has, for a test that makes only a few of them itself. These are asleep: they
// keep what they are given and do nothing. One that the test makes takes the place of its sleeping one.
struct SleepingManagers {
    SleepingManagers() {
        Object& bed = Object::Make("Sleeping managers");
        bed.SetActive(false);
        bed.KeepOverScenes();
        for (const char* type : {
#define NAME_TYPE(Name, Type) #Type,
                 MANAGERS(NAME_TYPE)
#undef NAME_TYPE
             })
            if (auto manager = ComponentClass::Find(type); manager && !std::string_view(type).starts_with("Tutorial")) bed.Add(manager);
    }
};

#pragma once

#include "composition/Singletons.h"
#include "engine/Services.h"

// The managers that a class may use, declared with a line for each:
//
//     struct MapRuntimeServices {
//         MANAGER(GridManager, Grid);
//         MANAGER(SoundManager, Sound);
//     };
//
// A member is the manager that was handed over (`services.Grid = grid`) while that lives, and else the one in the
// registry's slot, asked anew at each use. A record made with `{.Grid = grid}` holds just what it was given.
#define MANAGER(Type, Name) Service<Type> Name = (NoteService(this, &this->Name, #Name), Service<Type>(&ManagerOf<Type>))

template <class T>
Ref<T> ManagerOf() { return Singletons::Get<T>(); }

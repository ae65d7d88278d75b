#pragma once

#include "characters/Character.h"

// Remembers a character over a wait, or over a call that may end it. It tests false once that life is over, although a
// pool may have lent the same object to somebody else by then.
template <class T = Character>
class Lease {
public:
    Lease() = default;
    Lease(T& character) : character(&character), version(character.ActivationVersion()) {}
    explicit operator bool() const { return character && character->IsActivationVersionCurrent(version); }
    T& operator*() const { return *character; }
    T* operator->() const { return &*character; }

private:
    Ref<T> character;
    int version = 0;
};

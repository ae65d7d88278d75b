#pragma once

#include "world/ObjectPoolManager.h"

// Something out of a pool that a routine needs for a while. It goes back with the routine, however that ends, and not
// when somebody else has taken it back and lent it again meanwhile.
//
//     const Rented mark(services.ObjectPools->PopFromPool(Particles::AllyAlert, cell->position));
//     co_await Seconds(1);
class Rented {
public:
    explicit Rented(Ref<Object> lent) : object(lent), rental(Now()) {}
    ~Rented() { if (*this) services.ObjectPools->PushToPool(object); }
    Rented(const Rented&) = delete;
    explicit operator bool() const { return rental != 0 && rental == Now(); }
    Object& operator*() const { return *object; }
    Object* operator->() const { return &*object; }

private:
    int Now() const { return object && services.ObjectPools ? services.ObjectPools->Rental(object) : 0; }
    Ref<Object> object;
    int rental;  // 0: it was idle
};

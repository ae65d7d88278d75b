#pragma once

#include "engine/Records.h"

// Numbers that a test counts with, whatever designers make of them. When this ends, the record has its own ones again:
//
//     const Tuned<PlantData> ivy("Ivy", {.height = 4});
template <class T>
class Tuned {
public:
    Tuned(std::string_view name, T numbers)
        : record(const_cast<T&>(RecordOf<T>(name))), own(std::exchange(record, std::move(numbers))) {}
    ~Tuned() { record = own; }
    Tuned(const Tuned&) = delete;

private:
    T& record;
    const T own;
};

#pragma once

#include "engine/Fields.h"

// One value for each kind of an enumeration that ends with Total: prices[PlantType::Fern]. As a field of a content file
// it names every kind: <prices Fern="300" Palm="500"/>.
template <class E, class T>
class Table {
public:
    static constexpr int size = Int(E::Total);

    T& operator[](E kind) { return At(values, kind); }
    const T& operator[](E kind) const { return At(values, kind); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }

private:
    static auto& At(auto& values, E kind) { return values.at(static_cast<std::size_t>(Int(kind))); }
    std::array<T, size> values{};
};

template <class E, class T>
void Read(Loading& loading, const Value& value, Table<E, T>& field) {
    std::vector<E> missing = Kinds<E>();
    for (const Value& part : value.parts) {
        auto kind = std::ranges::find(missing, part.name, [](E other) { return Name(other); });
        if (kind == missing.end()) {
            loading.Problem(part, value.name + " has no place for " + part.name);
            continue;
        }
        Read(loading, part, field[*kind]);
        missing.erase(kind);
    }
    for (E kind : missing) loading.Problem(value, value.name + " needs " + std::string(Name(kind)));
}

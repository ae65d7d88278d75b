#pragma once

#include <set>

#include "engine/Enum.h"
#include "engine/Store.h"

class DateTime;

// A value that stores itself. It equals what the store holds under its key at any time, whoever wrote that, also after a
// transaction that failed. Reading it costs no more than a member.
//
//     static inline Saved<int> bossClear{"BossClear"};
//     static inline Saved<bool> IsVibration{"Vibration", true};                // true as long as nothing is stored
//     static inline SavedTable<PlayerType, int> playerLevel{"PlayerLevel_"};   // PlayerLevel_SwordMan ...
//
//     bossClear += 1;
//     if (playerLevel[hero] < 5) ...
//     IsVibration(!IsVibration());                                             // as a property is read and set
//
// Static, since a key belongs to one value: a second one throws, and the game doesn't start.
class AnySaved {
public:
    AnySaved(const AnySaved&) = delete;
    virtual ~AnySaved();

    virtual void ReadAgain() = 0;  // the store sees to it
    virtual void Write() = 0;      // also a default, which a later version may change
    bool IsStored() const { return Store::Has(key); }
    void Forget() { Store::Delete(key); }
    const std::string key;

    struct ByKey {
        using is_transparent = void;
        static std::string_view Key(const AnySaved* saved) { return saved->key; }
        static std::string_view Key(std::string_view key) { return key; }
        bool operator()(auto first, auto second) const { return Key(first) < Key(second); }
    };
    static inline std::set<AnySaved*, ByKey> all;

protected:
    explicit AnySaved(std::string key);
    static std::string KeyOf(std::string_view pattern, std::string_view kind);
    template <class, class> friend class SavedTable;
};

// What is no number is stored as a text: a name, a time, or several of them as "Fork;Tom". For a form of its own, a type
// has two such functions beside it. A text that can't be read counts as missing, and stays until the value is set.
inline std::string SavedText(const std::string& text) { return text; }
inline bool ReadSaved(std::string_view text, std::string& value) { return value = text, true; }
std::string SavedText(int number);
bool ReadSaved(std::string_view text, int& value);
std::string SavedText(const DateTime& time);
bool ReadSaved(std::string_view text, DateTime& value);

template <class E>
    requires std::is_enum_v<E>
std::string SavedText(E value) { return std::string(Name(value)); }

template <class E>
    requires std::is_enum_v<E>
bool ReadSaved(std::string_view text, E& value) {
    auto known = Parse<E>(text);
    if (known) value = *known;
    return known.has_value();
}

template <class T>
std::string SavedText(const std::vector<T>& list) {
    std::string text;
    for (const T& value : list) text.append(text.empty() ? "" : ";").append(SavedText(value));
    return text;
}

template <class T>
bool ReadSaved(std::string_view text, std::vector<T>& list) {
    list.clear();
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find(';', start), text.size());
        if (T value{}; ReadSaved(text.substr(start, end - start), value)) list.push_back(std::move(value));
        start = end + 1;
    }
    return true;
}

template <class T>
class Saved : public AnySaved {
public:
    explicit Saved(std::string key, T otherwise = {}) : AnySaved(std::move(key)), otherwise(std::move(otherwise)) { ReadAgain(); }

    operator const T&() const { return value; }
    const T& operator()() const { return value; }
    const T* operator->() const { return &value; }

    Saved& operator=(const T& next) {
        if constexpr (std::is_same_v<T, bool>) Store::SetBool(key, next);
        else if constexpr (std::is_same_v<T, int>) Store::SetInt(key, next);
        else if constexpr (std::is_same_v<T, float>) Store::SetFloat(key, next);
        else Store::SetText(key, SavedText(next));
        return *this;
    }
    Saved& operator=(const Saved& other) { return *this = other.value; }
    void operator()(const T& next) { *this = next; }
    Saved& operator+=(const auto& more) { return *this = value + more; }
    Saved& operator-=(const auto& less) { return *this = value - less; }
    Saved& operator++() { return *this += 1; }
    Saved& operator--() { return *this -= 1; }

    void ReadAgain() override {
        if constexpr (std::is_same_v<T, bool>) value = Store::GetBool(key, otherwise);
        else if constexpr (std::is_same_v<T, int>) value = Store::GetInt(key, otherwise);
        else if constexpr (std::is_same_v<T, float>) value = Store::GetFloat(key, otherwise);
        else if (!Store::Has(key) || !ReadSaved(Store::GetText(key), value)) value = otherwise;
    }
    void Write() override { *this = T(value); }

private:
    T value{}, otherwise;
};

// One for each kind of an enumeration that ends with Total. The kind's name follows the key, or takes the place of its *.
template <class E, class T>
class SavedTable {
public:
    explicit SavedTable(std::string_view key, const T& otherwise = {})
        : SavedTable(key, otherwise, std::make_index_sequence<Int(E::Total)>()) {}

    Saved<T>& operator[](E kind) { return values.at(static_cast<std::size_t>(Int(kind))); }
    const Saved<T>& operator[](E kind) const { return values.at(static_cast<std::size_t>(Int(kind))); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }

private:
    template <std::size_t... kind>
    SavedTable(std::string_view key, const T& otherwise, std::index_sequence<kind...>)
        : values{{Saved<T>(AnySaved::KeyOf(key, Name(E{kind})), otherwise)...}} {}
    std::array<Saved<T>, Int(E::Total)> values;
};

// A value that lies in memory alone, and yet goes back with the transaction that fails.
template <class T>
class Unsaved {
public:
    operator const T&() const { return value; }
    const T& operator()() const { return value; }
    Unsaved& operator=(T next) {
        Store::IfTakenBack([this, before = value] { value = before; });
        value = std::move(next);
        return *this;
    }

private:
    T value{};
};

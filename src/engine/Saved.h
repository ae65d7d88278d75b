#pragma once

#include "engine/DateTime.h"
#include "engine/Enum.h"
#include "engine/Store.h"

// A value that stores itself. It equals what the store holds under its key at any time, whoever wrote that, also after a
// transaction that failed. Reading it costs no more than a member.
//
//     static inline Saved<int> bossClear{"BossClear"};
//     static inline Saved<bool> IsVibration{"Vibration", true};               // true as long as nothing is stored
//     static inline SavedTable<PlayerType, int> playerLevel{"PlayerLevel_"};  // PlayerLevel_SwordMan ...
//
//     bossClear += 1;
//     if (playerLevel[hero] < 5) ...
//     IsVibration(!IsVibration());                                            // as a property is read and set
//
// Static, since a key belongs to one value, also where its manager is missing. A second one throws: the game doesn't start.
class AnySaved {
public:
    AnySaved(const AnySaved&) = delete;
    virtual ~AnySaved();

    const std::string& Key() const { return key; }
    bool IsStored() const { return Store::Has(key); }
    void Forget() { Store::Delete(key); }
    virtual void Write() = 0;      // also a default, which a later version may change
    virtual void ReadAgain() = 0;  // the store sees to it

    static std::vector<AnySaved*> all;  // by their keys
    static AnySaved* Find(std::string_view key);

protected:
    AnySaved() = default;
    void Join(std::string ownKey);
    std::string key;
};

// What is no number is stored as a text: a name, a time, or several of them as "Fork;Tom". For a form of its own, a type
// has two such functions beside it. A text that can't be read counts as missing, and stays until the value is set.
std::string SavedText(int number);
bool ReadSaved(std::string_view text, int& value);
std::string SavedText(const std::string& text);
bool ReadSaved(std::string_view text, std::string& value);
std::string SavedText(const DateTime& time);
bool ReadSaved(std::string_view text, DateTime& value);

template <class E>
    requires std::is_enum_v<E>
std::string SavedText(E value) { return std::string(Name(value)); }

template <class E>
    requires std::is_enum_v<E>
bool ReadSaved(std::string_view text, E& value) {
    const auto known = NamesOf<E>().Parse(text);
    if (known) value = E{*known};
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
    explicit Saved(const char* key, const T& otherwise = {});

    operator const T&() const { return value; }
    const T& operator()() const { return value; }
    const T* operator->() const { return &value; }

    Saved& operator=(const T& next);
    Saved& operator=(const Saved& other) { return *this = other.value; }
    void operator()(const T& next) { *this = next; }
    Saved& operator+=(const auto& more) { return *this = value + more; }
    Saved& operator-=(const auto& less) { return *this = value - less; }
    Saved& operator++() requires std::is_arithmetic_v<T> { return *this += 1; }
    Saved& operator--() requires std::is_arithmetic_v<T> { return *this -= 1; }
    void Pretend(const T& next) { value = next; }  // for developers: nothing of it is stored

    void Write() override;
    void ReadAgain() override;

private:
    template <class> friend class SavedList;
    Saved() = default;
    T value{}, otherwise{};
};

template <class T>
class SavedList {
public:
    SavedList(const SavedList&) = delete;
    const Saved<T>* begin() const { return values; }
    const Saved<T>* end() const { return values + count; }

protected:
    SavedList(const char* enumText, std::string_view key, const T& otherwise);
    ~SavedList();
    Saved<T>& At(int kind) const {
        if (kind < 0 || kind >= count) [[unlikely]] NoKind();
        return values[kind];
    }

private:
    [[noreturn]] static void NoKind();
    int count;
    Saved<T>* values;  // a smart pointer here would cost each source that sees it a tenth of a second
};

// One for each kind of an enumeration that ends with Total. The kind's name follows the key, or takes the place of its *.
template <class E, class T>
class SavedTable : public SavedList<T> {
public:
    explicit SavedTable(const char* key, const T& otherwise = {}) : SavedList<T>(EnumText(E{}), key, otherwise) {}
    Saved<T>& operator[](E kind) { return this->At(Int(kind)); }
    const Saved<T>& operator[](E kind) const { return this->At(Int(kind)); }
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

template <class T>
Saved<T>::Saved(const char* key, const T& otherwise) : otherwise(otherwise) {
    Join(key);
    ReadAgain();
}

template <class T>
Saved<T>& Saved<T>::operator=(const T& next) {
    if constexpr (std::is_same_v<T, bool>) Store::SetBool(key, next);
    else if constexpr (std::is_same_v<T, int>) Store::SetInt(key, next);
    else if constexpr (std::is_same_v<T, float>) Store::SetFloat(key, next);
    else Store::SetText(key, SavedText(next));
    return *this;
}

template <class T>
void Saved<T>::Write() { *this = T(value); }

template <class T>
void Saved<T>::ReadAgain() {
    if constexpr (std::is_same_v<T, bool>) value = Store::GetBool(key, otherwise);
    else if constexpr (std::is_same_v<T, int>) value = Store::GetInt(key, otherwise);
    else if constexpr (std::is_same_v<T, float>) value = Store::GetFloat(key, otherwise);
    else if (!Store::Has(key) || !ReadSaved(Store::GetText(key), value)) value = otherwise;
}

// Made in Saved.cpp, or each source that sees a saved value would take half a second longer.
extern template class Saved<bool>;
extern template class Saved<int>;
extern template class Saved<float>;
extern template class Saved<std::string>;
extern template class Saved<DateTime>;
extern template class Saved<std::vector<std::string>>;
extern template class SavedList<int>;
extern template class SavedList<float>;
extern template class SavedList<std::string>;

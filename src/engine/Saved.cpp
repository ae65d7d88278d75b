#include "engine/Saved.h"

#include "engine/Error.h"

// Ready before the first static value is made, and there until the last has gone.
[[clang::no_destroy]] constinit std::vector<AnySaved*> AnySaved::all;

static auto PlaceOf(std::string_view key) { return std::ranges::lower_bound(AnySaved::all, key, {}, &AnySaved::Key); }

AnySaved* AnySaved::Find(std::string_view key) {
    auto place = PlaceOf(key);
    return place != all.end() && (*place)->key == key ? *place : nullptr;
}

void AnySaved::Join(std::string ownKey) {
    if (Find(ownKey)) throw Error("two values are saved as " + ownKey);
    key = std::move(ownKey);
    all.insert(PlaceOf(key), this);
}

AnySaved::~AnySaved() { std::erase(all, this); }

template <class T>
SavedList<T>::SavedList(const char* enumText, std::string_view key, const T& otherwise) {
    const EnumNames kinds(enumText);
    const std::size_t star = std::min(key.find('*'), key.size());
    count = kinds.values.back();
    values = new Saved<T>[static_cast<std::size_t>(count)];
    for (int kind = 0; kind < count; ++kind) {
        std::string own(key.substr(0, star));
        own.append(kinds.Name(kind)).append(key.substr(std::min(star + 1, key.size())));
        values[kind].otherwise = otherwise;
        values[kind].Join(std::move(own));
        values[kind].ReadAgain();
    }
}

template <class T>
SavedList<T>::~SavedList() { delete[] values; }

template <class T>
void SavedList<T>::NoKind() { throw std::out_of_range("no such kind"); }

template class Saved<bool>;
template class Saved<int>;
template class Saved<float>;
template class Saved<std::string>;
template class Saved<DateTime>;
template class Saved<std::vector<std::string>>;
template class SavedList<bool>;
template class SavedList<int>;
template class SavedList<float>;
template class SavedList<std::string>;

// ---- Texts ----

std::string SavedText(int number) { return std::to_string(number); }
bool ReadSaved(std::string_view text, int& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc{} && end == text.data() + text.size();
}

std::string SavedText(const std::string& text) { return text; }
bool ReadSaved(std::string_view text, std::string& value) { return value = text, true; }

std::string SavedText(const DateTime& time) { return time.TextWithOffset(); }
bool ReadSaved(std::string_view text, DateTime& value) {
    const auto known = DateTime::Parse(text);
    if (known) value = *known;
    return known.has_value();
}

#include "engine/Saved.h"

#include "engine/DateTime.h"
#include "engine/Error.h"

AnySaved::AnySaved(std::string name) : key(std::move(name)) {
    if (!all.insert(this).second) throw Error("two values are saved as " + key);
}

AnySaved::~AnySaved() { all.erase(this); }

std::string AnySaved::KeyOf(std::string_view pattern, std::string_view kind) {
    std::string key(pattern);
    const std::size_t star = key.find('*');
    return star == key.npos ? key.append(kind) : key.replace(star, 1, kind);
}

std::string SavedText(int number) { return std::to_string(number); }
bool ReadSaved(std::string_view text, int& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc{} && end == text.data() + text.size();
}

std::string SavedText(const DateTime& time) { return time.TextWithOffset(); }
bool ReadSaved(std::string_view text, DateTime& value) {
    const auto known = DateTime::Parse(text);
    if (known) value = *known;
    return known.has_value();
}

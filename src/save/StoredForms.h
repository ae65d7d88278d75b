#pragma once

#include "engine/DateTime.h"
#include "engine/Enum.h"

// How single values are written in a record, and what is read of them. Earlier versions wrote some in other ways, on devices
// of all languages. What can't be read is nothing; it never throws.

// ---- Numbers: the first takes most, the last least ----
std::optional<int> ReadWhole(std::string_view text);       // " -5 "
std::optional<int> ReadExactWhole(std::string_view text);  // "-5", "+5"
std::optional<int> ReadCount(std::string_view text);       // "5"

std::string SingleText(float value);                       // reads back as the same
std::optional<float> ReadSingle(std::string_view text);    // "1.5", "1,5", "15e-1"

struct PlayedTime {
    int hours = 0, seconds = 0;                            // less than 3600
    auto operator<=>(const PlayedTime&) const = default;
};
std::optional<PlayedTime> ReadPlayedTime(std::string_view seconds, std::string_view hours);  // no text is none played

// ---- Kinds: by name or number, and up to a last one ----
template <class E>
constexpr E lastOf = E{Int(E::Total) - 1};
template <class E>
std::optional<E> ReadKind(std::string_view text, E last);

// A word of a set of blessings: its number, or "Move, Attack". Each word, from 0, has its own.
std::optional<int> ReadAlterWord(std::string_view text, int word);

// ---- Times ----
std::string MomentText(DateTime time);                     // with its offset; that of the earliest is 0 everywhere
std::optional<DateTime> ReadMoment(std::string_view text);
std::optional<DateTime> ReadDay(std::string_view text);    // "utc-day:2025-03-01". What is older may name two days: the later

// ---- Helpers ----
std::string_view Trimmed(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char between);  // "" is one empty item

template <class E>
std::optional<E> ReadKind(std::string_view text, E last) {
    const std::optional<int> number = ReadWhole(text);
    const std::optional<E> kind = number ? std::optional(E{*number}) : Parse<E>(Trimmed(text));
    return kind && Int(*kind) >= 0 && *kind <= last && !Name(*kind).empty() ? kind : std::nullopt;
}

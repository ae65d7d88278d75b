#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

enum class LanguageCode : int;

// Fills the holes of a text as its language wants it:
//
//     "{0} {0:step|steps}"     the form that goes with the number; Russian has three, Korean one
//     "{0}을(를) 찾으면"         the particle that goes with the sound before it
//
// What `valueOf` doesn't know stays as it is, for whoever fills it later.
using ValueOf = std::function<std::optional<std::string>(std::string_view hole)>;
std::string Fill(LanguageCode language, std::string_view text, const ValueOf& valueOf);

// With two decimals at most, and none that say nothing: 12.35, 12.3, 12. Half of the languages write a comma.
std::string NumberText(LanguageCode language, double number);

// Between two things that the game lists itself: ", ", or a sign as wide as the letters.
std::string_view CommaOf(LanguageCode language);

// s, until somebody has seen a text and read it. Who writes with syllables or whole words says more with each sign.
double ReadingTime(std::string_view text);

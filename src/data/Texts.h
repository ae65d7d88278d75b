#pragma once

#include <string>
#include <unordered_map>

enum class LanguageCode : int;

// What the game says in a language, by id. In the table, content/texts/texts.csv,
//
//     AlterType_Attack_Info,Attack +{attackBuff}.,공격력 +{attackBuff}
//
// is one text in English and Korean, the languages that the game is written in. A fourth cell tells translators who says it
// to whom, or what the joke is. Each other language has a file of its own, Germany.csv, with the same ids; what is not
// written there yet shows in English. "^" stands for a comma and "$" for a line break. {attackBuff} is that number of the
// blessings' record, {novaDamageRate%} a share as a percentage; {0} is filled in by code, see Fill.h. A line that begins
// with a comma is a heading.
using Texts = std::unordered_map<std::string, std::string>;
Texts ReadTexts(LanguageCode language);

// A language as fonts and devices call it: "ko", "zh-TW".
std::string_view CodeOf(LanguageCode language);
// That of a device set to "ko", or to "zh" in "HK". English, where the game has none of its own.
LanguageCode LanguageOf(std::string_view language, std::string_view region);

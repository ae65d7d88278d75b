#pragma once

#include "data/CSVReader.h"
#include "data/InterfaceTypes.h"
#include "engine/Table.h"

// What the game says, by id, in all languages. In the table, content/texts/texts.csv,
//
//     AlterType_Attack_Info,Attack +{attackBuff}.,공격력 +{attackBuff}
//
// is one text. "^" stands for a comma and "$" for a line break. {attackBuff} is that number of the blessings' record,
// {novaDamageRate%} a share as a percentage; {0} is filled in by code. A language that is not written yet shows the
// English text, and a line that begins with a comma is a note.
using Texts = Table<LanguageCode, std::string>;
std::unordered_map<std::string, Texts> ReadTexts(const std::vector<CSVReader::Row>& rows);

// A language as fonts and devices call it: "ko", "zh-TW".
std::string_view CodeOf(LanguageCode language);
// That of a device set to "ko", or to "zh" in "HK". English, where the game has none of its own.
LanguageCode LanguageOf(std::string_view language, std::string_view region);

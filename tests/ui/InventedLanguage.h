#pragma once

#include <string>

// A language that doesn't exist: each text is its own id, «Attack», with the holes it has. What is seen without these marks is
// written in the code or in a panel.
namespace InventedLanguage {
void PutInPlaceOfGerman();                // until the test ends
std::string Bare(std::string text);       // what is left to read beside texts of the table; signs like "Lv. 3" don't count
}

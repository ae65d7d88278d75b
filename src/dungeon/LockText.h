#pragma once

#include <string>

enum class MonsterType : int;

// What is shut, or can't be paid, is heard, and the hero says why.
void SayShut(const std::string& textKey);
void SayShut(MonsterType boss);               // until this one has fallen
std::string ShutUntil(MonsterType boss);      // the same, to be read beside it

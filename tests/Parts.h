#pragma once

// All processors test at once: `PARTS=8 build/tests` starts itself eight times, and each part takes every eighth test. What
// a part says is shown when something failed in it.
namespace Parts {
bool ArePlayed();  // or else this process does it all
bool Play();       // says how many tests have passed and failed, and whether all is well
void Count(bool hasPassed);
}

#pragma once

// Where each text stands, so that a translation can be tried there without playing: tests/places.tsv. After windows have
// changed, or new texts came,
//
//     PLACES=tests/places.tsv build/tests
//
// plays all tests in a language that doesn't exist, in which each text is its own id, «Attack», and writes the table anew.
// Tests that expect English fail meanwhile. It also tells what was written beside the texts, and stays in English.
namespace Places {
void Begin();  // of a test
void Look();   // whenever one has played on
void Write();
}

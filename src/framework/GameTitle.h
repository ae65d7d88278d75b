#pragma once

// The game's name, in all languages and in these letters: on the first picture, the window and the folder of the saves.
inline constexpr const char* GameTitle = "Emberstep";
inline constexpr const char* FormerTitle = "dungeon";  // whose folder is taken over

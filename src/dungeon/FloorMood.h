#pragma once

class Object;

// Gives a room the light of its stage, columns of its stone, and in the abyss things that lie and hang only there.
void ShowStageMood(Object& room, int stage);

// The first stage has light, tint and things of its own for each floor. 7 is the deepest.
void ShowFloorMood(Object& room, int floor);

#pragma once

class Object;
struct StageLook;

// Gives a room the light of its stage, columns of its stone, and things that lie and hang only there.
void ShowStageMood(Object& room, const StageLook& look);

// Where each floor has light, tint and things of its own.
void ShowFloorMood(Object& room, const StageLook& look);

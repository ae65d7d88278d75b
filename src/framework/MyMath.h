#pragma once

// The game's rounding. Hit points, damage, drops and prices were balanced with exactly these results, which differ from
// the usual ones: numbers are cut at their first decimal, and negative ones are cut towards zero.
namespace MyMath {

constexpr float PI = 3.141593f;

float Abs(float value);
int Abs(int value);
float Clamp(float value, float min, float max);
int Clamp(int value, int min, int max);
float Clamp01(float value);
int Clamp01(int value);

float Floor(float value);  // -1.5 gives -1
float Ceil(float value);   // 1.01 gives 2
float Round(float value);  // 2.45 gives 2, 2.5 gives 3, -2.7 gives -2
int FloorToInt(float value);
int FloorToInt(double value);
int CeilToInt(float value);
int RoundToInt(float value);

// From a table, so that every device moves alike. Degrees, but radians from Atan2.
float Sin(float angle);
float Cos(float angle);
float Atan2(float y, float x);

}  // namespace MyMath

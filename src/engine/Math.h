#pragma once

#include <cmath>

constexpr float degrees = 3.14159265f / 180;  // in radians

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    Vec2 Normalized() const { float length = Length(); return length > 1e-5f ? *this / length : Vec2{}; }
};
constexpr Vec2 operator*(float f, Vec2 v) { return v * f; }
constexpr Vec2 Times(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }  // each axis by its own
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline Vec2 Turned(Vec2 v, float angle) {  // degrees, counter-clockwise
    float s = std::sin(angle * degrees), c = std::cos(angle * degrees);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}
Vec2 MoveTowards(Vec2 from, Vec2 to, float most);

struct Rectangle {  // from its lower left corner
    Vec2 min, size;
    constexpr Vec2 Max() const { return min + size; }
    constexpr Vec2 Centre() const { return min + size / 2; }
    constexpr bool Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < min.x + size.x && p.y < min.y + size.y; }
    constexpr bool operator==(const Rectangle&) const = default;
};

// A place, turn and size in one: maps points from an object's own space to its parent's, or to the world.
struct Affine {
    Vec2 x{1, 0}, y{0, 1}, origin;  // where the axes and the origin come to lie

    constexpr Vec2 operator*(Vec2 p) const { return x * p.x + y * p.y + origin; }
    constexpr Vec2 Direction(Vec2 d) const { return x * d.x + y * d.y; }
    constexpr Affine operator*(const Affine& inner) const { return {Direction(inner.x), Direction(inner.y), *this * inner.origin}; }
    Affine Inverse() const;
    static Affine Of(Vec2 position, float rotation, Vec2 scale);
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    static Color Hex(unsigned rrggbb) { return {float(rrggbb >> 16 & 255) / 255, float(rrggbb >> 8 & 255) / 255, float(rrggbb & 255) / 255, 1}; }
};
constexpr Color white, black{0, 0, 0, 1}, clear{0, 0, 0, 0};
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

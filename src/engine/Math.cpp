#include "engine/Math.h"

Vec2 MoveTowards(Vec2 from, Vec2 to, float most) {
    Vec2 way = to - from;
    float length = way.Length();
    return length <= most || length == 0 ? to : from + way / length * most;
}

Affine Affine::Of(Vec2 position, float rotation, Vec2 scale) {
    if (rotation == 0) return {{scale.x, 0}, {0, scale.y}, position};
    float s = std::sin(rotation * degrees), c = std::cos(rotation * degrees);
    return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, position};
}

Affine Affine::Inverse() const {
    float determinant = x.x * y.y - x.y * y.x;
    if (determinant == 0) return {{}, {}, {}};  // flattened to nothing
    Vec2 ix = Vec2{y.y, -x.y} / determinant, iy = Vec2{-y.x, x.x} / determinant;
    return {ix, iy, -(ix * origin.x + iy * origin.y)};
}

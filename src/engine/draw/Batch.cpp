#include "engine/draw/Batch.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>

#include "engine/Clock.h"
#include "engine/Error.h"
#include "engine/draw/Pages.h"

namespace {

struct Vertex {
    Vec2 at;                     // window pixels
    std::uint16_t source[2];
    std::uint32_t times, plus;
};

using Four = float __attribute__((vector_size(16)));
using Numbers = int __attribute__((vector_size(16)));

std::uint32_t Packed(float r, float g, float b, float a) {
    const Four parts = __builtin_elementwise_min(__builtin_elementwise_max(Four{r, g, b, a}, Four()), Four() + 1);
    const auto bytes = __builtin_convertvector(__builtin_convertvector(parts * 255 + 0.5f, Numbers), unsigned char __attribute__((vector_size(4))));
    return std::bit_cast<std::uint32_t>(bytes);
}

float opacity = 1;

// The two colours of a corner, ready for the device.
struct Ink {
    Ink() = default;
    Ink(Color times, Color plus) {
        times.a *= opacity;
        float picture = times.a * (1 - plus.a), tinge = times.a * plus.a;
        this->times = Packed(times.r * picture, times.g * picture, times.b * picture, times.a);
        this->plus = tinge > 0 ? Packed(plus.r * tinge, plus.g * tinge, plus.b * tinge, 0) : 0;
    }
    std::uint32_t times = 0, plus = 0;
};

// Most pictures are only multiplied with a colour; tinged ones have two. Other looks have programs of their own.
enum Program { Plain, Tinged, Grey, Dissolve, Hole, Spirit, ProgramCount };

struct Look {
    Program program = Plain;
    float amount = 0;
    Color colour;
    Affine toPicture;            // from window pixels to the picture, whose corners are 0 and 1
    bool operator==(const Look& other) const {
        return program == other.program &&
               (program <= Tinged ||
                (amount == other.amount && colour == other.colour && toPicture.x == other.toPicture.x &&
                 toPicture.y == other.toPicture.y && toPicture.origin == other.toPicture.origin));
    }
};

using Corners = std::array<Vertex, 4>;

// The cells of a grid over the window that something covers: one bit for each column, and for each row.
constexpr int cells = 32;
Vec2 cellsPerPixel;
struct Cells {
    explicit Cells(const Corners& corners) {
        const Four a{corners[0].at.x, corners[0].at.y, corners[1].at.x, corners[1].at.y},
                   b{corners[2].at.x, corners[2].at.y, corners[3].at.x, corners[3].at.y};
        const Four least = __builtin_elementwise_min(a, b), most = __builtin_elementwise_max(a, b);
        const Four ends = {std::min(least[0], least[2]), std::min(least[1], least[3]), std::max(most[0], most[2]), std::max(most[1], most[3])};
        const Four place = ends * Four{cellsPerPixel.x, cellsPerPixel.y, cellsPerPixel.x, cellsPerPixel.y};
        const Numbers at = __builtin_convertvector(__builtin_elementwise_min(__builtin_elementwise_max(place, Four()), Four() + (cells - 1)), Numbers);
        low = at[1], high = at[3];
        columns = Bits(at[0], at[2]), rows = Bits(low, high);
    }
    static std::uint32_t Bits(int first, int last) { return (~0u >> (cells - 1 - last)) & ~0u << first; }
    int low, high;
    std::uint32_t columns, rows;
};

struct DrawCall {
    Look look;
    int page = 0;
    Rectangle clip;
    bool isPlain = false;   // so far, it only needs the white spot of its page
    std::size_t count = 0;  // quads; none: clears
    std::uint32_t columns = 0, rows = 0;
    std::array<std::uint32_t, cells> covered{};

    bool Meets(const Cells& area) const {
        if (!(columns & area.columns) || !(rows & area.rows)) return false;
        for (int row = area.low; row <= area.high; ++row)
            if (covered[static_cast<std::size_t>(row)] & area.columns) return true;
        return false;
    }
    bool Meets(const DrawCall& other) const {
        if (!(columns & other.columns) || !(rows & other.rows)) return false;
        std::uint32_t common = 0;
        for (std::size_t row = 0; row < cells; ++row) common |= covered[row] & other.covered[row];
        return common;
    }
    void Cover(const Cells& area) {
        columns |= area.columns, rows |= area.rows;
        for (int row = area.low; row <= area.high; ++row) covered[static_cast<std::size_t>(row)] |= area.columns;
    }
    void Cover(const DrawCall& other) {
        columns |= other.columns, rows |= other.rows;
        for (std::size_t row = 0; row < cells; ++row) covered[row] |= other.covered[row];
    }
};

struct Waiting {
    Corners corners;
    std::uint32_t call;
};

}  // namespace

struct Quads {
    std::vector<Waiting> quads;
    std::vector<DrawCall> calls;
    void Clear() { quads.clear(), calls.clear(); }
};

namespace {

Quads now;                // what is being collected
Quads last;               // the picture that the device has
Quads* around = nullptr; // while something is kept: what was collected before
std::vector<Corners> sorted;    // by their calls
unsigned lastChanges = 0;
Affine view;
Rectangle clip;
Look look;
Ink ink;
int width, height, callCount;

struct Shader {
    unsigned program = 0;
    int toWindow, amount, colour, pictureX, pictureY, pictureOrigin, time;
};
Shader shaders[ProgramCount];
unsigned vertexBuffer, indexBuffer;
std::size_t indexedQuads;

// Quads. Of more than a game ever shows, the first are drawn while the others are still handed over.
constexpr std::size_t mostAtOnce = 3000;

constexpr const char* vertexSource = R"(#version 300 es
    uniform vec2 toWindow;
    in vec2 at, from;
    in vec4 timesColour, plusColour;
    out vec2 source;
    out vec4 times, plus;
    void main() {
        gl_Position = vec4(at * toWindow - 1.0, 0, 1);
        source = from, times = timesColour, plus = plusColour;
    })";

constexpr const char* fragmentHead = R"(#version 300 es
    precision highp float;
    uniform sampler2D page;
    uniform float amount, time;
    uniform vec2 pictureX, pictureY, pictureOrigin;
    uniform vec4 colour;
    in vec2 source;
    in vec4 times, plus;
    out vec4 result;
    float Noise(vec2 p) {
        vec2 cell = floor(p), part = fract(p);
        part = part * part * (3.0 - 2.0 * part);
        vec4 corners = fract(sin(vec4(dot(cell, vec2(127.1, 311.7))) + vec4(0, 127.1, 311.7, 438.8)) * 43758.5);
        return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
    }
    void main() {
        vec4 c = texture(page, source);
        c = c * times + c.a * plus;
        vec2 at = gl_FragCoord.x * pictureX + gl_FragCoord.y * pictureY + pictureOrigin;
)";

constexpr const char* fragments[ProgramCount] = {
    "",
    "",
    "c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.6, 0.1))), amount);",
    // Embers glow at the edge of what has burnt away.
    R"(float left = 0.6 * Noise(at * 9.0) + 0.4 * Noise(at * 23.0) - amount * 1.12 + 0.1;
       float ember = smoothstep(0.12, 0.0, left) * step(0.001, amount);
       c.rgb = mix(c.rgb, colour.rgb * c.a * (1.0 + ember), ember);
       c *= smoothstep(-0.02, 0.02, left);)",
    R"(vec2 size = 1.0 / vec2(length(vec2(pictureX.x, pictureY.x)), length(vec2(pictureX.y, pictureY.y)));
       c *= smoothstep(-0.01, 0.01, 2.0 * length((at - 0.5) * size) / length(size) + 0.02 - amount * 1.04);)",
    R"(float light = dot(c.rgb, vec3(0.3, 0.6, 0.1));
       float shine = pow(0.5 + 0.5 * sin((at.x + at.y) * 5.0 - time * 2.5), 6.0);
       c.rgb = mix(c.rgb, colour.rgb * (light * 1.5 + 0.12 * c.a), 0.75) + c.a * shine * 0.3;
       c *= 0.9 + 0.1 * sin(time * 3.0 + at.y * 9.0);)",
};

constexpr const char* plainFragment = R"(#version 300 es
    precision mediump float;
    uniform sampler2D page;
    in highp vec2 source;  // half precision misses by a pixel of a large page
    in vec4 times;
    out vec4 result;
    void main() { result = texture(page, source) * times; })";

unsigned Compile(unsigned kind, const std::string& source) {
    unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (!isFine) {
        char problem[1000] = "";
        glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
        throw InvalidOperationError(std::string("shader: ") + problem);
    }
    return shader;
}

const Shader& ShaderOf(Program program) {
    Shader& shader = shaders[program];
    if (shader.program) return shader;
    shader.program = glCreateProgram();
    glAttachShader(shader.program, Compile(GL_VERTEX_SHADER, vertexSource));
    glAttachShader(shader.program, Compile(GL_FRAGMENT_SHADER, program == Plain ? plainFragment
        : std::string(fragmentHead) + fragments[program] + "result = c; }"));
    unsigned place = 0;
    for (const char* name : {"at", "from", "timesColour", "plusColour"})
        glBindAttribLocation(shader.program, place++, name);
    glLinkProgram(shader.program);
    auto uniform = [&](const char* name) { return glGetUniformLocation(shader.program, name); };
    shader.toWindow = uniform("toWindow"), shader.amount = uniform("amount"), shader.colour = uniform("colour");
    shader.pictureX = uniform("pictureX"), shader.pictureY = uniform("pictureY"),
    shader.pictureOrigin = uniform("pictureOrigin");
    shader.time = uniform("time");
    return shader;
}

void Use(const Look& wanted) {
    const Shader& shader = ShaderOf(wanted.program);
    glUseProgram(shader.program);
    glUniform2f(shader.toWindow, 2 / static_cast<float>(width), 2 / static_cast<float>(height));
    if (wanted.program <= Tinged) return;
    const Affine& to = wanted.toPicture;
    glUniform1f(shader.amount, wanted.amount);
    glUniform4f(shader.colour, wanted.colour.r, wanted.colour.g, wanted.colour.b, wanted.colour.a);
    glUniform2f(shader.pictureX, to.x.x, to.x.y);
    glUniform2f(shader.pictureY, to.y.x, to.y.y);
    glUniform2f(shader.pictureOrigin, to.origin.x, to.origin.y);
    glUniform1f(shader.time, static_cast<float>(std::fmod(Clock::unscaledTime, 1000)));
}

// Quads join an earlier call like their own, if nothing drawn since then lies below them. So a row of buttons, each with
// its picture and text, takes three calls. What is plain needs only the white spot, which most pages have.
template <class Area>
std::uint32_t Join(const Look& wanted, int page, const Rectangle& within, bool isPlain, const Area& area) {
    constexpr std::size_t furthest = 24;
    auto& calls = now.calls;
    for (std::size_t i = calls.size(); i-- > 0 && i + furthest > calls.size() && calls[i].count;) {
        DrawCall& call = calls[i];
        const bool hasPage = call.page == page || (isPlain && Pages::HasWhite(call.page)) || (call.isPlain && Pages::HasWhite(page));
        if (hasPage && call.look == wanted && call.clip == within) {
            if (!isPlain && call.isPlain) call.page = page, call.isPlain = false;
            call.Cover(area);
            return static_cast<std::uint32_t>(i);
        }
        if (call.Meets(area)) break;
    }
    auto known = calls.rbegin();
    while (isPlain && known != calls.rend() && !(known->count && Pages::HasWhite(known->page))) ++known;
    calls.push_back({wanted, isPlain && known != calls.rend() ? known->page : page, within, isPlain});
    calls.back().Cover(area);
    return static_cast<std::uint32_t>(calls.size() - 1);
}

void Add(const Corners& corners, int page) {
    const bool isPlain = corners[0].source[0] == corners[3].source[0] && corners[0].source[1] == corners[3].source[1];
    const std::uint32_t call = Join(look, page, clip, isPlain, Cells(corners));
    ++now.calls[call].count;
    now.quads.push_back({corners, call});
}

std::uint16_t Of65535(float part) { return static_cast<std::uint16_t>(std::clamp(part, 0.0f, 1.0f) * 65535 + 0.5f); }

void Add(const Affine& toPixels, const Rectangle& area, const Rectangle& source, int page) {
    const Vec2 origin = toPixels * area.min, x = toPixels.x * area.size.x, y = toPixels.y * area.size.y;
    const std::uint16_t u[] = {Of65535(source.min.x), Of65535(source.Max().x)},
                        v[] = {Of65535(source.min.y), Of65535(source.Max().y)};
    Add({Vertex{origin, {u[0], v[0]}, ink.times, ink.plus}, {origin + x, {u[1], v[0]}, ink.times, ink.plus},
         {origin + y, {u[0], v[1]}, ink.times, ink.plus}, {origin + x + y, {u[1], v[1]}, ink.times, ink.plus}}, page);
}

Color SettingOf(const Material& material, std::size_t index) {
    return index < material.settings.size() ? material.settings[index].value : Color{};
}

// What a look does alone; the others colour the corners.
Program ProgramOf(std::string_view name) {
    for (auto [known, program] : {std::pair("Grey", Grey), {"Dissolve", Dissolve}, {"Hole", Hole}, {"Spirit", Spirit}})
        if (name == known) return program;
    return Plain;
}

// What lies between two corners.
void AddCut(const Affine& toPixels, const Rectangle& area, const Rectangle& source, int page, Vec2 least, Vec2 most) {
    const Vec2 min{std::max(area.min.x, least.x), std::max(area.min.y, least.y)},
        max{std::min(area.Max().x, most.x), std::min(area.Max().y, most.y)};
    if (min.x >= max.x || min.y >= max.y) return;
    auto sourceAt = [&](Vec2 at) {
        return source.min + Vec2{source.size.x * (at.x - area.min.x) / area.size.x,
                                 source.size.y * (at.y - area.min.y) / area.size.y};
    };
    Add(toPixels, {min, max - min}, {sourceAt(min), sourceAt(max) - sourceAt(min)}, page);
}

// A corner of a polygon with its place in the source.
struct Point { Vec2 at, source; };
using Polygon = std::vector<Point>;

// The part of a polygon on the left of a line through the middle.
void Cut(Polygon& polygon, Vec2 middle, Vec2 direction) {
    static Polygon kept;
    kept.clear();
    auto side = [&](const Point& point) {
        return direction.x * (point.at.y - middle.y) - direction.y * (point.at.x - middle.x);
    };
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Point &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        float a = side(from), b = side(to);
        if (a >= 0) kept.push_back(from);
        if ((a >= 0) != (b >= 0))
            kept.push_back({Lerp(from.at, to.at, a / (a - b)), Lerp(from.source, to.source, a / (a - b))});
    }
    std::swap(polygon, kept);
}

// The sector between two angles, at most half a turn, clockwise from noon in turns.
void AddSector(const Affine& toPixels, const Rectangle& area, const Rectangle& source, int page, Vec2 middle,
               float from, float to) {
    if (to <= from) return;
    static Polygon polygon;
    const Vec2 square[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    polygon.clear();
    for (Vec2 corner : square)
        polygon.push_back({area.min + Times(area.size, corner), source.min + Times(source.size, corner)});
    Cut(polygon, middle, -Turned({0, 1}, -from * 360));
    Cut(polygon, middle, Turned({0, 1}, -to * 360));
    for (std::size_t i = 1; i + 1 < polygon.size(); i += 2) {  // a fan, two triangles a quad
        const Point* points[] = {&polygon[0], &polygon[i], &polygon[std::min(i + 2, polygon.size() - 1)],
                                 &polygon[i + 1]};
        Corners corners;
        Vertex* corner = corners.data();
        // Quads are cut from their second to their third corner, the fan from its first.
        for (int order : {1, 3, 0, 2}) {
            const Point& point = *points[order];
            *corner++ = {toPixels * point.at, {Of65535(point.source.x), Of65535(point.source.y)}, ink.times, ink.plus};
        }
        Add(corners, page);
    }
}

}  // namespace

void Batch::View(const Affine& toPixels) { view = toPixels; }
const Affine& Batch::View() { return view; }
void Batch::Clip(const Rectangle& pixels) { clip = pixels; }
const Rectangle& Batch::Clip() { return clip; }
void Batch::Opacity(float part) { opacity = part; }

void Batch::Paint(Color times, Color plus, const Material* material, const Affine& box) {
    look = {};
    if (material && material->look != "Default") {
        const Program program = ProgramOf(material->look);
        const Color first = SettingOf(*material, 0);
        if (material->look == "Flat") {
            plus = first;  // its alpha says how much of the picture it covers
        } else if (material->look == "Tint") {
            times = Lerp(times, times * first, 0.5f * first.a).WithAlpha(times.a);
            plus = Lerp(first, plus, plus.a).WithAlpha(std::max(0.4f * first.a, plus.a));
        } else if (program != Plain) {
            look = {program, first.r, program == Spirit ? first : SettingOf(*material, 1), (view * box).Inverse()};
        }
    }
    ink = Ink(times, plus);
    if (look.program == Plain && ink.plus) look.program = Tinged;
}

void Batch::Part(const Affine& place, const Rectangle& area, const Rectangle& source, int page) {
    Add(view * place, area, source, page);
}

static void PaintPicture(const Sprite& sprite, Color colour, const Material* material, const Affine& place,
                         const Rectangle& area) {
    const Affine box{{area.size.x, 0}, {0, area.size.y}, area.min};
    if (sprite->isMissing) Batch::Paint({1, 0, 1, colour.a}, clear, nullptr, place * box);
    else Batch::Paint(colour, clear, material, place * box);
}

void Batch::Picture(const Sprite& sprite, const Affine& place, Color colour, const Material* material) {
    if (!sprite || colour.a <= 0) return;
    PaintPicture(sprite, colour, material, place, {-Times(sprite->size, sprite->pivot), sprite->size});
    for (const SpritePart& part : sprite->parts) Part(place, part);
}

void Batch::Picture(const Sprite& sprite, const Affine& place, const Rectangle& into, Color colour,
                    const Material* material, const Fill& fill) {
    if (!sprite || colour.a <= 0 || into.size.x <= 0 || into.size.y <= 0) return;
    PaintPicture(sprite, colour, material, place, into);
    const Affine toPixels = view * place;

    // What `fill` leaves of a piece.
    const float amount = std::clamp(fill.amount, 0.0f, 1.0f);
    Vec2 least = into.min, most = into.Max();
    if (fill.kind == Fill::Horizontal)
        (fill.fromEnd ? least.x : most.x) = into.min.x + into.size.x * (fill.fromEnd ? 1 - amount : amount);
    if (fill.kind == Fill::Vertical)
        (fill.fromEnd ? least.y : most.y) = into.min.y + into.size.y * (fill.fromEnd ? 1 - amount : amount);
    auto add = [&](const Rectangle& area, const Rectangle& source, int page) {
        if (fill.kind == Fill::Radial && amount < 1) {
            const float start = fill.fromEnd ? 1 - amount : 0, end = fill.fromEnd ? 1 : amount;
            AddSector(toPixels, area, source, page, into.Centre(), start, std::min(end, 0.5f));
            AddSector(toPixels, area, source, page, into.Centre(), std::max(start, 0.5f), end);
            return;
        }
        if (fill.kind == Fill::Whole || fill.kind == Fill::Radial) return Add(toPixels, area, source, page);
        AddCut(toPixels, area, source, page, least, most);
    };

    const Vec2 scale{into.size.x / sprite->size.x, into.size.y / sprite->size.y};
    const Vec2 origin = into.min + Times(sprite->pivot, into.size);
    for (const SpritePart& part : sprite->parts) {
        const Rectangle whole{origin + Times(part.at - part.size / 2, scale), Times(part.size, scale)};
        if (!sprite->HasBorders()) {
            add(whole, part.source, part.page);
            continue;
        }
        // Nine pieces. Where the rectangle is too small for its borders, they shrink, and stay round.
        const float fit = std::min({1.0f, whole.size.x / std::max(sprite->left + sprite->right, 0.001f),
                                    whole.size.y / std::max(sprite->bottom + sprite->top, 0.001f)});
        const float x[] = {whole.min.x, whole.min.x + sprite->left * fit, whole.Max().x - sprite->right * fit,
                           whole.Max().x};
        const float y[] = {whole.min.y, whole.min.y + sprite->bottom * fit, whole.Max().y - sprite->top * fit,
                           whole.Max().y};
        const Vec2 unit{part.source.size.x / part.size.x, part.source.size.y / part.size.y};
        const Vec2 from = part.source.min, end = part.source.Max();
        const float u[] = {from.x, from.x + sprite->left * unit.x, end.x - sprite->right * unit.x, end.x};
        const float v[] = {from.y, from.y + sprite->bottom * unit.y, end.y - sprite->top * unit.y, end.y};
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
                if (x[column + 1] > x[column] && y[row + 1] > y[row])
                    add({{x[column], y[row]}, {x[column + 1] - x[column], y[row + 1] - y[row]}},
                        {{u[column], v[row]}, {u[column + 1] - u[column], v[row + 1] - v[row]}}, part.page);
    }
}

void Batch::Repeat(const Sprite& sprite, const Affine& place, const Rectangle& over, Color colour,
                   const Material* material) {
    if (!sprite || colour.a <= 0) return;
    PaintPicture(sprite, colour, material, place, over);
    const Vec2 each = sprite->size;
    for (float y = 0; y < over.size.y; y += each.y)
        for (float x = 0; x < over.size.x; x += each.x)
            for (const SpritePart& part : sprite->parts) {
                const Vec2 at = over.min + Vec2{x, y} + Times(each, sprite->pivot) + part.at - part.size / 2;
                AddCut(view * place, {at, part.size}, part.source, part.page, over.min, over.Max());
            }
}

void Batch::Box(const Affine& place, const Rectangle& area, Color colour) {
    static const Sprite plain = "White";
    Paint(colour, clear, nullptr, {});
    Add(view * place, area, plain->parts[0].source, plain->parts[0].page);
}

void Batch::Quad(const Corner (&corners)[4], int page) {
    look = {};
    for (const Corner& corner : corners)
        if (corner.plus.a > 0) look.program = Tinged;
    Corners ready;
    Vertex* to = ready.data();
    for (const Corner& from : corners) {
        const Ink colours(from.times, from.plus);
        *to++ = {view * from.at, {Of65535(from.source.x), Of65535(from.source.y)}, colours.times, colours.plus};
    }
    Add(ready, page);
}

void Batch::Open() {
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    unsigned format = 0;
    glGenVertexArrays(1, &format);
    glBindVertexArray(format);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    auto attribute = [](unsigned index, int count, unsigned type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, GL_TRUE, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, at));
    attribute(1, 2, GL_UNSIGNED_SHORT, offsetof(Vertex, source));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, times));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, plus));
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    indexedQuads = 0;
    for (Shader& shader : shaders) shader = {};
    ShaderOf(Plain);
}

void Batch::Begin(int newWidth, int newHeight) {
    width = newWidth, height = newHeight, callCount = 0;
    cellsPerPixel = {cells / static_cast<float>(width), cells / static_cast<float>(height)};
    now.Clear();
    View({});
    Clip({{0, 0}, {static_cast<float>(width), static_cast<float>(height)}});
}

void Batch::Clear(Color colour) { now.calls.push_back({{Plain, 0, colour, {}}, 0, clip}); }

static void Append(const Quads& quads) {
    static std::vector<std::uint32_t> joined;  // calls of this picture, by those of the quads
    joined.clear();
    for (const DrawCall& call : quads.calls) {
        joined.push_back(Join(call.look, call.page, call.clip, call.isPlain, call));
        now.calls[joined.back()].count += call.count;
    }
    for (const Waiting& quad : quads.quads) now.quads.push_back({quad.corners, joined[quad.call]});
}

static void Collect(Quads& into, const std::function<void()>& draw) {
    into.Clear();
    std::swap(now, into);
    around = &into;
    draw();
    around = nullptr;
    std::swap(now, into);
}

// Who looks at something that his sum forgets would be seen as he was, now and then. The builds for debugging and for
// ./test --sanitize draw him each time, and tell.
#ifdef __OPTIMIZE__
constexpr bool checksSums = __has_feature(address_sanitizer);
#else
constexpr bool checksSums = true;
#endif

static void Check(Quads& kept, const std::function<void()>& draw) {
    static Quads fresh;  // keeps its memory
    Collect(fresh, draw);
    const auto isSame = [&](const Waiting& one, const Waiting& other) {
        const DrawCall &call = fresh.calls[one.call], &before = kept.calls[other.call];
        return !std::memcmp(&one.corners, &other.corners, sizeof one.corners) && call.look == before.look && call.page == before.page && call.clip == before.clip;
    };
    const auto [changed, before] = std::ranges::mismatch(fresh.quads, kept.quads, isSame);
    if (changed == fresh.quads.end() && before == kept.quads.end()) return;
    const Vec2 at = (changed == fresh.quads.end() ? *before : *changed).corners[0].at;
    LogException("Batch::Once", std::make_exception_ptr(Error("what is drawn at " + std::to_string(int(at.x)) + " " + std::to_string(int(at.y)) +
        " has changed, and its sum has not: see Graphic::Sum")));
    std::swap(kept, fresh);
}

void Batch::Once(KeptQuads& kept, Checksum sum, const std::function<void()>& draw) {
    sum << view << clip << width << height << opacity;
    if (!kept.quads) kept.quads = std::make_shared<Quads>(), kept.sum = {};
    if (kept.sum != sum) {
        kept.sum = sum;
        Collect(*kept.quads, draw);
    } else if (checksSums) {
        Check(*kept.quads, draw);
    }
    Append(*kept.quads);
}

void Batch::Flush() {
    if (Quads* outer = std::exchange(around, nullptr)) {  // in the midst of what is kept: this picture gets it in two parts
        std::swap(now, *outer);
        Append(*outer);
        outer->Clear();
        Flush();
        around = outer;
        return;
    }
    auto& [quads, calls] = now;
    for (const DrawCall& call : calls)
        if (call.count) Pages::Expect(call.page);   // side by side
    for (const DrawCall& call : calls)
        if (call.count) Pages::Texture(call.page);  // all there before the device is busy
    if (quads.size() > indexedQuads) {
        std::vector<std::uint32_t> indices;
        indexedQuads = std::max<std::size_t>(quads.size() * 2, 4096);
        indices.reserve(indexedQuads * 6);
        for (std::uint32_t first = 0; first < indexedQuads * 4; first += 4)
            for (std::uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) indices.push_back(first + corner);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]),
                     indices.data(), GL_STATIC_DRAW);
    }
    static std::vector<std::size_t> places;  // of each call's next quad
    places.clear();
    std::size_t first = 0;
    for (const DrawCall& call : calls) places.push_back(std::exchange(first, first + call.count));
    sorted.resize(quads.size());
    for (const Waiting& quad : quads) sorted[places[quad.call]++] = quad.corners;
    glViewport(0, 0, width, height);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(sorted.size() * sizeof sorted[0]), sorted.data(),
                 GL_STREAM_DRAW);

    const Look* used = nullptr;
    const Rectangle* clipped = nullptr;
    int page = -1;
    first = 0;
    for (const DrawCall& call : calls) {
        if (!clipped || *clipped != call.clip) {
            clipped = &call.clip;
            const Vec2 from = call.clip.min, to = call.clip.Max();
            const int x = static_cast<int>(std::lround(from.x)), y = static_cast<int>(std::lround(from.y));
            glScissor(x, y, std::max(0, static_cast<int>(std::lround(to.x)) - x),
                      std::max(0, static_cast<int>(std::lround(to.y)) - y));
        }
        if (!call.count) {
            const Color& colour = call.look.colour;
            glClearColor(colour.r, colour.g, colour.b, colour.a);
            glClear(GL_COLOR_BUFFER_BIT);
            continue;
        }
        if (!used || !(*used == call.look)) Use(*(used = &call.look));
        if (call.page != page) glBindTexture(GL_TEXTURE_2D, Pages::Texture(page = call.page));
        for (std::size_t done = 0; done < call.count; done += mostAtOnce) {
            if (done) glFlush();
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(std::min(mostAtOnce, call.count - done) * 6),
                           GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>((first + done) * 6 * sizeof(std::uint32_t)));
        }
        first += call.count;
        ++callCount;
    }
    std::swap(now, last);
    lastChanges = Pages::changes;
    now.Clear();
}

bool Batch::IsAsBefore() {
    auto isSame = [](const DrawCall& a, const DrawCall& b) {
        return a.page == b.page && a.count == b.count && a.clip == b.clip && a.look == b.look && a.look.colour == b.look.colour &&
               a.look.program != Spirit;  // which moves by itself
    };
    return lastChanges == Pages::changes && now.quads.size() == last.quads.size() && std::ranges::equal(now.calls, last.calls, isSame) &&
           std::memcmp(now.quads.data(), last.quads.data(), now.quads.size() * sizeof now.quads[0]) == 0;
}

int Batch::Calls() { return callCount; }

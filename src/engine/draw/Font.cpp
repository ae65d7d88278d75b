#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <charconv>

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Error.h"
#include "engine/Log.h"
#include "engine/Utf.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Pages.h"

struct Face {
    std::string file, languages;
    int index = 0;
    std::uint32_t number = 0;
    FT_Face font = nullptr;
    bool isOpened = false;
};

namespace {

// A letter is this much smaller than its line, and stands this high in it.
constexpr float letterSize = 0.8f, baseline = 0.24f;
const Color ink = Color::Hex(0x14101f);

struct Letter {
    Face* face = nullptr;
    unsigned index = 0;
    float width = 0;  // of a letter of size 1
};

struct Family {
    std::string name, language;  // none: the running one
    float heavy = 0;
    std::vector<Face*> faces;
    std::unordered_map<char32_t, Letter> letters;  // in the running language
};

struct Known {
    std::vector<std::unique_ptr<Face>> faces;
    std::vector<Family> families;
    std::vector<Sprite> sprites;
};

std::string language = "en";
int languageChanges = 0;

const AtStart reset(AtStart::ResetStatics, [] { Fonts::Language("en"); });

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

Known ReadFonts() {
    Known known;
    Loading loading{.file = "content/fonts.xml", .objects = {}, .problems = {}};
    for (const Value& element : ReadXml(loading, ReadContent("fonts.xml")).parts) {
        if (element.name == "sprites")
            for (const Value& word : Words(element)) known.sprites.push_back(word.text);
        if (element.name != "font") continue;
        Family family;
        for (const Value& part : element.parts) {
            if (part.name == "name") family.name = part.text;
            else if (part.name == "language") family.language = part.text;
            else if (part.name == "heavy") Read(loading, part, family.heavy);
            else if (part.name == "like") {
                auto like = std::ranges::find(known.families, part.text, &Family::name);
                if (like == known.families.end()) loading.Problem(part, "no font " + part.text + " before this one");
                else family.faces = like->faces;
            } else if (part.name == "face") {
                auto face = std::make_unique<Face>();
                face->number = static_cast<std::uint32_t>(known.faces.size());
                for (const Value& value : part.parts) {
                    if (value.name == "file") face->file = value.text;
                    else if (value.name == "languages") face->languages = " " + value.text + " ";
                    else if (value.name == "index") Read(loading, value, face->index);
                }
                family.faces.push_back(face.get());
                known.faces.push_back(std::move(face));
            }
        }
        known.families.push_back(std::move(family));
    }
    if (known.families.empty()) loading.Problem({}, "no font");
    if (!loading.problems.empty()) throw FormatError(loading.problems.front());
    return known;
}

Known& All() {
    static Known known = ReadFonts();
    return known;
}

FT_Face Opened(Face& face) {
    if (!face.isOpened &&
        FT_New_Face(Library(), ContentPath("fonts/" + face.file).c_str(), face.index, &face.font) != 0)
        Log::Error("cannot read the font " + face.file);
    face.isOpened = true;
    return face.font;
}

Family& FamilyOf(std::string_view name) {
    auto& families = All().families;
    auto found = std::ranges::find(families, name, &Family::name);
    return found == families.end() ? families.front() : *found;
}

const Letter& LetterOf(Family& family, char32_t character) {
    auto [place, isNew] = family.letters.try_emplace(character);
    if (!isNew) return place->second;
    const std::string wanted = " " + (family.language.empty() ? language : family.language) + " ";
    for (bool isMadeForIt : {true, false})
        for (Face* face : family.faces) {
            if ((face->languages.find(wanted) != std::string::npos) != isMadeForIt || !Opened(*face)) continue;
            const unsigned index = FT_Get_Char_Index(face->font, character);
            if (!index) continue;
            FT_Load_Glyph(face->font, index, FT_LOAD_NO_SCALE);
            const float width = static_cast<float>(face->font->glyph->metrics.horiAdvance) /
                                static_cast<float>(face->font->units_per_EM);
            return place->second = {face, index, width + family.heavy};
        }
    if (character == U'?') return place->second;
    const Letter unknown = LetterOf(family, U'?');
    return family.letters[character] = unknown;
}

// Letters drawn for the screen, in rows on pages of their own. When all is full, all is forgotten.
struct Drawn {
    int page = 0;
    Rectangle source;  // from the lower left, as pictures have it
    Vec2 at, size;     // of its lower left corner from the point it stands on, pixels
};
std::unordered_map<std::uint64_t, Drawn> drawn;
constexpr int pageSize = 1024, mostPages = 4;
std::vector<int> pages;
std::size_t page = 0;
int rowTop = 0, rowHeight = 0, rowRight = 0;

void StartPage(std::size_t number) {
    page = number;
    if (page == pages.size()) pages.push_back(Pages::Add(pageSize, pageSize, Pages::Kind::Shapes));
    std::vector<unsigned char> pixels(pageSize * pageSize);  // nothing stays of earlier letters
    for (std::size_t i = 0; i < 8; ++i) std::fill_n(&pixels[i * pageSize], 8, 255);
    Pages::Write(pages[page], 0, 0, pageSize, pageSize, pixels.data());
    rowTop = 0, rowHeight = 9, rowRight = 9;
}

Drawn Store(const std::vector<unsigned char>& pixels, int width, int height) {
    if (pages.empty()) StartPage(0);
    if (rowRight + width + 1 > pageSize) rowTop += rowHeight, rowHeight = rowRight = 0;
    if (rowTop + height + 1 > pageSize) {
        if (page + 1 == mostPages) {
            Batch::Flush();  // what stands on the old pages
            Fonts::Forget();
        }
        StartPage((page + 1) % mostPages);
        if (rowRight + width + 1 > pageSize) rowTop += rowHeight, rowHeight = rowRight = 0;
    }
    Pages::Write(pages[page], rowRight, rowTop, width, height, pixels.data());
    auto part = [](int pixel) { return static_cast<float>(pixel) / pageSize; };
    const Drawn place{pages[page], {{part(rowRight), part(rowTop + height)}, {part(width), -part(height)}}, {}, {}};
    rowRight += width + 1;
    rowHeight = std::max(rowHeight, height + 1);
    return place;
}

// The letter's shape, or, with an edge, what surrounds it: hollow, so that a faded text does not show its edge through.
const Drawn& DrawLetter(Face& face, unsigned index, int pixels, int edge, float heavy) {
    const std::uint64_t key = std::uint64_t{index} << 40 | std::uint64_t{face.number} << 32 |
                              static_cast<std::uint64_t>(pixels) << 20 | static_cast<std::uint64_t>(edge) << 8 |
                              static_cast<std::uint64_t>(heavy * 1000);
    if (auto found = drawn.find(key); found != drawn.end()) return found->second;

    FT_Set_Pixel_Sizes(face.font, 0, static_cast<unsigned>(pixels));
    FT_Load_Glyph(face.font, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
    if (heavy > 0)
        FT_Outline_Embolden(&face.font->glyph->outline, static_cast<FT_Pos>(heavy * static_cast<float>(pixels) * 64));
    FT_Glyph shape = nullptr, edged = nullptr;
    FT_Get_Glyph(face.font->glyph, &shape);
    if (edge) {
        static FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(Library(), &made);
            return made;
        }();
        FT_Stroker_Set(stroker, edge * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        edged = shape;
        FT_Glyph_StrokeBorder(&edged, stroker, false, false);
        FT_Glyph_To_Bitmap(&edged, FT_RENDER_MODE_NORMAL, nullptr, true);
    }
    FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true);
    const auto inner = reinterpret_cast<FT_BitmapGlyph>(shape),
               outer = reinterpret_cast<FT_BitmapGlyph>(edge ? edged : shape);
    // One clear pixel around it, for the device's smoothing.
    const int width = static_cast<int>(outer->bitmap.width) + 2, height = static_cast<int>(outer->bitmap.rows) + 2;
    std::vector<unsigned char> bytes(static_cast<std::size_t>(width * height));
    auto at = [](const FT_BitmapGlyph from, int x, int y) -> int {
        const bool isIn =
            x >= 0 && y >= 0 && x < static_cast<int>(from->bitmap.width) && y < static_cast<int>(from->bitmap.rows);
        return isIn ? from->bitmap.buffer[y * from->bitmap.pitch + x] : 0;
    };
    const int dx = outer->left - inner->left, dy = inner->top - outer->top;
    for (int y = 0; y < height - 2; ++y)
        for (int x = 0; x < width - 2; ++x) {
            const int ix = x + dx, iy = y + dy;
            const bool isInside = edge && std::min({at(inner, ix, iy), at(inner, ix - 1, iy), at(inner, ix + 1, iy),
                                                    at(inner, ix, iy - 1), at(inner, ix, iy + 1)}) > 250;
            bytes[static_cast<std::size_t>((y + 1) * width + x + 1)] =
                static_cast<unsigned char>(isInside ? 0 : at(outer, x, y));
        }
    Drawn place = Store(bytes, width, height);
    place.at = {static_cast<float>(outer->left - 1), static_cast<float>(outer->top + 1 - height)};
    place.size = {static_cast<float>(width), static_cast<float>(height)};
    FT_Done_Glyph(shape);
    if (edged) FT_Done_Glyph(edged);
    return drawn[key] = place;
}

// Sizes are rounded, so that a growing text does not draw its letters anew in each frame.
int Rounded(float pixels) {
    const float step = pixels < 32 ? 1 : pixels < 64 ? 2 : 4;
    return std::clamp(static_cast<int>(std::round(pixels / step) * step), 6, 200);
}

// What a text is made of before it is cut into lines.
struct Piece {
    Glyph glyph;
    char32_t character = 0;
    float line = 0;  // its height
};

// The state that tags change.
struct Setting {
    float size;
    Color colour = white;
    bool isTinted = true, isBold = false;
};

std::optional<Color> ColourOf(std::string_view name) {
    constexpr std::pair<std::string_view, unsigned> named[] = {
        {"white", 0xffffff},  {"black", 0x000000},  {"red", 0xff6b6b},    {"green", 0x7fe07a}, {"blue", 0x7fb4ff},
        {"yellow", 0xffe066}, {"orange", 0xffa24a}, {"purple", 0xc58bff}, {"grey", 0xa9a3bd}};
    if (name.starts_with('#') && (name.size() == 7 || name.size() == 9)) {
        unsigned number = 0;
        if (std::from_chars(name.data() + 1, name.data() + 7, number, 16).ptr == name.data() + 7)
            return Color::Hex(number);
    }
    for (auto [known, number] : named)
        if (name == known) return Color::Hex(number);
    return {};
}

// One tag, without its brackets. False: it is none, and stands as it is written.
class Tags {
public:
    explicit Tags(const TextStyle& style) : now{.size = style.size, .isBold = style.bold}, base(now) {}

    bool Read(std::string_view tag, Sprite& sprite) {
        if (auto colour = ColourOf(tag))
            return Change("color", [&](Setting& to) { to.colour = *colour, to.isTinted = false; });
        if (tag == "b") return Change("b", [](Setting& to) { to.isBold = true; });
        if (tag.starts_with('/')) return End(tag.substr(1));
        const auto equals = tag.find('=');
        if (equals == tag.npos) return false;
        const std::string_view name = tag.substr(0, equals);
        std::string_view value = tag.substr(equals + 1);
        if (value.starts_with('"') && value.ends_with('"') && value.size() > 1)
            value = value.substr(1, value.size() - 2);
        if (name == "color") {
            auto colour = ColourOf(value);
            return colour && Change(name, [&](Setting& to) { to.colour = *colour, to.isTinted = false; });
        }
        float number = 0;
        const auto end = std::from_chars(value.data(), value.data() + value.size(), number).ptr;
        if (end == value.data()) return false;
        if (name == "size")
            return Change(name,
                          [&](Setting& to) { to.size = value.ends_with('%') ? base.size * number / 100 : number; });
        if (name != "sprite" || number < 0 || number >= static_cast<float>(All().sprites.size())) return false;
        sprite = All().sprites[static_cast<std::size_t>(number)];
        return true;
    }
    Setting now;

private:
    bool Change(std::string_view name, auto change) {
        before.emplace_back(name, now);
        change(now);
        return true;
    }
    // The last tag of this name ends; what others set stays.
    bool End(std::string_view name) {
        auto found = std::ranges::find(before.rbegin(), before.rend(), name,
                                       [](auto& each) -> std::string_view { return each.first; });
        if (found == before.rend()) return name == "color" || name == "size" || name == "b";
        const Setting& old = found->second;
        if (name == "color") now.colour = old.colour, now.isTinted = old.isTinted;
        if (name == "size") now.size = old.size;
        if (name == "b") now.isBold = old.isBold;
        before.erase(std::next(found).base());
        return true;
    }
    Setting base;
    std::vector<std::pair<std::string, Setting>> before;
};

constexpr char32_t softHyphen = U'\u00ad';  // where a long word may be cut: seen only there

// Scripts without spaces break between any two letters, but not before or after some signs, nor between a number and its
// unit. Words break at a hyphen or stroke that joins them.
bool IsIdeograph(char32_t c) {
    return (c >= 0x2e80 && c < 0xa4d0) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xffa0) || c >= 0x20000;
}
bool IsDigit(char32_t c) { return c >= U'0' && c <= U'9'; }
bool IsLetter(char32_t c) { return ((c | 0x20) >= U'a' && (c | 0x20) <= U'z') || (c >= 0xc0 && !IsIdeograph(c)); }
bool CanBreak(char32_t earlier, char32_t before, char32_t after) {
    constexpr std::u32string_view notLast = U"（「『【《〈〔‘“(";
    constexpr std::u32string_view notFirst = U"、。，．・：；？！ー々ゝゞ）」』】》〉〕…‥’”%,.!?:;)"
                                             U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ";
    if (before == U' ') return after != U' ';
    if (before == softHyphen) return true;
    if ((before == U'-' || before == U'/') && IsLetter(after)) return !IsDigit(earlier);  // "2-fach" is one word
    if (!IsIdeograph(before) && !IsIdeograph(after)) return false;
    if (IsDigit(before)) return false;
    return after != U' ' && notFirst.find(after) == notFirst.npos && notLast.find(before) == notLast.npos;
}

// Nothing shows where a Japanese word ends, but hardly one goes on after its kana: "攻撃すると、|敵が|凍る". A line reads
// best if it ends there. In Chinese only the signs tell.
bool BeginsPhrase(char32_t before, char32_t after) {
    auto isHiragana = [](char32_t c) { return c >= U'ぁ' && c <= U'ん'; };
    if (before == U' ') return IsIdeograph(after);
    if (isHiragana(before)) return !isHiragana(after) && before != U'お' && before != U'ご';
    return std::u32string_view(U"、。，：；！？").find(before) != std::u32string_view::npos;
}

// What a text is made of, one behind the other; answers how many letters that are.
int ReadPieces(std::string_view text, const TextStyle& style, std::vector<Piece>& pieces) {
    pieces.clear();
    int characters = 0;
    Family& family = FamilyOf(style.font);
    Tags tags(style);
    const std::u32string letters = ToCharacters(text);
    for (std::size_t i = 0; i < letters.size(); ++i) {
        Sprite sprite;
        if (letters[i] == U'\r') continue;
        if (letters[i] == U'<' && style.rich)
            if (auto end = letters.find(U'>', i);
                end != letters.npos && end - i < 40 &&
                tags.Read(ToText(std::u32string_view(letters).substr(i + 1, end - i - 1)), sprite)) {
                i = end;
                if (!sprite) continue;
            }
        const Setting& now = tags.now;
        Piece piece;
        piece.character = sprite ? U'\ufffc' : letters[i], piece.line = now.size;
        piece.glyph.size = now.size * letterSize;
        piece.glyph.colour = now.colour, piece.glyph.isTinted = now.isTinted;
        piece.glyph.character = characters;
        if (piece.character != U'\n' && piece.character != softHyphen) ++characters;
        if (sprite) {
            piece.glyph.sprite = sprite;
            piece.glyph.width = now.size * sprite.Size().x / std::max(sprite.Size().y, 0.001f) + style.spacing;
        } else if (letters[i] != U'\n') {
            const Letter& letter = LetterOf(family, letters[i] == softHyphen ? U'-' : letters[i]);
            piece.glyph.face = letter.face, piece.glyph.index = letter.index;
            piece.glyph.heavy = family.heavy + (now.isBold ? 0.03f : 0);
            piece.glyph.width = (letter.width + (now.isBold ? 0.03f : 0)) * piece.glyph.size + style.spacing;
        }
        pieces.push_back(piece);
    }
    return characters;
}

// Japanese and Chinese don't show where a word ends.
bool HidesWords() { return Fonts::Language() == "ja" || Fonts::Language().starts_with("zh"); }

bool CanBreakAt(const std::vector<Piece>& pieces, std::size_t start, std::size_t i) {
    return i > start && CanBreak(i > start + 1 ? pieces[i - 2].character : U' ', pieces[i - 1].character, pieces[i].character);
}

// Of the line that begins there: its line break, or where it is cut so that it is no wider than that. 0: it is never cut
std::size_t EndOfLine(const std::vector<Piece>& pieces, std::size_t start, float widest) {
    const bool hidesWords = HidesWords();
    std::size_t end = start, breakAt = start, phraseAt = start;
    float width = 0;
    for (; end < pieces.size() && pieces[end].character != U'\n'; ++end) {
        const Piece& piece = pieces[end];
        auto isTooWide = [&](float more) { return widest > 0 && width + more > widest + 0.01f; };
        if (CanBreakAt(pieces, start, end) && !(pieces[end - 1].character == softHyphen && isTooWide(pieces[end - 1].glyph.width))) {
            breakAt = end;
            if (hidesWords && BeginsPhrase(pieces[end - 1].character, piece.character)) phraseAt = end;
        }
        if (piece.character == softHyphen) continue;
        if (end > start && piece.character != U' ' && isTooWide(piece.glyph.width)) {
            auto linesFrom = [&](std::size_t i) {
                float rest = 0;
                for (; i < pieces.size() && pieces[i].character != U'\n'; ++i) rest += pieces[i].glyph.width;
                return std::ceil(rest / (widest - piece.glyph.width));
            };
            if (breakAt == start) return end;
            return phraseAt > start && linesFrom(phraseAt) <= linesFrom(breakAt) ? phraseAt : breakAt;
        }
        width += piece.glyph.width;
    }
    return end;
}

// Where a line ends that was to be cut there. A short word looks lost alone on the last one: those before it go down with it while
// there is room.
std::size_t EndWithCompany(const std::vector<Piece>& pieces, std::size_t start, std::size_t end, float widest) {
    auto widthOf = [&](std::size_t i) { return pieces[i].character == softHyphen ? 0 : pieces[i].glyph.width; };
    auto beginsWord = [&, hidesWords = HidesWords()](std::size_t i) {
        const char32_t before = pieces[i - 1].character;
        return CanBreakAt(pieces, start, i) && before != softHyphen && (!hidesWords || BeginsPhrase(before, pieces[i].character));
    };
    const float least = 0.2f * widest;
    float last = 0;
    for (std::size_t i = end; i < pieces.size() && pieces[i].character != U'\n'; ++i)
        if ((last += widthOf(i)) >= least) return end;
    for (std::size_t i = end - 1; i > start && (last += widthOf(i)) <= widest; --i) {
        if (!beginsWord(i)) continue;
        end = i;
        if (last >= least) break;
    }
    return end;
}

}  // namespace

bool TextLayout::Set(std::string_view newText, const TextStyle& newStyle) {
    TextStyle bare = newStyle;
    bare.font = {};
    if (language == languageChanges && newText == text && bare == style && newStyle.font == font) return false;
    static unsigned versions = 0;
    text = newText, font = newStyle.font, style = bare, language = languageChanges, version = ++versions;
    glyphs.clear();
    lines = 0;
    size = {};

    static std::vector<Piece> pieces;
    characters = ReadPieces(text, newStyle, pieces);
    const int column = static_cast<int>(style.align) % 3;  // left, centre, right
    float top = 0;
    for (std::size_t start = 0, next = 0;
         start < pieces.size() || (start == pieces.size() && !pieces.empty() && pieces.back().character == U'\n');
         start = next) {
        std::size_t end = EndOfLine(pieces, start, style.width);
        if (!style.isTyped && end < pieces.size() && pieces[end].character != U'\n') end = EndWithCompany(pieces, start, end, style.width);
        next = end < pieces.size() && pieces[end].character == U'\n' ? end + 1 : end;
        const bool isCut = next == end && end < pieces.size();  // no line break of its own
        auto isHidden = [&](std::size_t i) { return pieces[i].character == softHyphen && !(isCut && i + 1 == end); };
        float width = 0, shown = 0, height = start < pieces.size() ? 0 : pieces.back().line;
        for (std::size_t i = start; i < end; ++i) {
            if (isHidden(i)) continue;
            width += pieces[i].glyph.width;
            if (pieces[i].character != U' ') shown = width - style.spacing;  // spaces at the end do not count
            height = std::max(height, pieces[i].line);
        }
        if (end == start && start < pieces.size()) height = pieces[start].line;
        float x = column == 0 ? 0 : column == 1 ? -shown / 2 : -shown;
        for (std::size_t i = start; i < end; ++i) {
            if (isHidden(i)) continue;
            Glyph& glyph = pieces[i].glyph;
            glyph.at = {x, top - height * (1 - baseline)};
            x += glyph.width;
            if (pieces[i].character != U' ') glyphs.push_back(glyph);
        }
        ++lines;
        size = {std::max(size.x, shown), height - top};
        top -= height * style.lineSpacing;
        if (start >= pieces.size()) break;
    }
    return true;
}

void TextLayout::Draw(const Affine& place, const Rectangle& into, Color colour, float outline, int visible) const {
    if (glyphs.empty() || colour.a <= 0) return;
    const int column = static_cast<int>(style.align) % 3,
              row = static_cast<int>(style.align) / 3;  // rows: middle, top, bottom
    const Vec2 anchor{into.min.x + into.size.x * static_cast<float>(column) / 2,
                      row == 0 ? into.Centre().y + size.y / 2 : row == 1 ? into.Max().y : into.min.y + size.y};

    // Letters are as fine as the screen shows them. While something grows or shrinks, they are stretched.
    const Affine& view = Batch::View();
    const float grown = place.y.Length();
    const float scale = view.y.Length() * (grown > 0 ? std::exp2(std::round(std::log2(grown))) : 1);
    auto draw = [&](bool isEdge) {
        for (const Glyph& glyph : glyphs) {
            if (visible >= 0 && glyph.character >= visible) break;
            const Vec2 at = anchor + glyph.at;
            if (glyph.sprite) {
                const float height = glyph.size / letterSize;
                if (!isEdge)
                    Batch::Picture(glyph.sprite, place,
                                   {at - Vec2{0, height * baseline},
                                    {height * glyph.sprite.Size().x / glyph.sprite.Size().y, height}},
                                   white.WithAlpha(colour.a));
                continue;
            }
            if (!glyph.face) continue;
            const int pixels = Rounded(glyph.size * scale);
            const float unit = glyph.size / static_cast<float>(pixels);
            const int edge =
                isEdge ? std::max(1, static_cast<int>(std::lround(outline / unit * 4))) : 0;  // quarters of a pixel
            const Drawn& letter = DrawLetter(*glyph.face, glyph.index, pixels, std::min(edge, 120), glyph.heavy);
            const Color shown = isEdge           ? ink.WithAlpha(colour.a)
                                : glyph.isTinted ? colour
                                                 : glyph.colour.WithAlpha(colour.a);
            Batch::Paint(shown, clear, nullptr, {});
            Batch::Part(place, {at + letter.at * unit, letter.size * unit}, letter.source, letter.page);
        }
    };
    if (outline > 0) draw(true);
    draw(false);
}

void Fonts::Language(std::string_view code) {
    if (language == code) return;
    language = code;
    ++languageChanges;
    for (Family& family : All().families) family.letters.clear();
}
const std::string& Fonts::Language() { return language; }

bool Fonts::Exists(std::string_view name) {
    const std::vector<std::string> names = Names();
    return std::ranges::find(names, name) != names.end();
}

std::vector<std::string> Fonts::Names() {
    std::vector<std::string> names;
    for (const Family& family : All().families) names.push_back(family.name);
    return names;
}

void Fonts::Forget() {
    ++losses;
    drawn.clear();
    if (!pages.empty()) page = mostPages - 1, rowTop = pageSize;  // the next letter begins the first page anew
}

#include "data/Fill.h"

#include <fmt/format.h>

#include "data/InterfaceTypes.h"
#include "engine/Utf.h"

static bool WritesComma(LanguageCode language) {
    switch (language) {
    case LanguageCode::USA:
    case LanguageCode::Japan:
    case LanguageCode::Korea:
    case LanguageCode::Taiwan:
    case LanguageCode::China: return false;
    default: return true;
    }
}

std::string NumberText(LanguageCode language, double number) {
    const double rounded = std::round(number * 100) / 100;
    std::string text = fmt::format("{}", rounded == 0 ? 0 : rounded);  // no "-0"
    if (WritesComma(language)) std::ranges::replace(text, '.', ',');
    return text;
}

std::string_view CommaOf(LanguageCode language) {
    switch (language) {
    case LanguageCode::Japan: return "、";
    case LanguageCode::Taiwan:
    case LanguageCode::China: return "，";
    default: return ", ";
    }
}

// ---- Forms that a number asks for ----

static int FormFor(LanguageCode language, std::string value) {
    constexpr int last = 9;
    std::ranges::replace(value, ',', '.');
    double number = 0;
    const auto [end, problem] = std::from_chars(value.data(), value.data() + value.size(), number);
    if (problem != std::errc() || end != value.data() + value.size()) return last;
    number = std::abs(number);
    switch (language) {
    case LanguageCode::France:
    case LanguageCode::Portugal: return number < 2 ? 0 : last;
    case LanguageCode::Russia: {
        if (number != std::floor(number)) return 1;
        const int tail = static_cast<int>(std::fmod(number, 100)), digit = tail / 10 == 1 ? 0 : tail % 10;
        return digit == 1 ? 0 : digit >= 2 && digit <= 4 ? 1 : last;
    }
    default: return number == 1 ? 0 : last;
    }
}

// The one of "step|steps" with that number, or the last one
static std::string_view Form(std::string_view forms, int number) {
    for (std::size_t bar; number > 0 && (bar = forms.find('|')) != forms.npos; --number) forms.remove_prefix(bar + 1);
    return forms.substr(0, forms.find('|'));
}

// ---- Korean particles ----

struct Particle { std::string_view written, afterConsonant, afterVowel; };
constexpr Particle particles[] = {{"을(를)", "을", "를"}, {"은(는)", "은", "는"}, {"이(가)", "이", "가"}, {"과(와)", "과", "와"},
                                  {"(으)로", "으로", "로"}, {"아(야)", "아", "야"}, {"(이)", "이", ""}};

// The consonant that the text ends with when it is spoken, as the alphabet counts them; 0: none
static int LastConsonant(std::string_view text) {
    constexpr int other = 1, r = 8;
    constexpr int digits[] = {other, r, 0, other, 0, 0, other, r, r, 0};  // 영 일 이 삼 사 오 육 칠 팔 구; 십 and 백 end like 영
    const std::u32string letters = ToCharacters(text);
    const std::size_t last = letters.find_last_not_of(U")\"'”’」』");
    if (last == letters.npos) return 0;
    const char32_t letter = letters[last];
    if (letter >= U'가' && letter <= U'힣') return static_cast<int>(letter - U'가') % 28;
    if (letter >= U'0' && letter <= U'9') return digits[letter - U'0'];
    switch (letter | 0x20) {
    case U'l':
    case U'r': return r;
    case U'm':
    case U'n': return other;
    default: return 0;
    }
}

// The particle at the beginning of `rest`, which is taken from there
static std::string_view TakeParticle(std::string_view before, std::string_view& rest) {
    for (const Particle& particle : particles) {
        if (!rest.starts_with(particle.written)) continue;
        rest.remove_prefix(particle.written.size());
        const int consonant = LastConsonant(before);
        const bool isLikeVowel = consonant == 0 || (consonant == 8 && particle.afterVowel == "로");
        return isLikeVowel ? particle.afterVowel : particle.afterConsonant;
    }
    return "";
}

std::string Fill(LanguageCode language, std::string_view text, const ValueOf& valueOf) {
    std::string filled;
    for (std::size_t start, end; (start = text.find('{')) != text.npos && (end = text.find('}', start)) != text.npos;) {
        filled += text.substr(0, start);
        const std::string_view whole = text.substr(start, end + 1 - start), hole = whole.substr(1, whole.size() - 2);
        const std::size_t colon = hole.find(':');
        const std::optional<std::string> value = valueOf(hole.substr(0, colon));
        text.remove_prefix(end + 1);
        if (!value) filled += whole;
        else if (colon != hole.npos) filled += Form(hole.substr(colon + 1), FormFor(language, *value));
        else filled += *value;
        if (value) filled += TakeParticle(filled, text);
    }
    return filled.append(text);
}

double ReadingTime(std::string_view text) {
    constexpr double toSee = 0.4, letter = 1.0 / 15, sign = 1.0 / 6;
    constexpr char32_t signs = 0x3000;         // from here on: Japanese, Chinese and Korean ones
    double seconds = toSee;
    bool isTag = false;
    for (const char32_t one : ToCharacters(text)) {
        isTag |= one == U'<';
        if (!isTag) seconds += one < signs ? letter : sign;
        isTag &= one != U'>';
    }
    return seconds;
}

#include "save/StoredForms.h"

#include <fmt/format.h>

#include "data/AlterTypes.h"
#include "data/OfferTypes.h"
#include "engine/Device.h"
#include "engine/Error.h"
#include "flow/GameManager.h"

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::vector<std::string_view> Split(std::string_view text, char between) {
    std::vector<std::string_view> items;
    for (std::size_t end; (end = text.find(between)) != text.npos; text.remove_prefix(end + 1)) items.push_back(text.substr(0, end));
    items.push_back(text);
    return items;
}

// ---- Numbers ----

// All of the text, which may begin with a plus.
template <class T>
static std::optional<T> Number(std::string_view text) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc{} && stop == end ? std::optional(number) : std::nullopt;
}

std::optional<int> ReadExactWhole(std::string_view text) { return Number<int>(text); }
std::optional<int> ReadWhole(std::string_view text) { return Number<int>(Trimmed(text)); }
std::optional<int> ReadCount(std::string_view text) {
    return text.find_first_not_of("0123456789") == text.npos ? Number<int>(text) : std::nullopt;
}

std::string SingleText(float value) { return fmt::format("{}", value); }
std::optional<float> ReadSingle(std::string_view text) {
    std::string plain(Trimmed(text));
    if (plain.find('.') == plain.npos) std::ranges::replace(plain, ',', '.');
    const auto number = Number<float>(plain);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

constexpr std::int64_t hour = 3600, longest = std::numeric_limits<int>::max() * hour + hour - 1;  // s

static std::optional<std::int64_t> WholeSeconds(std::string_view text, bool mayHaveFraction) {
    text = Trimmed(text);
    if (text.empty()) return 0;
    const auto number = Number<double>(text);
    if (!number || !(*number >= 0 && std::floor(*number) <= static_cast<double>(longest))) return std::nullopt;
    if (!mayHaveFraction && std::floor(*number) != *number) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

std::optional<PlayedTime> ReadPlayedTime(std::string_view secondsText, std::string_view hoursText) {
    const auto seconds = WholeSeconds(secondsText, true), hours = WholeSeconds(hoursText, false);
    if (!seconds || !hours || *hours > longest / hour || *seconds > longest - *hours * hour) return std::nullopt;
    const std::int64_t total = *seconds + *hours * hour;
    return PlayedTime{static_cast<int>(total / hour), static_cast<int>(total % hour)};
}

std::optional<int> ReadAlterWord(std::string_view text, int word) {
    if (const auto number = ReadWhole(text)) return number;
    int bits = 0;
    for (std::string_view name : Split(text, ',')) {
        const auto kind = Parse<AlterType>(Trimmed(name));
        if (!kind || *kind >= AlterType::Total || AlterWord(*kind) != word) return std::nullopt;
        bits |= AlterBit(*kind);
    }
    return bits;
}

// ---- Times ----

// Both ends of time mean "never" and "always", and no zone shall move them.
static std::optional<DateTime> End(std::string_view text) {
    if (text.starts_with("0001-01-01T")) return DateTime();
    if (text.starts_with("9999-12-31T")) return DateTime::Latest();
    return std::nullopt;
}

std::string MomentText(DateTime time) {
    return time == DateTime() || time == DateTime::Latest() ? time.As(DateTime::Kind::Utc).TextWithOffset() : time.TextWithOffset();
}

enum class DateOrder { MonthFirst, DayFirst };

static DateOrder OrderHere() { return Device::facts.region == "US" ? DateOrder::MonthFirst : DateOrder::DayFirst; }

// A date with or without a time, as a device showed it: "2025-03-01 오후 3:20:00", "3/1/2025 3:20:00 PM", "01.03.2025 15:20".
static std::optional<DateTime> ReadShown(std::string_view text, DateOrder order) {
    std::array<int, 6> numbers{};
    std::size_t count = 0;
    for (std::size_t at = 0; count < numbers.size() && (at = text.find_first_of("0123456789", at)) != text.npos; ++count) {
        const std::size_t end = std::min(text.find_first_not_of("0123456789", at), text.size());
        const auto number = ReadCount(text.substr(at, end - at));
        if (!number) return std::nullopt;
        numbers[count] = *number;
        at = end;
    }
    auto [year, month, day, hours, minutes, seconds] = numbers;
    if (year < 100) {  // it stands last
        std::swap(year, day);
        if (order == DateOrder::MonthFirst) std::swap(month, day);
    }
    auto says = [&](std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
    };
    if (hours < 12 && says({"PM", "pm", "오후", "午後", "下午", "CH"})) hours += 12;
    if (hours == 12 && says({"AM", "am", "오전", "午前", "上午", "SA"})) hours = 0;
    if (count < 3 || year < 100 || hours > 23 || minutes > 59 || seconds > 59) return std::nullopt;
    try {
        return DateTime(year, month, day, hours, minutes, seconds);
    } catch (const Error&) {  // no such day
        return std::nullopt;
    }
}

// As we write it, also if parts of a second are left out: "2025-03-01T10:00:00Z".
static std::string WithFraction(std::string_view text) {
    constexpr std::size_t seconds = std::string_view("2025-03-01T10:00:00").size(), digits = std::string_view(".0000000").size();
    if (text.size() < seconds) return std::string(text);
    const std::size_t zone = std::min(text.find_first_not_of(".0123456789", seconds), text.size());
    std::string fraction(zone == seconds ? "." : text.substr(seconds, zone - seconds));
    fraction.resize(digits, '0');
    return std::string(text.substr(0, seconds)) + fraction + std::string(text.substr(zone));
}

std::optional<DateTime> ReadMoment(std::string_view text) {
    text = Trimmed(text);
    if (const auto end = End(text)) return end;
    if (const auto exact = DateTime::Parse(WithFraction(text))) return exact;
    for (DateOrder order : {OrderHere(), DateOrder::MonthFirst, DateOrder::DayFirst})
        if (const auto shown = ReadShown(text, order)) return shown;
    return std::nullopt;
}

std::optional<DateTime> ReadDay(std::string_view text) {
    text = Trimmed(text);
    if (BusinessDay day; ReadSaved(text, day)) return day;
    if (text.starts_with("utc-day:")) return std::nullopt;
    if (const auto end = End(text)) return end;
    std::optional<DateTime> latest;
    auto offer = [&](const std::optional<DateTime>& time) {
        if (time && (!latest || time->Date() > *latest)) latest = time->Date().As(DateTime::Kind::Utc);
    };
    const std::string whole = WithFraction(text);
    if (const auto exact = DateTime::Parse(whole)) {
        if (exact->GetKind() != DateTime::Kind::Unspecified) offer(exact->ToUtc());
        offer(DateTime::Parse(whole.substr(0, std::string_view("2025-03-01T10:00:00.0000000").size())));  // on the clock there
    }
    if (!latest) for (DateOrder order : {DateOrder::MonthFirst, DateOrder::DayFirst}) offer(ReadShown(text, order));
    return latest;
}

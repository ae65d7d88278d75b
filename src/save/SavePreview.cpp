#include "save/SavePreview.h"

static std::string TextOf(const SaveRecord& record, std::string_view name) {
    const auto text = record.find(name);
    return text == record.end() ? "" : text->second;
}

SavePreview PreviewOf(const SaveRecord& record) {
    SavePreview preview;
    int place = 0;
    for (const std::string& all = TextOf(record, "PlayerUnlock"); std::string_view item : Split(all, ';')) {
        const std::size_t line = item.find('_');  // old records have the numbers alone, in the order of the heroes
        const auto hero = ReadKind(line == item.npos ? std::to_string(place) : std::string(item.substr(0, line)), lastOf<PlayerType>);
        if (hero && ReadWhole(item.substr(line + 1)).value_or(0) > 0) preview.heroes.push_back(*hero);
        ++place;
    }
    preview.played = ReadPlayedTime(TextOf(record, "PlayTime"), TextOf(record, "PlayTimeHour")).value_or(PlayedTime());
    preview.gold = ReadWhole(TextOf(record, "Gold")).value_or(0);
    return preview;
}

#include "dungeon/RoomTitle.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "ui/UIManager.h"

std::string RoomText(const Map& room, const std::string& key) { return room.services.Strings ? room.services.Strings->GetString(key) : key; }
std::string FloorLine(const Map& room) { return room.services.Ui->GetFloorText(); }

std::string RoomTitle(const Map& room, const std::string& secondLine, std::optional<int> level) {
    std::string title = room.services.Ui->GetStageText();
    if (level && *level > 0) title += fmt::format(" Lv.{:02}", *level);
    return title + "\n<size=150%>" + secondLine + " </size>";
}

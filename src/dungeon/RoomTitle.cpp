#include "dungeon/RoomTitle.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "ui/UIManager.h"

std::string RoomText(const std::string& key) { return services.Strings->GetString(key); }
std::string FloorLine() { return services.Ui->GetFloorText(); }

std::string RoomTitle(const std::string& secondLine, std::optional<int> level) {
    std::string title = services.Ui->GetStageText();
    if (level && *level > 0) title += fmt::format(" Lv.{:02}", *level);
    return title + "\n<size=150%>" + secondLine + " </size>";
}

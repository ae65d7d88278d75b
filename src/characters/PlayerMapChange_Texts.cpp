#include <fmt/format.h>

#include "characters/PlayerMapChange.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Saved.h"
#include "flow/ArcadeManager.h"
#include "flow/TransitionManager.h"
#include "meta/MonsterBookManager.h"
#include "platform/Analytics.h"
#include "platform/ReviewMgr.h"
#include "ui/UIManager.h"

// ---- The name of the next area, while the curtain opens ----

void PlayerMapChange::TryShowUpcomingAreaText(int connectMapIndex, int connectMapFloor) {
    if (!isActualFloorProgression) return;
    const std::string text = ResolveDestinationText(connectMapIndex, connectMapFloor);
    if (text.empty()) return;
    if (connectMapFloor > 0) services.Analytics->StageProgressReached(text, connectMapFloor, services.Grid->GetTotalFloor());
    if (services.Grid->isBossMap) return;  // his card says it all
    if (services.Ui->HasOpenPopup()) return;  // it would stand on the book that he reads on the way
    if (connectMapFloor == 1) services.Transitions->ShowNextAreaText(text, 1.1f);  // a stage begins
    else services.Transitions->ShowFloorLabel(text.substr(text.find('\n') + 1));
}

// Floors count down to the stage's end, as in a cellar.
static std::string BuildFloorLabel(int rooms, int floor) { return fmt::format("B {}F", std::min(std::max(rooms - floor, 1), rooms)); }

std::string PlayerMapChange::ResolveDestinationText(int connectMapIndex, int connectMapFloor) const {
    constexpr const char* neutral[] = {"", "", "", "Intersection", "Passage", "Passage", "DwarfPassage", "AlterRoom"};
    const bool isFixed = connectMapIndex >= 0 && connectMapIndex < static_cast<int>(std::size(neutral));
    if (isFixed && *neutral[connectMapIndex]) return services.Strings->GetString(neutral[connectMapIndex]);
    if (connectMapIndex == NeutralMap::Lobby) return "";
    const std::string stage = services.Ui->GetStageText();
    const bool isStart = connectMapFloor < 1 && connectMapIndex > 0;  // no floor yet: the altars of a new run stand there
    const char* start = connectMapIndex == NeutralMap::AbyssStart ? "AbyssEntrance" : "AlterRoom";
    const std::string label = services.Arcade->PlaysWaves() ? services.Ui->GetFloorText()
                              : isStart ? services.Strings->GetString(start) : BuildFloorLabel(services.Grid->GetStageCount(), connectMapFloor);
    return stage.empty() ? label : stage + "\n<size=150%>" + label + "</size>";
}

// ---- A review is asked for once, before the first Gorgon ----

static Saved<bool> isReviewAsked{"ReviewAskInAppReviewV1"};

static void MarkReviewFlowCompleted() {
    isReviewAsked = true;
    Store::Save();
}

void PlayerMapChange::TryAskForReview() const {
    if (isReviewAsked || services.MonsterBook->monsterExperience[MonsterType::Gorgon] != 0) return;
    ReviewMgr::AskReview(&MarkReviewFlowCompleted);
}

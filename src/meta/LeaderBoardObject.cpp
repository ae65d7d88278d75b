#include "meta/LeaderBoardObject.h"

#include "data/ArcadeTypes.h"
#include "engine/platform/Platform.h"
#include "framework/Logger.h"
#include "platform/PlatformSocial.h"

COMPONENT(LeaderBoardObject);

static_assert(BoardOf(ArcadeMode::Total) == LeaderBoardElements::abyssLevel, "each mode of the arcade has a board");

static Leads LeadsOf(LeaderBoardElements board) {
    const bool isTime = board >= LeaderBoardElements::arcadeWave && board <= LeaderBoardElements::arcadeShacklesPalace;
    return isTime ? Leads::Lowest : Leads::Highest;
}

void LeaderBoardObject::ShowOverlay(LeaderBoardElements board) {
    if (PlatformSocial::IsAuthenticated()) Platform::games->ShowLeaderboard(GamesId::Of(Name(board)), LeadsOf(board));
}

static Task<> Submit(LeaderBoardElements board, std::int64_t score) {
    try {
        co_await Platform::games->ReportScore(GamesId::Of(Name(board)), score, LeadsOf(board));
    } catch (const std::exception& error) {  // it isn't told again
        Logger::Warning(std::string("The score wasn't reported: ") + error.what(), "Games");
    }
}

void LeaderBoardObject::SubmitScore(LeaderBoardElements board, std::int64_t score) {
    if (PlatformSocial::IsAuthenticated()) Submit(board, score).Forget();
}

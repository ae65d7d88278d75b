#include "meta/LeaderBoardObject.h"

#include "engine/services/Platform.h"
#include "services/PlatformSocial.h"

COMPONENT(LeaderBoardObject);

void LeaderBoardObject::ShowOverlay(LeaderBoardElements board) {
    if (PlatformSocial::IsAuthenticated()) Platform::games->ShowLeaderboard(GamesId::Of(Name(board)));
}

void LeaderBoardObject::SubmitScore(LeaderBoardElements board, std::int64_t score) {
    if (PlatformSocial::IsAuthenticated()) Platform::games->ReportScore(GamesId::Of(Name(board)), score).Forget();
}

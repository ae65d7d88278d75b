#include "meta/AchieveManager.h"

#include "data/AchieveData.h"
#include "engine/Clock.h"
#include "engine/platform/Platform.h"
#include "framework/Logger.h"
#include "platform/PlatformSocial.h"

COMPONENT(AchieveManager);

static const std::vector<int>& LimitsOf(Achieve what) { return RecordOf<AchieveData>().checkPoints[what]; }
static bool IsTime(Achieve what) { return what == Achieve::FastClear || what == Achieve::FastAbyssClear; }
static bool IsDoneAtOnce(Achieve what) { return LimitsOf(what).size() == 1; }

static std::string MedalOf(Achieve what, int tier) {
    return std::string(Name(what)) + (IsDoneAtOnce(what) ? "" : std::to_string(tier));
}

void AchieveManager::OnCreated() {
    Singleton::OnCreated();
    LoadAchievemenet();
}

void AchieveManager::OnDestroyed() {
    SavePlayTime();
    Singleton::OnDestroyed();
}

// ---- Counts and tiers ----

void AchieveManager::AchieveCountAdd(Achieve what, int more) {
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    AchieveCountSet(what, static_cast<int>(std::clamp<std::int64_t>(std::int64_t{AchieveCount[what]} + more, 0, most)));
}

void AchieveManager::AchieveCountSet(Achieve what, int count) {
    const int before = TierOf(what);
    AchieveCount[what] = count;
    if (TierOf(what) > before) Report(what);
}

int AchieveManager::TierOf(Achieve what) const {
    const std::vector<int>& limits = LimitsOf(what);
    const int count = what == Achieve::PlayTime ? PlayTimeHours() : AchieveCount[what];
    if (IsDoneAtOnce(what)) return count > 0 ? highestTier : 0;
    if (IsTime(what) && count < 1) return 0;
    auto isMet = [&](int limit) { return IsTime(what) ? count <= limit * 60 : count >= limit; };
    const auto met = static_cast<int>(std::ranges::find_if_not(limits, isMet) - limits.begin());
    return what == Achieve::PlayTime ? std::max(met, playTimeTier) : met;
}

int AchieveManager::MaxAchieveCount() const {
    int count = 0;
    for (Achieve what : Kinds<Achieve>()) count += TierOf(what) >= highestTier;
    return count;
}

// ---- Medals at the games service ----

void AchieveManager::LoadAchievemenet() {
    playTimeTier = 0;
    if (PlatformSocial::IsAuthenticated()) Reconcile().Forget();
}

Task<> AchieveManager::Reconcile() {
    const std::string player = PlatformSocial::UserId();
    std::vector<AchievementProgress> all;
    try {
        all = co_await Platform::games->LoadAchievements();
    } catch (const std::exception& error) {  // asked again when he is next signed in
        Logger::Warning(std::string("His medals aren't known: ") + error.what(), "Games");
    }
    if (all.empty() || player != PlatformSocial::UserId()) co_return;
    for (const AchievementProgress& medal : all)
        if (medal.percent >= 100) Medals().insert(medal.id);
    for (Achieve what : Kinds<Achieve>()) {
        const int tiers = static_cast<int>(LimitsOf(what).size());
        int known = tiers;
        while (known > 0 && !Medals().contains(GamesId::Of(MedalOf(what, known)))) --known;
        if (known > 0 && (IsDoneAtOnce(what) ? highestTier : known) > TierOf(what)) TakeOver(what, known);
        Report(what);
    }
}

void AchieveManager::TakeOver(Achieve what, int tier) {
    if (what == Achieve::PlayTime) playTimeTier = tier;
    else AchieveCount[what] = LimitsOf(what).at(tier - 1) * (IsTime(what) ? 60 : 1);
}

void AchieveManager::Report(Achieve what) {
    if (!PlatformSocial::IsAuthenticated() || !Platform::isOnline) return;
    const int reached = std::min(TierOf(what), static_cast<int>(LimitsOf(what).size()));
    for (int tier = 1; tier <= reached; ++tier)
        if (const std::string medal = GamesId::Of(MedalOf(what, tier)); Medals().insert(medal).second) Award(medal).Forget();
}

Task<> AchieveManager::Award(std::string medal) {
    const std::string player = PlatformSocial::UserId();
    bool isKnown = false;
    try { isKnown = co_await Platform::games->ReportAchievement(medal, 100); }
    catch (const std::exception&) {}  // told again when the lists are next compared
    if (!isKnown && player == PlatformSocial::UserId()) Medals().erase(medal);
}

std::set<std::string>& AchieveManager::Medals() {
    if (const std::string player = PlatformSocial::UserId(); player != medalsOf) medalsOf = player, medals.clear();
    return medals;
}

// ---- The time played ----

constexpr double hour = 3600, longest = std::numeric_limits<int>::max() * hour + 3599;  // s

double AchieveManager::PlayTime() const {
    return std::min(std::max(playTimeHour(), 0) * hour + std::max(playTimer(), 0) + unsaved, longest);
}

void AchieveManager::SavePlayTime() {
    const double total = PlayTime();
    playTimeHour = static_cast<int>(total / hour);
    playTimer = static_cast<int>(total - playTimeHour * hour);
    unsaved = total - std::floor(total);
}

void AchieveManager::ApplyLoadedPlayTime() {
    unsaved = 0;
    Report(Achieve::PlayTime);
}

Routine AchieveManager::CountPlayTime() {
    for (int known = PlayTimeHours();;) {
        const double before = Clock::time;
        co_await Seconds(1);
        unsaved += Clock::time - before;
        if (const int now = PlayTimeHours(); now > std::exchange(known, now)) Report(Achieve::PlayTime);
    }
}

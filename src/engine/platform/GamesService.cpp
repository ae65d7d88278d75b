#include "engine/platform/GamesService.h"

#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/DateTime.h"
#include "engine/Device.h"
#include "engine/NewId.h"
#include "engine/platform/Nodes.h"

namespace {

using nlohmann::json;

constexpr std::size_t shownScores = 20;

// For a page: others may have written it.
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char c : text) escaped += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    return escaped;
}

std::string TextOf(std::int64_t score, Leads leads) {
    if (leads == Leads::Highest) return std::to_string(score);
    const std::int64_t seconds = score / 1000;
    return fmt::format("{}:{:02}:{:02}.{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60, score / 10 % 100);
}

class EmbeddedGames : public GamesService {
public:
    EmbeddedGames(std::shared_ptr<Nodes> given, std::string folder) : nodes(std::move(given)), folder(std::move(folder)) {}

    bool IsSignedIn() const override { return isSignedIn && ids.contains(localPlayer); }
    std::string PlayerId() const override { return IsSignedIn() ? ids.at(localPlayer) : ""; }
    std::string PlayerName() const override { return IsSignedIn() ? localPlayer : ""; }

    Task<SignInStatus> SignInSilently() override {
        if (!localPlayer.empty()) IdOf(localPlayer);
        co_await Reply();
        isSignedIn = !localPlayer.empty();
        co_await Sent();
        co_return isSignedIn ? SignInStatus::Success : SignInStatus::Canceled;
    }
    Task<SignInStatus> SignIn() override {
        IdOf(localPlayer.empty() ? anyone : localPlayer);
        co_await Reply();
        if (localPlayer.empty()) localPlayer = anyone;
        isSignedIn = true;
        co_await Sent();
        co_return SignInStatus::Success;
    }
    Task<std::string> ServerAccessCode(std::string) override {
        co_await Reply();
        if (!IsSignedIn()) throw Error("nobody is signed in");
        co_return PlayerId();
    }

    Task<std::vector<AchievementProgress>> LoadAchievements() override {
        co_await Reply();
        std::vector<AchievementProgress> all;
        const json known = nodes->Read("games/achievements/" + IdOf(localPlayer));
        for (auto& [achievement, percent] : known.items())
            all.push_back({achievement, percent.get<double>()});
        co_return all;
    }
    Task<bool> ReportAchievement(std::string achievement, double percent) override {
        co_await Reply();
        std::string path = "games/achievements/" + IdOf(localPlayer) + "/" + achievement;
        json before = nodes->Read(path);
        if (before.is_null() || before.get<double>() < percent) nodes->Write(path, percent);
        co_await Sent();
        co_return true;
    }

    Task<bool> ReportScore(std::string leaderboard, std::int64_t score, Leads leads) override {
        co_await Reply();
        std::string path = "games/scores/" + leaderboard;
        json scores = nodes->Read(path);
        scores.push_back({score, DateTime::Now().Text("%Y-%m-%d %H:%M")});
        std::sort(scores.begin(), scores.end());
        if (leads == Leads::Highest) std::reverse(scores.begin(), scores.end());
        if (scores.size() > shownScores) scores.erase(scores.begin() + shownScores, scores.end());
        nodes->Write(path, scores);
        co_await Sent();
        co_return true;
    }
    void ShowLeaderboard(const std::string& leaderboard, Leads leads) override {
        const std::string file = std::filesystem::absolute(folder + "/leaderboard.html");  // as the browser needs it
        std::ofstream page(file);
        page << "<!DOCTYPE html><meta charset=utf-8><title>Leaderboard</title><ol>\n";
        const json scores = nodes->Read("games/scores/" + leaderboard);
        if (scores.empty()) page << "<li>&ndash;\n";  // a white page would look broken
        for (const json& entry : scores)
            page << fmt::format("<li>{} <small>{}</small>\n", TextOf(entry.at(0).get<std::int64_t>(), leads), Escaped(entry.at(1).get<std::string>()));
        page.close();
        Device::OpenLink("file://" + file);
    }

private:
    // Throws on a full disk, and he isn't signed in: without a note of his id he would be another one next time.
    std::string IdOf(const std::string& player) {
        if (const auto known = ids.find(player); known != ids.end()) return known->second;
        const std::string path = "games/players/" + player;
        nodes->Replace(path, nullptr, NewId());  // unless another device has done so
        return ids[player] = nodes->Read(path).get<std::string>();
    }

    std::shared_ptr<Nodes> nodes;
    std::string folder;
    std::map<std::string, std::string> ids;  // of those who have signed in here
    bool isSignedIn = false;
};

}  // namespace

std::shared_ptr<GamesService> GamesService::Embedded(std::shared_ptr<Nodes> nodes, const std::string& folder) {
    return std::make_shared<EmbeddedGames>(std::move(nodes), folder);
}

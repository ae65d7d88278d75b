#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <random>

#include "data/InterfaceTypes.h"
#include "data/Texts.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Script.h"
#include "engine/SecondStart.h"
#include "engine/Task.h"
#include "engine/draw/Screen.h"
#include "engine/platform/Platform.h"
#include "framework/GameTitle.h"
#include "framework/LinkData.h"
#include "save/OwnFolders.h"
#include "tutorial/Guides.h"

namespace {

constexpr auto usage = R"(./play [--script FILE] [--save DIR] [--cloud DIR] [--seed N] [--guides on|off] [--screen WxH]

  --script FILE  plays offscreen by the commands in FILE, one a line; - reads them from standard input
  --save DIR     keeps the saved game in DIR; a script without it starts a new game and saves nothing
  --cloud DIR    keeps in DIR what a player's devices share: two games with one cloud are two devices
  --seed N       lets chance repeat itself
  --guides       whether a new player is guided. A script's game begins in the camp, unless they are on
  --screen WxH   its size in pixels, in place of 540x960
)";

struct Options {
    std::string script, save, cloud;
    std::uint64_t seed = std::random_device()();
    std::optional<bool> isGuided;
    int width = Engine::Settings().width, height = Engine::Settings().height;
};

bool Read(int count, char** words, Options& options) {
    for (int i = 1; i < count; i += 2) {
        const std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
        if (value.empty()) return false;
        if (name == "--script" && Device::facts.isDevelopment) options.script = value;
        else if (name == "--save") options.save = value;
        else if (name == "--cloud") options.cloud = value;
        else if (name == "--guides" && (value == "on" || value == "off") && Device::facts.isDevelopment) options.isGuided = value == "on";
        else if (name == "--screen" && std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2) continue;
        else if (name == "--seed") {
            const char* end = value.data() + value.size();
            if (std::from_chars(value.data(), end, options.seed).ptr != end) return false;
        } else return false;
    }
    return true;
}

// For a run that keeps nothing.
class TemporaryFolder {
public:
    TemporaryFolder() {
        if (!mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::string path = std::filesystem::temp_directory_path() / "play-XXXXXX";
};

void Open(const Options& options, const std::string& save, const std::string& dataFolder) {
    Random::Seed(options.seed);
    // A script must find the time that its clock tells.
    Platform::UseEmbedded(dataFolder, options.script.empty() ? RecordOf<LinkData>("TimeServer").address : "", options.cloud);
    Device::facts.dataFolder = dataFolder;
    Engine::Settings settings;
    settings.offscreen = settings.noSound = !options.script.empty();
    settings.save = save;
    settings.width = options.width, settings.height = options.height;
    Engine::Open(settings);
}

bool PlayScript(const Options& options) {
    std::ifstream file(options.script);
    if (options.script != "-" && (!file || std::filesystem::is_directory(options.script))) throw Error("can't read " + options.script);
    std::optional<TemporaryFolder> passing;
    if (options.save.empty()) passing.emplace();
    Clock::DriveByHand();
    Tasks::useThreads = false;
    Screen::isOnDemand = true;
    const std::string save = passing ? passing->path : options.save;
    Open(options, save, save);
    Script::Run(options.script == "-" ? std::cin : file, std::cout);
    Engine::Close();
    return Script::WentWell();
}

void Play(Options options) {
    std::optional<TemporaryFolder> passing;  // for a device without a folder: nothing is saved, and all else goes with the game
    if (options.save.empty()) {
        const OwnFolders own = OwnFolders::Find(Device::facts.dataFolder, FormerTitle);
        options.save = own.save;
        if (own.save.empty()) passing.emplace();
        if (options.cloud.empty()) options.cloud = passing ? passing->path : own.cloud;
    }
    try {
        Open(options, options.save, passing ? passing->path : options.save);
    } catch (const AlreadyRunningError&) {
        if (SecondStart::Call(options.save)) return;
        throw;
    }
    Engine::Run();
    Engine::Close();
}

// In the player's language, and in English, since not each desktop has all letters for its boxes.
void Tell(const std::exception& error) {
    const char* key = dynamic_cast<const AlreadyRunningError*>(&error) ? "GameRuns" : "GameEnds";
    std::string text;
    try {
        const std::string own = ReadTexts(LanguageOf(Device::facts.language, Device::facts.region)).at(key), english = ReadTexts(LanguageCode::USA).at(key);
        text = own == english ? own : own + "\n" + english;
    } catch (const std::exception& unread) {
        Log::Error(unread.what());
    }
    Device::ShowError(GameTitle, text + "\n\n" + error.what());
}

}  // namespace

int main(int count, char** words) {
    Device::Detect(GameTitle, FormerTitle);
    Options options;
    if (count == 2 && std::string_view(words[1]) == "--help") {
        std::cout << usage;
        return 0;
    }
    if (!Read(count, words, options)) {
        std::cerr << usage;
        return 2;
    }
    Guides::areOn = options.isGuided.value_or(options.script.empty());
    try {
        if (!options.script.empty()) return PlayScript(options) ? 0 : 1;
        Play(options);
        return 0;
    } catch (const std::exception& error) {
        Log::Error(error.what());
        if (options.script.empty()) Tell(error);
        return 1;
    }
}

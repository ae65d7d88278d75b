#include "engine/Device.h"

#include <SDL.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <clocale>
#include <fstream>
#include <thread>

#include "engine/Engine.h"
#include "engine/InputDevices.h"
#include "engine/Log.h"
#include "engine/Task.h"

namespace {

std::string clipboard;  // where the system has none

std::string FirstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::string SystemName() {
    std::ifstream release("/etc/os-release");
    for (std::string line; std::getline(release, line);)
        if (line.starts_with("PRETTY_NAME=\"")) return line.substr(13, line.size() - 14);
    utsname system{};
    uname(&system);
    return std::string(system.sysname) + " " + system.release;
}

SDL_Haptic* OpenMotor() {
    if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) return nullptr;
    SDL_Haptic* motor = SDL_HapticOpen(0);
    if (motor) SDL_HapticRumbleInit(motor);
    return motor;
}

// Calls another program, and tells whether it did its work. One that is still there after a while does: a browser may stay.
bool Call(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process;
    int status = 0;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return false;
    for (int tenths = 0; tenths < 50 && waitpid(process, &status, WNOHANG) == 0 && !Tasks::IsQuitting(); ++tenths)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    return status == 0;
}

Task<> Show(std::string address) {
    if (co_await Tasks::Run([address] { return Call({"xdg-open", address}); })) co_return;
    Log::Warning("no program opens " + address.substr(0, address.find('?')));
    if (Device::TellLink) Device::TellLink(address);
}

const AtStart reset(AtStart::ResetStatics, [] {
    Device::facts = {};
    Device::targetFrameRate = 60;
    Device::qualityLevel = 0;
    Device::thermalState = nullptr;
    Device::vibrated = 0;
    Device::openedLink = clipboard = "";
});

}  // namespace

void Device::Detect(const std::string& game, const std::string& formerName) {
    facts.version = GAME_VERSION;
    facts.model = FirstLine("/sys/class/dmi/id/product_name");
    facts.system = SystemName();
#ifndef NDEBUG
    facts.isDevelopment = true;
#endif
    facts.memory = SDL_GetSystemRAM();
    facts.processors = SDL_GetCPUCount();
    if (SDL_Locale* preferred = SDL_GetPreferredLocales()) {
        if (preferred->language) facts.language = preferred->language;
        if (preferred->language && preferred->country) facts.region = preferred->country;
        SDL_free(preferred);
    }
    for (const char* name : {"LC_MESSAGES", "LC_ALL", "LANGUAGE"}) {  // SDL asks LANG first, but these go before it: "pt_BR.UTF-8:en"
        char language[4] = "", region[4] = "";
        const char* wanted = std::getenv(name);
        if (!wanted || std::sscanf(wanted, "%3[a-z]_%3[A-Z]", language, region) < 1) continue;
        facts.language = language;
        if (*region) facts.region = region;
    }
    for (const std::string& name : {game, formerName}) {  // a full disk has no room for a new folder
        char* folder = SDL_GetPrefPath(nullptr, name.c_str());
        if (folder) facts.dataFolder = folder;
        SDL_free(folder);
        if (folder) break;
    }
    if (facts.dataFolder.empty()) Log::Warning(std::string("there is no folder for the save: ") + SDL_GetError());
}

void Device::DetectDisplay() {
    const int display = std::max(SDL_GetWindowDisplayIndex(SDL_GL_GetCurrentWindow()), 0);
    SDL_DisplayMode mode;
    if (SDL_GetCurrentDisplayMode(display, &mode) == 0) facts.refreshRate = mode.refresh_rate;
    SDL_GetDisplayDPI(display, &facts.dotsPerInch, nullptr, nullptr);
}

bool Device::IsAttended() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::strcmp(driver, "offscreen") != 0 && std::strcmp(driver, "dummy") != 0;
}

void Device::Vibrate(double seconds) {
    vibrated += seconds;
    if (!IsAttended() || InputDevices::Rumble(seconds)) return;
    static SDL_Haptic* motor = OpenMotor();  // the device's own
    if (motor) SDL_HapticRumblePlay(motor, 0.5f, static_cast<Uint32>(seconds * 1000));
}

std::string Device::Clipboard() {
    if (!IsAttended()) return clipboard;
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::Clipboard(const std::string& text) {
    clipboard = text;
    if (IsAttended()) SDL_SetClipboardText(text.c_str());
}

void Device::OpenLink(const std::string& address) {
    openedLink = address;
    if (IsAttended()) Show(address).Forget();
}

void Device::Notify(const std::string& title, const std::string& text) {
    if (IsAttended()) Tasks::Run([title, text] { return Call({"notify-send", "--", title, text}); }).Forget();
}

void Device::ShowError(const std::string& title, const std::string& text) {
    std::setlocale(LC_CTYPE, "C.UTF-8");  // or the box ends at the first letter beyond ASCII
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

std::string Device::Escape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        auto byte = static_cast<unsigned char>(c);
        bool isPlain = byte < 128 && (std::isalnum(byte) || std::string_view("-_.~").find(c) != std::string_view::npos);
        escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", byte);
    }
    return escaped;
}

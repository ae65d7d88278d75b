#pragma once

#include <functional>
#include <string>
#include <string_view>

// What the machine tells about itself. Whatever it keeps to itself stays empty, 0 or -1.
struct DeviceFacts {
    std::string version;     // of the game
    std::string model;       // "ThinkPad X1"
    std::string system;      // "Debian GNU/Linux 12 (bookworm)"
    std::string language;    // "ko"
    std::string region;      // "KR"
    std::string dataFolder;  // the game may write here
    bool isDevelopment = false;
    int memory = 0;          // MB
    int processors = 0;
    int refreshRate = 0;     // of the display, Hz
    float dotsPerInch = 0;
    int qualityLevels = 0;   // to choose from
};

// The machine that the game runs on; the screen has a class of its own. In a test nothing is known until the test says
// so: `Device::facts.memory = 3000;`
class Device {
public:
    static void Detect(const std::string& game, const std::string& formerName);  // its data folder has one of these names
    static void DetectDisplay();           // once there is a window
    static inline DeviceFacts facts;

    static inline int targetFrameRate = 60;  // the main loop keeps to it
    static inline int qualityLevel = 0;

    // 0 is cool, from 3 on the system slows down, at 6 it shuts down. Empty where the system doesn't tell.
    static inline std::function<int()> thermalState;

    static bool IsAttended();  // somebody sits before a screen

    static void Vibrate(double seconds);
    static std::string Clipboard();
    static void Clipboard(const std::string& text);

    // In the system's browser or mail program, but not where nobody sits before a screen.
    static void OpenLink(const std::string& address);
    static inline void (*TellLink)(const std::string& address) = nullptr;  // where no program opens it: it is called once that is known
    static void Notify(const std::string& title, const std::string& text);  // a note on the desktop
    static void ShowError(const std::string& title, const std::string& text);  // in a box of the system, when the game itself can't; waits for the player
    static std::string Escape(std::string_view text);  // for a part of an address: "a b" is "a%20b"

    static inline double vibrated = 0;     // s, in all
    static inline std::string openedLink;  // the last one
};

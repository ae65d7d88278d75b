#include "engine/SecondStart.h"

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/draw/Window.h"

namespace fs = std::filesystem;

constexpr double patience = 2, interval = 0.25;  // s

static fs::path NoteIn(const std::string& folder) { return fs::path(folder) / "come"; }

bool SecondStart::Call(const std::string& folder) {
    const fs::path note = NoteIn(folder);
    if (!std::ofstream(note)) return false;
    std::error_code isGone;
    for (const double end = Clock::RealTime() + patience; Clock::RealTime() < end; std::this_thread::sleep_for(std::chrono::milliseconds(20)))
        if (!fs::exists(note, isGone)) return true;
    fs::remove(note, isGone);
    return false;
}

void SecondStart::Answer() {
    static double next = 0;
    if (Clock::RealTime() < next || Device::facts.dataFolder.empty()) return;
    next = Clock::RealTime() + interval;
    std::error_code isGone;
    if (fs::remove(NoteIn(Device::facts.dataFolder), isGone)) Window::ComeForward();
}

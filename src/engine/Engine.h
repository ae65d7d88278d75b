#pragma once

#include <functional>
#include <string>

// The process and the order of one frame:
//
//  1. fixed steps: their ticks, then contacts, then the routines that wait for a step (none at time scale 0)
//  2. input and interface events, then task continuations and service answers (also while paused)
//  3. first-frame hooks, then ticks
//  4. tweens, then routines, then animators with their events
//  5. late ticks, drawing, routines that wait for the frame's end; the picture is shown; scenes are swapped; memory of
//     what was destroyed is freed
class Engine {
public:
    struct Settings {
        bool offscreen = false;  // a real picture without a display
        bool noGraphics = false, noSound = false;
        int width = 540, height = 960;
        std::string content;     // the folder that holds content/ (the baked part included)
        std::string save;        // the folder of the store
    };
    static void Open(const Settings& settings);  // device, window, sound; then the start-up hooks and the first scene
    static void Run();                           // until quit
    static void Frame(double seconds);           // one frame of this length, as tests and the script driver call it
    static void Quit();                          // asks for the end; the loop pumps until the shutdown tasks are done
    static bool IsQuitting();
    static void Close();                         // disabled and destroyed hooks of everything, the store commits last
    static void ResetStatics();                  // before each test: runs what was noted by AtReset

    // Start-up hooks. Noted by static objects: `static AtStart before(AtStart::BeforeFirstScene, &Function);`
};

struct AtStart {
    enum When { ResetStatics, BeforeFirstScene, AfterFirstScene };
    AtStart(When when, void (*function)());
};

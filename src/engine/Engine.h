#pragma once

#include <string>

class AnyTask;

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
        std::string save;        // the folder of the store
        std::string firstScene = "Bootstrap";
    };
    // The store, the window and sound, then the start-up hooks and the first scene. Throws when one of these is not to be had.
    static void Open(const Settings& settings);
    static void Run();                           // until quit
    static void Frame(double seconds);           // one frame of this length, as tests and the script driver call it
    static bool HasPicture();                    // the running frame: a device that draws slowly leaves some out
    static void Quit();                          // the running frame is the last
    static bool IsQuitting();
    static void EndAfter(const AnyTask& task);   // the process ends only when this has ended
    static void Close();                         // all disabled and destroyed hooks, the last tasks, then the store commits
    static void ResetStatics();                  // before each test; a process starts that way
};

// Start-up hooks, noted by static objects: `static const AtStart before(AtStart::BeforeFirstScene, &Function);`
struct AtStart {
    enum When { ResetStatics, BeforeFirstScene, AfterFirstScene };
    AtStart(When when, void (*function)());
};

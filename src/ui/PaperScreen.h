#pragma once

#include "flow/RunSummary.h"
#include "ui/Panel.h"

ENUM(PaperAnswer, None, Next, Camp, Retry, Fire);

// What a line of a paper tells of the run, found by its name:
//
//     static const ShownOfRun place("Place", [](const RunSummary& run) { return run.place; });
struct ShownOfRun {
    ShownOfRun(const char* name, std::string (*get)(const RunSummary& run));
    static const ShownOfRun* Find(std::string_view name);
    const char* name;
    std::string (*get)(const RunSummary& run);
};
void Read(Loading& loading, const Value& value, const ShownOfRun*& field);

// A text of a paper, empty until its turn comes: <told of="Place"/>. One that counts runs up to its number.
class RunText : public Component {
public:
    FIELD(const ShownOfRun*, of);
    FIELD(bool, counts, false);
};

// A picture that a line names: <pictured of="Slayer"/>. Hidden where there is none.
class RunPicture : public Component {
public:
    FIELD(const ShownOfRun*, of);
};

// A paper that tells of a run: it slides in, unrolls, writes its lines one by one, and waits for an answer. A touch shows
// all of it at once. Its layout is in EndPanel.xml; the first answer counts, and the back key gives none.
class PaperScreen : public Popup {
public:
    FIELD(Ref<RectTransform>, paper, nullptr);
    FIELD(Ref<RectTransform>, inside, nullptr);          // what the paper reveals
    FIELD(Ref<Image>, photo, nullptr);
    FIELD(Ref<Object>, blessings, nullptr);              // its first child is one icon
    FIELD(Ref<Object>, nothing, nullptr);                // shown if he had none
    FIELD(Ref<Object>, stamp, nullptr);                  // of a new record
    FIELD(Ref<Object>, retry, nullptr);
    FIELD(Ref<Object>, leave, nullptr);                  // beside it
    FIELD(Ref<Object>, home, nullptr);                   // in its place, for who may not try again at once
    FIELD(Ref<Object>, fire, nullptr);                   // leads back to the last fire,
    FIELD(bool, isFireFree, true);                       // else for an hourglass
    FIELD(Ref<Object>, fireGold, nullptr);               // the line that says what he has there
    FIELD(Ref<Text>, next, nullptr);                     // where the run leads
    FIELD(Ref<Object>, share, nullptr);                  // where players tell each other of their runs
    FIELD(Ref<Object>, board, nullptr);                  // of all players, for who is signed in
    FIELD(float, unrolled, 250);                         // units
    FIELD(float, rest, 0.7f);                            // s, before it unrolls

    Routine Show(RunSummary run);
    Routine RollUp();
    void Skip() { isSkipped = true; }
    void Choose(PaperAnswer choice);
    void Grant(PaperAnswer choice);                      // without a price, unless it is too late
    void Share();
    void Board();
    void Back() override {}
    OPERATIONS(Skip, Choose, Share, Board);

    PaperAnswer answer = PaperAnswer::None;
    bool isOpen = false;                                 // all is written, and it may be answered
    std::vector<Ref<RunText>> Lines() const;             // without those that don't concern this run

private:
    Routine Pause(float seconds);                        // not for who is in a hurry
    Routine Write(Ref<RunText> line, RunSummary run);
    Routine Stamp();
    void ShowWaysOut(const RunSummary& run);
    void ShowBlessings(const std::vector<Sprite>& held);
    void Roll(float height, float seconds);
    bool isSkipped = false;
    LeaderBoardElements ranking{};
};

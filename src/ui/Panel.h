#pragma once

#include "engine/ui/Controls.h"

// A part of the interface with a layout file of its own, content/panels/<its class>.xml. The named elements of the file are
// the fields of the class, and its buttons call the operations:
//
//     class BossPanel : public Panel {               <panel anchor="Top" size="112 10">
//     public:                                            <bar name="health" fill="UI_BarFill_Boss" anchor="Stretch"/>
//         FIELD(Ref<Text>, bossName);                    <text name="bossName" style="Heading" anchor="Stretch"/>
//         FIELD(Ref<Slider>, health);                    <button icon="UI_Info" click="Explain"/>
//         void Refresh() override;                   </panel>
//         void Explain();
//         OPERATIONS(Explain);
//     };
//
// Its source says what is shown when; rules live in the managers. Others reach it through the interface's manager, which
// makes it when it is first asked for: ui->Get<BossPanel>().bossName->Set(name). To see it: tests/ui/PanelsTest.cpp.
class Panel : public Component {
public:
    virtual void Refresh() {}  // writes what changes by itself: on showing, then ten times a second, also in a pause
    void OnEnabled() override { Refresh(); }
};

inline bool IsShown(const Ref<Object>& panel) { return panel && panel->IsActive(); }

// A panel that pops up over the others: <popup title="..." size="110 80">. One that only shows texts and buttons needs no
// class of its own.
class Popup : public Panel {
public:
    FIELD(Ref<Object>, frame, nullptr);  // what grows and shrinks; without one the whole popup does
    FIELD(bool, endsByTwoFingers, false);

    void Open();
    void Close();
    virtual void Back() { Close(); }     // the back key. A popup that wants an answer does nothing here
    OPERATIONS(Open, Close);
};

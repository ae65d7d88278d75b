#pragma once

#include "engine/ui/Controls.h"

// What a panel stops for as long as it can be seen, so also while it closes: <popup holds="Steps, Menu">. Who acts asks
// services.Ui->Holds(Act::Steps).
//     Steps   the hero neither walks nor strikes: arrow keys point at what can be touched
//     Charge  no press charges his skill, and none lets it go
//     Menu    the lower menu neither folds nor changes its tab; its folding button leads back, as the back key does
// While one of Steps and Menu is held, the pad over the room is hidden.
ENUM(Act, Steps, Charge, Menu);

// A part of the interface with a layout file of its own, content/panels/<its class>.xml. The named elements of the file are
// the fields of the class, and its buttons call the operations:
//
//     class BossPanel : public Panel {               <panel anchor="Top" size="112 10">
//     public:                                            <bar name="health" fill="UI_BarFill_Boss" anchor="Stretch"/>
//         FIELD(Ref<Text>, bossName);                    <text name="bossName" style="Heading" anchor="Stretch"/>
//         FIELD(Ref<Slider>, health);                    <button name="Explain" icon="UI_Info" click="Explain"/>
//         void Refresh() override;                   </panel>
//         void Explain();
//         OPERATIONS(Explain);
//     };
//
// Programs play by the names of buttons, toggles and sliders, so each says in English what a touch does: Explain, Cancel,
// Summon. One of many ends in its value, Hero_Monk or Answer_0: <repeat each="..." as="hero"> <button name="Hero_{hero}"/>.
// What may lie there twice is named Card_#, and listed by its place in the row as Card_2. A field finds a control of another
// name where the file says so: <panel summonButton="Summon">.
//
// Its source says what is shown when; rules live in the managers. Others reach it through the interface's manager, which
// makes it when it is first asked for: ui->Get<BossPanel>().bossName->Set(name). To see it: tests/ui/PanelsTest.cpp.
class Panel : public Component {
public:
    Panel();
    FIELD(std::vector<Act>, holds, {});         // one that stops something only at times changes this
    static inline std::vector<Ref<Panel>> all;  // shown or not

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
    virtual void Back() { Close(); }     // the back key, and the cross. A popup that wants an answer does nothing here
    OPERATIONS(Open, Close, Back);
};

#pragma once

#include <deque>

#include "ui/Panel.h"

class Map;

// Tells what an icon means, mostly for as long as a finger is on it. It lets touches through, or it would end that itself.
class InfoPopup : public Popup {
public:
    FIELD(Ref<Image>, icon);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, text);

    void Show(const Sprite& picture, const std::string& name, const std::string& info);
    // Shows it while the element is touched, and after a tap for a moment. What it tells is asked for at each touch.
    struct Info { Sprite picture; std::string name, text; bool operator==(const Info&) const = default; };
    void ShowFor(PointerEvents& element, const Mortal* owner, std::function<Info()> ask);
    void ShowBriefly(const Info& what);        // by itself, until he could read it, for who has just got it. Several wait for each other, and for his finger
    void OnDisabled() override;

private:
    void Fill(const Info& what);
    bool IsCovered() const;
    void GiveWay();                            // to the hero, who walks on while he reads
    void Raise(float by);
    Routine Read(Ref<Map> room, Ref<RectTransform> touched = nullptr);  // begun in that room
    Routine CloseSoon(Ref<RectTransform> touched = nullptr);
    RoutineHandle closing;
    std::deque<Info> unread;
    float raised = 0;                          // units, above its usual place
    double told = 0;                           // s, for which he has seen the first of them
    double opened = 0;                         // when he touched it
};

// Tells what an icon means: <image sprite="X"> <PointerEvents/> <InfoIcon of="X"/> </image>, by the texts X and X_Info.
class InfoIcon : public Component {
public:
    void OnFirstFrame() override;
    FIELD(std::string, of);
};


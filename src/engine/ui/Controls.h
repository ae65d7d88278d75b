#pragma once

#include "engine/Event.h"
#include "engine/Sound.h"
#include "engine/ui/Canvas.h"

struct Pointer {
    int finger = 0;            // -1: the mouse
    Vec2 position;             // window pixels
    Vec2 start;
    Vec2 moved = {};           // since the last frame
    Object* pressed = nullptr; // what the press hit
    bool isScrolling = false;  // the press became a scroll: it clicks nothing
    bool isLifted = false;     // the finger has left the glass
};

// Touches of one element and all that is in it. A touch enters on pressing and exits on lifting or sliding off, or when
// the element is hidden under it; a click is a release over the pressed element. Listeners may remove themselves or all, or
// destroy the element, while they run. An error in one is logged, and the others are called all the same.
class PointerEvents : public Component {
public:
    using Listener = std::function<void(const Pointer&)>;
    enum Kind { Down, Up, Enter, Exit, Click, BeginDrag, Drag, EndDrag, KindCount };

    void Listen(Kind kind, const Mortal* owner, Listener listener);
    void Replace(Kind kind, const Mortal* owner, Listener listener);  // the only one of its kind from now on
    virtual void Clear(Kind kind);
    void Clear();
    virtual void Raise(Kind kind, const Pointer& pointer);
    bool Hears(Kind kind) const;
    virtual bool TakesDrag(Vec2 direction) const;  // or leaves it to what it lies in

private:
    struct Entry { Kind kind; Ref<const Mortal> owner; bool hasOwner; Listener call; };
    using List = std::vector<Entry>;
    std::shared_ptr<const List> listeners;  // never changed, only replaced
};

// The name of an operation that a touch calls, and its argument: click="ClosePopup", click="SelectUnderPanel 3". It is that
// of the nearest parent that has one of this name; "UIManager.SelectUnderPanel 3" finds the class anywhere. A name that
// nobody has is a mistake in the file.
struct TouchAction : std::string {
    using std::string::string;
    void Call(const Object& from, const std::string& argument = "") const;
};
void Read(Loading& loading, const Value& value, TouchAction& field);

class Selectable : public PointerEvents {
public:
    FIELD(bool, interactable, true);
    FIELD(Color, disabledTint, (Color{0.55f, 0.55f, 0.6f, 1}));
    FIELD(float, pressedScale, 0.94f);
    bool IsInteractable() const;       // also by its canvas groups

    bool isPressed = false;            // a finger is on it
    float press = 0;                   // 0 to 1, of the way to pressedScale
};

class Button : public Selectable {
public:
    FIELD(TouchAction, click, "");
    FIELD(SoundClip, sound, nullptr);

    void OnClick(const Mortal* owner, std::function<void()> action);  // one more
    void ReplaceClick(const Mortal* owner, std::function<void()> action);
    void ClearClick() { Clear(Click); }    // what the file says, too
    void Press();                          // as a touch would
    void Clear(Kind kind) override;
    using PointerEvents::Clear;
    void Raise(Kind kind, const Pointer& pointer) override;

    static inline void (*PlaySound)(const SoundClip&) = nullptr;  // whoever knows the volume of effects
};

class Slider : public Selectable {
public:
    FIELD(float, value, 0);
    FIELD(float, minValue, 0);
    FIELD(float, maxValue, 1);
    FIELD(bool, wholeNumbers, false);
    FIELD(bool, isBar, false);             // shows a value, takes no touches
    FIELD(Ref<RectTransform>, fillRect, nullptr);
    FIELD(Ref<RectTransform>, handle, nullptr);
    FIELD(TouchAction, change, "");        // called with the value

    float Value() const { return value; }
    void Value(float newValue);            // raises ValueChanged
    void SetSilently(float newValue);
    void Range(float min, float max);
    float Share() const;                   // 0 to 1
    Event<float> ValueChanged;
    void Raise(Kind kind, const Pointer& pointer) override;
    bool TakesDrag(Vec2 direction) const override;
    void Show();                           // brings fill and handle to the value; so does each picture
};

class Toggle : public Selectable {
public:
    FIELD(bool, isOn, false);
    FIELD(Ref<Object>, mark, nullptr);     // shown while on
    FIELD(Ref<Object>, offMark, nullptr);  // shown while off
    FIELD(TouchAction, change, "");        // called with "true" or "false"
    FIELD(SoundClip, sound, nullptr);

    bool IsOn() const { return isOn; }
    void IsOn(bool on);
    void SetSilently(bool on);
    Event<bool> ValueChanged;
    void Raise(Kind kind, const Pointer& pointer) override;
    void OnCreated() override;
};

class InputField : public Selectable {
public:
    FIELD(Ref<Text>, label, nullptr);
    FIELD(Ref<Text>, placeholder, nullptr);
    FIELD(int, limit, 0);                  // characters; 0: none
    FIELD(bool, isNumber, false);

    const std::string& Get() const { return value; }
    void Set(std::string_view text);
    void Focus(bool on);
    static bool HasFocus();                // keys steer nothing meanwhile
    static void TouchedElsewhere(const Ref<PointerEvents>& pressed);
    Event<const std::string&> Changed, Submitted;
    void Raise(Kind kind, const Pointer& pointer) override;
    void OnCreated() override;
    void OnTick() override;
    void OnDisabled() override;

private:
    void Write(std::string_view typed);
    void Show();
    std::string value;
    bool showsCaret = false;
};

// Moves its first child, which is larger than it, with the finger or the wheel; parts outside are neither drawn nor hit.
// A second child is the sign that there is more below, and shows only then.
class ScrollView : public PointerEvents {
public:
    FIELD(bool, horizontal, false);
    FIELD(bool, vertical, true);

    Vec2 Offset() const { return offset; } // of the content's upper left corner, from 0 to Range()
    void Offset(Vec2 newOffset);
    Vec2 Range() const;                    // how far it can move
    void ToTop() { Offset({0, 0}); }
    void Show(Object& element);            // scrolls until it can be seen
    bool IsRolling() const;                // by itself, too fast to aim at what is in it
    void Raise(Kind kind, const Pointer& pointer) override;
    bool TakesDrag(Vec2 direction) const override;
    void OnEnabled() override;
    void OnTick() override;

private:
    void Place();
    Vec2 offset, velocity;                 // units, units a second
    Vec2 dragStart;                        // of the running drag
    float unmoved = 0;                     // s, since the finger moved last
    int finger = 0;                        // that drags; another one may lie on the list, too
    bool isDragged = false;
};

class Mask : public Component {};          // children are cut at its rectangle

// Places shown children in rows, columns or a grid; hidden ones leave no gap. A child that stretches across keeps doing so.
// With flow="Apart" they keep their places, and only its height follows: what hangs from its upper edge, a gap, and what
// stands on its lower one.
class LayoutGroup : public Component {
public:
    FIELD(std::string, flow, "Column");    // "Row", "Column", "Grid", "Apart"
    FIELD(float, gap, 2);
    FIELD(Vec2, cell, Vec2{0, 0});         // of a grid; 0: the size of its first child
    FIELD(int, columns, 0);                // of a grid; 0: as many as fit
    FIELD(float, left, 0);
    FIELD(float, right, 0);
    FIELD(float, top, 0);
    FIELD(float, bottom, 0);
    FIELD(TextAlign, align, TextAlign::TopLeft);
    FIELD(bool, fits, false);              // its own length follows its children
    FIELD(bool, fitsAcross, false);        // its own breadth
    void Arrange();                        // now, not before the next picture

private:
    float HeightApart() const;
};

class Interface {
public:
    // Who presses on in haste means the same thing each time. What comes meanwhile is spared for a moment.
    static constexpr double stubborn = 0.8;                // s, after which a hasty one has seen what is there now

    static void Update();                                  // a step of the frame: touches become events
    static Ref<Object> Topmost(Vec2 screen);               // what a touch there would hit, or none
    struct Pressable {
        std::string name;                                  // "Card_#" is listed by its place in the row: "Card_2"
        Vec2 screen;
        Ref<PointerEvents> control;
    };
    static std::vector<Pressable> Buttons();               // what a touch would press now
    static void Opened(Object& window);                    // nobody who taps on in haste has seen it yet
    static void Stepped(const Object& buttons);            // the last tap was a step, and the next one on these may be, too
    static void Settle(Object& element);                   // brings sizes that follow from the content up to date
    static void Draw();
};

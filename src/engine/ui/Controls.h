#pragma once

#include "engine/Event.h"
#include "engine/ui/Canvas.h"

struct Pointer {
    int finger = 0;
    Vec2 position;             // window pixels
    Vec2 start;
    Object* pressed = nullptr; // what the press hit
    bool isScrolling = false;  // the press became a scroll: it clicks nothing
};

// Touches of one element. A touch enters on pressing and exits on lifting or sliding off; a click is a release over the
// pressed element. Listeners may remove themselves or all, or destroy the element, while they run.
class PointerEvents : public Component {
public:
    using Listener = std::function<void(const Pointer&)>;
    enum Kind { Down, Up, Enter, Exit, Click, BeginDrag, Drag, EndDrag, KindCount };

    void Listen(Kind kind, const Mortal* owner, Listener listener);
    void Replace(Kind kind, const Mortal* owner, Listener listener);  // the only one of its kind from now on
    void Clear(Kind kind);
    void Clear();
    void Raise(Kind kind, const Pointer& pointer);

    struct Entry { Kind kind; Ref<const Mortal> owner; Hold hold; std::shared_ptr<const Listener> call; };

private:
    std::vector<Entry> listeners;
};

class Selectable : public PointerEvents {
public:
    FIELD(bool, interactable, true);
    FIELD(Color, disabledTint, (Color{0.55f, 0.55f, 0.6f, 1}));
    FIELD(float, pressedScale, 0.94f);
    bool IsInteractable() const;       // also by its canvas groups
};

class Button : public Selectable {
public:
    FIELD(std::string, click, "");         // an operation of the nearest parent that has it: click="ClosePopup"
    FIELD(std::string, argument, "");
    FIELD(std::string, sound, "Button");

    void OnClick(const Mortal* owner, std::function<void()> action);  // one more
    void ReplaceClick(const Mortal* owner, std::function<void()> action);
    void ClearClick() { Clear(Click); }
    void Press();                          // as a touch would
    void OnCreated() override;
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
    FIELD(std::string, change, "");        // an operation of the nearest parent that has it, called with the value

    float Value() const { return value; }
    void Value(float newValue);            // raises ValueChanged
    void SetSilently(float newValue);
    Event<float> ValueChanged;
    void OnCreated() override;
};

class Toggle : public Selectable {
public:
    FIELD(bool, isOn, false);
    FIELD(Ref<Object>, mark, nullptr);     // shown while on
    FIELD(std::string, change, "");

    bool IsOn() const { return isOn; }
    void IsOn(bool on);
    void SetSilently(bool on);
    Event<bool> ValueChanged;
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
    static bool HasFocus();                // keys do not steer the hero meanwhile
    Event<const std::string&> Changed, Submitted;
    void OnCreated() override;
    void OnTick() override;

private:
    std::string value;
};

// Moves its first child, which is larger than it, with the finger; parts outside are neither drawn nor hit.
class ScrollView : public PointerEvents {
public:
    FIELD(bool, horizontal, false);
    FIELD(bool, vertical, true);

    Vec2 Offset() const;
    void Offset(Vec2 offset);
    void ToTop();
    void Show(Object& element);            // scrolls until it can be seen
    void OnCreated() override;
    void OnTick() override;

private:
    Vec2 velocity;
};

class Mask : public Component {};          // children are cut at its rectangle

// Places shown children in rows, columns or a grid; hidden ones leave no gap.
class LayoutGroup : public Component {
public:
    FIELD(std::string, flow, "Column");    // "Row", "Column", "Grid"
    FIELD(float, gap, 2);
    FIELD(Vec2, cell, Vec2{0, 0});         // of a grid; 0: the children's own sizes
    FIELD(int, columns, 0);                // of a grid; 0: as many as fit
    FIELD(float, left, 0);
    FIELD(float, right, 0);
    FIELD(float, top, 0);
    FIELD(float, bottom, 0);
    FIELD(TextAlign, align, TextAlign::TopLeft);
    FIELD(bool, fits, false);              // its own size follows its children
    void Arrange();
};

class Interface {
public:
    static void Update();                                  // a step of the frame: touches become events
    static Ref<Object> Topmost(Vec2 screen);               // what a touch there would hit, or none
    static std::vector<Ref<Object>> AllAt(Vec2 screen);    // front to back
    struct Pressable { std::string name; Vec2 screen; };
    static std::vector<Pressable> Buttons();               // what a touch would press now
    static void Draw();
};

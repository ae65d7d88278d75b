#include "ui/TextController.h"

#include "engine/Clock.h"
#include "framework/PelkorInput.h"
#include "world/SoundManager.h"

COMPONENT(TextController);

constexpr float restTime = 0.1f;  // s, after the finger has gone, so that it doesn't touch the next text, too

// Lets go of the controller, the sound and the text however the routine ends, also when it is stopped from outside.
class TextController::Typing {
public:
    Typing(TextController& controller, Ref<Text> text, const SoundClip& voice) : controller(&controller), text(text) {
        if (controller.typing) controller.typing->Finish();  // others cleared its flag
        controller.typing = this;
        controller.isTextControl = true;
        if (!services.Sound->sfxAudio) return;
        sound = services.Sound->sfxAudio;
        sound->loop = true;
        sound->clip = voice ? voice : services.Sound->textTypingSFX;
        sound->Play();
    }
    Typing(const Typing&) = delete;
    ~Typing() {
        Finish();
        if (controller->typing != this) return;
        controller->typing = nullptr;
        controller->isTextControl = false;
    }

    bool GoesOn() const { return text && text->ThisObject().IsActive(); }
    void Finish() {
        if (text) text->VisibleCharacters(-1);
        text = nullptr;
        if (!sound) return;
        sound->Stop();
        sound->loop = false;
        sound->clip = nullptr;
        sound = nullptr;
    }

private:
    Ref<TextController> controller;
    Ref<Text> text;
    Ref<AudioSource> sound;
};

static std::string WithoutColours(std::string text) {
    for (std::string_view tag : {"<#", "<color", "</color"})
        for (std::size_t start = 0; (start = text.find(tag, start)) != text.npos;) {
            const std::size_t end = text.find('>', start);
            if (end == text.npos) break;
            text.erase(start, end + 1 - start);
        }
    return text;
}

TextController::TextController() = default;

Routine TextController::TextControl(Ref<Text> text, std::vector<std::string> lines, bool skip, bool autoEnd, SoundClip voice) {
    auto isShown = [](const Ref<Text>& label) { return label && label->ThisObject().IsActive(); };
    if (!isShown(text)) co_return;
    if (isTextControl) co_await While([this] { return isTextControl; });
    if (!isShown(text) || lines.empty()) co_return;

    Typing typed(*this, text, voice);
    const bool isShadow = text->ThisObject().name.find("Shadow") != std::string::npos;
    for (const std::string& line : lines) {
        text->Set(isShadow ? WithoutColours(line) : line);
        const int letters = text->Characters();
        const auto tags = std::ranges::count(line, '<');
        double length = intervalForCharacterDisplay * static_cast<double>(letters + tags);
        const double start = Clock::RealTime();  // also in a paused game
        for (bool isRead = false; !isRead && typed.GoesOn();) {
            const double elapsed = Clock::RealTime() - start;
            const bool isHeld = PelkorInput::AnyInputIsPressed();
            if (elapsed >= length) {
                text->VisibleCharacters(-1);
                isRead = autoEnd || isHeld;
            } else if (skip && isHeld) {
                text->VisibleCharacters(-1);
                length = 0;
            } else {
                text->VisibleCharacters(std::max(static_cast<int>(elapsed / length * letters), 1));  // its box is never empty
            }
            co_await NextFrame;
        }
        if (!typed.GoesOn()) break;
    }
    typed.Finish();
    co_await While([] {
        return PelkorInput::TouchCount() > 0 || PelkorInput::IsPrimaryPointerPressed() || Input::IsHeld("Return") || Input::IsHeld("Keypad Enter");
    });
    co_await RealSeconds(restTime);
}

#pragma once

#include "engine/Sound.h"
#include "ui/Panel.h"

// What one of the people, an altar or a machine offers. It takes the place of the talk while it shows, with the person, his
// name and his line, and the talk ends with it; with endsTalk="false" it goes on. While `busy` can be seen, an effect plays:
// nothing else can be bought, and the window stays.
//
//     void KeyExchangePanel::KeyExchange() {
//         if (!IsShown(busy) && Buy({.items = {{SilverKey, 5}}}, give)) Celebrate(services.Sound->knightSFX);
//     }
class ServicePanel : public Popup {
public:
    void Back() override;
    void OnEnabled() override;

    FIELD(Ref<Object>, busy, nullptr);
    FIELD(bool, endsTalk, true);
    FIELD(Ref<Image>, above, nullptr);
    FIELD(Ref<Text>, said, nullptr);  // his line

    // What the player points at is told in a `Reading`, in place of the line.
    void Tell(const Sprite& picture, const std::string& name, const std::string& info);
    FIELD(Ref<Object>, reading, nullptr);

protected:
    void Celebrate(const SoundClip& sound);  // shows `busy` for a moment
    void Point(bool hasChosen);              // false: his line stands there again

private:
    bool isOfTalk = false;
    Routine ShowBusy();
};

#pragma once

#include "engine/ui/Controls.h"
#include "framework/Managers.h"

// The first picture: the game's name, while the scene where the player goes on is loaded behind it. That scene becomes
// active only with a game session of its own.
class Splash : public Component {
public:
    Splash();
    void OnFirstFrame() override;
    bool TryResolveRuntimeDependencies() const;
    Routine LoadAsyncSceneReady(std::string sceneName);

    FIELD(Ref<Text>, titleText, nullptr);
    FIELD(Ref<Text>, versionText, nullptr);
    FIELD(Ref<Slider>, loadSlider, nullptr);
};

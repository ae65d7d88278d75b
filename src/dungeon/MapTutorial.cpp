#include "dungeon/MapTutorial.h"

#include "data/StringManager.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/RoomExits.h"
#include "dungeon/Torch.h"
#include "engine/Tween.h"
#include "world/SoundManager.h"

COMPONENT(MapTutorial);

constexpr float betweenTorches = 0.7f, flareTime = 0.5f;  // s

void MapTutorial::OnFirstFrame() {
    services.PaletteSwap->CheckPalette(*this);
    ThisObject().Child("Enemy")->SetActive(true);
}

void MapTutorial::DoorSetting() {
    auto doors = DoorList;
    KeepOneExit(*services.Grid, doors, DoorList, doorList);
    if (!doors.empty()) MarkExit(*services.Grid, *doors[0]);
}

std::string MapTutorial::StageName() { return services.Strings->GetString("Tutorial"); }

// ---- Its torches ----

void MapTutorial::PutOutTorches() {
    for (auto& torch : TorchList) torch->ThisObject().SetActive(false);
}

Routine MapTutorial::LightTorches() {
    std::vector<Ref<Torch>> dark = TorchList;
    auto height = [](auto& torch) { return torch->ThisObject().Position().y; };
    std::ranges::sort(dark, {}, height);
    for (std::size_t i = 0; i < dark.size(); ++i) {
        if (i == 0 || height(dark[i]) > height(dark[i - 1])) {
            co_await Seconds(betweenTorches);
            services.Sound->PlayOneShotSFX(services.Sound->campFireSFX);
        }
        dark[i]->ThisObject().SetActive(true);
        dark[i]->lightTransform->LocalScale(0.1f);
        Tween::Scale(*dark[i]->lightTransform, dark[i]->lightTransformLocalScale, flareTime).SetEase(Ease::OutBack);
    }
}

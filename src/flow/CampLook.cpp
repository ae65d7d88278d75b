#include "flow/CampLook.h"

#include "data/ArcadeTypes.h"
#include "data/Pictures.h"
#include "dungeon/GridManager.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/Torch.h"
#include "flow/ArcadeManager.h"
#include "world/CampFire.h"

using Mode = ArcadeMode;
using Boss = ArcadeWaveBossType;

const std::vector<CampLook>& CampLook::All() {
    static const std::vector<CampLook> all{
        {"Floor", ArcadeManager::TileSkinIndex, {Mode::RageModePalace, Mode::RageModeAbyss, Mode::EnemyWave},
         [](int skin) { return services.PaletteSwap->campPalettes.at(static_cast<std::size_t>(skin)) + "_Floor_Moss_0"; },
         [](Map& room) { services.PaletteSwap->CheckPaletteLobby(room); }},
        {"Torch", ArcadeManager::TorchSkinIndex, {Boss::MightyGorgon, Boss::MightyVoidKnight, Boss::MightyGaurdian, Mode::RandomAlterPalace},
         [](int skin) { return PictureOf(ArcadeTorchSkin{skin}); },
         [](Map& room) { for (auto& torch : room.TorchList) torch->TryApplyCurrentSkin(); }},
        {"CampFire", ArcadeManager::CampfireSkinIndex, {Mode::ShacklesAlterPalace, Mode::RageModeAbyss},
         [](int skin) { return PictureOf(ArcadeCampfireSkin{skin}); },
         [](Map& room) { for (auto& fire : room.CampFireList) fire->SetSkin(ArcadeManager::CampfireSkinIndex); }}};
    return all;
}

CampLook::Win::Win(ArcadeMode mode) : isDone(ArcadeManager::arcadeClear[mode]), what(ArcadeManager::TitleOf(mode)), how("CampLookLocked_Mode") {}
CampLook::Win::Win(ArcadeWaveBossType boss) : isDone(ArcadeManager::arcadeWaveBossClear[boss]), what(Name(boss)), how("CampLookLocked_Boss") {}

bool CampLook::Has(int skin) const {
    return skin == 0 || (skin > 0 && skin < Count() && wins[static_cast<std::size_t>(skin - 1)].isDone == 1);
}

void CampLook::Wear(int skin) const {
    worn = Has(skin) ? skin : 0;
    if (services.Grid->curMap) putOn(*services.Grid->curMap);
}

#include <filesystem>

#include "Duel.h"
#include "enemies/Enemy.h"

// For the eyes: a fight in pictures, one each 0.4 s, against somebody who leaves the red cells, or, with FIGHTS=1, strikes back.
//     ONLY=Gorgon HP=0.3 SECONDS=20 build/tests --gtest_also_run_disabled_tests --gtest_filter='*BossPictures*'
// writes pictures/Gorgon_00.png and so on. HP is the share of his that he begins with.
TEST(BossPictures, DISABLED_Take) {
    const auto setting = [](const char* name, const char* otherwise) { return std::getenv(name) ? std::getenv(name) : otherwise; };
    const std::string boss = setting("ONLY", "DarkKnightGeneral");
    Duel duel(boss);
    Screen::Open(540, 960, true);
    for (auto& enemy : Camp::Room().enemyList) enemy->SetHP(static_cast<int>(std::stof(setting("HP", "1")) * static_cast<float>(enemy->MaxHP)));
    std::filesystem::create_directory("pictures");
    for (int i = 0; i * 0.4 < std::stod(setting("SECONDS", "12")); ++i) {
        duel.Play(std::getenv("FIGHTS") ? Duel::Fights : Duel::Dodges, 0.4, 1000);
        duel.play->Shot("pictures/" + boss + (i < 10 ? "_0" : "_") + std::to_string(i) + ".png");
    }
}

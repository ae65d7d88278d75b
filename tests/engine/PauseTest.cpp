#include <SDL.h>
#include <gtest/gtest.h>

#include <fstream>

#include "TemporaryFolder.h"
#include "engine/Component.h"
#include "engine/InputDevices.h"
#include "engine/Store.h"

namespace {

struct Diary : Component {
    void OnApplicationPause(bool isPaused) override { Store::SetText("diary", isPaused ? "hidden" : "shown"); }
};
COMPONENT(Diary);

void Tell(std::uint32_t event) {
    SDL_Event told{};
    told.type = event;
    SDL_PushEvent(&told);
    InputDevices::Read();
}

TEST(Pause, SavesWhatTheHooksWroteSinceTheSystemMayEndAHiddenGame) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    Object& writer = Object::Make("writer");
    writer.Add<Diary>();
    writer.SetActive(true);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Tell(SDL_APP_DIDENTERBACKGROUND);
    std::string onDisk;
    for (const char* copy : {"/store.1", "/store.2"}) {
        std::ifstream file(folder.path + copy);
        onDisk.append(std::istreambuf_iterator<char>(file), {});
    }
    EXPECT_NE(onDisk.find("hidden"), onDisk.npos);
    Tell(SDL_APP_WILLENTERFOREGROUND);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    Store::Close();
}

}  // namespace

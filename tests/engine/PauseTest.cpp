#include <SDL.h>

#include "TemporaryFolder.h"
#include "engine/Component.h"
#include "engine/InputDevices.h"
#include "engine/Store.h"
#include "engine/platform/NotificationService.h"

namespace {

struct Diary : Component {
    void OnApplicationPause(bool isPaused) override { Store::SetText("diary", isPaused ? "aside" : "back"); }
};
COMPONENT(Diary);

struct Lookout : Component {
    void OnApplicationFocus(bool hasFocus) override { seen += hasFocus ? "back " : "away "; }
    std::string seen;
};
COMPONENT(Lookout);

void Tell(std::uint32_t event) {
    SDL_Event told{};
    told.type = event;
    SDL_PushEvent(&told);
    InputDevices::Read();
}

}  // namespace

TEST(Pause, SavesWhatTheHooksWroteSinceTheSystemMayEndAGameThatLiesAside) {
    TemporaryFolder folder;
    const std::string save = folder.path + "/save", found = folder.path + "/found";
    std::filesystem::create_directory(save);
    Store::Open(save);
    Object::Make("Writer").Add<Diary>();
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Tell(SDL_APP_DIDENTERBACKGROUND);
    std::filesystem::copy(save, found);  // what the next start would find
    Tell(SDL_APP_WILLENTERFOREGROUND);
    EXPECT_EQ(Store::GetText("diary"), "back");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    Store::Open(found);
    EXPECT_EQ(Store::GetText("diary"), "aside");
    Store::Close();
}

TEST(Pause, HoldsBackNoReminder) {
    const auto reminders = NotificationService::Embedded();
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Tell(SDL_APP_DIDENTERBACKGROUND);
    reminders->Schedule({.title = "Gold", .time = DateTime::UtcNow()});
    SDL_Event back{.type = SDL_APP_WILLENTERFOREGROUND};
    SDL_PushEvent(&back);
    EXPECT_TRUE(InputDevices::SleepWhileHidden());
    EXPECT_TRUE(reminders->Scheduled().empty());
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST(Pause, BeginsWhenTheMachineHasSlept) {
    Lookout& lookout = Object::Make("Lookout").Add<Lookout>();
    InputDevices::NoticeSleep();
    lookout.seen.clear();
    DateTime::SetUtcNow(DateTime::UtcNow() + 1);  // a picture that took its time
    InputDevices::NoticeSleep();
    EXPECT_EQ(lookout.seen, "");
    DateTime::SetUtcNow(DateTime::UtcNow() + 60);
    InputDevices::NoticeSleep();
    InputDevices::NoticeSleep();
    EXPECT_EQ(lookout.seen, "away back ");
}

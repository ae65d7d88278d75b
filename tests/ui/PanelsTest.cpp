#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

#include "../Camp.h"
#include "data/InterfaceTypes.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/ObjectReader.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"

namespace {

std::vector<std::string> PanelNames() {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(ContentPath("panels")))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

}  // namespace

// Missing elements, unknown operations, pictures, sounds, values and texts: each with its file and line.
TEST(Panels, AreWrittenWithoutMistakes) {
    Object::Make("Texts").Add<StringManager>();
    for (const std::string& name : PanelNames()) {
        Loading loading;
        Object* root = ObjectReader::ReadTemplate(loading, "Panels/" + name, [](Object&) {});
        for (const std::string& problem : loading.problems) ADD_FAILURE() << problem;
        if (!root) continue;
        for (auto& control : root->AllBelow<Selectable>()) {  // by their names, programs know what a touch does
            const std::string& called = control->ThisObject().name;
            const auto bar = control.As<Slider>();
            const bool isNamed = called != "Object" && std::regex_match(called, std::regex("[A-Z][A-Za-z]*(_(\\w+|#))?"));
            EXPECT_TRUE(isNamed || (bar && bar->isBar)) << name << ": " << called;
        }
        Hooks::Discard(*root);
    }
}

// It closes them, except where an answer is wanted.
TEST(Panels, TheBackKeyBelongsToTheNewestWindow) {
    Camp camp;
    for (const std::string& name : PanelNames()) {
        const auto window = Assets::Template("Panels/" + name).CopyInactive(&services.Ui->ThisObject()).Find<Popup>();
        if (!window || name == "PausePanel") continue;
        window->Open();
        camp.play.Wait(0.5).Key("Escape").Wait(0.5);
        EXPECT_FALSE(IsShown(services.Ui->pausePanel)) << name;
        window->ThisObject().SetActive(false);
    }
}

// PICTURES=folder tests --gtest_filter='Panels.*' draws every panel for whoever writes one; PANEL=name only that one, and
// LANGUAGE=Germany in German, on one screen.
TEST(Panels, Pictures) {
    const char *folder = std::getenv("PICTURES"), *language = std::getenv("LANGUAGE");
    if (!folder) return;
    std::filesystem::create_directories(folder);
    int drawn = 0;
    struct Window { const char* name; int width, height; Rectangle safe; };
    const Window windows[] = {{"", 540, 960, {}}, {"_long", 540, 1200, {{0, 50}, {540, 1070}}}, {"_wide", 1000, 960, {}}};
    for (auto& window : windows) {
        if (language && *window.name) continue;
        Screen::Open(window.width, window.height, true);
        Screen::SafeArea(window.safe);
        Object& managers = Object::Make("Managers");
        managers.Add<StringManager>();
        if (language) managers.Add<Infomation>().SelectedLanguage(Parse<LanguageCode>(language).value_or(LanguageCode::USA));
        Object::Make("Camera").Add<Camera>().background = Color::Hex(0x4a416a);
        for (const std::string& name : PanelNames()) {
            if (const char* wanted = std::getenv("PANEL"); wanted && name != wanted) continue;
            Object& root = Object::Make("Canvas");
            root.Add<RectTransform>();
            root.Add<Canvas>();
            Object& panel = Assets::Template("Panels/" + name).Copy(&root);
            for (Object* child : panel.Children()) child->SetActive(true);
            panel.SetActive(true);
            for (int i = 0; i < 25; ++i) Engine::Frame(0.02);  // until it has opened
            EXPECT_TRUE(Screen::Save(std::string(folder) + "/" + name + window.name + ".png"));
            ++drawn;
            root.Destroy();
        }
        Hooks::DestroyTogether(std::vector(Hooks::Roots()));
    }
    Screen::SafeArea({});
    EXPECT_GT(drawn, 0) << "PANEL is the name of a file in content/panels";
}

#include "ui/ScreenShot.h"

#include "characters/Player.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"

COMPONENT(ScreenShot);

constexpr float share = 0.7f;  // of the game's width, across and down

Routine ScreenShot::TakeScreenShot(float delay, bool isFoeAbove) {
    co_await Seconds(delay);
    co_await EndOfFrame;
    const GameManager& game = *services.Game;
    const Ref<Player> hero = game.CurPlayer();
    if (!game.mainCamera || !hero || !Screen::IsOpen()) co_return;
    const auto width = static_cast<float>(Window::GameWidth(Screen::Width(), Screen::Height())), height = static_cast<float>(Screen::Height());
    const float left = (static_cast<float>(Screen::Width()) - width) / 2;  // a bar
    const auto side = static_cast<float>(MyMath::RoundToInt(width * share));
    const Vec2 middle = game.mainCamera->ToScreen(hero->ThisObject().Position());
    const Vec2 corner{std::clamp(middle.x - side / 2, left, left + width - side), std::clamp(middle.y - side / 2, 0.0f, height - side)};
    const Screen::Picture picture = Screen::CaptureWorld({corner, {side, side}});
    looksUp = isFoeAbove;
    screenShot = Sprite::Painted("LastMoment", picture.width, picture.height, picture.rgba.data());
}

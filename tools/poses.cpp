// Draws how states of content/animators move: poses OUT.png SwordMan:Hero:Attack,Move Monster_Slime:Jelly:Idle ...
// Each sprite gets a row, and each of its states twelve moments from its start to its end. A state with "!" faces right.
#include <iostream>

#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

constexpr int moments = 12, pixels = 96;  // in a row; of a tile

std::vector<std::string> Split(const std::string& text, char by) {
    std::vector<std::string> parts(1);
    for (char c : text) c == by ? parts.emplace_back() : parts.back() += c;
    return parts;
}

struct Row { std::string sprite, controller, state; };

void Draw(const Row& row, float y) {
    for (int i = 0; i < moments; ++i) {
        Object& place = Object::Make(row.state);
        place.Position({0.75f + 1.5f * static_cast<float>(i), y});
        auto& shadow = Object::Make("Shadow", &place).Add<SpriteRenderer>();
        shadow.sprite = "Shadow";
        shadow.sortingOrder = -1;
        auto& sprite = Object::Make("Body", &place).Add<SpriteRenderer>();
        sprite.sprite = row.sprite;
        auto& animator = sprite.ThisObject().Add<Animator>();
        animator.SetController(row.controller);
        animator.SetFloat("Direction", row.state.ends_with('!') ? 3 : 2);
        sprite.flipX = row.state.ends_with('!');
        animator.Play(row.state.substr(0, row.state.find('!')));
        animator.speed = 0;
        auto clips = animator.Clips();
        auto clip = std::ranges::find(clips, animator.StateName(), &Animator::Clip::name);
        // All run side by side, each as far as its place in the row.
        animator.speed = std::max(clip->length, 0.01f) * (static_cast<float>(i) + 0.01f) / (moments - 1);
    }
}

}  // namespace

int main(int count, char** words) {
    std::vector<Row> rows;
    for (int i = 2; i < count; ++i) {
        auto parts = Split(words[i], ':');
        if (parts.size() == 3)
            for (auto& state : Split(parts[2], ',')) rows.push_back({parts[0], parts[1], state});
    }
    if (rows.empty()) return std::cerr << "poses OUT.png SPRITE:ANIMATOR:STATE,STATE ...\n", 2;
    const float width = 1.5f * moments, height = 1.9f * static_cast<float>(rows.size());
    Screen::Open(static_cast<int>(width * pixels), static_cast<int>(height * pixels), true);
    auto& camera = Object::Make("Camera").Add<Camera>();
    camera.ThisObject().tag = "MainCamera";
    camera.ThisObject().Position({width / 2, height / 2});
    camera.size = height / 2;
    camera.background = Color::Hex(0x4a416a);
    for (std::size_t i = 0; i < rows.size(); ++i) Draw(rows[i], height - 1.5f - 1.9f * static_cast<float>(i));
    for (int i = 0; i < 100; ++i) Engine::Frame(0.01);
    return Screen::Save(words[1]) ? 0 : 1;
}

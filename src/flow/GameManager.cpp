#include "flow/GameManager.h"

#include "characters/Player.h"
#include "world/Pet.h"

// STAND-IN: knows its hero and pet; all else is missing.
COMPONENT(GameManager);

GameManager::GameManager() = default;
void GameManager::OnCreated() { Singleton::OnCreated(); }
void GameManager::OnEnabled() {}
void GameManager::OnFirstFrame() {}
void GameManager::OnTick() {}
void GameManager::OnDisabled() {}
void GameManager::OnDestroyed() {}

template <class T, class E>
static Ref<T> Selected(const std::vector<Ref<T>>& all, E type) {
    const auto index = static_cast<std::size_t>(type);
    return index < all.size() ? all[index] : nullptr;
}
Ref<Player> GameManager::CurPlayer() const { return Selected(playerList, selectedPlayerType); }
Ref<Pet> GameManager::CurPet() const { return Selected(petList, selectedPetType); }

bool GameManager::PlayerFindable() const {
    auto hero = CurPlayer();
    return hero && hero->ExistHP() && !hero->isHide;
}

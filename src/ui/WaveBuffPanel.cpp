#include "ui/WaveBuffPanel.h"

#include "characters/Player.h"
#include "data/Pictures.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(WaveBuffPanel);
COMPONENT(WaveBuffList);

static const Color inkOf[] = {Color::Hex(0xe8a878), Color::Hex(0xd4e4f4), Color::Hex(0xffd54f)};  // bronze, silver, master

static void ShowBuff(Object& card, ArcadeWaveBuff buff) {
    card.Child("Icon")->Find<Image>()->sprite = Sprite(PictureOf(buff.buffType));
    Text& name = *card.Child("Name")->Find<Text>();
    name.colour = inkOf[buff.level];
    name.Set(ArcadeManager::GetWaveBuffName(buff));
    card.Child("Info")->Find<Text>()->Set(ArcadeManager::GetWaveBuffText(buff));
}

void WaveBuffPanel::OnEnabled() {
    Popup::OnEnabled();
    isAside = false;
    Start(Deal());
}

void WaveBuffPanel::Refresh() {
    const ArcadeManager& arcade = *services.Arcade;
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (arcade.arcadeWaveBuffList[i].buffType != ArcadeWaveBuffType::Total) ShowBuff(*cards[i], arcade.arcadeWaveBuffList[i]);
    others->SetActive(!arcade.isBuffChagne);
    taken->interactable = !arcade.selectedArcadeWaveBuffList.empty();
}

// They slide in from the right, one after the other. Whose thumb still swipes as in the fight takes none unread.
Routine WaveBuffPanel::Deal() {
    constexpr float slide = 0.4f, next = 0.15f, way = 144, rest = 0.4f, patience = 1.5f;
    isDealt = false;
    float arrival = slide;
    for (auto& card : cards) {
        Tweens::Kill(*card), card->LocalPosition({way, 0});
        Tween::LocalMoveX(*card, 0, slide).SetEase(Ease::OutBack).SetDelay(arrival - slide);
        arrival += next;
    }
    arrival -= next;
    for (float time = 0, still = 0; time < arrival || (still < rest && time < patience); co_await NextFrame) {
        time += Clock::delta;
        still = Input::IsPointerHeld() ? 0 : still + Clock::delta;
    }
    isDealt = true;
}

// Who has just fallen gets nothing of them: they wait until he stands again.
void WaveBuffPanel::Take(int card) {
    if (!services.Game->CurPlayer()->ExistHP() || !std::exchange(isDealt, false)) return;
    services.Arcade->SelectWaveBuff(services.Arcade->arcadeWaveBuffList.at(static_cast<std::size_t>(card)));
    Close();
}

void WaveBuffPanel::Others() {
    if (!isDealt) return;
    services.Arcade->SetWaveBuff();
    Refresh();
    Start(Deal());
}

void WaveBuffPanel::OpenTaken() { services.Ui->Get<WaveBuffList>().Open(); }

void WaveBuffPanel::Back() {
    isAside = true;
    Close();
}

void WaveBuffList::OnEnabled() {
    const auto& taken = services.Arcade->selectedArcadeWaveBuffList;
    ShowCopies(*rows, static_cast<int>(taken.size()));
    for (int i = 0; auto& buff : taken) ShowBuff(rows->Child(i++), buff);
    Popup::OnEnabled();
}

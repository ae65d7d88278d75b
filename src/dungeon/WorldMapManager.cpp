#include "dungeon/WorldMapManager.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "ui/UIManager.h"
#include "ui/WorldMapPanel.h"

COMPONENT(WorldMapManager);
COMPONENT(WorldMapPanel);

constexpr int crossroads = 1, palace = 8, abyss = 9;
constexpr float curtain = 0.5f, look = 0.3f, way = 1.5f, lift = 1.5f, nameFade = 0.5f, rest = 2;  // s

static bool IsByPassage() { return services.Grid->curMap->mapType == MapType::MapShortcut; }  // the dwarf's, which leaves from the crossroads

static int Before(int area) {
    if (area == abyss) return 0;
    if (IsByPassage()) return crossroads;
    if (area == palace) return services.Grid->FirstOfBranch() + 1;
    return area == services.Grid->FirstOfBranch() ? crossroads : std::max(area - 1, 0);
}

// On the way to there the hero has seen this one.
static bool IsKnown(int area, int index) {
    if (index == abyss) return false;
    if (index <= crossroads) return area < index;
    const int first = services.Grid->FirstOfBranch();
    return area <= crossroads || (!IsByPassage() && ((area == first && index > first) || (area == first + 1 && index == palace)));
}

Routine WorldMapManager::ChangeArea(int index) {
    services.Transitions->FloorTransitionOut();
    co_await Seconds(curtain);
    if (index < 0 || index > abyss) co_return;
    WorldMapPanel& panel = services.Ui->Get<WorldMapPanel>();
    const int from = Before(index);
    const std::string crossing = services.Strings->GetString("Intersection"), stage = services.Ui->GetStageText();
    panel.areaText->Set(from == crossroads ? crossing : index == crossroads ? stage : services.Ui->GetPrevStageText());
    for (std::size_t area = 0; area < panel.areas.size(); ++area) {
        panel.Fog(area).colour.a = 0.95f;
        panel.Fog(area).ThisObject().SetActive(area != abyss && !IsKnown(static_cast<int>(area), index));
    }
    const Vec2 feet{0, 4};
    const Vec2 there = panel.areas.at(static_cast<std::size_t>(index))->at + feet;
    panel.hero->sprite = services.Game->CurPlayer()->thisRenderer->sprite;
    panel.hero->Rect()->at = panel.areas.at(static_cast<std::size_t>(from))->at + feet;
    panel.map->at.y = panel.Height(from);
    panel.ThisObject().SetAsLastSibling();
    panel.ThisObject().SetActive(true);
    worldMapObject = &panel.ThisObject();
    services.Transitions->FloorTransitionIn();

    if (index != from) {
        co_await Seconds(look);
        Tween::LocalMoveY(panel.map->ThisObject(), panel.Height(index), way);
        Tween::LocalMove(panel.hero->ThisObject(), there, way);
        co_await Seconds(index == abyss ? look : look + way);
    }
    if (index != abyss) Tween::Fade(panel.Fog(static_cast<std::size_t>(index)), 0, lift);
    Tween::Fade(*panel.areaText, 0, nameFade).OnComplete(this, [sign = panel.areaText, name = index == crossroads ? crossing : stage] {
        sign->Set(name);
        Tween::Fade(*sign, 1, nameFade);
    });
    co_await Seconds(rest);
    services.Transitions->FloorTransitionOut();
    co_await Seconds(curtain);
    panel.ThisObject().SetActive(false);
}

#include "bosses/HandedBoss.h"
#include "bosses/Mighty.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "meta/Infomation.h"

// The guardian. Out of the floor where the hero stands he lets stones shoot up; his hands do the rest.
class Boss_Gaurdian : public HandedBoss {
protected:
    void Fallen() override;
};
struct Boss_GaurdianLeftHand : LeftHand {};
struct Boss_GaurdianRightHand : RightHand {};
COMPONENT(Boss_Gaurdian);
COMPONENT(Boss_GaurdianLeftHand);
COMPONENT(Boss_GaurdianRightHand);

void Boss_Gaurdian::Fallen() {
    HandedBoss::Fallen();
    Infomation::SetFree(NPCType::BlackSmith);  // he was walled in behind him
}

// The mighty guardian. Four hands protect him, and he strikes his row and column, then both diagonals, to a beat: a step
// at a time is enough.
class Boss_MightyGaurdian : public Mighty<Boss_Gaurdian> {
protected:
    void StartAttacks() override;
    std::vector<NodeRef> Targets() override;
    Routine Strike(std::vector<NodeRef> cells) override;

private:
    bool isDiagonal = false;
};
struct Boss_MightyGaurdianLeftHand : LeftHand {};
struct Boss_MightyGaurdianRightHand : RightHand {};
COMPONENT(Boss_MightyGaurdian);
COMPONENT(Boss_MightyGaurdianLeftHand);
COMPONENT(Boss_MightyGaurdianRightHand);

void Boss_MightyGaurdian::StartAttacks() {
    isDiagonal = false;
    Mighty::StartAttacks();
}

std::vector<NodeRef> Boss_MightyGaurdian::Targets() {
    if (services.Grid->curMap->PlayerInSafeArea()) return {};
    std::vector<NodeRef> cells = CellsIn(isDiagonal ? Diagonals(ThisNode) : RowAndColumn(ThisNode));
    std::erase_if(cells, [this](const NodeRef& cell) {
        return cell == ThisNode || !cell->tile->IsItemDropTile() || cell->tile->IsBlockedTile() || cell->tile->IsDoor();
    });
    return cells;
}

Routine Boss_MightyGaurdian::Strike(std::vector<NodeRef> cells) {
    isDiagonal = !isDiagonal;
    return Mighty::Strike(std::move(cells));
}

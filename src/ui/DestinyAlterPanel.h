#pragma once

#include "data/NPCTypes.h"
#include "ui/ServicePanel.h"

// The altar of destiny: prince or princess, one of them is the dungeon's master. The other one costs a fortune.
class DestinyAlterPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Choose(DungeonMaster master);
    void Confirm();
    OPERATIONS(Choose, Confirm);

    FIELD(Ref<Text>, question);
    FIELD(Ref<Object>, masters);               // by DungeonMaster
    FIELD(Ref<Button>, confirm);

private:
    DungeonMaster chosen = DungeonMaster::Prince;
};

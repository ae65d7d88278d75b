#pragma once

#include "ui/Panel.h"

// The tab of the four artifacts and the eight stones: how far each has come, and what it adds to the hero. It tells all of
// one while that is touched.
class ArtifactPanel : public Panel {
public:
    void OnCreated() override;
    void Refresh() override;

    FIELD(Ref<Object>, artifacts);
    FIELD(Ref<Object>, stones);

private:
    void ShowArtifact(int artifact);
    void ShowStone(int stone);
};

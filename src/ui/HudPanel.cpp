#include "ui/HudPanel.h"

COMPONENT(HudPanel);

void HudPanel::ShowShields(int count) {
    if (!shieldIcons || shieldIcons->ChildCount() == 0) return;
    while (shieldIcons->ChildCount() < count) shieldIcons->Child(0).CopyInactive(&*shieldIcons);
    for (int i = 0; i < shieldIcons->ChildCount(); ++i) shieldIcons->Child(i).SetActive(i < count);
}

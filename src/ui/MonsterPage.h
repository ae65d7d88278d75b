#pragma once

#include "ui/BookPanel.h"

enum class MonsterType : int;

// The monster book: who lives where, and how many of each kind he has slain.
class MonsterPage : public BookPage {
public:
    void OnCreated() override;
    void Refresh() override;

    FIELD(Ref<Object>, stages);                // its first child is copied: a name, how well it is known, slots

private:
    bool IsFound(int slot) const override;
    Entry About(int slot) const override;
    struct Monster { MonsterType kind; Ref<Image> stars; Ref<RectTransform> gauge; };
    std::vector<Monster> monsters;             // as `slots`
    struct Stage { Ref<Slider> known; std::size_t end; };  // behind its last monster
    std::vector<Stage> shown;
};

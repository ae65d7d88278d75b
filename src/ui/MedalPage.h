#pragma once

#include "ui/BookPanel.h"

// The medals, one for each kind of achievement, in six metals. Those of the highest metal bring three rewards.
class MedalPage : public BookPage {
public:
    void OnCreated() override;
    void Refresh() override;
    void Reward(int reward);                   // takes it, or tells what it will be
    OPERATIONS(Reward);

    FIELD(Ref<Object>, medals);
    FIELD(std::vector<Ref<Object>>, rewards);

private:
    bool IsFound(int slot) const override;
    Entry About(int slot) const override;
};

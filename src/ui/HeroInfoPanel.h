#pragma once

#include "data/PlayerTypes.h"
#include "ui/Panel.h"

// All that is to be known of the hero who is looked at: what he can do, what each level gives, and where he comes from.
class HeroInfoPanel : public Popup {
public:
    void OnCreated() override;
    void Refresh() override;
    void OnEnabled() override;

    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, subtitle);
    FIELD(std::vector<Ref<Object>>, difficulty);
    FIELD(std::vector<Ref<Image>>, medals);    // by MedalType; one tells of itself while it is touched
    FIELD(Ref<Text>, hp);
    FIELD(Ref<Text>, shield);
    FIELD(Ref<Text>, gaurd);
    FIELD(Ref<Text>, attack);
    FIELD(Ref<Text>, attackSpeed);
    FIELD(Ref<Text>, moveSpeed);
    FIELD(Ref<Object>, blow);                  // seen from above
    FIELD(Ref<Object>, skill);
    FIELD(Ref<Text>, passive);
    FIELD(Ref<Text>, active);
    FIELD(std::vector<Ref<Text>>, levels);
    FIELD(Ref<Text>, story);
    FIELD(Ref<ScrollView>, all);

private:
    void ShowStats(PlayerType hero) const;
};

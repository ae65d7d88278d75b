#pragma once

#include "combat/HeldBlessings.h"
#include "engine/Routine.h"
#include "meta/DarkShamanManager.h"
#include "ui/ServicePanel.h"

// The dark shaman's window, with one view at a time. What he has paid for and not chosen yet is there again when he comes back.
class DarkShamanPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Back() override;
    void DarkShamanAlterLikeOpen();
    void DarkShamanPresentOpen();
    void AlterLike();
    void AlterDislike();
    void DarkShamanCardOpen();
    void DarkShamanCardClose();
    void SelectDarkShamanCard(int card);
    void SelectDarkShamanBigCard();            // takes the one that he looks at
    void Pick(int place);
    void Choose();                             // those that he has picked
    OPERATIONS(DarkShamanAlterLikeOpen, DarkShamanPresentOpen, AlterLike, AlterDislike, DarkShamanCardOpen, SelectDarkShamanCard, SelectDarkShamanBigCard, Pick, Choose);

    using Parts = std::vector<Ref<Object>>;
    FIELD(Parts, chat);
    FIELD(Parts, like);
    FIELD(Parts, deal);
    FIELD(Parts, choice);
    FIELD(Ref<Object>, held);
    FIELD(Ref<Object>, leave);
    FIELD(Ref<Object>, goes);                  // on the answer: what he gives,
    FIELD(Ref<Object>, comes);                 // and what he gets for it
    FIELD(Ref<Object>, parts);                 // of the synergy that a blessing is a step to

    enum class View { Chat, Like, Deal, Choice };
    View Shown() const;

private:
    void Say(std::string_view line = {});      // none: what belongs to the view
    void Settle(const DarkShamanManager::Changes& changes);
    void ShowCards();
    void ShowChoices();
    HeldBlessings::Step StepOf(AlterType blessing) const;
    static constexpr int none = -1;
    bool areCardsOpen = false;
    int chosen = none;                         // card
    std::vector<int> picked;
    RoutineHandle typing;
};

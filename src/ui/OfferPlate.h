#pragma once

#include "dungeon/Map.h"
#include "ui/InfoPopup.h"

// Tells what stands beside the hero: an altar or a gate, with all others of the same choice, or a statue. It lies above or
// below them, where it hides none, and follows them while the view moves.
class OfferPlate : public Panel {
public:
    struct Offer {
        InfoPopup::Info what;
        std::string more;                     // in gold: the synergy that it goes on with, or what opens a gate
        bool isNear = true;                   // else it is only there to compare
        bool operator==(const Offer&) const = default;
    };
    struct Heights { float low, high; };      // cells
    // What is near stays in sight in any case, all that is told of where the screen is high enough.
    void Tell(std::vector<Offer> told, Heights nearOnes, std::optional<Heights> all = {});
    void Close();
    bool Says(const std::string& more) const;  // he reads it there already
    void OnTick() override;

    FIELD(Ref<RectTransform>, plate);
    FIELD(Ref<CanvasGroup>, group);
    FIELD(Ref<Object>, offers);               // a row for each; the first one is copied

private:
    void GiveWay();
    std::vector<Offer> shown;                 // none: it is hidden, or fades away
    Heights near{}, whole{};
    Ref<Map> room;                            // where they stand
};

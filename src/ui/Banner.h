#pragma once

#include <deque>

#include "ui/InfoPopup.h"

// Something new slides in above the lower menu and goes again. Who touches it reads more. Several wait for each other.
//     services.Ui->Get<Banner>().Tell({"FoundRelic", {picture, name, info}});
class Banner : public Panel {
public:
    struct News {
        std::string key;                     // of the text over its name
        InfoPopup::Info what;
        int marks = 0;                       // up to 3, for what is known in steps
        std::function<bool()> isStillSo = [] { return true; };  // asked until it has been read
    };
    void Tell(const News& news);

    FIELD(Ref<RectTransform>, strip);
    FIELD(Ref<Image>, picture);
    FIELD(Ref<Text>, heading);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Object>, marks);

private:
    Routine Show();
    bool IsPlaceTaken() const;
    std::deque<News> waiting;                // the first one is shown
};

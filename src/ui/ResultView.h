#pragma once

#include "ui/Panel.h"

// What has just been won stands large in the light, under a ribbon, and the window tells of it: a new hero, a new skin, pieces,
// a level. It is his already, so any touch ends this at once.
//
//     co_await services.Ui->Get<ResultView>().Show({.news = "NewHero", .picture = "Portrait_Samurai", .name = name, .about = subtitle,
//                                                   .facts = {{"UI_Sword", passive}, {"UI_Hand", active}}});
class ResultView : public Popup {
public:
    struct Fact { Sprite picture; std::string text; };
    struct Pieces { int before = 0, now = 0, most = 0; };
    struct Ahead { std::string text; int gold = 0; };
    struct Result {
        std::string news;               // the ribbon's text, by its id
        Sprite picture;
        std::string name, about = "";   // as they are shown
        int stars = -1, plusStars = 0;  // of five; -1: none are shown
        std::vector<Pieces> pieces = {};  // a bar that fills, once for each level: a full one wins another star
        std::vector<Fact> facts = {};   // up to two
        std::optional<Ahead> ahead = {};  // what the next level brings, and its price if gold buys it
        std::string answer = "Welcome"; // what he says to it, by its id
    };
    Routine Show(Result result);
    void Refresh() override;

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, news);
    FIELD(Ref<Text>, about);
    FIELD(std::vector<Ref<Image>>, stars);
    FIELD(Ref<Slider>, pieces);
    FIELD(Ref<Text>, count);
    FIELD(std::vector<Ref<Object>>, facts);
    FIELD(Ref<Object>, ahead);
    FIELD(Ref<Text>, answer);

private:
    Routine Fill(std::vector<Pieces> bars, int level);
    RoutineHandle filling;
    bool isLast = false;                // no level is left
};

#include "ui/PaperScreen.h"

#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/ObjectReader.h"
#include "engine/Tween.h"
#include "engine/ui/Elements.h"
#include "flow/TransitionManager.h"
#include "framework/LinkData.h"
#include "meta/Buy.h"
#include "meta/RewardOfferGrants.h"
#include "platform/PlatformSocial.h"
#include "platform/ProgressionFunnel.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/RevivePanel.h"
#include "ui/ScreenShot.h"
#include "world/SoundManager.h"

COMPONENT(PaperScreen);
COMPONENT(RunText);
COMPONENT(RunPicture);

constexpr float rolled = 28, besideScreen = 144, border = 30;                     // units
constexpr float slide = 0.5f, unroll = 0.7f, gap = 0.2f, result = 0.5f, pop = 0.1f, hurry = 0.2f;  // s
constexpr float stampTime = 1, stampFrom = 5, stampSize = 0.8f;
constexpr float iconRow = 118, iconArea = 34, largestIcon = 16;                   // units

// ---- What lines can tell ----

static std::vector<const ShownOfRun*>& All() {
    static std::vector<const ShownOfRun*> all;
    return all;
}
ShownOfRun::ShownOfRun(const char* name, std::string (*get)(const RunSummary& run)) : name(name), get(get) { All().push_back(this); }

const ShownOfRun* ShownOfRun::Find(std::string_view name) {
    const auto found = std::ranges::find_if(All(), [name](auto* shown) { return name == shown->name; });
    return found == All().end() ? nullptr : *found;
}

void Read(Loading& loading, const Value& value, const ShownOfRun*& field) {
    field = ShownOfRun::Find(value.text);
    if (!field) loading.Problem(value, "nothing of a run is called " + value.text);
}

static const ShortElement told("told", "RectTransform, Text, RunText", &PrepareElement);
static const ShortElement pictured("pictured", "RectTransform, Image, RunPicture", &PrepareElement);

// ---- The paper ----

Routine PaperScreen::Pause(float seconds) {
    const double end = Clock::time + seconds;
    co_await Until([this, end] { return isSkipped || Clock::time >= end; });
}

void PaperScreen::Roll(float height, float seconds) {
    Tweens::Kill(*paper);
    Tweens::Kill(*inside);
    const auto keepRodsApart = [this] { paper->size.y = std::max(paper->size.y, rolled); };
    Tween::Size(*paper, {paper->size.x, height}, seconds).SetEase(Ease::InOutBack).OnUpdate(this, keepRodsApart);
    Tween::Size(*inside, {paper->size.x, std::max(0.0f, height - border)}, seconds).SetEase(Ease::InOutBack);
}

std::vector<Ref<RunText>> PaperScreen::Lines() const {
    auto lines = ThisObject().AllBelow<RunText>();
    std::erase_if(lines, [](auto& line) { return !line->ThisObject().Parent()->ActiveSelf(); });
    return lines;
}

Routine PaperScreen::Show(RunSummary run) {
    const Ref<Button> ground = ThisObject().Child("Skip")->Find<Button>();
    ground->Enabled(true);
    answer = PaperAnswer::None;
    isOpen = isSkipped = false;
    if (retry) ShowWaysOut(run);
    for (auto& line : Lines()) line->Beside<Text>()->Set("");
    if (photo) {
        constexpr float higher = 10;  // the photograph is higher than its frame, which then shows the fallen boss and the hero's feet
        photo->sprite = services.ScreenCapture->screenShot;
        RectTransform::Of(photo->ThisObject())->AnchoredPosition({0, services.ScreenCapture->looksUp ? -higher : 0});
        photo->ThisObject().SetActive(bool(photo->sprite));
    }
    if (next) next->Set(services.Strings->GetString(run.HasRecord() ? "ResultLobby" : "ContinueAdventure"));
    for (auto& late : {stamp, share}) if (late) late->SetActive(false);
    if (board) board->SetActive(PlatformSocial::IsAuthenticated());
    ranking = run.board;
    for (auto& picture : ThisObject().AllBelow<RunPicture>()) {
        const std::string name = picture->of->get(run);
        picture->Beside<Image>()->sprite = Sprite::Exists(name) ? Sprite(name) : nullptr;
        picture->ThisObject().SetActive(false);  // until the line beside it is written
    }
    if (blessings) ShowBlessings(run.blessings);
    if (retry) ProgressionFunnel::RecordCurrent("result_shown", fmt::format("retry={:d};checkpoint={:d}", run.mayRetry, run.hasFire));

    paper->size.y = rolled;
    inside->size = {paper->size.x, 0};
    paper->at.x = -besideScreen;
    Tween::AnchoredMoveX(*paper, 0, slide).SetEase(Ease::OutBack);
    co_await Seconds(slide);  // nobody skips a paper that he hasn't seen
    isSkipped = false;
    co_await Pause(rest - slide);
    Roll(unrolled, unroll);
    co_await Pause(unroll);
    for (auto& line : Lines()) {
        co_await Write(line, run);
        co_await Pause(gap);
    }
    if (stamp && run.IsBest()) co_await Stamp();
    if (share) {
        share->SetActive(true);
        share->LocalScale(0);
        Tween::Scale(*share, 1, pop).SetEase(Ease::OutBack);
    }
    if (paper->size.y < unrolled) {
        Roll(unrolled, hurry);
        co_await Seconds(hurry);
    }
    isOpen = true;
    ground->Enabled(false);  // else Return goes there, if arrows have found it meanwhile
    Interface::Opened(paper->ThisObject());  // who has hurried it answers nothing yet
    services.Sound->BGMPlay(services.Sound->paperBGM);
    if (retry) ProgressionFunnel::RecordCurrent("result_ready");
}

Routine PaperScreen::Write(Ref<RunText> line, RunSummary run) {
    const std::string whole = line->of->get(run);
    for (auto& picture : line->ThisObject().Parent()->AllBelow<RunPicture>()) picture->ThisObject().SetActive(bool(picture->Beside<Image>()->sprite));
    const Ref<Text> text = line->Beside<Text>();
    if (const int number = line->counts ? std::atoi(whole.c_str()) : 0; number > 0) {
        const float seconds = number > 100 ? 2 : 1;
        const double start = Clock::time;
        while (!isSkipped && Clock::time < start + seconds) {
            text->Set(static_cast<int>(static_cast<float>(number) * Eased(Ease::OutQuad, static_cast<float>(Clock::time - start) / seconds)));
            co_await NextFrame;
        }
    }
    text->Set(whole);
    if (line->counts) co_await Pause(result);
}

Routine PaperScreen::Stamp() {
    stamp->SetActive(true);
    stamp->LocalScale(isSkipped ? stampSize : stampFrom);
    Tween::Scale(*stamp, stampSize, stampTime).SetEase(Ease::InQuart);
    co_await Pause(stampTime);
    Tweens::Kill(*stamp);
    stamp->LocalScale(stampSize);
}

// The run that goes on is the golden answer, else the next one. Who has given up wants the camp.
void PaperScreen::ShowWaysOut(const RunSummary& run) {
    for (auto& part : {fire, fireGold}) part->SetActive(run.hasFire);
    leave->SetActive(run.mayRetry);
    retry->SetActive(run.mayRetry);
    home->SetActive(!run.mayRetry);
    const float place = run.hasFire ? 64 : 118;  // units, beside the fire
    RectTransform::Of(*retry)->SizeDelta({place - 24, 20});
    RectTransform::Of(*home)->SizeDelta({place, 20});
    const Ref<Object> toCamp = run.mayRetry ? leave : home, onwards = run.hasFire ? fire : run.mayRetry ? retry : home;
    const Ref<Object> golden = run.GaveUp() ? toCamp : onwards;
    for (auto& button : {fire, retry, home, leave}) button->FindBelow<Image>()->sprite = Sprite(button == golden ? "UI_ButtonGold" : "UI_Button");
    fire->Child("Price")->Find<PriceTag>()->Show(isFireFree ? Price{} : Price{.items = {{InventoryItemType::Hourglass, 1}}});
}

// However many there are, all find their place: smaller icons, not fewer.
void PaperScreen::ShowBlessings(const std::vector<Sprite>& held) {
    const auto count = static_cast<float>(held.size());
    float size = largestIcon;
    while (std::ceil(count / std::floor(iconRow / size)) * size > iconArea) size -= 0.2f;
    const auto grid = blessings->Find<LayoutGroup>();
    grid->cell = {size, size};
    grid->columns = std::min(static_cast<int>(iconRow / size), static_cast<int>(held.size()));
    nothing->SetActive(held.empty());
    ShowCopies(*blessings, static_cast<int>(held.size()));
    for (int i = 0; const Sprite& picture : held) {
        Object& icon = blessings->Child(i++);
        icon.Find<Image>()->sprite = picture;
        RectTransform::Of(icon)->SizeDelta({size, size});
    }
}

void PaperScreen::Choose(PaperAnswer choice) {
    if (!isOpen) return Skip();  // a tap on a button hurries the writing, too
    if (answer != PaperAnswer::None) return;
    if (choice == PaperAnswer::Fire && isFireFree) {
        ProgressionFunnel::RecordCurrent("checkpoint_ad_requested");
        return RewardOfferGrants::CandleReviveReward();
    }
    if (choice != PaperAnswer::Fire || RevivePanel::Pay(1, "checkpoint_item")) Grant(choice);
}

void PaperScreen::Grant(PaperAnswer choice) {
    if (isOpen && answer == PaperAnswer::None) answer = choice;
}

void PaperScreen::Share() { Device::OpenLink(RecordOf<LinkData>("Forum").address); }
void PaperScreen::Board() { LeaderBoardObject::ShowOverlay(ranking); }

Routine PaperScreen::RollUp() {
    isOpen = false;
    Roll(rolled, unroll);
    co_await Seconds(unroll);
    Tween::AnchoredMoveX(*paper, besideScreen, slide).SetEase(Ease::InBack);
    co_await Seconds(slide);
    ThisObject().SetActive(false);
}

// ---- The lines ----

static std::string Hardship(const RunSummary& run) { return fmt::format("Lv.{:02}", run.level); }
static std::string Told(const std::string& key) { return key.empty() ? "" : services.Strings->GetString(key); }
static std::string Best(const RunSummary& run) {
    return run.end == RunEnd::ArcadeWon ? ClockText(run.bestTimeBefore) : std::to_string(run.bestBefore);
}

static const char* Branch(const RunSummary& run) {
    constexpr const char* branches[] = {"Gorgon", "Gaurdian", "VoidKnight", "StageAbyss"};  // and who guards it
    return branches[run.route >= 0 && run.route < 4 ? run.route : 0];
}
static std::string Route(const RunSummary& run) {
    return run.route == GridManager::byPassage ? Told("DwarfPassage") : services.Strings->GetString("ClearRoute", Told(Branch(run)));
}
static std::string Guard(const RunSummary& run) { return run.route == GridManager::byPassage ? "Portrait_Dwarf" : std::string("Monster_") + Branch(run); }

// A monster, a blessing that turned against him, or anything else
static std::string Slayer(const RunSummary& run) {
    if (run.cause.starts_with("AlterType_")) return "Alter_" + run.cause.substr(10);
    return (Parse<MonsterType>(run.cause.substr(0, run.cause.find('_'))) ? "Monster_" : "Cause_") + run.cause;
}

static std::string Lost(int points) { return points == 0 ? "0" : "-" + std::to_string(points); }

static const ShownOfRun lines[] = {
    {"Level", &Hardship},
    {"Hero", [](auto& run) { return run.hero; }},
    {"Place", [](auto& run) { return run.place; }},
    {"Time", [](auto& run) { return ClockText(run.seconds); }},
    {"Gold", [](auto& run) { return std::to_string(run.gold); }},
    {"FireGold", [](auto& run) { return fmt::format("{} → {}", run.purse, run.firePurse); }},
    {"Steps", [](auto& run) { return std::to_string(run.steps); }},
    {"Cause", [](auto& run) { return Told(run.cause); }},
    {"Slayer", &Slayer},
    {"Boss", [](auto& run) { return Told(run.boss); }},
    {"Felled", [](auto& run) { return "Monster_" + run.boss; }},
    {"Route", &Route},
    {"Guard", &Guard},
    {"Mode", [](auto& run) { return PictureOf(run.mode); }},
    {"GoldScore", [](auto& run) { return std::to_string(run.score.gold); }},
    {"KillScore", [](auto& run) { return std::to_string(run.score.kills); }},
    {"TimeScore", [](auto& run) { return Lost(run.score.time); }},
    {"MistakeScore", [](auto& run) { return std::to_string(run.score.mistakes); }},
    {"RouteScore", [](auto& run) { return "+" + std::to_string(run.score.route); }},
    {"LevelScore", [](auto& run) { return "+" + std::to_string(run.score.level); }},
    {"AbyssScore", [](auto& run) { return std::to_string(run.level) + " X 10"; }},
    {"Inherited", [](auto& run) { return Lost(run.inherited); }},
    {"ScoreBegins", [](auto& run) { return run.level == 0 ? Told("AbyssScoreBegins") : ""; }},
    {"Result", [](auto& run) { return std::to_string(run.Result()); }},
    {"Best", &Best}};

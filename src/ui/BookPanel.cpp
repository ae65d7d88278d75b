#include "ui/BookPanel.h"

#include "characters/SwipeDetector.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"

COMPONENT(BookPanel);

// ---- A page ----

void BookPage::AddSlot(Object& object, const std::string& name, const Sprite& picture) {
    const Slot slot{&object, object.Find<Image>(), object.Child("Picture")->Find<Image>()};
    slot.picture->sprite = picture;
    object.name = name;
    object.Find<Button>()->ReplaceClick(this, [this, i = static_cast<int>(slots.size())] { Look(i); });
    slots.push_back(slot);
}

void BookPage::OnEnabled() {
    chosen = none;
    Refresh();
}

void BookPage::Refresh() {
    for (int i = 0; const Slot& slot : slots) {
        Show(*slot.frame, i == chosen ? "UI_SlotSelected" : "UI_Slot");
        ShowFound(*slot.picture, IsFound(i++));
    }
}

void BookPage::Look(int slot) {
    chosen = slot;
    Tell(About(slot), IsFound(slot));
    Refresh();
}

void BookPage::Tell(const Entry& entry, bool isFound) const {
    BookPanel& book = services.Ui->Get<BookPanel>();
    book.Tell(entry.picture, entry.name, entry.info);
    ShowFound(*book.reading->Child("Icon")->Find<Image>(), isFound);
}

// ---- The window ----

static bool IsOpen(Book book) { return Infomation::IsFree(book == Book::Relics ? NPCType::Shaman : NPCType::MonsterScholar); }

void BookPanel::OpenAt(Book book) {
    shown = book;
    Open();
}

void BookPanel::OnEnabled() {
    ServicePanel::OnEnabled();
    Turn(shown);
}

void BookPanel::OnDisabled() {
    fight.Set(false);
    ServicePanel::OnDisabled();
}

void BookPanel::Turn(Book book) {
    shown = book;
    const std::string name(Name(book));
    for (Book each : Kinds<Book>()) {
        const auto i = static_cast<std::size_t>(each);
        Show(*tabs[i], IsOpen(each) || each == book);
        Show(*tabs[i]->Find<Image>(), each == book ? "UI_TabSelected" : "UI_Tab");
        Show(pages[i]->ThisObject(), each == book);
    }
    Point(false);
    Show(*above, pages[static_cast<std::size_t>(book)]->keeper);
    Show(*title, "Book_" + name);
    said->Set(services.Strings->GetString("Book_" + name + "_Info"));
}

void BookPanel::Refresh() {
    // Who reads can't dodge, nor those who come while he does. Behind a curtain time goes on, or it would never open.
    const bool isFight = services.Grid->curMap->HasFoes() && !services.Game->IsCovered();
    if (isFight && Clock::timeScale > 0) services.Input->CancelInterruptedInput();  // a charge may have slowed time
    fight.Set(isFight);
    BookPage& page = *pages[static_cast<std::size_t>(shown)];
    if (page.ThisObject().ActiveSelf()) page.Refresh();  // else it is made when it is turned to
}

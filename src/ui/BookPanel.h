#pragma once

#include "data/InterfaceTypes.h"
#include "data/Pictures.h"
#include "ui/Redraw.h"
#include "ui/ServicePanel.h"
#include "ui/Standstill.h"

// One of the books: a page that scrolls, with a slot for each thing that can be found. What isn't found yet is a dark shape.
//
//     void MedalPage::OnCreated() { AddSlots(*medals, Kinds<Achieve>(), "Medal_"); }
class BookPage : public Component {
public:
    void OnEnabled() override;
    virtual void Refresh();
    void Look(int slot);                       // tells of it below the page

    FIELD(std::string, keeper);                // whose book it is

protected:
    struct Entry { Sprite picture; std::string name, info; };
    virtual bool IsFound(int slot) const = 0;
    virtual Entry About(int slot) const = 0;

    struct Slot { Ref<Object> object; Ref<Image> frame, picture; };
    void AddSlot(Object& object, const std::string& name, const Sprite& picture);
    template <class E>
    void AddSlots(Object& list, const std::vector<E>& kinds, const std::string& prefix) {  // copies of its first child
        ShowCopies(list, static_cast<int>(kinds.size()));
        for (int i = 0; E kind : kinds) AddSlot(list.Child(i++), prefix + std::string(Name(kind)), Sprite(PictureOf(kind)));
    }
    void Tell(const Entry& entry, bool isFound = true) const;

    static constexpr int none = -1;
    std::vector<Slot> slots;
    int chosen = none;
};

// The window that holds all books. He leafs through those that are open to him.
class BookPanel : public ServicePanel {
public:
    void OpenAt(Book book);
    void Turn(Book book);
    OPERATIONS(Turn);
    void OnEnabled() override;
    void OnDisabled() override;
    void Refresh() override;

    FIELD(Ref<Text>, title);
    FIELD(std::vector<Ref<BookPage>>, pages);  // by Book, as are the tabs
    FIELD(std::vector<Ref<Object>>, tabs);

private:
    Book shown = Book::Monsters;
    Standstill fight;
};

#pragma once

#include "engine/ui/Canvas.h"

// For pages that are drawn anew ten times a second: only what has changed is written.
inline void Show(Object& object, bool isShown) {
    if (object.ActiveSelf() != isShown) object.SetActive(isShown);
}
inline void Show(Image& image, const std::string& picture) {
    if (image.sprite.Name() != picture) image.sprite = Sprite(picture);
}
inline void Show(Text& text, const std::string& key) {
    if (text.key != key) text.Key(key);
}
// Shows so many children of a list: copies of its first one, made when they are first needed.
inline void ShowCopies(Object& list, int count) {
    while (list.ChildCount() < count) list.Child(0).CopyInactive(&list);
    for (int i = 0; i < list.ChildCount(); ++i) Show(list.Child(i), i < count);
}
inline const Color unknown = Color::Hex(0x54487e);  // the tint of whom he hasn't won yet
// Things are of any colour: those that he hasn't found yet are dark violet, too.
inline void ShowFound(Image& image, bool isFound) { image.material = isFound ? nullptr : Material::Named("Unknown"); }

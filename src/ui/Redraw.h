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
inline const Color unknown = Color::Hex(0x54487e);  // the tint of whom he hasn't won yet
// Things are of any colour: those that he hasn't found yet are dark violet, too.
inline void ShowFound(Image& image, bool isFound) { image.material = isFound ? nullptr : Material::Named("Unknown"); }

#pragma once

#include "engine/Fields.h"

// Completes an element of a panel's file by its style, class, anchor and margin. For those who add elements:
//
//     static const ShortElement element("popup", "RectTransform, Image", &PrepareElement);
void PrepareElement(Loading& loading, Value& element, bool isNew);

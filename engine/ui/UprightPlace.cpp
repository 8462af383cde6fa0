/*
 * Swaps five layout values between these fields and the RectTransform whenever the screen turns
 * between upright and wide; taken says which side holds which, so each turn undoes the last.
 */
#include "engine/ui/UprightPlace.h"

#include "engine/object/Describe.h"
#include "engine/window/Screen.h"

DESCRIBE(UprightPlace, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta, taken)

void UprightPlace::Update() {
    if (taken == Screen::Upright()) return;
    taken = !taken;
    RectTransform& rect = *RectTransform::Of(*object);
    Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), middle = rect.Pivot();
    Vector2 position = rect.AnchoredPosition(), size = rect.SizeDelta();
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetPivot(pivot);
    rect.SetSizeDelta(sizeDelta);
    rect.SetAnchoredPosition(anchoredPosition);
    // What the element had just now is kept for the next turn, changes made at run time included.
    anchorMin = min, anchorMax = max, pivot = middle, anchoredPosition = position, sizeDelta = size;
}

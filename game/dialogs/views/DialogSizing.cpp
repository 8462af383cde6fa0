/*
 * Fits rectangles to the screen: one component anchors its object to the safe area, the other
 * sizes a panel within its parent. Both compare with the values of their last run and work again
 * only after a change.
 */
#include "game/dialogs/views/DialogSizing.h"

#include "engine/object/Describe.h"
#include "engine/window/Screen.h"

DESCRIBE(DialogSafeAreaFitter)
DESCRIBE(DialogResponsiveSizer, Parent, PreferredWidth, PreferredHeight, PreferredMaxHeight, MinimumHeight, Margin)

void DialogSafeAreaFitter::OnCreate() {
    // Keeps the defaults from being applied over values already given to Configure.
    if (!configured) Apply();
}

void DialogSafeAreaFitter::Configure(bool enabled, float padding) {
    useSafeArea = enabled;
    configured = true;
    extraPadding = std::max(padding, 0.0f);
    Apply();
}

void DialogSafeAreaFitter::Apply() {
    if (Screen::width < 1 || Screen::height < 1) return;
    Vector2 screen = Screen::Size();
    Rect area = useSafeArea ? Screen::safeArea : Rect(0, 0, screen.x, screen.y);
    RectTransform& rect = *RectTransform::Of(*object);
    // Anchors are fractions of the screen: an area from 100 to 1900 on a width of 2000 gives 0.05
    // and 0.95.
    rect.SetAnchors({area.x / screen.x, area.y / screen.y},
                    {(area.x + area.width) / screen.x, (area.y + area.height) / screen.y});
    rect.SetOffsets({extraPadding, extraPadding}, {-extraPadding, -extraPadding});
    lastSafeArea = Screen::safeArea;
    lastWidth = Screen::width;
    lastHeight = Screen::height;
}

void DialogSafeAreaFitter::Update() {
    if (!(lastSafeArea == Screen::safeArea) || lastWidth != Screen::width || lastHeight != Screen::height) Apply();
}

void DialogResponsiveSizer::OnCreate() { Refresh(); }

void DialogResponsiveSizer::Refresh() {
    RectTransform& rect = *RectTransform::Of(*object);
    if (!Parent) Parent = rect.ParentRect();
    if (!Parent) return;
    Vector2 room = Parent->Size();
    float width = std::max(200.0f, std::min(PreferredWidth, room.x - 2 * Margin));
    // The room counts as at least the minimum, so a very low parent is overrun rather than the
    // panel squashed.
    float minimum = std::max(1.0f, MinimumHeight), available = std::max(minimum, room.y - 2 * Margin);
    float maximum = PreferredMaxHeight > 0 ? std::min(PreferredMaxHeight, available) : available;
    // A maximum of 200 with a minimum of 240 lowers the minimum to 200, which keeps the range
    // valid.
    rect.SetSizeDelta({width, Clamp(PreferredHeight, std::min(minimum, maximum), maximum)});
    lastParentSize = room;
}

void DialogResponsiveSizer::LateUpdate() {
    if (Parent && !(Parent->Size() == lastParentSize)) Refresh();
}

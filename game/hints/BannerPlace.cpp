/*
 * Finds a free spot for the banner and glides it there. Begin() fixes the width for the present
 * text, picks a fresh place and jumps to it; Update() then watches what lies beneath and, when the
 * banner has to move, asks Find() for the nearest free place. `place` is kept in pixels while the
 * row moves in canvas units, so InRow() stands between the two. Begin() has to run again whenever
 * the text changes, since the size follows from it.
 */
#include "game/hints/BannerPlace.h"

#include <algorithm>
#include <optional>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/KeptInSight.h"
#include "game/interface/texts/TextSize.h"

DESCRIBE(BannerPlace, row, box)

void BannerPlace::Begin() {
    constexpr float Usual = 530, Widest = 900, TwoLines = 75;   // canvas units
    const bool isLong = box->Text->PreferredHeight(Usual - box->ExtraWidth) > TwoLines;
    box->FitEvenly(isLong && !Screen::Upright() ? Widest : Usual);
    screen = Screen::safeArea;
    speed = {};
    hidesFor = 0;
    Find(true);
    row->SetAnchoredPosition(InRow(place));
}

Vector2 BannerPlace::Size() const { return box->_rectTransform->Size() * row->GetCanvas()->ScaleFactor(); }

Vector2 BannerPlace::InRow(Vector2 pixels) const {
    const Vector2 top(Screen::Size().x / 2, Screen::Size().y);
    return (pixels - top) / row->GetCanvas()->ScaleFactor();
}

void BannerPlace::Find(bool anew) {
    constexpr float Gap = 10;   // canvas units around it
    const Vector2 room = Size() + 2 * Gap * row->GetCanvas()->ScaleFactor() * Vector2(1, 1);
    const std::optional<Vector2> now = anew ? std::nullopt : std::optional(place);
    // Each round asks for less: keep off all that must be seen, then only off what fades buttons,
    // then off the canvases alone. If even that leaves no room, the top middle of the safe area is
    // taken, whatever is there.
    for (const std::vector<Rect>& seen : {KeptInSight::Areas(), KeptInSight::Areas(false), std::vector<Rect>()}) {
        if (const auto free = ArrowsKeepOff::FreePlace(room, now, *box->object, seen)) return void(place = *free);
    }
    place = {Screen::safeArea.Center().x, Screen::safeArea.Max().y - room.y / 2};
}

bool BannerPlace::HidesSomething() const {
    constexpr float Rim = 20;   // canvas units: whoever reaches no farther beneath it is still seen
    const Vector2 inner = Size() / 2 - Rim * row->GetCanvas()->ScaleFactor() * Vector2(1, 1);
    const Rect own = Rect::FromCorners(place - inner, place + inner);
    return std::ranges::any_of(KeptInSight::Areas(), [&](const Rect& area) { return area.Overlaps(own); });
}

void BannerPlace::Update() {
    constexpr float Soon = 1, Lag = 0.12f;   // s
    if (!box->object->Active()) return;
    if (screen != Screen::safeArea) return Begin();   // a turned phone, a window that has grown
    const Rect own = Rect::FromCorners(place - Size() / 2, place + Size() / 2);
    const bool isCovered = std::ranges::any_of(ArrowsKeepOff::Beside(*box->object), [&](const Rect& area) { return area.Overlaps(own); });
    hidesFor = HidesSomething() ? hidesFor + Time::Delta() : 0;
    // The search doesn't reset hidesFor, so after 1 s of hiding something it is repeated every
    // frame until nothing is hidden.
    if (isCovered || hidesFor > Soon) Find(false);
    row->SetAnchoredPosition(SmoothDamp(row->AnchoredPosition(), InRow(place), speed, Lag, Time::RealDelta()));
}

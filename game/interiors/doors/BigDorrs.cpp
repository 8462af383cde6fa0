/*
 * Switches the sides of a garage between their closed and open objects; a side or object that
 * isn't set is passed over.
 */
#include "game/interiors/doors/BigDorrs.h"

#include "engine/object/Describe.h"
#include "game/interiors/doors/Doors.h"

DESCRIBE(BigDorr_Connector, GdyClosed, GdyOpen, Door, Open, Close)
DESCRIBE(BigDorrs, Up, Down, Left, Right)

void BigDorr_Connector::Open() {
    if (GdyClosed) GdyClosed->SetActive(false);
    if (GdyOpen) GdyOpen->SetActive(true);
}

void BigDorr_Connector::Close() {
    if (GdyOpen) GdyOpen->SetActive(false);
    if (GdyClosed) GdyClosed->SetActive(true);
}

void BigDorrs::WylaczSciane(Side direction) {
    const Ref<BigDorr_Connector>& side = direction == Side::Up ? Up : direction == Side::Down ? Down : direction == Side::Left ? Left : Right;
    if (!side) return;
    side->Open();
    // Up and Down only swap their objects; a Door is set open on Left and Right alone.
    if (side->Door && direction != Side::Up && direction != Side::Down) side->Door->SetOpen();
}

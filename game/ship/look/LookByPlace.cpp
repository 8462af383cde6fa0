/*
 * Picks one child from the parent's place, at the start and again when NaZbudowanieStatku fires
 * while it is enabled.
 */
#include "game/ship/look/LookByPlace.h"

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"

DESCRIBE(LookByPlace)

void LookByPlace::OnEnable() { Actions::NaZbudowanieStatku.Add(this, &LookByPlace::Choose); }
void LookByPlace::OnDisable() { Actions::NaZbudowanieStatku.Remove(this, &LookByPlace::Choose); }

void LookByPlace::Choose() {
    constexpr float Deck = 6, Step = 3;   // world units
    constexpr int StepsAside = 7;         // so many looks on is the next room beside it
    const Vector3 place = object->Parent()->LocalPosition();
    // At x 6 and y 12 the number is 2 + 7 * 2 = 16, so of three children the second shows. Adding
    // count keeps the index from being negative left of or below the origin.
    const int count = static_cast<int>(object->Children().size()), number = FloorToInt(place.y / Deck + 0.5f) + StepsAside * FloorToInt(place.x / Step + 0.5f);
    int index = 0;
    for (Object* look : object->Children()) look->SetActive(index++ == (number % count + count) % count);
}

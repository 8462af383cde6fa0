/*
 * Collects the spawn points below its object by tag, and drops outside points that have a wall too
 * near.
 */
#include "game/interiors/fights/SpamPoz.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"

DESCRIBE(SpamPoz, SpamPozystion, SpamPozOutside, MaskaScian, FindSpamPozInChilds)

void SpamPoz::OnCreate() {
    // Points entered by hand, in either list, turn the search off.
    if (SpamPozystion.empty() && SpamPozOutside.empty()) FindSpamPozInChilds();
}

void SpamPoz::FindSpamPozInChilds() {
    SpamPozystion.clear();
    SpamPozOutside.clear();
    auto walk = [this](auto&& self, const Object& top) -> void {
        for (Object* child : top.Children()) {
            if (child->tag == "SpamPoz" && child->ActiveSelf()) SpamPozystion.emplace_back(child);
            if (child->tag == "SpamPozOutside") SpamPozOutside.emplace_back(child);
            // It goes down through all levels, also below inactive children and below points
            // already found.
            self(self, *child);
        }
    };
    walk(walk, *object);
}

void SpamPoz::SprawdzamCzyJakiesSpamPozNieSaZablokowane() {
    constexpr float Above = 1000, Beside = 2;
    const ContactFilter walls(MaskaScian, false);
    for (const Ref<Object>& point : SpamPozOutside) {
        const Vector2 place = point->Position().XY();
        // Closed means a wall within 1000 above or within 2 to the left or right; below is not
        // looked at.
        const bool closed = Physics::Ray(place, {0, 1}, Above, walls) || Physics::Ray(place, {1, 0}, Beside, walls) || Physics::Ray(place, {-1, 0}, Beside, walls);
        if (closed) point->SetActive(false);
    }
    std::erase_if(SpamPozOutside, [](const Ref<Object>& point) { return !point->Active(); });
}

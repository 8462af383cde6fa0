#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/object/Asset.h"

class Skeleton;
struct ZalogantData;

// The persons there are: content/data/Crew/Looks.json.
class CrewLooks : public Asset {
public:
    struct Person {
        std::string hair;      // a skin "Wlosy/..."
        std::string face = "Glowa2_white";   // a skin "Glowy/..."
        Color suit;
        std::string room;      // likes to work there; empty: anywhere
        std::string before;    // the drawing that an older saved game names
    };
    std::vector<Person> persons;

    const Person& Find(const std::string& hair) const;   // the first one when there is no such
};

// What somebody of the crew looks like. His hair makes the person, with a thing on the helmet and a suit of his own; belt,
// collar and gloves have the colour of his trade: orange for workers, cyan for inventors.
class WygladPostaci {
public:
    static constexpr Color Worker{1, 0.6f, 0.1f}, Inventor{0, 1, 1};

    // Somebody who is neither of the crew nor of these; first who likes his room.
    static void LosujWyglad(ZalogantData& data, const std::vector<Shared<ZalogantData>>& others = {});
    static void ZadbajOWyglad(ZalogantData& data);          // if he has no looks yet
    static void WczytahWyglad(Skeleton& figure, const ZalogantData& data);   // dresses it like him
    static std::string WylosujJedneWlosy(const std::string& room, const std::vector<Shared<ZalogantData>>& others = {});
    static std::string WylosujJedenHelm(const std::string& hair);
};

#pragma once

#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class TilemapControl;

// Finds spots on the planet that is visited. All lists are one and the same, which the next call fills anew: use it at
// once or copy it. It is another one after DostepnePozycje.
class SpamPozNaPlanecie : public Component {
public:
    static inline Ref<SpamPozNaPlanecie> instance;

    Ref<TilemapControl> TilesZiemi, TilesKamieni;      // earth, rock
    LayerMask MaskaPlayera = LayerMask(0);             // the captain
    List<Vector3> DostepnePoycjeWordPos = New;         // the last result

    // --- On the ground and above it
    List<Vector3> DostepnePozycje();                   // in the air, two cells above earth
    List<Vector3> DostepnePozycje_NAD_Powierzchnia();  // the middle of the cell above a surface
    List<Vector3> DostepnePozycje_NA_Powierzchni();    // the middle of the surface's own cell
    List<Vector3> PozycjeNaPowierzchni();              // to stand on, with ground on both sides
    List<Vector3> PozycjeNaPowierzchniDlaStatku();     // for a ship to land, away from the captain

    // The middles of free cells from which one gets to him by so many steps, through his tunnels, too.
    std::vector<Vector3> WithinReach(Vector3 somebody, int leastSteps, int mostSteps) const;

    // --- In the open
    Vector3 PozycjaPozaMapaLeftTopRight();             // at an edge of the place, for arrivals
    List<Vector3> PozycjaPozaMApaKtoraNieKolidujeZZiemia();            // near the edges, away from the ground
    List<Vector3> PozycjaObjOWielkosciBezKolizjiNaGridzie(Vector2 size);   // for a thing of that size, away from the ground

    bool CzyCosJest(int x, int y) const;               // earth or rock in this cell
    bool CzyJestTamPlayer(int x, int y) const;

    void OnCreate() { instance = this; }

private:
    template <class Fits>
    List<Vector3> Collect(Fits fits, Vector3 offset);
};

#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class GeneratorPlanety;
class SO_Resource_Planet;
class So_Bibl_ResourcePlanet;
class TilemapControl;
struct PlanetCell;

// Puts deposits into a planet's ground.
class GenResourcWSkalach : public Component {
public:
    Ref<So_Bibl_ResourcePlanet> AllResources;
    Ref<::GeneratorPlanety> GeneratorPlanety;
    std::vector<Ref<TilemapControl>> TilemapControls;   // layers that may hold them

    // As many as fit, up to `Ilosc`. The seed chooses the cells; none of them has rock.
    void DodajResourcesDoPlanety(Zasoby::ItemType typ, int Ilosc, int GridX, int GridY, int SeedPlanety);
    // Shows the deposit that the cell holds.
    void SpamujZasoby(const Ref<SO_Resource_Planet>& resource, const Ref<TilemapControl>& layer, PlanetCell& cell);
};

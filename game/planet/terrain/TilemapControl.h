#pragma once

#include <unordered_map>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/common/fights/Contracts.h"
#include "game/common/fights/DamageInfo.h"
#include "game/save/records/PlanetCell.h"

class EfektRozw;
class GeneratorPlanety;
class Life;
class Material;
class SO_Resource_Planet;
class So_Bibl_ResourcePlanet;
class Sprite;
class Tilemap;

// Ground that is hit at points of the world.
class ITakeDamageGetPozOnGrid {
public:
    virtual ~ITakeDamageGetPozOnGrid() = default;
    virtual Vector3 GetPozOfCell(Vector3 PozHit) const = 0;   // the middle of the cell there, or of the nearest one
    virtual bool MogeKopac(Vector3 PozHit) const = 0;         // there is a cell, and it can be dug
};

// One layer of a planet's ground: earth, rock, or rock that nothing breaks. Cells have a life; what lies in them comes
// out when they break, and the ground is open in the same frame.
//   TilemapControl.cpp           hits, digging, breaking
//   TilemapControlReveal.cpp     what is seen of a cell: deposits, cracks
//   TilemapControlCollapse.cpp   quakes, and the end of the planet
class TilemapControl : public Component, public ITakeDamage, public ITakeDamageGetPozOnGrid {
public:
    Ref<Tilemap> tilemap;                              // none: the one on its object
    Ref<GeneratorPlanety> generPlaneta;
    PlanetCell::Rodzaj JakiRodzaj = PlanetCell::Rodzaj::Ziemia;   // what it is a layer of
    bool JestemZiemia = false;                         // the earth: it cracks, and its deposits decide how long a visit lasts
    int IDT = 0;                                       // its side, for whoever deals damage
    Ref<So_Bibl_ResourcePlanet> SoBiblResourcePlanet;
    Ref<Object> PregabLife;                            // template of a cell's middle, which shows its life
    std::vector<Ref<EfektRozw>> EfektNaHit, EfektNaRozwalony;   // hit, broken
    Ref<EfektRozw> EfektNaKraksy;                      // a crack or a deposit comes to light
    Ref<Sprite> hitCrack;                              // in a cell that was hit and holds
    Ref<EfektRozw> EfeknNaRozwPlanetyPiach, EfeknNaRozwPlanety; // sand that a quake throws up; the end

    Map<Cell, Shared<PlanetCell>> GridCellsDict;       // its live cells, in the order in which they came
    bool SpamujResource = true;                        // broken cells throw out what lies in them
    bool IsCollapsing() const { return collapsing; }   // nothing can be dug any more

    // --- Hits. False: nothing there can be broken.
    bool TryDamageCellAt(Vector3 worldPoint, const DamageInfo& damageInfo);
    // A blow of the hammer; `cellCenter` is where it struck. No crumbs of soil fly off ore: who strikes it throws chips.
    bool TryMineCellAt(Vector3 worldPoint, const DamageInfo& damageInfo, Vector3& cellCenter, bool& destroyed);
    void TakeDamage(DamageInfo& damageInfo) override;  // at its hit point, else where it came from
    int ID() const override { return IDT; }
    int HitPoints() const override { return LifeTemp; }   // of the cell hit last

    // --- Cells
    Vector3 GetPozOfCell(Vector3 PozHit) const override;
    bool MogeKopac(Vector3 PozHit) const override;
    Shared<PlanetCell> GetPlanetCellFromWorldPos(Vector3 worldPos) const;                     // none: none there
    Shared<PlanetCell> ZnajdzNajblizszyDostepnyCeilDoPozycjiZeSwiata(Vector3 cellPos) const;  // the nearest; looks at all
    void UsunKomorke(Cell key, bool playEffects);      // breaks it
    void Crumble(Vector3 place) const;                 // only shows and sounds so
    void Forget(Cell key);                             // takes tile, cell and what hangs on it away, and tells nobody
    void CleanAll();                                   // a new planet comes

    // --- What is seen of a cell
    std::unordered_map<Cell, Ref<Object>> ZespamowanyCenterObiekt;      // its middle, on which the next three hang
    std::unordered_map<Cell, Ref<Object>> ZespamowanySprajtZResourcem;  // deposit
    std::unordered_map<Cell, Ref<Object>> DodatkowyObiektyDict;         // what comes with the deposit
    std::unordered_map<Cell, Ref<Object>> ZespKreksy;                   // crack
    std::unordered_map<Cell, Ref<Life>> LifeDict;
    std::vector<Ref<Object>> OdslonieteSprajtyZResourcami;              // deposits that came to light
    std::vector<Ref<Object>> ZespRuda, ZespUranium;                     // deposits of ore and uranium; some may be gone
    void ZespamujSprajtaZResourcami(const SO_Resource_Planet& resource, PlanetCell& cell, Ref<Sprite> sprite, Ref<Material> material,
                                    bool RandObracaj, bool KolorujSpr, Color kolor);
    void ZespamujDodatkowyObjekt(PlanetCell& cell, const Ref<Object>& prefab, const SO_Resource_Planet& resource);
    void SpamujKreksy(PlanetCell& cell);
    void OdslonEwentualneResourcy(PlanetCell& cell);   // shows all that, once the cell isn't hidden any more
    void OdkryjUkryteWOkol(Cell Poz);                  // brings the hidden cells around it to light

    // --- The end of a visit
    void PrzedRozwalEfekt();                           // a quake about the captain
    void RozwalPlaneteEfektNaStart();                  // bursts about him, nothing breaks
    void RozwalPlanete();                              // the planet breaks up
    bool TryPlayCollapseEffects(Vector3 cellPosition, Vector3 playerPosition, float now);   // phones show fewer bursts

    void OnCreate();
    void LateUpdate();
    void OnDisable();

private:
    Shared<PlanetCell> Breakable(Vector3 worldPoint, const DamageInfo& damageInfo) const;
    void ApplyCellDamage(const Shared<PlanetCell>& cell, const DamageInfo& damageInfo, bool crumbs = true);
    void ZabijKomorke(const Shared<PlanetCell>& cell, Vector3 center, bool playEffects);
    void DropResource(PlanetCell& cell, Vector3 center);
    void SpamujPartikleLootDoPlayera(PlanetCell& cell, Vector3 center);
    Ref<Object> DodajCenterObjectZZyciem(const PlanetCell& cell);
    Ref<Object> PartOf(Cell at);
    Ref<Object> AddSprite(const PlanetCell& cell, const char* name, int order);
    void Migaj(PlanetCell& cell);
    void BackToNormalTile(Cell at);
    Tilemap& Seen() const;        // the earth, with all that lies in it
    void UsunAllZespPobiekt();
    void SprawdzamIleZostaloResourcow();
    Routine EfektlLosoWszystkieCellse(float jakDlugo, float distOdPlayera, size_t maxLiczba, Ref<EfektRozw> efektNaRz, bool RozwalKomorke);

    // What hangs on cells sleeps while its part of the planet is out of sight: there may be thousands.
    static constexpr int PartSize = 8;                 // cells a side
    std::unordered_map<Cell, Ref<Object>> parts;
    Cell sightLow, sightHigh;                          // first and last part in sight

    int LifeTemp = 100;
    bool collapsing = false;
    float nextMobileCollapseEffectTime = 0;
};

#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/HasIcon.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/ship/plants/RoomPlantGrowthSettings.h"
#include "game/sound/RoomAcousticsProfile.h"

class SpriteRenderer;
class Tile;
class Tilemap;

// A room of the ship or of a chain of rooms. It stands in its lower left corner. Its left wall lies in its first column of
// cells and its ceiling in its top row; its right wall and its floor lie just beyond, where the next rooms have theirs.
class Room : public Component, public HasIcon {
public:
    int Width = 0, Height = 0;                          // world units, whole cells
    Ref<SpriteRenderer> Tyl, TylMaska;                  // the back plate and its mask
    Ref<SpriteRenderer> RoomBoundry;                    // a picture of 1 x 1, scaled to the room; ask GetBounds
    std::vector<Ref<ConnectionPoint>> ConnectionPoints; // in the template's order
    Ref<ConnectionPoint> EnterConnectionPoints, ExitConnectionPoints;
    ConnectionPoint::ConnectionDirection ConnectonDirection = ConnectionPoint::ConnectionDirection::Up;   // of the way in
    bool UseTilemaps = false;                           // walls and floor are the tiles below
    Ref<Tile> TileRulePodloga, TileRule_ScianaFront_, TileRule_ScianaTyl_;
    Ref<Tilemap> Podloga, ScianyFront, ScianyTyl;       // floor and ceiling, side walls, what lies behind these
    bool NieMoznaUsuwacZeStatku = false;                // belongs to every ship and stays where it is
    Ref<Object> SzablonyDrzwiPoziome, SzablonyDrzwiPionowe;   // templates: a hatch in the floor, a door in a side wall
    bool MiejDrzwi = false;                             // aboard there are doors in its openings
    RoomPlantGrowthSettings PlantGrowth;
    RoomAcousticsProfile AcousticsProfile = RoomAcousticsProfile::Automatic;
    std::vector<Ref<Object>> ZespamowaneDrzwiPionowe;   // the doors put into its side walls, in that order

    Vector2 GetBoundry() const;                         // width and height in the world
    Bounds GetBounds() const;                           // in the world
    bool Contains(Vector2 place) const;
    bool HasInside(Vector2 place, float part) const;    // in the middle of what its walls leave free, so large a part of the room
    void PoWygenerowaniu();                             // hides its boundary
    Ref<Object> MakeIcon() override;                    // RoomIcon.cpp

    // --- Openings. A point may be none; then nothing happens.
    Cell PobierzSrodekPoziomejSciany(const Ref<ConnectionPoint>& connectionPoint) const;   // of the floor or ceiling at this point
    void WylaczSciane(const Ref<ConnectionPoint>& c_dorr);      // opens the wall there
    void WlaczSciane(const Ref<ConnectionPoint>& c_dorr);       // and closes it
    void PrzygotujScianePodZewnetrzneDrzwi(const Ref<ConnectionPoint>& connectionPoint);
    void OtworzPoziomePrzejscieWyjscia(const Ref<ConnectionPoint>& connectionPoint);
    void OtworzCalaSciane(const Ref<ConnectionPoint>& connectionPoint);            // the whole side
    void ZamknijCalaSciane(const Ref<ConnectionPoint>& connectionPoint);
    void OtworzCalaPoziomaSciane(const Ref<ConnectionPoint>& connectionPoint);     // only floors and ceilings
    void ZamknijCalaPoziomaSciane(const Ref<ConnectionPoint>& connectionPoint);
    void OtworzScianePomiedzyPunktami(const Ref<ConnectionPoint>& pierwszy, const Ref<ConnectionPoint>& drugi);
    void ZamknijScianePomiedzyPunktami(const Ref<ConnectionPoint>& pierwszy, const Ref<ConnectionPoint>& drugi);

    // --- Doors and neighbours
    Ref<Object> ZespamujDorr(const Ref<ConnectionPoint>& c_dorr);                  // a new door there; may be none
    void SpamDorrr(const Ref<ConnectionPoint>& c_dorr) { ZespamujDorr(c_dorr); }
    void PolaczonyZ(const Ref<ConnectionPoint>& Moje, const Ref<ConnectionPoint>& Obce);   // the points know each other
    void WylaczLeweDrzwiIWlaczSciany();                 // its first door goes, the wall at its first point closes

    // --- For whoever makes templates: they write down what follows from Width and Height
    void FindConnectionsPoints();
    void UpdateSize();
    void UpdatTileMap();
    void CleanAllGrids();
};

#pragma once

#include <vector>

#include "game/places/Generowanie_Miejsca.h"

class DungeonCrator;
class Ground_Shape;

// Two ruins on a strip of ground, with some open land between them. Whoever is to be beaten waits there. The stage and
// the level alone say what it looks like.
class Arena_NaPlanecie : public Generowanie_Miejsca {
public:
    int seedSeed = 0;
    std::vector<Ref<Object>> DungeCreatorPrefbs;          // templates of ruins; each carries a DungeonCrator
    std::vector<Ref<Object>> BokiGroundShapes;            // of the pieces at both ends
    Ref<Object> GroundShape;                              // of the pieces between them
    std::vector<Ref<Ground_Shape>> ZespamowaneGroundShapes;   // from left to right
    Ref<Object> Kontener;                                 // holds all that was built
    std::vector<Ref<DungeonCrator>> ZespamowaneDungeony;

    void StartGenerowanieMiejsca(int stage, int LewelT) override;
    void UsuwanieMiejsca() override;

private:
    Ref<Ground_Shape> Piece(const Ref<Object>& source, Vector3 place);
    void AddRuin(int number);
    void SetEdges();
    std::vector<Ref<Object>> EnemyPoints() const;
    void ShowWayIn();
};

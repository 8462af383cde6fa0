#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/planet/garden/Owoc.h"
#include "game/planet/garden/Roslina.h"

class Animator;

// Shows how far a plant has grown, and its fruit once it is ripe.
class GrowSystem : public Component, public IGrow, public OwocZebrany {
public:
    static constexpr int GrowthLayer = 1;                    // of its animator

    Ref<::Roslina> Roslina;
    Ref<Animator> Anim;
    std::string AnimClipGrow;                                // state that shows the growth: its start is a seed, its end a ripe plant
    std::vector<Ref<Object>> ObjDoWlaczeniaGdyDojrzaala;     // the fruit
    int SetIleMamOwocow = 3;                                 // so many are picked, then it begins anew
    bool AnimacjaDojrzewaniaOwocow = true;                   // they swell first

    void Grow(float growSkala) override;
    void Zebrany() override;

private:
    void Swell(const Ref<Object>& fruit);
    int ileMamOwocow = 0;
};

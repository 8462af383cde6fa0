#pragma once

#include <vector>

#include "engine/object/Component.h"

class Skeleton;
class SpriteRenderer;
class ZestawKolorow;

// Colours that belong together, others each time he comes.
class LosujKolor : public Component {
public:
    Ref<ZestawKolorow> zestawKolorow;
    std::vector<Ref<SpriteRenderer>> Sprajty;   // a colour of the set for each
    void Losuj();
    void OnEnable() { Losuj(); }
};

// One of the skins of a figure, for ever.
class LosujSkin : public Component {
public:
    Ref<Skeleton> AnimSkel;
    void RandomizeSkin();
    void Start() { RandomizeSkin(); }
};

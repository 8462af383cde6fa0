#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Sprite;
class SpriteRenderer;

// Shows one of several pictures.
class Ozdoba : public Component {
public:
    std::vector<Ref<Sprite>> RandSpritesToLoad;
    Ref<SpriteRenderer> SpriteRendKontener;            // where
    void Losuj(int Seed);
};

// The pictures below it. A thing that is chosen for a room gets others with each seed.
class ZestawOzdob : public Component {
public:
    std::vector<Ref<Ozdoba>> Ozdoby;
    void FindAllOzdoby() { Ozdoby = object->GetAllBelow<Ozdoba>(true); }
    void Losuj(int Seed);
};

#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"

class MyFunction;
class SpriteRenderer;
class UsunTloPodSpodem;

// One of the things that may stand in a place, with the rectangles that must be clear for it, and those that must touch
// something, as a lamp does a ceiling.
class ClearSpaceChecker : public Component {
public:
    bool BoundyKtoreMajaBycWKoliderzeEnable = false;                // it must touch something, too
    std::vector<Ref<SpriteRenderer>> boundryWScianie, boundary;     // must touch something; must be clear
    LayerMask MaskaZTlem = LayerMask::Of({OnLayer::BackWalls, OnLayer::Platforms, OnLayer::Earth});              // what is in its way
    Ref<Object> ObjektDoWlaczenia;                                  // what is shown
    std::vector<Ref<Object>> DodatkoweDoWlaczenia;                  // and what else
    LayerMask collisionLayerMask = LayerMask(0);                    // what it must touch
    bool IgonreObjectWithTag = false;
    std::vector<std::string> TagiDoIgnorowania;                     // objects tagged so are in nobody's way
    bool DebugOn = false;

    bool CheckCollision();                                          // true: it can't stand here
    bool Test() { return CheckCollision(); }
    void Show(bool on);
    void WylaczAllBoundry();
    void Inicjacja();                                               // for whoever makes templates: finds the rectangles by their tags
    static bool IsChildOf(const Ref<Object>& parent, const Ref<Object>& child);   // within ten levels

private:
    bool Blocks(const Object& other) const;
};

// Shows one of several things, the first that fits of those a seed draws. The same seed and the same order of choices in
// a place give the same things.
class SafeAreaRandomSelector : public Component {
public:
    enum class JakWlaczaj { PoWygengrowaniuDungeona = 0, PrzyWlaczeniu = 1, PrzyWlaczeniuZOpoznieniem = 2 };   // when the chain stands; when switched on; half a second later

    bool DebugOn = false;
    JakWlaczaj JakMaSieWlaczac = JakWlaczaj::PrzyWlaczeniu;
    std::vector<Ref<ClearSpaceChecker>> childrenBoundaries;         // all below it
    Ref<MyFunction> MyFunctionSkr;
    bool UsunTlo = false;                                           // the back wall under it goes first
    Ref<UsunTloPodSpodem> usunTloPodSpodem;

    void CheckRandomChild();

    void OnCreate();
    void OnEnable();
};

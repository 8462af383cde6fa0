#pragma once

#include <string>

#include "engine/object/Component.h"
#include "game/items/loot/Collect.h"

class AudioEvent_;
class MyFunction;

// A resource that lies about: a piece of ore, a can of fuel. Somebody takes it in his hands or on his tow line.
class ItemLoot : public Component, public ICollect {
public:
    Zasoby::ItemType CoDajeSet = Zasoby::Ruda;
    Ref<MyFunction> MyFunctionSet;
    ::SposobPrzenoszenia SposobPrzenoszeniaSet = ::SposobPrzenoszenia::Lina;
    bool GdySwojaPlanetaNioseWRekach = false;       // on his own planet he carries it in his hands
    bool CzyPrzyciagalnye = true;
    bool CzyMogaGoZbieracPomocincyT = true;
    Ref<AudioEvent_> OnCollectSound;
    AuthoredEvent<> OnZebranyT;
    Event<> OnZlapanyNaLine;                        // it hangs on a line now

    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    ::SposobPrzenoszenia SposobPrzenoszenia() const override;
    bool Przyciagalny() const override;
    Zasoby::ItemType CoDaje() const override { return CoDajeSet; }
    bool CzyMoogaGoZbieracPomocnicy() const override { return CzyMogaGoZbieracPomocincyT; }
    void Collect(Ref<Object> collector) override;
    void Usun();                                    // it leaves the world
    void PrzywrocMozliwoscZebraniaPoUpuszczeniu() { collectionCommitted = false; }   // it fell off a line

    void OnEnable();

private:
    bool collectionCommitted = false;               // somebody has it
    std::string achievementCollectionId;            // of this appearance: it counts once
};

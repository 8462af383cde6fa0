#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class BiblioBroni;
class MyFunction;

// They watch the enemies of a run.

// A weapon appears at some enemy when the captain has no shots left.
class SpamujNaboje : public Component {
public:
    Ref<MyFunction> MyFunctionsSkr;
    Ref<BiblioBroni> BronBibl;              // what he owns
    Ref<Object> PickUpSzablon;              // template of a weapon that lies about
    std::vector<Ref<Object>> Zespamowane;   // not yet taken

    void NowyLewelRozpoczety();
    void SpamujCo5Sek();
    void OnEnable();
    void OnDisable();
};

// With the last enemy the stage is done.
class StageFinishValidator : public Component {
public:
    Ref<MyFunction> MyFunctionsSkr;
    void WrogZabity(Ref<Object> Wrog);
    void AwaitRevival();   // of a captain who fell with it
    void OnEnable();
    void OnDisable();
};

// Enemies that were lost far away don't keep a stage from ending.
class UsunWrogowJesliSaZaDalekoODPlayera : public Component {
public:
    Ref<::MyFunction> MyFunction;
    void NowyLewelRozpoczety();
    void UsunWrogow();
    void OnEnable();
    void OnDisable();
};

// Praise for who beats many in a short time.
class EnemyLossMonitor : public Component {
public:
    Ref<MyFunction> myFunction;
    float interwalSprawdzania = 2;   // s
    int progZmniejszenia = 3;        // fewer enemies than before
    void SprawdzajStraty();
    void PochwalGracza();
    void Start();

private:
    int poprzedniaLiczbaWrogow = 0;
};

/*
 * Keeps a list of the bodies still left; when a report empties it, it raises the event, tells the
 * battle and logs, in that order.
 */
#include "game/enemies/ships/StatekZbiorczyKontroler.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/Statek2D.h"

DESCRIBE(StatekZbiorczyKontroler, OnCalyStatekZniszczony)

void StatekZbiorczyKontroler::ZarejestrujFragment(Ref<Statek2D> statek) {
    aktywneFragmenty.push_back(statek);
    statek->SetKontroler(this);
}

void StatekZbiorczyKontroler::ZglosZniszczenieFragmentu(Ref<Statek2D> statek) {
    if (juzZgloszony) return;
    std::erase(aktywneFragmenty, statek);
    if (!aktywneFragmenty.empty()) return;
    // Set before the event, so that a listener that reports again sets off no second announcement.
    juzZgloszony = true;
    OnCalyStatekZniszczony.Raise();
    if (BitwaKontroler::Instance) BitwaKontroler::Instance->ZglosZniszczenie(this);
    Log::Message("Caly statek zniszczony!", this);
}

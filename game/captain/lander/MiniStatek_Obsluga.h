#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class MyFunction;

// Sends the lander to collect the captain: it swings away, comes after him, takes in who fought beside him, then him.
// Where he boards it by himself they follow him in, and out again.
class MiniStatek_Obsluga : public Component {
public:
    static inline Ref<MiniStatek_Obsluga> instance;

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> statek;                           // the lander that is flown
    Ref<Object> Pomocnik;                         // template of a companion
    std::vector<Ref<Object>> PomocnicyZesp;       // the crew that came along
    float JakDlugoGoniePlayera = 0;               // s it has been after him

    // `PrzedWCiagnieciemPlayera` is called when it has reached him, `naZakonczenie` when he is aboard.
    void ZbierzGracza(Ref<Object> statekT, Ref<Object> player, std::function<void()> naZakonczenie, std::function<void()> PrzedWCiagnieciemPlayera = {});
    void SpamujPomocnikowNaPozycji(Vector3 Poz);  // the crew comes along, one after the other
    void Reset();                                 // the place is left
    void TakeCompanionsInto(const Ref<Object>& way);   // a door or a teleport
    bool Fetches(const Ref<Object>& one) const { return one && one == captain; }

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void GonGracza();                             // the timed steps
    void SprawdzDystans();
    void WciagnijGraczaDoStatku();
    void WciagajPomocnikowDoStatku();
    void WsiadaGracz();
    void UstawKamere();
    void NaKoniecWciagania();

private:
    Vector3 Place() const;                        // of the captain
    void CaptainBoarded();
    void CaptainLeft();
    void CompanionFell(Ref<Object> corpse, const std::string& name);
    std::vector<Ref<Object>> fallen;              // corpses of companions, taken along, too
    void DismissCompanions();
    Routine StepOut(Vector3 place);               // the companions, one after the other
    RoutineHandle companions;
    bool companionsInside = false;                // they followed him into the lander
    std::function<void()> naZakonczenie, PrzedWciagnieciemPlayera;
    Ref<Object> captain;
};

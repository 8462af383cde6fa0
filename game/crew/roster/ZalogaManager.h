#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

class ObslugaZachowania;
class Room;
class ShipRooms;
struct ZalogantData;

// Brings the crew of the saved game to life aboard, and writes back what became of them.
class ZalogaManager : public Component {
public:
    static inline Ref<ZalogaManager> instance;

    // Somebody works in that room.
    struct Job {
        std::string room;      // its template
    };

    Ref<Object> PrefabZalogant;                        // template
    Ref<ShipRooms> SO_ShipRooms;                       // where they live
    std::vector<Job> jobs;
    std::vector<Ref<ObslugaZachowania>> Zespamowani;   // the living ones

    void SpamujZalogeNaStatku();                       // all aboard, in a moment
    void SpamujCalaZalge();                            // who isn't there yet
    void StepOutOfLander(Vector3 lander, const Bounds& hangar);   // home from a trip
    Ref<ObslugaZachowania> SpamujZaloganta(Shared<ZalogantData> data);
    // The living, copies of a template, come along on a trip.
    static std::vector<Ref<ObslugaZachowania>> SpamujPomocnikowNaPlanecie(const Ref<Object>& companion, Vector3 place);
    static Ref<ObslugaZachowania> SpamujPomocnika(const Ref<Object>& companion, const Shared<ZalogantData>& data, Vector3 place);   // one; still switched off
    Ref<ObslugaZachowania> GetByZalogantData(const Shared<ZalogantData>& data) const;   // none: not aboard
    void UsunCalaZespZaloge();                         // out of the ship; the saved ones stay
    static void UsuwamUmarlychZalogantow();            // who died and wasn't revived is of the crew no more
    Ref<ObslugaZachowania> ZrobWynalazce();            // one of the workers becomes an inventor; none: there is no worker
    void UsunZalgantaNaPlanecie(const std::string& name);   // leaves the crew for good
    void DeleteZalogant();                             // the one who came last does
    void UsunZaloganta(const Ref<ObslugaZachowania>& member);   // he goes, but stays of the crew
    void UsuwamZEspamowaneZalogantowIKasuje();         // all who are aboard do
    void EvrybodyHappy();
    void DodajZycieZalogantom();                       // all healthy again, the dead too

    static constexpr int CrewReviveCost = 1;           // life shots
    Event<const std::string&> CrewRevived;             // his name
    static bool CanReviveCrew(const std::string& name);   // he is dead, and still of the crew
    bool TryReviveCrew(const std::string& name, bool spendLifeShot);   // aboard

    static Shared<ZalogantData> NewZalogantInicjacja();   // not yet of the crew
    static std::string TworzeImieZaglanta();              // nobody has it yet
    static Shared<ZalogantData> TrzoeNowegoZaloganta();   // a new member
    void StworzZalogantaDebug() { SpamujZaloganta(TrzoeNowegoZaloganta()); }   // and he is aboard at once
    void SworzZalogantaZOpoznieniem(float delay) { CallLater("StworzZalogantaDebug", delay); }
    Ref<ObslugaZachowania> TworzeZalogantaZKomory(Vector3 place, const Shared<ZalogantData>& data);   // climbs out of a pod there, and is of the crew

    void ZapiszDaneOZalodze();
    std::string WolnaPraca(const std::vector<Shared<ZalogantData>>& others = {}) const;   // a job's room where neither the crew nor one of these works; any one's when all are taken
    Ref<Room> WorkplaceOf(const ZalogantData& data) const;   // the first job's room for those without one
    static std::string WorkroomOf(const ZalogantData& data);   // its template's name, on trips too

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    static inline std::string firstJob;                // its room
};

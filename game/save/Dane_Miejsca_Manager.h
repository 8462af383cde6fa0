#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/object/Component.h"
#include "game/save/records/Dane_Miejsca.h"

class OB_ObiektyZespamowane;

// Holds what the objects of the current place keep: machines, plants, rooms, turrets, each under its own name and a
// suffix. The record joins the saved game at every full save. Loading a missing key gives 0, false, an empty text, list
// or record, or the current time, and stores nothing.
class Dane_Miejsca_Manager : public Component {
public:
    static inline Ref<Dane_Miejsca_Manager> instance;   // the newest

    Shared<Dane_Miejsca> dane_miejsca = New;   // the current place's record
    std::string NameMiejsca;                   // "MyShip", or the planet's name
    Ref<OB_ObiektyZespamowane> OB_ObiektyZaspamowanyScrOBj;   // saved objects that stand at the current place
    Ref<OB_ObiektyZespamowane> OB_MojejPlanety;               // those of the own planet

    void LoadDane();            // the record of the place called NameMiejsca, or an empty one
    void WyslijDaneDoDataCR();  // puts it into the saved game
    void KasujDane();           // forgets it, there and here

    void SaveInt(const std::string& Key, int Value);
    int LoadInt(const std::string& Key) const;
    void DeleteInt(const std::string& Key);
    void UsunDaneZInt(const std::string& Key) { DeleteInt(Key); }

    void SaveBool(const std::string& Key, bool Value);
    bool LoadBool(const std::string& Key) const;
    void UsunDaneZBool(const std::string& Key);

    void SaveFloat(const std::string& Key, float Value);
    float LoadFloat(const std::string& Key) const;
    void UsunDaneZFloat(const std::string& Key);

    void SaveString(const std::string& Key, const std::string& Value);
    std::string LoadString(const std::string& Key) const;
    void UsunDaneZString(const std::string& Key);

    void SaveListString(const std::string& Key, List<std::string> Value);
    List<std::string> LoadListString(const std::string& Key) const;
    void DeleteListString(const std::string& Key);

    void SaveListInt(const std::string& Key, List<int> Value);
    List<int> LoadListInt(const std::string& Key) const;
    void DeleteListInt(const std::string& Key);
    void UsunListInt(const std::string& Key) { DeleteListInt(Key); }

    void SaveDateTime(const std::string& Key, DateTime Value);
    DateTime LoadDataTime(const std::string& Key) const;
    DateTime LoadPastTime(const std::string& Key) const;   // when something began: now at the latest, even if the clock was set back since
    bool CzyJestDataTime(const std::string& Key) const;
    void DeleteDateTime(const std::string& Key);
    void UsunDaneZDataTime(const std::string& Key) { DeleteDateTime(Key); }

    // A crew member inside an object.
    void SaveZalogaData(const std::string& Key, Shared<ZalogantData> Value);
    Shared<ZalogantData> LoadZalogantData(const std::string& Key) const;
    void UsunZalogantData(const std::string& Key);

    // A crew member at the place.
    void LoadDaneOLudku(const std::string& name, Shared<ZalogantData>& zalogantdata) const;
    void UsunLudka(const std::string& name);

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    std::string loadedPlace;   // whose record it is; NameMiejsca may already be the next one
};

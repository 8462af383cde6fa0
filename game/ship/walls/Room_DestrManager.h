#pragma once

#include <functional>
#include <vector>

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class BoxLife;
class ForFix;
class MyShip_Spamer;
class ObiektZapisywalny;
class Room;
class RoomInfo;

// On a room of the ship: which blocks of its walls are broken, with a repair point on each. Saved with the ship.
class Room_DestrManager : public Component, public IUsun {
public:
    static constexpr int Order = -10;              // after RoomInfo has found the walls

    Ref<Room> room;
    Ref<RoomInfo> roomInfo;
    Ref<ObiektZapisywalny> obiektZapisywalny;
    List<int> ScianyKtoreSaRozwaloneID = New;      // the broken blocks, by their number in RoomInfo::Sciany
    List<int> LifeAllScian = New;                  // of all blocks
    Ref<Object> PrefabForix;                       // template of a repair point; carries ForFix
    Map<Ref<BoxLife>, Ref<Object>> Forix;          // the repair points

    bool CzySaJakiesRozwaloneSciany() const;       // is any wall broken?
    std::vector<Ref<ForFix>> RepairPoints() const;
    void OnScianaRozwalona(Ref<BoxLife> block);
    void SpamujObiektForFix(const Ref<BoxLife>& block);
    void Napraw(const Ref<BoxLife>& block);
    void OpenFor(const std::function<void()>& makeWay);   // takes blocks away: where holes were, none is left to mend
    void AktualizujRozwaloneScianyPoUpdate();      // its walls changed
    void AktualizajciaForFix();                    // forgets the repair points of walls that are gone
    void AktualizujLifeAllScian();
    void RozwalRandomSciany(int Ile);              // breaks so many; nobody falls through the floor

    void BeforeSaveZmienne();
    void LoadDane();
    void DeleteZmienne();

    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnCreate();
    void OnEnable();
    void Start();
    void OnDisable();

private:
    void Forget(const Ref<BoxLife>& block);
    int NumberOf(const Ref<BoxLife>& block) const;
    std::string Key(const char* what) const;
    Ref<MyShip_Spamer> Builder() const;
};

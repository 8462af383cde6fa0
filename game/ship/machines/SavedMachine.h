#pragma once

#include <string>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class Dane_Miejsca_Manager;
class ObiektZapisywalny;

// A machine that goes on where it was: it keeps what it is about in the saved game, under the name of the thing it stands in.
class SavedMachine : public Component, public IUsun {
public:
    Ref<::ObiektZapisywalny> ObiektZapisywalny;   // none: the nearest above

    const std::string& NameTegoObjektu() const;   // as saved games know it
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;
    void OnCreate();

protected:
    void BeginToSave();                           // with every saved game from now on, once it is loaded
    void SaveForTheLastTime();                    // the place may be left before the next save
    std::string Key(const std::string& what) const { return NameTegoObjektu() + what; }
    virtual void ZapiszDane(Dane_Miejsca_Manager& place) = 0;
    virtual void UsunDane(Dane_Miejsca_Manager& place) = 0;   // all that it ever saved
    bool loaded = false, removed = false;

private:
    void Save();
};

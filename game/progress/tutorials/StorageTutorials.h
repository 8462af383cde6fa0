#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/common/IUsun.h"
#include "game/progress/missions/Mission.h"

// Opens the storage of something for good; from then on the captain can carry it, too. Over as soon as it has begun.
class StorageTutorial : public Mission {
public:
    const char* const saved;   // set once the storage is open

    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override {}

protected:
    StorageTutorial(Zasoby::ItemType opens, const char* saved) : saved(saved), opens(opens) {}

private:
    const Zasoby::ItemType opens;
};

class Tu_Jadalnia : public StorageTutorial {
public:
    Tu_Jadalnia() : StorageTutorial(Zasoby::Mieso, "Tu_Gotowanie_") {}
};

class Tu_Gadzety : public StorageTutorial {
public:
    Tu_Gadzety() : StorageTutorial(Zasoby::Uranium, "Tu_Gadzety_") {}
};

// On a room: the first one of its kind starts such a tutorial.
class WlaczTutorial : public Component, public IUsun {
public:
    enum class Typ { Gotowanie, Gadzety };
    Typ JakiTyp = Typ::Gotowanie;

    void Start();
    void NKoniec();
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}
};

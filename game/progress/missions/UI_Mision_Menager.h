#pragma once

#include <string>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/progress/missions/MissionsManager.h"

class OknoZOpisem;
class VerticalLayoutGroupCustom;

// A column of small windows, one for each mission that tells how far it is.
class UI_Mision_Menager : public Component {
public:
    Ref<Object> OknoMessagePrefab;                 // template of one, switched off: OknoZOpisem, UITweener
    Ref<VerticalLayoutGroupCustom> GlownyKontener;
    Ref<::MissionsManager> MissionsManager;
    Map<Ref<Mission>, Ref<OknoZOpisem>> OknaMisji;

    void AddMisionToComplete(Ref<Mission> mission, const std::string& Tytul, const std::string& Opis);   // in place of its former window
    void UpdateTextWMisji(Ref<Mission> mission, const std::string& Tytul, const std::string& Opis);
    void Rewrite(Ref<Mission> mission, const std::string& line);   // and fits its window to it, if it has one
    void EfektPunchOknaMiji(Ref<Mission> mission);   // its line has changed
    void SkasujMisje(MissionsManager::MisionType typ);   // of the first running mission of that kind
    void Remove(const Ref<Mission>& mission);        // its window, if it has one
    void UsunWszystkieOkna();

    void Update();
};

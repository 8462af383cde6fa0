/*
 * Moves a crew member between work, hunger, sleep, defence and talk by his needs and by the state
 * of the ship. Entering one of the first four starts a behaviour tree through ObslugaZachowania,
 * and Update then watches for the moment to put another state in its place. The two talk states
 * start no tree here: they pass each call on to the conversation or the approach they hold.
 */
#include "game/crew/mind/IStanZachowania.h"

#include "engine/time/Time.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/WynalazkiMaker.h"

// Energia falls towards Tired, while Glod rises towards Hungry.
static constexpr float Tired = 15, Hungry = 80, Rested = 100;

void StanPracuje::WlaczZachowanie(ObslugaZachowania& obsluga) {
    const ZalogantData& data = *obsluga.ZalogantDataLoaded;
    if (data.JakaJednostkaJestem == ZalogantData::RodzajJednostki::Wynalazca) {
        // The workshop is looked up by his name. Without one he becomes a worker in his record as
        // well, and goes on to the ordinary tree below.
        if (Assets::Find<ShipRooms>("Ship/Rooms")->GetPokojWybalazkiByNamePracownika(data.Name.value_or(""))) return obsluga.WlaczZachowanieBH("IdzRobWynalazki_");
        obsluga.BadzPracownikiem();   // his workshop is gone
    }
    obsluga.WlaczZachowanieBH("StanPracuje_");
}

void StanPracuje::Update(ObslugaZachowania& obsluga) {
    obsluga.Pracuje();
    const ZalogantData& data = *obsluga.ZalogantDataLoaded;
    // Tiredness is tested first: with energy 15 and hunger 80 he goes to sleep, not to eat.
    if (data.Energia <= Tired) return obsluga.UstawStan<StanIdeSpac>();
    // The time of the last look starts at 0 in each new state, so nobody leaves to eat in the
    // first 15 s of game time.
    if (data.Glod < Hungry || Time::Now() - LastTimeGdySprawdzalCzyJestGlod <= 15) return;
    LastTimeGdySprawdzalCzyJestGlod = Time::Now();
    obsluga.WlaczKomunikat(obsluga.KomunikatGlodu);
    obsluga.UstawStan<StanChceJesc>();
}

void StanChceJesc::WlaczZachowanie(ObslugaZachowania& obsluga) { obsluga.WlaczZachowanieBH("StanChceJesc_"); }

void StanChceJesc::Update(ObslugaZachowania& obsluga) {
    ZalogantData& data = *obsluga.ZalogantDataLoaded;
    // He tires here too, by 1 a second, but grows no hungrier. With energy 45 and no rest he gives
    // up food for sleep after 30 s.
    data.Energia -= Time::Delta();
    if (data.Energia <= Tired) obsluga.UstawStan<StanIdeSpac>();
}

void StanIdeSpac::WlaczZachowanie(ObslugaZachowania& obsluga) {
    obsluga.WlaczKomunikat(obsluga.KomunikatSpiacy);
    obsluga.WlaczZachowanieBH("StanIdeSpac_");
}

void StanIdeSpac::Update(ObslugaZachowania& obsluga) {
    // AddOdpoczynek caps energy at 100, so this limit can just be reached.
    if (obsluga.ZalogantDataLoaded->Energia < Rested) return;
    obsluga.WlaczKomunikat(obsluga.KomunikatUsmiech);
    obsluga.UstawStan<StanPracuje>();
}

StanPodejdzDoRozmowy::StanPodejdzDoRozmowy(Ref<CrewConversationApproach> approach) : approach(std::move(approach)) {}
void StanPodejdzDoRozmowy::WlaczZachowanie(ObslugaZachowania&) { approach->Enter(); }
void StanPodejdzDoRozmowy::Update(ObslugaZachowania&) { approach->Tick(); }
void StanPodejdzDoRozmowy::WylaczZachowanie(ObslugaZachowania&) { approach->Release(); }

void CrewStates::ObronaStatku::WlaczZachowanie(ObslugaZachowania& obsluga) { obsluga.WlaczZachowanieBH("ObronaStatku_"); }

void CrewStates::ObronaStatku::Update(ObslugaZachowania& obsluga) {
    CzasOstatniegoSprawdzenia += Time::Delta();
    if (CzasOstatniegoSprawdzenia < CoIleSekSprawdzam) return;
    CzasOstatniegoSprawdzenia = 0;
    const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance;
    if (attacks && attacks->IsNear()) return;   // the radar has called them
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    // He stays at his post while such a mission runs. With no missions manager and no attack near
    // he goes back to work.
    if (!missions || !missions->CzyTakaMisjaJestWTrakcie(MissionsManager::MisionType::ObronaStatku)) obsluga.UstawStan<StanPracuje>();
}

StanRozmowa::StanRozmowa(Ref<CrewConversation> conversation) : conversation(std::move(conversation)) {}
void StanRozmowa::WlaczZachowanie(ObslugaZachowania&) { conversation->EnterPresentation(); }
void StanRozmowa::Update(ObslugaZachowania&) { conversation->Tick(); }
void StanRozmowa::WylaczZachowanie(ObslugaZachowania&) { conversation->Release(); }

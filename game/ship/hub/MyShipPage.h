#pragma once

#include <map>
#include <string>

#include "engine/math/Rect.h"
#include "game/places/Generowanie_Miejsca.h"

class EdytorMyShip;
class FeedbackPlayer;
class MyFunction;

// The ship as a place: what has to happen when the player comes aboard, when the captain or somebody of the crew dies
// there, and when the ship jumps to the next zone. MyShip_Manager rules it from then on.
class MyShipPage : public Generowanie_Miejsca {
public:
    static constexpr int Order = -50;    // the ship's record is there before anybody reads it
    static constexpr float ViewHeight = 24.2f;   // world units from top to bottom
    static inline Ref<MyShipPage> instance;

    Ref<EdytorMyShip> EdytorMyShipSkr;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> KameraDrag;              // the free view; off while the ship is being built
    Ref<Object> Plan;                    // the backdrop; its x tells the zone
    Ref<FeedbackPlayer> EfektNaPrzejscie;   // of a jump
    Bounds BoundsOfScen;                 // the ship and 30 cells around it
    int IleMozeBycRozwalpnychPkoji = 1;  // so many rooms may still break
    int IleLudkowMozeBycZabitychPodczasAtaku = 1;   // so many of the crew may die in an attack; then nothing hurts the others
    int ZabiCiLudkowieWAtakuNaStatek = 0;   // of the crew, since the ship was last defended
    bool ShowsTheDeadSoon = false;       // and until the screen opens on which they can be revived
    Ref<FeedbackPlayer> LaserIntro;      // of the opening
    std::map<std::string, Ref<Object>> ZwlokiZabitychPomocnikow;   // who lies dead aboard, by name

    void WczytajStaek();                 // builds the ship from the saved game
    void SetKamera();                    // to the first room
    Vector3 BackdropOf(int zone) const;  // where the backdrop stands in that zone, from 0
    void UstawTloNaStart(int KtoryLewel);   // puts it there
    void LimitView();                    // how far it may widen by itself: during an attack much farther
    void UpdateNumericBoundsOnCamera();  // the camera, the walls and the paths end where the ship does
    void UpdateNumericBoundsOnCameraDelley();   // the same, soon
    void WlaczTutorial();                // the opening begins

    // --- A jump to the next zone
    void EfektPrzejsciaDoNowejGalaktyki(int NowyLewel);   // asks for it; once is enough
    void PrepareCameraForZoneTransition();   // the whole ship, and nobody moves the view
    void NaKoniecPrzejscaDoNowejGalaktyki();   // the map

    // --- What is out of sight while rooms are built, and while the ship jumps
    void HideRzeczyPodczasBudowania();
    void UnHideRzeczyPodczasBudowania();
    void WylaczRzeczyNiePotrzebnePodczasPRzejscia();
    void WlaczRzeczyNiePotrzebneGdyPrzejscieDoNewLewel();

    void StartGenerowanieMiejsca(int, int) override {}
    void UsuwanieMiejsca() override;     // the crew goes

    void OnCreate() { instance = this; }
    void OnEnable();
    void Start();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    void MakeCaptain();
    void PlayerIsDead();
    Routine ReviveInTheCockpit();
    void PomocnikDeath(Ref<Object> obj, const std::string& Name);
    void AlarmBroncieStatku();
    void FinishObronaStatku();
    void FiresAreOut();
    Routine ShowTheDead();               // on the crew screen, if one of them can be revived
    void SpareCrew(bool on);
    bool upright = false;
};

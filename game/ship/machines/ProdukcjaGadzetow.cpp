/*
 * Turns a full intake into one gadget at a time and keeps a list of those that still lie there. A
 * look once a second either starts a gadget, when the intake is full and the list has room, or
 * finishes the one in the making when its time is over. Start loads the game and then runs
 * OnEnable itself, because OnEnable does nothing before the load. Loot that is collected leaves
 * the list through Actions::CollectLoot, which makes room for the next gadget.
 */
#include "game/ship/machines/ProdukcjaGadzetow.h"

#include <algorithm>
#include <cmath>

#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/WorldText.h"
#include "game/common/Actions.h"
#include "game/common/TimeManager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/machines/CreatorWynalazkow.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/machines/WsadZlozony.h"

DESCRIBE(ProdukcjaGadzetow, Input_WsadZlozony, CreatorWynalazkowSkr, SpamPoz, MaksymalnaLiczbaDoWyprodukowania, CzasProdukcjiJednegoPrzedmiotuWSekundach, ObiektZapisywalny,
         TextOdlicznie, FFZamknikWsad, FFOtworzWsad, FF_Working, FF_Produkcja, SprawdzajCoWyprodGdyMnieNieBylo)

void ProdukcjaGadzetow::Start() {
    if (!Dane_Miejsca_Manager::instance || !Input_WsadZlozony || !CreatorWynalazkowSkr) return;
    WczytajDane();
    OnEnable();
}

void ProdukcjaGadzetow::OnEnable() {
    if (!loaded) return;
    BeginToSave();
    Actions::CollectLoot.Add(this, &ProdukcjaGadzetow::UsunZebranyProdukt);
    SetStan(stan);
    CallLater("SprawdzajCoWyprodGdyMnieNieBylo", 1, 1);
}

void ProdukcjaGadzetow::OnDisable() {
    SaveForTheLastTime();
    CancelCalls();
    Actions::CollectLoot.Remove(this, &ProdukcjaGadzetow::UsunZebranyProdukt);
}

void ProdukcjaGadzetow::SetStan(Stan value) {
    const bool works = value == Stan::WProdukcji;
    stan = value;
    works ? Input_WsadZlozony->UsunWszystokCoWeWsadzie() : Input_WsadZlozony->UstawCoPotrzebujeDoPRodukcji();
    Play(works ? FFZamknikWsad : FFOtworzWsad);
    if (works) Play(FF_Working);
    else if (FF_Working) FF_Working->Stop();
    if (TextOdlicznie) TextOdlicznie->object->SetActive(works);
    if (works) ShowTextIlePozstalo();
}

// Falls below 0 once overdue: 5 s begun 60 s ago leave -55, and the gadget is made at the next
// look.
float ProdukcjaGadzetow::Left() const { return CzasProdukcjiJednegoPrzedmiotuWSekundach - static_cast<float>((TimeManager::GetAktualnyCzas() - StartProdukcji).TotalSeconds()); }

void ProdukcjaGadzetow::ShowTextIlePozstalo() {
    // Rounded up, so 4.2 s reads 00:05 and 00:00 comes only when the time is over.
    const int left = std::max(static_cast<int>(std::ceil(Left())), 0);
    if (TextOdlicznie) TextOdlicznie->SetText(Format("{0:00}:{1:00}", {left / 60 % 60, left % 60}));
}

void ProdukcjaGadzetow::SprawdzajCoWyprodGdyMnieNieBylo() {
    if (stan != Stan::WProdukcji) {
        Input_WsadZlozony->PokazCzegoPotrzebujesz();
        if (!Input_WsadZlozony->CzyPelnyWsad() || static_cast<int>(WyprodukowaneObiekty.size()) >= MaksymalnaLiczbaDoWyprodukowania) return;
        // Chosen at the start and saved, so leaving the game doesn't change what comes out.
        CoBedeProdukowal = CreatorWynalazkowSkr->CoBedeGenerowal();
        // Set before SetStan, which shows the time left at once.
        StartProdukcji = TimeManager::GetAktualnyCzas();
        return SetStan(Stan::WProdukcji);
    }
    ShowTextIlePozstalo();
    if (Left() > 0) return;
    UtworzProdukt(CoBedeProdukowal);
    Play(FF_Produkcja);
    SetStan(Stan::Empty);
}

void ProdukcjaGadzetow::UtworzProdukt(const std::string& id) {
    constexpr float Apart = 0.8f, Spread = 0.3f;   // world units
    const Vector3 place = (SpamPoz ? SpamPoz : Ref<Object>(object))->Position();
    // The number of gadgets listed before this one picks the place: 0, 1 and 2 give -0.8, 0 and
    // 0.8, and a fourth starts again at -0.8.
    const float slot = Apart * static_cast<float>(WyprodukowaneObiekty.size() % 3) - Apart;
    WyprodukowaneObiekty.push_back({id, CreatorWynalazkowSkr->SpamWynalazekByName(id, place + Vector3(slot, Random::Range(0.0f, Spread)))});
    // It would also count towards the limit: three of them with a limit of 3 would stop the work
    // for good.
    if (!WyprodukowaneObiekty.back().object) WyprodukowaneObiekty.pop_back();   // nobody could ever take it
}

void ProdukcjaGadzetow::UsunZebranyProdukt(Ref<Object> taken) {
    std::erase_if(WyprodukowaneObiekty, [&](const Gadget& one) { return one.object == taken; });
}

// --- The saved game

void ProdukcjaGadzetow::WczytajDane() {
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    loaded = true;
    stan = place.LoadInt(Key("Stan")) == static_cast<int>(Stan::WProdukcji) ? Stan::WProdukcji : Stan::Empty;
    StartProdukcji = place.LoadPastTime(Key("Start"));
    CoBedeProdukowal = place.LoadString(Key("CoBedeProdukowal"));
    CreatorWynalazkow::Typ typ;
    std::string name;
    // typ and name aren't used afterwards; the call only tells whether the saved id can be read.
    // If not, a new one is drawn.
    if (!CreatorWynalazkow::Deserialize(CoBedeProdukowal, typ, name)) CoBedeProdukowal = CreatorWynalazkowSkr->CoBedeGenerowal();
    for (const std::string& id : place.LoadListString(Key("CoWyprodukowalem"))) {
        // UtworzProdukt adds to the list, so the limit is held against what has been made so far:
        // of 5 good ids with a limit of 3, the last two are dropped.
        if (static_cast<int>(WyprodukowaneObiekty.size()) < MaksymalnaLiczbaDoWyprodukowania) UtworzProdukt(id);
    }
}

void ProdukcjaGadzetow::ZapiszDane(Dane_Miejsca_Manager& place) {
    List<std::string> ids = New;
    // Places aren't saved; after loading, the gadgets are laid out in their slots anew.
    for (const Gadget& one : WyprodukowaneObiekty) ids->push_back(one.id);
    place.SaveInt(Key("Stan"), static_cast<int>(stan));
    place.SaveDateTime(Key("Start"), StartProdukcji);
    place.SaveString(Key("CoBedeProdukowal"), CoBedeProdukowal);
    place.SaveListString(Key("CoWyprodukowalem"), ids);
}

void ProdukcjaGadzetow::UsunDane(Dane_Miejsca_Manager& place) {
    place.DeleteInt(Key("Stan"));
    place.DeleteDateTime(Key("Start"));
    place.UsunDaneZString(Key("CoBedeProdukowal"));
    place.DeleteListString(Key("CoWyprodukowalem"));
}

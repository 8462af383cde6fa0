/*
 * Lays goods on a shelf as pooled child objects and works out where each one stands. Bringing
 * takes two steps: WyslamPrzedmiotDoCiebie keeps a place and says where to fly, then TakeZasoby
 * gives up the kept place and puts the piece down. PobieramZasobZPulki takes off, and the rest are
 * arranged anew. The index of a child serves as the number of its piece, and
 * obecnaLiczbaPrzedmiotow is kept beside it, so goods have to come and go through PutDown and
 * Remove.
 */
#include "game/ship/stores/Pulki.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/ship/stores/ObjQueueManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Pulki, Zablokowany, CoPrzyjmujeNaPulke, DodatkoweAkceptowaneTypy, PrefabSprajt, liczbaRzedow, maxPrzedmiotowWRzedzie, odlegloscPozioma,
         odlegloscPionowa, OffsetPoziomy, showsEvery, seenInRow, loose, CentrujPrzedmioty, MnoznikSkaliIkonek, MyspriteRenderer, StartingPoint, ObracajRandomowo, OffsetRotationZ,
         UkladajNieRowno, MaxymalneWychylenie, NaPobranieEvent, NaPrzyjecieEvent, MagazynNaStatku, RoletIsUnlocked, OpenRoletaEvent, RoletIsUnlockedEvent,
         CloseRoletaEvent, AktualizajcaPozycjiZAnimacja, ZaladujTowarNaPulke)

void Pulki::OnCreate() {
    MyObjQueueManager = object->Get<ObjQueueManager>();
    if (!UkladajNieRowno) return;
    float shift = 0;
    for (int row = 0; row < liczbaRzedow; ++row) {
        float step = Random::Range(-MaxymalneWychylenie.x, MaxymalneWychylenie.x);
        // A step that would lead past the limit is turned round. With a limit of 0.25, a shift of
        // 0.2 and a step of 0.08 give 0.12 instead of 0.28.
        shift += std::abs(shift + step) > MaxymalneWychylenie.y ? -step : step;
        PozRzeda.push_back(shift);
    }
}

// --- What it takes

std::vector<Zasoby::ItemType> Pulki::AkceptowaneTypy() const {
    std::vector<Zasoby::ItemType> all{CoPrzyjmujeNaPulke};
    for (Zasoby::ItemType type : DodatkoweAkceptowaneTypy) {
        // The main type comes first and only once, even if it is listed among the additional ones.
        if (type != CoPrzyjmujeNaPulke) all.push_back(type);
    }
    return all;
}

bool Pulki::CzyAkceptujeZasob(Zasoby::ItemType typ) const {
    return typ == CoPrzyjmujeNaPulke || std::find(DodatkoweAkceptowaneTypy.begin(), DodatkoweAkceptowaneTypy.end(), typ) != DodatkoweAkceptowaneTypy.end();
}

// Kept places count as taken here, so that several senders can't promise the same last place.
bool Pulki::CzyMogePrzyjacZasob(Zasoby::ItemType itemType) const { return CzyAkceptujeZasob(itemType) && MaMiejsce() && !Zablokowany; }

// From -1 to 1, the same each time.
static float Disorder(int index, int kind) {
    constexpr std::array<float, 7> Ways = {0.2f, -0.8f, 0.7f, -0.3f, 1, -0.6f, 0.1f};
    // The kind moves the entry point by two, so that size, tilt and place of one piece don't go
    // together: index 3 reads entries 3, 5 and 0 for kinds 0, 1 and 2.
    return Ways[static_cast<size_t>(index + 2 * kind) % Ways.size()];
}

// --- Coming

Vector3 Pulki::WyslamPrzedmiotDoCiebie() { return Slot(obecnaLiczbaPrzedmiotow + ++PrzedmiotyKtoreDoMnieLeca); }

void Pulki::TakeZasoby(int ilosc, Zasoby::ItemType typ, SposobPrzenoszenia) {
    for (int i = 0; i < ilosc; ++i) {
        // The kept place is given up for each piece, whether it then finds room or not; otherwise
        // MaMiejsce would go on counting it.
        --PrzedmiotyKtoreDoMnieLeca;
        if (!CzyJestemPelny()) UmiescNaPulce(typ);
        // A storage's goods are booked by their sender; what a tray has no room for would be gone.
        else if (!MagazynNaStatku) ZasobyNaStatku::Przechowaj(typ, 1);
    }
}

void Pulki::UmiescNaPulce(Zasoby::ItemType typ) {
    PutDown(typ);
    Arrange();
    NaPrzyjecieEvent.Raise(this);
}

void Pulki::ZaladujTowarNaPulke(int Ile) {
    if (Ile <= 0) return;
    // Room isn't checked: pieces beyond the capacity get further rows, and MaMiejsce then refuses
    // new ones until enough are gone.
    for (int i = 0; i < Ile; ++i) PutDown(CoPrzyjmujeNaPulke);
    Arrange();
    for (int i = 0; i < Ile; ++i) NaPrzyjecieEvent.Raise(this);   // who listens may take each one away
}

void Pulki::PutDown(Zasoby::ItemType typ) {
    Ref<Object> item = Pools::Get("Polka").Take(PrefabSprajt, StartingPoint->Position(), {}, object);
    Ref<SpriteRenderer> look = item->Get<SpriteRenderer>();
    Shared<ZasobData> data = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetZasobyData(typ);
    look->sprite = data ? data->icon : nullptr;
    if (MyspriteRenderer) {
        look->sortingLayer = MyspriteRenderer->sortingLayer;
        look->order = MyspriteRenderer->order + 1;
    }
    float scale = (data ? data->SkalaIkonki : 1) * MnoznikSkaliIkonek;
    constexpr float Larger = 0.13f, Tilt = 14;   // degrees
    // Size and tilt are settled once, by the number on arrival. The sideways scatter in Slot goes
    // by the present index, so it changes when pieces move up.
    const int number = obecnaLiczbaPrzedmiotow;
    if (loose > 0) scale *= 1 + Larger * Disorder(number, 0);
    item->SetLocalScale({scale, scale, 1});
    float turn = object->LocalEulerAngles().z + OffsetRotationZ;
    if (loose > 0) turn += Tilt * Disorder(number, 1);
    if (ObracajRandomowo) turn += static_cast<float>(Random::Range(0, 360));
    item->SetLocalRotation(Quaternion::AroundZ(turn));
    ++obecnaLiczbaPrzedmiotow;
}

// --- Going

void Pulki::PobieramZasobZPulki(Ref<Object>, int Ile, bool PobieramOstatni) {
    if (MagazynNaStatku && ZasobyNaStatku::instance) {
        ZasobyNaStatku::instance->MyResoOnShip->ZabierzZasoby(CoPrzyjmujeNaPulke, Ile);
        ZasobyNaStatku::instance->UpdateZasobText(CoPrzyjmujeNaPulke);
    }
    if (PobieramOstatni) UsunZPulkiJedenObiekt();
    else UsunPierwszyObiekt();
    NaPobranieEvent.Raise();
}

void Pulki::UsunPierwszyObiekt() {
    Remove(0);
    // The short wait, asked for only once, lets several pieces taken in quick succession cause a
    // single moving up.
    if (!CallPending("AktualizajcaPozycjiZAnimacja")) CallLater("AktualizajcaPozycjiZAnimacja", 0.01f);
}

void Pulki::UsunZPulkiJedenObiekt() {
    Remove(obecnaLiczbaPrzedmiotow - 1);
    Arrange();
}

void Pulki::Remove(int index) {
    if (obecnaLiczbaPrzedmiotow < 1) return Log::Message("Nie ma przedmiotów do usunięcia z półki.", this);
    if (index >= object->ChildCount()) return;
    Ref<Object> item = object->Child(index);
    item->SetParent(StartingPoint);   // those that stay are counted from the first child on
    GiveBackOrDestroy(item);
    --obecnaLiczbaPrzedmiotow;
}

// --- In rows

int Pulki::SeenInRow() const { return std::max(seenInRow > 0 ? seenInRow : maxPrzedmiotowWRzedzie, 1); }

Vector3 Pulki::Slot(int index) const {
    // Pieces are grouped before they are placed: with showsEvery 2 and five seen in a row, index
    // 13 is the seen piece 6, in row 1, column 1. Since showsEvery divides, it must be at least 1.
    const int inRow = SeenInRow(), seen = index / showsEvery, row = seen / inRow, column = seen % inRow;
    Vector3 place = object->PointToLocal(StartingPoint->Position());
    // PozRzeda is empty without UkladajNieRowno, and goods beyond the capacity can reach rows that
    // it doesn't cover; those rows stay unshifted.
    if (static_cast<size_t>(row) < PozRzeda.size()) place.x += PozRzeda[static_cast<size_t>(row)];
    place.x += loose * Disorder(index, 2);
    // Pieces seen in this row, rounded up: 7 pieces with showsEvery 2 make 4 seen, so with three
    // in a row there are 3 in row 0 and 1 in row 1.
    const int here = std::min((obecnaLiczbaPrzedmiotow + showsEvery - 1) / showsEvery - inRow * row, inRow);
    // A centred row starts half its width to the left: 4 pieces at a distance of 1 begin at -1.5.
    // A row that has no piece yet gives 0 or less for here, and isn't moved.
    if (!CentrujPrzedmioty) place.x += OffsetPoziomy;
    else if (here > 0) place.x += odlegloscPozioma * static_cast<float>(1 - here) * 0.5f;
    return place + Vector3(odlegloscPozioma * static_cast<float>(column), odlegloscPionowa * static_cast<float>(row));
}

// Hidden pieces remain children and are counted; one appears as soon as moving up brings its index
// to a multiple of showsEvery.
void Pulki::Show(int index) { object->Child(index)->Get<SpriteRenderer>()->SetEnabled(index % showsEvery == 0); }

void Pulki::AktualizujPozycjePrzedmiotow() {
    for (int i = 0; i < object->ChildCount(); ++i) {
        // A glide still running would pull the piece away again from the place set next.
        Tweens::Kill(object->Child(i));
        object->Child(i)->SetLocalPosition(Slot(i));
        Show(i);
    }
}

// Centred ones glide together, others one after the other.
void Pulki::AktualizajcaPozycjiZAnimacja() {
    float delay = 0;
    for (int i = 0; i < object->ChildCount(); ++i) {
        Ref<Object> item = object->Child(i);
        Tweens::Kill(item);
        Show(i);
        Tweens::MoveLocal(item, Slot(i), CentrujPrzedmioty ? 0.2f : 0.1f).SetEase(Ease::InOutSine).SetDelay(delay);
        // Each piece starts 0.08 s after the one before it, so the third waits 0.16 s.
        if (!CentrujPrzedmioty) delay += 0.08f;
    }
}

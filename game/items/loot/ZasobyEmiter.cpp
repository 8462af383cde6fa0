/*
 * Starts flights of resources and keeps a force field on each receiver to draw them. SpamujZasony
 * takes a flight from the pool, and for a new receiver a field too, fills in the flight and hands
 * it the callbacks; from then on PartLotSpawner carries it. Update moves the fields along with
 * their receivers and gives them back once their time is up. CosLeci and WLocie ask the list of
 * flights, not the map of fields, so a field that lingers doesn't count as something in the air.
 */
#include "game/items/loot/ZasobyEmiter.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/items/loot/PartLotSpawner.h"

DESCRIBE(Bibl_PartLootZasobow::PartLootComposet, type, PartLoot)
DESCRIBE(Bibl_PartLootZasobow, PartLootComposets, OtherPartLoot)
DESCRIBE(ZasobyEmiter, BiblPartLootZasobow, ForceFieldObj)

static constexpr const char* PoolOfFlights = "ZasobyLot";

Ref<Object> Bibl_PartLootZasobow::GetPartLoot(Zasoby::ItemType type) const {
    for (const PartLootComposet& one : PartLootComposets) {
        if (one.type == type) return one.PartLoot;
    }
    if (OtherPartLoot) return OtherPartLoot;
    Log::Error(Zasoby::NameOf(type) + "- Nie ma takiego PartLoottobu w bazie ", this);
    return nullptr;
}

void ZasobyEmiter::OnCreate() { instance = this; }

void ZasobyEmiter::SpamujZasony(Vector3 StartPoz, Zasoby::ItemType typ, Ref<Object> odbiorca, SposobPrzenoszenia sposobPrzenoszenia, int Ile, float Deley,
                                bool InToDirection, Vector2 Direction, Arrived OnComplete, Observer observeDelivery, bool naPokaz) {
    Ref<Object> look = BiblPartLootZasobow->GetPartLoot(typ);
    if (!look || !odbiorca || Ile <= 0) return;
    Pool& pool = Pools::Get(PoolOfFlights);
    ComposerForceField& field = ZasobySpawnerDict[odbiorca];
    if (!field.forceField) field.forceField = pool.Take(ForceFieldObj, odbiorca->Position())->Get<ForceField>();
    // Each new flight sets the time back to 3 s for the field that it shares with others to this
    // receiver: with flights sent at 0 s and 2 s, the field goes at about 5 s.
    field.TimeJakDlugoMaSledziec = 3;

    Ref<PartLotSpawner> flight = pool.Take(look, StartPoz, Quaternion::AroundZ(AngleOf(Direction)))->Get<PartLotSpawner>();
    // A pooled flight may have flown before, so its values are set anew ahead of Spawn.
    flight->SposobPrzenoszeniaT = sposobPrzenoszenia;
    flight->Target = odbiorca;
    flight->Type = typ;
    flight->ForceField = field.forceField;
    flight->NaPokaz = naPokaz;
    flight->Part->shape.arc = InToDirection ? 10 : 360;
    if (flight->PokazujIkone) flight->Part->sprites = {Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetCurrencyIcon(typ)};
    flight->Spawn(Ile, Deley, std::move(OnComplete), std::move(observeDelivery));
}

bool ZasobyEmiter::CosLeci() {
    return std::ranges::any_of(PartLotSpawner::All(), [](const Ref<PartLotSpawner>& flight) { return flight && flight->Ile > 0 && !flight->NaPokaz; });
}

int ZasobyEmiter::WLocie(Zasoby::ItemType typ) {
    int count = 0;
    for (const Ref<PartLotSpawner>& flight : PartLotSpawner::All()) {
        // Adds up units, not flights: flights of 3 and 2 units and a mere show of 4 give 5.
        if (flight && flight->Type == typ && !flight->NaPokaz) count += flight->Ile;
    }
    return count;
}

void ZasobyEmiter::UsunForceField(Ref<Object> target) {
    ComposerForceField* field = ZasobySpawnerDict.Find(target);
    if (!field) return;
    if (field->forceField) GiveBackOrDestroy(field->forceField->object);
    ZasobySpawnerDict.Remove(target);
}

void ZasobyEmiter::Update() {
    // Receivers are gathered first and removed after the loop, because UsunForceField takes
    // entries out of the map that the loop walks through.
    std::vector<Ref<Object>> done;
    for (auto& [target, field] : ZasobySpawnerDict) {
        if (!target || !target->Active() || !field.forceField || field.TimeJakDlugoMaSledziec <= 0) {
            done.push_back(target);
            continue;
        }
        field.TimeJakDlugoMaSledziec -= Time::Delta();
        field.forceField->object->SetPosition(target->Position());
    }
    for (const Ref<Object>& target : done) UsunForceField(target);
}

/*
 * Keeps the register of the ship's rooms, answers questions about it and picks what attackers aim
 * at. Register and Forget maintain AllRoomsStatku, AllRoomUpgradeManager and AllRoomDestroyed side
 * by side: one index means the same room in all three, so they must grow and shrink together. The
 * lookups walk the lists from the front, so the room registered first wins. The attack target is
 * remembered between calls and chosen anew when it is no longer usable.
 */
#include "game/ship/layout/ShipRooms.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Lighting.h"
#include "engine/render/SpriteRenderer.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/hub/RoomsUpgradeManager.h"
#include "game/ship/machines/WynalazkiMaker.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE_ENUM(ShipRooms::RodzajCzesciStatku, Kokpit, HangarZeStatkiem, Dzialko, Magazyn, Sypialnia, Jadalnia, Kuchnia, Generator, Bateria,
              KorytarzPoziomy, BoilRoom, KomoraHibernacji, PotatoGreenhouse, Grzadka, ZestawRoslin1, ZestawRoslin2, ZestawRoslin3, ZestawRoslin4,
              ProdGadzetow, None, Radar, KorytarzPionowy, MedJuicer, Dzialko2, ShipExit, KomoraRozkwitu)
DESCRIBE(ShipRooms, SmiecPrefab, _playerSiedziWStatku, _bylNaMisji)
DESCRIBE(JakaCzesciaJestem, JakiRodzajCZesci)

using Kind = ShipRooms::RodzajCzesciStatku;

// The early return keeps the log to real changes; setting the same value again does nothing.
void ShipRooms::SetPlayerSiedziWStatku(bool value) {
    if (value == _playerSiedziWStatku) return;
    _playerSiedziWStatku = value;
    Log::Message(std::string("PlayerSiedziWStatku: ") + (value ? "True" : "False"));
}

// --- What there is ---------------------------------------------------------------------------------------------------------

Ref<Object> ShipRooms::GetByRodzaj(Kind rodzaj) const {
    auto found = std::ranges::find(ListaCzesciStatku, rodzaj, &KompCzesci::JakiRodzajCZesci);
    return found == ListaCzesciStatku.end() ? nullptr : found->Objekt;
}

bool ShipRooms::CzyMamTakaCzesc(Kind rodzaj) const { return PodajLicznePoRodzaju(rodzaj) > 0; }

// Counts entries by their kind alone and doesn't look at Objekt. CzyMamTakaCzesc rests on this
// count.
int ShipRooms::PodajLicznePoRodzaju(Kind rodzaj) const {
    return static_cast<int>(std::ranges::count(ListaCzesciStatku, rodzaj, &KompCzesci::JakiRodzajCZesci));
}

Ref<WynalazkiMaker> ShipRooms::GetPokojWybalazkiByNamePracownika(const std::string& NamePracownika) const {
    // An empty name finds nothing, even if some workshop has an empty PracownikName.
    const auto found = std::ranges::find_if(ListaObjWynalazPracowni, [&](const auto& workshop) { return workshop && workshop->PracownikName == NamePracownika; });
    return found != ListaObjWynalazPracowni.end() && !NamePracownika.empty() ? *found : nullptr;
}

std::vector<Ref<RoomInfo>> ShipRooms::GetAllRoomInfoKomor() const {
    std::vector<Ref<RoomInfo>> rooms;
    for (const KompCzesci& part : ListaCzesciStatku) {
        if (part.JakiRodzajCZesci == Kind::KomoraHibernacji && part.Objekt) rooms.push_back(part.Objekt->Get<RoomInfo>());
    }
    return rooms;
}

Ref<Room> ShipRooms::RoomAt(Vector2 place) const {
    for (const Ref<Room>& room : AllRoomsStatku) {
        if (room && room->Contains(place)) return room;
    }
    return nullptr;
}

bool ShipRooms::IsAboard(Vector2 place) const {
    // A place in no room still counts when there is a room both 0.8 above and 0.8 below it. For y
    // = 5 these are 5.8 and 4.2. One of the two isn't enough, and gaps to the side don't count.
    constexpr Vector2 Deck{0, 0.8f};
    return RoomAt(place) || (RoomAt(place + Deck) && RoomAt(place - Deck));
}

// True when this room is a chamber and no other chamber is left standing. With two chambers of
// which one is being destroyed, the other one is protected. Any other kind of room gives false, as
// does none.
bool ShipRooms::CzyChronionaOstatniaKomoraHibernacyjna(const Ref<Room>& room) const {
    if (!room) return false;
    bool isChamber = false, another = false;
    for (const KompCzesci& part : ListaCzesciStatku) {
        if (part.JakiRodzajCZesci != Kind::KomoraHibernacji || !part.Objekt) continue;
        if (part.Objekt == room->object) {
            isChamber = true;
        } else {
            Ref<RoomInfo> info = part.Objekt->Get<RoomInfo>();
            // A chamber without RoomInfo counts as standing; testing that first also keeps the
            // call off an empty Ref.
            another |= !info || !info->CzyTrwaNiszczenie();
        }
    }
    return isChamber && !another;
}

// --- What attackers head for -----------------------------------------------------------------------------------------------

void ShipRooms::LosujPokojDoAtaku() {
    Log::Message("Losuje Pokoj do ataku");
    std::vector<Ref<Room>> candidates;
    for (const KompCzesci& part : ListaCzesciStatku) {
        if (part.JakiRodzajCZesci != Kind::Dzialko && part.Objekt) candidates.push_back(part.Objekt->Get<Room>());
    }
    // Without candidates the former choice and position stay as they were.
    if (candidates.empty()) return;
    WybranyPokojDoAtaku = Random::Of(candidates);
    // The target is the place of the boundary's object, not that of the room's own object, so a
    // candidate needs a RoomBoundry.
    PozycjaPokojuKtoryJestAtakowany = WybranyPokojDoAtaku->RoomBoundry->object->Position();
}

Vector2 ShipRooms::PozycjaAtakuDlaWrogow() {
    // The chosen crew member is kept as long as he is active, so attackers don't change their aim
    // with each call.
    if ((!WybranyZalogantDoAtaku || !WybranyZalogantDoAtaku->Active()) && ZalogaManager::instance) {
        std::vector<Ref<ObslugaZachowania>>& crew = ZalogaManager::instance->Zespamowani;
        // This is the manager's own list, not a copy: entries that are gone vanish from it for
        // everybody. Without this the draw below could hit an empty one.
        std::erase_if(crew, [](const Ref<ObslugaZachowania>& member) { return !member; });
        if (!crew.empty()) WybranyZalogantDoAtaku = Random::Of(crew)->object;
    }
    // Asked again because the one just drawn may be inactive; then the room serves as target. The
    // position is read at each call, since he may have moved.
    if (WybranyZalogantDoAtaku && WybranyZalogantDoAtaku->Active()) {
        PozycjaPokojuKtoryJestAtakowany = WybranyZalogantDoAtaku->Position();
        return PozycjaPokojuKtoryJestAtakowany.XY();
    }
    // Drawn once and then kept until LosujPokojDoAtaku is called from elsewhere or the room is
    // gone. If there is no room to draw, the result is a default Vector2.
    if (!WybranyPokojDoAtaku) LosujPokojDoAtaku();
    return WybranyPokojDoAtaku ? WybranyPokojDoAtaku->RoomBoundry->object->Position().XY() : Vector2();
}

// --- For the builder -------------------------------------------------------------------------------------------------------

void ShipRooms::Register(const Ref<Room>& room) {
    Ref<JakaCzesciaJestem> marker = room->object->Get<JakaCzesciaJestem>();
    if (!marker) return;
    Kind kind = marker->JakiRodzajCZesci;
    ListaCzesciStatku.push_back({kind, room->object});
    AllRoomsStatku.push_back(room);
    // Pushed even when the room has no such component: a skipped entry would shift the indices of
    // all later rooms against AllRoomsStatku.
    AllRoomUpgradeManager.push_back(room->object->Get<RoomsUpgradeManager>());
    AllRoomDestroyed.push_back(room->object->Get<Room_DestrManager>());
    Log::Message("Dodano do listy: " + NameOf(kind));
    if (kind == Kind::Jadalnia) ListaJadalni.push_back(room->object->GetBelow<Jadalnia>(true));
    if (kind == Kind::Sypialnia) ListaSypialni.push_back(room->object->GetBelow<Sypialnia>(true));
    if (kind == Kind::Kokpit) Kokpit = room;
}

void ShipRooms::Forget(const Ref<Room>& room) {
    std::erase_if(ListaCzesciStatku, [&](const KompCzesci& part) { return part.Objekt == room->object; });
    // The lists about each room have one entry for each; several may be none, so the place counts.
    auto at = std::ranges::find(AllRoomsStatku, room);
    if (at == AllRoomsStatku.end()) return;
    // The index has to be taken before the erase, which makes the iterator invalid. With rooms A,
    // B, C, forgetting B gives 1, and entry 1 leaves the other two lists as well.
    auto index = at - AllRoomsStatku.begin();
    AllRoomsStatku.erase(at);
    AllRoomUpgradeManager.erase(AllRoomUpgradeManager.begin() + index);
    AllRoomDestroyed.erase(AllRoomDestroyed.begin() + index);
    // Also sweeps out entries that are already gone. room->object must still exist here, as the
    // parts are recognised by lying below it.
    auto within = [&](const auto& part) { return !part || part->object->IsBelow(*room->object); };
    std::erase_if(ListaJadalni, within);
    std::erase_if(ListaSypialni, within);
}

// Empties what Register filled, apart from Kokpit. The two flags, the gunner seats, the workshops
// and the attack target aren't touched.
void ShipRooms::ResetKasujWszystko() {
    ListaCzesciStatku.clear();
    AllRoomsStatku.clear();
    AllRoomUpgradeManager.clear();
    AllRoomDestroyed.clear();
    ListaSypialni.clear();
    ListaJadalni.clear();
}

void ShipRooms::ClearAll() {
    ResetKasujWszystko();
    SetBylNaMisji(false);
    SetPlayerSiedziWStatku(false);
}

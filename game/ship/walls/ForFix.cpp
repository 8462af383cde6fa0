/*
 * Runs one hole in a ship's wall, from the smoke that streams out to the weld that closes it.
 * Inicjalizacja ties it to its block, room and saved progress, and the rest relies on that.
 * OnFocused sets the captain to welding and starts a timer that adds time while his tool works
 * here. When the time is full, one Ruda is paid, the block is mended and this object destroyed.
 * Breaking off keeps the progress.
 */
#include "game/ship/walls/ForFix.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/data/Guid.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/ProgressBar.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/TapToMoveController.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/ArrowSign.h"
#include "game/hud/counters/ManagerPotrzebuje.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/SharedFloorCollision.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(ForFix, IleSekundTrwaNaprawa, PartDymu, SkalaMinMaxDymu, MaskaScian, PartSpawania, SpriteLight, progress, WlaczGdyNaprawnia, WylaczGdyNaprawnia,
         NaprawiaFeedback, EfektNaKoniecNaprawy, InvokeSprawdzajCoSekunde)

static constexpr float Tick = 0.1f;   // s

// Saved progress is found again only if the room's Nazwa and the index stay the same; index 2
// gives the name followed by "Naprawa2".
std::string ForFix::Key() const { return obiektyWczytane->Nazwa + "Naprawa" + std::to_string(IndexInRoom); }

void ForFix::Inicjalizacja(int IndexR, Ref<ObiektZapisywalny> room, Ref<Room_DestrManager> manager, Ref<BoxLife> block, Ref<RoomInfo> info) {
    IndexInRoom = IndexR;
    obiektyWczytane = room;
    room_DestrManager = manager;
    boxLifeToFix = block;
    roomInfo = info;
    achievementRepairId = Guid::New();
    if (obiektyWczytane && Dane_Miejsca_Manager::instance) {
        // At most one tick below the end, so a loaded hole still has to be finished by welding: of
        // 3 seconds, no more than 2.9 count as done.
        IleByloSekundNaprawy = std::clamp(Dane_Miejsca_Manager::instance->LoadFloat(Key()), 0.0f, IleSekundTrwaNaprawa - Tick);
    }
    const bool high = object->Position().y > roomInfo->RoomSkr->GetBounds().center.y;
    if (const Ref<ArrowSign> sign = object->Get<ArrowSign>()) sign->side = high ? ArrowSign::Side::Below : ArrowSign::Side::Above;   // inside
    LetAirOut();
    ShipEventGameplayBridge::TryStartOxygenLeak(object);
}

// To the first side on which nothing lies but space.
void ForFix::LetAirOut() {
    if (!PartDymu) return;
    constexpr float Far = 1000;
    constexpr Vector2 Ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    // Up, down, left and right are tried in this order, and the first way without a hit wins. If
    // all are blocked, the zero vector stands for no way out and the smoke is switched off.
    const auto out = std::ranges::find_if(Ways, [this](Vector2 way) { return !Physics::Ray(object->Position().XY(), way, Far, ContactFilter(MaskaScian, false)); });
    const Vector2 before = std::exchange(KiernunekDymu, out == std::end(Ways) ? Vector2() : *out);
    PartDymu->object->SetActive(KiernunekDymu != Vector2());
    // An unchanged direction leaves the running smoke alone, without a new random size or a
    // restart.
    if (KiernunekDymu == before || KiernunekDymu == Vector2()) return;
    // The half turn is added for every way; straight up gives 0 + 180 = 180 degrees.
    PartDymu->object->SetAngle(SignedAngle({0, 1}, KiernunekDymu) + 180);
    PartDymu->object->SetLocalScale(Random::Range(SkalaMinMaxDymu.x, SkalaMinMaxDymu.y));
    PartDymu->Play();
}

void ForFix::OnEnable() {
    SetJestNaprawiany(false);
    Actions::BeforeSaveZmienne.Add(this, &ForFix::BeforeSaveZmienne);
    // Without a block this is too early, and Inicjalizacja reports the leak itself once it has
    // one.
    if (boxLifeToFix) ShipEventGameplayBridge::TryStartOxygenLeak(object);
}

void ForFix::OnDisable() {
    SetJestNaprawiany(false);
    Actions::BeforeSaveZmienne.Remove(this, &ForFix::BeforeSaveZmienne);
    CancelCalls("InvokeSprawdzajCoSekunde");
    ShipEventGameplayBridge::TryResolveOxygenLeak(object);
}

void ForFix::BeforeSaveZmienne() {
    if (obiektyWczytane && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->SaveFloat(Key(), IleByloSekundNaprawy);
}

void ForFix::DeleteZmienne() {
    if (obiektyWczytane && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->UsunDaneZFloat(Key());
}

void ForFix::SetJestNaprawiany(bool value) {
    JestNaprawianyT = value;
    if (PartSpawania) value ? PartSpawania->Play() : PartSpawania->Stop(true, true);
    if (SpriteLight) SpriteLight->SetActive(value);
    if (NaprawiaFeedback) value ? NaprawiaFeedback->Play() : NaprawiaFeedback->Stop();
    for (const Ref<Object>& one : WlaczGdyNaprawnia) one->SetActive(value);
    for (const Ref<Object>& one : WylaczGdyNaprawnia) one->SetActive(!value);
}

// --- Welding -----------------------------------------------------------------------------------------------------------------

bool ForFix::CanFinishRepair() const { return SharedFloorCollision::CanCloseAt(boxLifeToFix); }

Vector2 ForFix::SeenFrom(Vector2 captain) const {
    constexpr float Inside = 1.4f, InTheDoor = 1, Before = 1.4f, High = 1.7f;   // world units from the edge of the room, the third one outside; over its floor
    const Bounds room = roomInfo->RoomSkr->GetBounds();
    const Vector2 low = room.Min().XY(), high = room.Max().XY();
    if (captain.y < low.y || captain.y > low.y + High) return captain;
    // In a room from x = 0 to 10, a captain at -0.5 counts as standing at 1.4, and one at 9.5 as
    // standing at 8.6. Farther in or out, his own place counts.
    Vector2 inside = captain;
    if (captain.x > low.x - Before && captain.x < low.x + InTheDoor) inside.x = low.x + Inside;
    if (captain.x < high.x + Before && captain.x > high.x - InTheDoor) inside.x = high.x - Inside;
    const Vector2 way = inside - captain;
    // The first test also keeps a way of zero length from being normalized. With a wall in
    // between, he is taken to be where he really is.
    return way.x == 0 || Physics::Ray(captain, way.Normalized(), way.Length(), ContactFilter(MaskaScian, false)) ? captain : inside;
}

bool ForFix::CanInteract(float Dyst) {
    Ref<PlayerStateMenager> state = OfCaptain<PlayerStateMenager>();
    if (state && !state->CanUseRepairTool()) return false;
    if (ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Ruda, 1)) return true;
    // Only from closer than 1, so that holes farther off don't ask for Ruda.
    if (Dyst < 1 && ManagerPotrzebuje::instance) ManagerPotrzebuje::instance->PokazCoPotrzebuje(Zasoby::Ruda, object->Position());
    return false;
}

void ForFix::OnFocused(Ref<Object> ObiektPlayer) {
    Log::Message("OnFocused", this);
    playerStateMenager = ObiektPlayer->Get<PlayerStateMenager>();
    // True when only the closing is left, because the captain or something else was in the way at
    // the end or the saved progress was nearly full. Then he is moved first, and welding starts
    // only if the hole can really be closed.
    bool complete = IleByloSekundNaprawy >= IleSekundTrwaNaprawa - Tick;
    if (complete && playerStateMenager && !CanFinishRepair()) MakeRoom();
    if (!playerStateMenager || !playerStateMenager->CanUseRepairTool() || (complete && !CanFinishRepair())) return;
    GameplayMilestones::Report(MilestoneKind::PlayerDefense);
    playerStateMenager->ZaczynamSpawanie(object);
    // A second focus would otherwise leave two timers running, and the time would count double.
    CancelCalls("InvokeSprawdzajCoSekunde");
    CallLater("InvokeSprawdzajCoSekunde", Tick, Tick);
}

void ForFix::StopWork() {
    // He may have gone on to another hole by now, and that work mustn't be broken off from here.
    bool onThis = playerStateMenager && playerStateMenager->IsRepairing() && playerStateMenager->ObiektKtoryNapawiam == object;
    if (onThis) playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
    if (JestNaprawianyT) SetJestNaprawiany(false);
    CancelCalls("InvokeSprawdzajCoSekunde");
}

void ForFix::OnUnfocused() { StopWork(); }

// Who welds at a hole may stand in it. He steps out by himself: nothing would tell the player to.
void ForFix::MakeRoom() {
    Ref<Collider> captain = playerStateMenager->object->Get<Collider>();
    if (!captain) return;
    const std::vector<Ref<Room>>& rooms = MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku;
    // Relies on the playerStateMenager that OnFocused has set.
    playerStateMenager->Rig->SetPosition(playerStateMenager->Rig->Position() + SharedFloorCollision::WayOut(boxLifeToFix, *captain, rooms));
}

void ForFix::InvokeSprawdzajCoSekunde() {
    bool working = playerStateMenager && playerStateMenager->IsRepairToolWorking() && playerStateMenager->ObiektKtoryNapawiam == object;
    if (working != JestNaprawianyT) SetJestNaprawiany(working);
    if (working && progress) progress->Set(IleByloSekundNaprawy / IleSekundTrwaNaprawa);
    // No time is added while he doesn't work, as the first test ends the line. Half a tick of
    // slack takes up the rounding of many small sums: with 3 seconds the limit is 2.95, so the
    // 30th tick ends it even if the sum is slightly below 3.
    if (!working || (IleByloSekundNaprawy += Tick) < IleSekundTrwaNaprawa - Tick / 2) return;
    if (!CanFinishRepair()) MakeRoom();
    if (!CanFinishRepair()) {
        // Still blocked, so progress is put one tick before the end, where OnFocused sees it as
        // complete, and no Ruda is paid.
        IleByloSekundNaprawy = std::max(0.0f, IleSekundTrwaNaprawa - Tick);
        return StopWork();
    }
    playerStateMenager->CompleteRepairWork();
    StopWork();
    // Paid only now, so work that was broken off costs nothing.
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Ruda, 1);
    // Taken before Naprawiony, which destroys this object.
    Ref<Object> captain = playerStateMenager->object;
    if (ZasobyEmiter::instance) {
        ZasobyEmiter::instance->SpamujZasony(captain->Position(), Zasoby::Ruda, boxLifeToFix->object, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1}, {}, {}, true);
    }
    Naprawiony();
    // Has to follow Naprawiony, since his old way may lead through the hole that has just been
    // closed.
    if (const Ref<TapToMoveController> way = captain->Get<TapToMoveController>()) way->FindWayAnew();
    Actions::SprawdzNaCoMnieStac.Raise();
    Ref<PlayerVoiceManager> voice = PlayerVoiceManager::instance;
    // Asked after Naprawiony has reported this leak as ended, so an event that is still there
    // belongs to another hole.
    bool allWhole = !ShipEventManager::Instance || !ShipEventManager::Instance->TryGetEvent(ShipEventGameplayBridge::OxygenLeakEventId);
    if (allWhole && voice && !voice->IsPlaying()) voice->PlayZOpoznieniem(voice->noMoreHolesList, 0.5f);
}

void ForFix::Naprawiony() {
    if (!CanFinishRepair()) return;
    // Read before the repair switches the collider on again; afterwards it would be false every
    // time. Milestones count only for a block that was really open.
    bool wasOpen = boxLifeToFix->Col && !boxLifeToFix->Col->Enabled();
    // BoxLife::Napraw leaves life as it is, and a block at 0 would break again at the next hit.
    boxLifeToFix->LifeT = roomInfo->MaxLife;
    room_DestrManager->Napraw(boxLifeToFix);
    if (wasOpen) GameplayMilestones::Report(MilestoneKind::ModuleRepaired);
    // The event is looked up only if this hole's leak was ended here; the milestone is for the
    // last hole, not for each.
    bool lastOne = ShipEventGameplayBridge::TryResolveOxygenLeak(object) && !ShipEventManager::Instance->TryGetEvent(ShipEventGameplayBridge::OxygenLeakEventId);
    if (wasOpen && lastOne) GameplayMilestones::Report(MilestoneKind::ShipEmergencyResolved, this, "oxygen:" + achievementRepairId);
    if (EfektNaKoniecNaprawy) EfektNaKoniecNaprawy->RozwalTo(object->Position());
    // Else a later hole with the same room and index would begin with this one's progress.
    DeleteZmienne();
    room_DestrManager->Forix.Remove(boxLifeToFix);
    if (DataCr::instance) DataCr::instance->SaveZmienneWithDelley(true);
    // Switched off before the delayed save, so that OnDisable takes it off BeforeSaveZmienne and
    // the progress just deleted isn't written again.
    object->SetActive(false);
    Destroy(object);
}

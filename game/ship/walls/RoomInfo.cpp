/*
 * Holds a room's wall blocks and lamps, and runs its alarm and its destruction. A wall's OnZabity
 * event reaches OnScianaRozwalona, which starts the alarm and hands the block on through
 * OnScianaRzozwEvent; Room_DestrManager listens there. An enemy may set off Exploduje, a string of
 * blasts that ends in NaKoniecEXplozji, while RozwalPokojBezSprawdzaniaCzyMozna does the same at
 * once. Both ways share ZaczynamExplozje, so neither is begun by a new call while it is set. After
 * rooms change, UpdateScianaInfo brings the walls and then the manager's lists up to date.
 */
#include "game/ship/walls/RoomInfo.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lighting.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/interiors/Room.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/DestrukcjaOzdoby.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(RoomInfo, Swiatla, WykrywaczWrogowKol, NameRoom, OnScianaRzozwEvent, MaxLife, WlaczAlarm, WylaczAlram, PoChiwliSprawdzamCzyWylaczycAlarm)

static Ref<MyShip_Spamer> BuilderOf(const Object& room) { return room.GetAbove<MyShip_Spamer>(true); }

static void Blast(const Ref<EfektRozw>& effect, Vector3 place) {
    if (!effect) return;
    effect->object->SetPosition(place);
    effect->RozwalTo(place);
}

void RoomInfo::Inicjalizacja() {
    RoomSkr = object->Get<Room>();
    roomDestrManager = object->Get<Room_DestrManager>();
    if (Ref<ObiektZapisywalny> saved = object->Get<ObiektZapisywalny>()) NameRoom = saved->NazwaPrefabu;
    if (WykrywaczWrogowKol) {
        Bounds bounds = RoomSkr->GetBounds();
        WykrywaczWrogowKol->object->SetPosition({bounds.center.x, bounds.center.y, 0});
        constexpr float FromWalls = 1;
        // The detector keeps one unit clear of each side: a room of 10 by 6 gets one of 8 by 4.
        WykrywaczWrogowKol->SetSize(bounds.Size().XY() - Vector2(FromWalls, FromWalls) * 2);
    }
    for (Ref<FeedbackPlayer> light : object->GetAllBelow<FeedbackPlayer>()) {
        if (light->object->tag == "RedLight") RedLight.push_back(light);
    }
    for (Ref<LightSprite> light : object->GetAllBelow<LightSprite>()) {
        if (light->object->tag == "Light2d") Swiatla.push_back(light);
    }
    AddWalls();
    // Walls that AddWalls finds later, from UpdateScianaInfo, keep the life they come with.
    // Room_DestrManager::LoadDane may replace this value with a saved one.
    for (const Ref<BoxLife>& wall : Sciany) wall->LifeT = MaxLife;
}

// New walls go to the end and known ones are skipped, so numbers already in use stay valid and
// each wall gets the handler once.
void RoomInfo::AddWalls() {
    for (const Ref<BoxLife>& wall : object->GetAllBelow<BoxLife>(true)) {
        if (std::ranges::find(Sciany, wall) != Sciany.end()) continue;
        Sciany.push_back(wall);
        wall->OnZabity.Add(this, &RoomInfo::OnScianaRozwalona);
    }
}

void RoomInfo::OnEnable() {
    Actions::UpdateInfoSciany.Add(this, &RoomInfo::UpdateScianaInfo);
    // How far the blasts had come isn't kept: the routine starts over with a new count.
    if (ZaczynamExplozje) StartRoutine(Exploduje());   // the map was open meanwhile
    if (!LampkaAlarmowaWlaczona) return;
    // WlaczAlarm passes over lamps that still count as playing. Stopping them all first makes sure
    // that each is started again.
    WylaczAlram();
    WlaczAlarm();
}

void RoomInfo::OnDisable() { Actions::UpdateInfoSciany.Remove(this, &RoomInfo::UpdateScianaInfo); }

void RoomInfo::UpdateScianaInfo() {
    // This moves up the walls behind a gap: with number 2 gone, the wall that was 4 becomes 3. The
    // manager's list of broken numbers is out of date from here until it is rebuilt below.
    std::erase_if(Sciany, [](const Ref<BoxLife>& wall) { return !wall; });
    AddWalls();
    if (!roomDestrManager) return;
    // This may make new repair points, so it comes before the loop that lets air out of all of
    // them.
    roomDestrManager->AktualizujRozwaloneScianyPoUpdate();
    roomDestrManager->AktualizajciaForFix();
    roomDestrManager->AktualizujLifeAllScian();
    for (const Ref<ForFix>& point : roomDestrManager->RepairPoints()) point->LetAirOut();
}

void RoomInfo::OnScianaRozwalona(Ref<BoxLife> Sciana) {
    Log::Message("OnScianaRozwalona", this);
    WlaczAlarm();
    OnScianaRzozwEvent(Sciana);
}

// --- Lights ------------------------------------------------------------------------------------------------------------------

void RoomInfo::WlaczAlarm() {
    for (const Ref<FeedbackPlayer>& light : RedLight) {
        if (light && !light->IsPlaying()) light->Play();
    }
    LampkaAlarmowaWlaczona = true;
}

void RoomInfo::WylaczAlram() {
    for (const Ref<FeedbackPlayer>& light : RedLight) {
        if (light) light->Stop();
    }
    LampkaAlarmowaWlaczona = false;
}

void RoomInfo::WlaczAllLights() {
    for (const Ref<LightSprite>& light : Swiatla) {
        if (light) light->SetEnabled(true);
    }
}

void RoomInfo::WylaczAllLights() {
    for (const Ref<LightSprite>& light : Swiatla) {
        if (light) light->SetEnabled(false);
    }
}

void RoomInfo::PoChiwliSprawdzamCzyWylaczycAlarm() {
    // One wall still broken keeps the alarm on; it then ends with the last repair, in
    // Room_DestrManager.
    if (roomDestrManager && !roomDestrManager->CzySaJakiesRozwaloneSciany()) WylaczAlram();
}

// --- Blowing up --------------------------------------------------------------------------------------------------------------

void RoomInfo::WykrytoWroga(Ref<Object> kol) {
    // The alarm sounds whether or not the room goes. Ten seconds later it is switched off again,
    // unless a wall is broken by then.
    WlaczAlarm();
    CallLater("PoChiwliSprawdzamCzyWylaczycAlarm", 10);
    Ref<MyShip_Spamer> builder = BuilderOf(*object);
    bool mayGo = builder && builder->CzyMoznaUsunacPokoj(RoomSkr);
    Log::Message(std::string("WykrytoWroga Usuwam Pokoj ") + (mayGo ? "True" : "False"), this);
    Ref<MyShipPage> page = MyShipPage::instance;
    // The room goes only if the builder allows it, the page has at least one such loss left, and
    // it isn't blowing up already.
    if (!mayGo || !page || page->IleMozeBycRozwalpnychPkoji < 1 || ZaczynamExplozje) return;
    Hints::Tell("RoomGoes", {}, {Language::Text("_" + NameRoom + "_Tytul")});
    StartRoutine(Exploduje());
    // Spent when the blasts begin, and not given back if the room holds in the end. With 1 left,
    // the next enemy finds 0 and only sets off the alarm.
    --page->IleMozeBycRozwalpnychPkoji;
    if (Ref<ITakeDamage> enemy = kol ? kol->Get<ITakeDamage>() : nullptr) {
        DamageInfo blast(object, 1000, 0, DamageType::Pocisk);
        enemy->TakeDamage(blast);
    }
}

Routine RoomInfo::Exploduje() {
    ZaczynamExplozje = true;
    // Thirty blasts with pauses of 0.05 to 0.2 s take between 1.5 and 6 s.
    int count = Random::Range(30, 32);
    for (int i = 0; i < count; ++i) {
        EfektPrzedSxplozj();
        co_await Seconds(Random::Range(0.05f, 0.2f));
    }
    NaKoniecEXplozji();
}

void RoomInfo::EfektPrzedSxplozj() {
    Ref<BoxLife> wall = Sciany.empty() ? nullptr : Random::Of(Sciany);
    Ref<MyShip_Spamer> builder = BuilderOf(*object);
    if (!wall || !builder) return;
    // The same wall may be drawn several times. Only the first time is it switched off; after that
    // there is just the blast.
    if (wall->LifeT > 0) {
        wall->WylaczTakJakbyBylZabity();
        wall->LifeT = 0;
    }
    Blast(Random::Range(0, 5) < 3 ? builder->EfektRozwSciany : builder->EfektRozPokoju, wall->object->Position());
}

void RoomInfo::NaKoniecEXplozji() {
    Ref<MyShip_Spamer> builder = BuilderOf(*object);
    if (!builder) return;
    Blast(builder->EfektRozPokoju, RoomSkr->GetBounds().center);
    if (builder->UsunPokoj(RoomSkr, true)) return;
    ZaczynamExplozje = false;   // another room has been built on to it meanwhile: it stays, with holes to mend
    // The blasts left walls with a LifeT of 0. This lists them as broken and gives them repair
    // points.
    UpdateScianaInfo();
}

void RoomInfo::RozwalPokojBezSprawdzaniaCzyMozna() { RozwalPokojBezSprawdzaniaCzyMozna(RoomSkr->GetBounds().center); }

void RoomInfo::RozwalPokojBezSprawdzaniaCzyMozna(Vector3 explosionPosition) {
    Ref<MyShip_Spamer> builder = BuilderOf(*object);
    // Unlike WykrytoWroga, this neither asks CzyMoznaUsunacPokoj nor uses up one of the page's
    // losses. What still stops it is a missing builder, a destruction under way, or a room the
    // builder protects.
    if (!builder || ZaczynamExplozje || builder->CzyChronionaOstatniaKomoraHibernacyjna(RoomSkr)) return;
    ZaczynamExplozje = true;
    Blast(builder->EfektRozPokoju, explosionPosition);
    for (const Ref<BoxLife>& wall : Sciany) {
        if (!wall) continue;
        wall->WylaczTakJakbyBylZabity();
        wall->LifeT = 0;
    }
    // The nearest thing on the hull goes with it.
    std::vector<Ref<DestrukcjaOzdoby>> breakable = MyFunction::Shared()->ListaOzdobDoZniszczenia;
    // Works on a copy, so the shared list keeps its entries.
    std::erase_if(breakable, [](const Ref<DestrukcjaOzdoby>& one) { return !one; });
    Vector2 middle = RoomSkr->GetBounds().center.XY();
    // Squared distances are enough to find the nearest: offsets of (3, 4) and (6, 0) give 25 and
    // 36, and the first one goes. The place measured is that of the decoration's effect.
    auto away = [middle](const Ref<DestrukcjaOzdoby>& one) { return (one->EfektRozw->object->Position().XY() - middle).LengthSquared(); };
    if (!breakable.empty()) (*std::ranges::min_element(breakable, {}, away))->Rozwal();
    // Comes last, because the steps above still need the room's bounds and walls.
    builder->UsunPoChamkuBezSprawdzaniaCzyTrzebaZespamowacDrzwi(RoomSkr);
}

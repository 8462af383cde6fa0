/*
 * Spawns bomb waves, wall debris, hit popups and keys, turns objects into icons for the interface,
 * and loads templates by name. Spawned things come from the pools "P" and "GUI", or are plain
 * copies where a piece is to belong to a parent. Work that has to wait goes through Later, which
 * hangs it on the scene's MyPartikle, so it is dropped when there is none. An icon is found or
 * copied first, then stilled, then fitted into its place while hidden. Loaded templates are kept
 * by set and name, and later requests are answered from there.
 */
#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/render/Lighting.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Background.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "game/common/fights/Contracts.h"
#include "game/common/HasIcon.h"
#include "game/common/IUsun.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/effects/BombaWaveEfekt.h"
#include "game/effects/MyPartikle.h"

namespace {

// The draw is a whole number, so the angle is a multiple of 90 degrees: 2 gives 180, never
// something between.
Quaternion QuarterTurn() { return Quaternion::AroundZ(90 * static_cast<float>(Random::Range(0, 4))); }

Ref<Object> Spawn(const Ref<Object>& source, Vector3 position) {
    // An unset template gives null instead of a spawn, so callers can pass their template fields
    // without asking first.
    return source ? Pools::Get("P").Take(source, position, QuarterTurn()) : nullptr;
}

// `then` runs later, unless the scene's particle spawner is gone by that time.
bool Later(float realSeconds, std::function<void()> then) {
    // False means that `then` was dropped at once and will not run. UpdateIconSizeAndPoz logs
    // that; the other callers let it pass.
    if (!MyPartikle::instance) return false;
    // Real time, so that waiting work still comes due while the game's own clock stands still.
    Tweens::Wait(realSeconds, std::move(then)).SetRealTime().SetTarget(MyPartikle::instance);
    return true;
}

}

// --- Bombs and debris

void MyFunction::SpamujBombaWaveEfekt(Vector3 StartPoz, float SizeB, float TBomby, Color Kolor) {
    if (!BombaWaveEfektPref) return;
    Ref<Object> wave = Pools::Get("P").Take(BombaWaveEfektPref, StartPoz);
    wave->Get<BombaWaveEfekt>()->StartEfekt(0.1f, SizeB, Kolor, TBomby);
}

void MyFunction::RozwalTlo(Ref<Object> StartPozBomb, Vector3 Poz, bool SpamujSkrawki) {
    // The array has four places, so no more than four colliders at the point are dealt with.
    Ref<Collider> found[4];
    int count = Physics::OverlapPoint(Poz.XY(), MaskaRoz, found);
    for (int i = 0; i < count; ++i) {
        if (!found[i]) continue;   // gone with the one before
        if (Ref<ITakeDamage> receiver = found[i]->object->Get<ITakeDamage>()) {
            DamageInfo hit(StartPozBomb, 1000, 0, DamageType::Rozerwanie);
            hit.HitPoint = Poz.XY();
            receiver->TakeDamage(hit);
        } else if (SpamujSkrawki && Spawn(SkrawekSciany, Poz)) {
            // Reached only for a collider that takes no damage. The spawn in the condition has
            // already put down one piece of SkrawekSciany; this adds a second one, scaled alike in
            // x and y so that it keeps its shape.
            float scale = Random::Range(RandSkalaSkrawkow.x, RandSkalaSkrawkow.y);
            SpamujSkrawekSVG(SkrawekSVG, Poz, {scale, scale, 1});
        }
    }
}

Ref<Object> MyFunction::SpamujSkrawekSciany(Ref<Object> Prefab, Vector3 Poz) { return Spawn(Prefab, Poz); }

Ref<Object> MyFunction::SpamujSkrawekSVG(Ref<Object> Prefab, Vector3 Poz, Vector3 LokalSkalaT) {
    Ref<Object> piece = Spawn(Prefab, Poz);
    if (piece) piece->SetLocalScale(LokalSkalaT);
    return piece;
}

Ref<Object> MyFunction::SpamujSkrawek(Ref<Object> Parent, Vector3 Poz, float SkalaToAdd, Vector2 scaleRange) {
    if (!PrefabSkrawekSVG) return nullptr;
    // A range counts only if it starts above zero and is not reversed. {0.5, 0.8} is used as it
    // is, without SkalaToAdd; {0, 0} or {0.8, 0.5} falls back to RandSkalaSkrawkow plus
    // SkalaToAdd.
    bool given = scaleRange.x > 0 && scaleRange.x <= scaleRange.y;
    float scale = given ? Random::Range(scaleRange.x, scaleRange.y) : Random::Range(RandSkalaSkrawkow.x, RandSkalaSkrawkow.y) + SkalaToAdd;
    Ref<Object> piece = Copy(PrefabSkrawekSVG, Poz);
    piece->SetLocalScale({scale, scale, 1});
    piece->SetParent(Parent);
    piece->SetRotation(QuarterTurn());
    return piece;
}

// --- Popups and the key

void MyFunction::SpamHitPoints(int Ile, Vector3 Poz, Ref<Object> target) {
    // The request is stored before the popup is taken, so that it is in place for whatever the
    // taking starts. The next call overwrites it.
    StartPozHitPoint = Poz;
    HitPointsTemp = Ile;
    TargetForHitPoints = target;
    if (PrefabHitPoints_Red && UIPool()) Pools::Get("GUI").Take(PrefabHitPoints_Red, UIPool()->object);
}

void MyFunction::SpamKey(Vector3 Poz, bool AnimujDoPlayera) {
    if (!PrefabKey) return;
    auto chance = [] { return Random::Range(-0.3f, 0.3f); };
    Ref<Object> key = Pools::Get("P").Take(PrefabKey, Poz);
    Ref<Body> body = key->Get<Body>();
    Ref<Collider> collider = key->Get<Collider>();
    // Without the flight the key is merely thrown up at 10, drifting sideways by -3 to 3, and
    // physics does the rest.
    if (!AnimujDoPlayera) return body->SetVelocity({10 * chance(), 10});

    KamNewZoom(TKamZoom, TKamZoomTime);
    // During the flight the path alone moves the key: as a trigger it does not bump into walls,
    // and without gravity or speed it does not pull away from the path.
    collider->SetTrigger(true);
    body->gravityScale = 0;
    body->SetVelocity({});
    // Without a hero the path ends where it began. The depth stays that of the start in both
    // cases.
    Vector3 hero = PlayerPoz ? PlayerPoz->position : Poz;
    hero.z = Poz.z;
    // From (0, 0) to a hero at (10, 0) the key rises to y 2 near the start, passes y 4 at x 3.8 to
    // 6.2, and comes down on him from y 2, up to 0.6 to one side.
    Vector3 first = Poz + Vector3(2 * chance(), 2, 0), middle = (Poz + hero) / 2 + Vector3(4 * chance(), 4, 0);
    float aside = 2 * chance();
    Tweens::Path(key, {Poz, first, middle, hero + Vector3(aside, 2, 0), hero + Vector3(aside, 0, 0)}, TDuration)
        .SetEase(TEasyType)
        .OnComplete([body, collider] {
            // Landed, the key is solid again and falls with a gravity of 3, whatever its template
            // had.
            collider->SetTrigger(false);
            body->SetVelocity({});
            body->gravityScale = 3;
        });
}

// --- Icons

static void LastWithTag(const Ref<Object>& top, std::string_view tag, Ref<Object>& found) {
    // Goes through the object and then everything below it, overwriting as it goes, so the last
    // match wins. Without a match `found` stays as it was.
    if (top->tag == tag) found = top;
    for (Object* child : top->Children()) LastWithTag(child, tag, found);
}

Ref<Object> MyFunction::CzyWObiekcieJestTagZIkonka(Ref<Object> Obiekt) {
    const Ref<HasIcon> special = Obiekt->Get<HasIcon>();
    // An icon the object makes itself comes first. A tagged part is looked for only when there is
    // none, and it is copied so that the object keeps its own; with neither, the result is null.
    if (Ref<Object> own = special ? special->MakeIcon() : nullptr) return own;
    Ref<Object> icon;
    LastWithTag(Obiekt, "Ikonka", icon);
    return icon ? Copy(icon) : nullptr;
}

Ref<Object> MyFunction::PrzygotujIkonke(Ref<Object> IkonkaObj) {
    for (const Ref<SpriteRenderer>& picture : IkonkaObj->GetAllBelow<SpriteRenderer>(true)) picture->object->layer = OnLayer::Interface;
    // Trails, joints and moving bodies are switched off, or physics would carry the icon out of
    // its place.
    for (const Ref<TrailRenderer>& trail : IkonkaObj->GetAllBelow<TrailRenderer>(true)) trail->SetEnabled(false);
    for (const Ref<Joint>& joint : IkonkaObj->GetAllBelow<Joint>(true)) joint->SetEnabled(false);
    for (const Ref<Body>& body : IkonkaObj->GetAllBelow<Body>(true)) body->SetKind(BodyKind::Kinematic);
    for (const Ref<IUsun>& placed : IkonkaObj->GetAllBelow<IUsun>(true)) placed->UsunTenObiektGdyWPrieview();
    return IkonkaObj;
}

void MyFunction::FitIcon(const Ref<Object>& icon, const RectTransform& place) {
    Ref<Object> low = icon->FindChild("PivDol"), high = icon->FindChild("PivTop"), center = icon->FindChild("PivCenter");
    float height = low && high ? Distance(low->Position(), high->Position()) : 0;
    Ref<Object> left = icon->FindChild("PivLeft"), right = icon->FindChild("PivRight");   // wide ones have these as well
    float width = left && right ? Distance(left->Position(), right->Position()) : 0;
    // In a place of 100 by 100, PivDol and PivTop 4 apart give 100 / 4 * 2 = 50. Side pivots 10
    // apart then cap it at 100 / 10 = 10. Without a measurable height it starts from 1.
    float scale = height > 0 ? place.Size().y / height * 2 : 1;
    if (width > 0) scale = std::min(scale, place.Size().x / width);
    if (Ref<SpriteRenderer> look = low || high ? nullptr : icon->Get<SpriteRenderer>()) {   // a mere picture
        const Bounds area = look->LocalBounds();
        // Extents are half sizes, hence the 2. Extents of 1 by 2 in a place of 100 by 100 give the
        // smaller of 50 and 25; the move by -scale then brings the picture's middle to the origin.
        scale = std::min(place.Size().x / (2 * area.extents.x), place.Size().y / (2 * area.extents.y));
        icon->SetLocalPosition(area.center * -scale);
    }
    icon->SetLocalScale(scale);
    // Must follow the scaling, which shifts PivCenter; only now is its distance from the place the
    // one to make up.
    if (center) icon->SetPosition(icon->Position() + place.object->Position() - center->Position());
}

void MyFunction::UstawPrefObjJakoIkonke(Ref<Object> prefab, Ref<RectTransform> KontenerIkonki) {
    // Hidden until it is fitted, so that it does not show at its old size for a moment.
    prefab->SetActive(false);
    Later(0.01f, [prefab, KontenerIkonki] {
        // Either may have been destroyed during the wait.
        if (!prefab || !KontenerIkonki) return;
        // Taken out of its old parent and set to scale 1 first, because FitIcon measures distances
        // in the world and an old scale would falsify them.
        prefab->SetParent(nullptr);
        prefab->SetLocalScale(1);
        prefab->SetParent(KontenerIkonki->object);
        FitIcon(prefab, *KontenerIkonki);
        Vector3 place = prefab->LocalPosition();
        prefab->SetLocalPosition({place.x, place.y, 0});
        prefab->SetActive(true);
    });
}

void MyFunction::UpdateIconSizeAndPoz(Ref<RectTransform> icon) {
    icon->object->SetActive(false);
    bool waits = Later(0, [icon] {
        if (!icon || !icon->ParentRect()) return;
        Vector2 own = icon->Size(), room = icon->ParentRect()->Size();
        // One factor for both sides keeps the proportions: 200 by 100 in a room of 100 by 100
        // takes 0.5 and becomes 100 by 50. A side of zero would divide by zero, so such a size is
        // left alone.
        if (own.x > 0 && own.y > 0) icon->SetSize(own * std::min(room.x / own.x, room.y / own.y));
        icon->SetAnchoredPosition({});
        icon->object->SetActive(true);
    });
    if (!waits) Log::Error("Brak MyPartikle.instance");
}

// --- Templates by name

Ref<Object> MyFunction::CzyJestJuzWczytRef(const std::string& Zbior, const std::string& asset) const {
    // Looked up with find, so that a mere question does not create an empty set.
    auto set = ZbiorWczytanych.find(Zbior);
    if (set == ZbiorWczytanych.end()) return nullptr;
    auto entry = set->second.Dict_Obiekty.find(asset);
    return entry == set->second.Dict_Obiekty.end() ? nullptr : entry->second;
}

static Task<> LoadInto(Ref<MyFunction> board, std::string set, std::string asset, std::function<void(Ref<Object>)> then) {
    Ref<Object> loaded = board->CzyJestJuzWczytRef(set, asset);
    if (!loaded) {
        loaded = co_await Background::Template(asset);
        Ref<Object>& kept = board->ZbiorWczytanych[set].Dict_Obiekty[asset];
        // Another load of the same name may have finished during the wait; the template stored
        // first stays.
        if (!kept) kept = loaded;
    }
    then(loaded);
}

void MyFunction::WczytajRefAction(const std::string& Zbior, const std::string& asset, std::function<void(Ref<Object>)> OnLoad) {
    // Even a template already loaded is handed over later, so OnLoad does not run inside this
    // call.
    Later(0, [this, Zbior, asset, OnLoad = std::move(OnLoad)] { LoadInto(this, Zbior, asset, OnLoad); });
}

// --- Helpers

void MyFunction::ChangeParent(std::vector<Ref<Object>>& Obiekt, Ref<Object> Matka) {
    // Asked before the list is moved from, so that without a spawner the caller still has the
    // objects.
    if (!MyPartikle::instance) return;
    Later(0, [moved = std::move(Obiekt), Matka] {
        for (const Ref<Object>& one : moved) {
            if (!one) continue;
            if (Matka) one->SetParent(Matka);
            Pools::Get("P").GiveBack(one);
        }
    });
    // A moved-from vector is valid but not promised to be empty, so it is emptied here.
    Obiekt.clear();
}

void MyFunction::SpamZwlokiAndSetForce(int Kierunek, Vector2 ForceToApplay, Ref<Body> RigObiekt) {
    Later(0, [=] {
        // Kierunek mirrors the sideways part only: {5, 2} with -1 becomes {-5, 2}.
        if (RigObiekt) RigObiekt->AddImpulse({ForceToApplay.x * static_cast<float>(Kierunek), ForceToApplay.y});
    });
}

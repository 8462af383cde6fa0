/*
 * Sends an object drifting from one hidden deposit to another and puts marks over hidden ore on
 * its way. Two calls begun on enabling renew themselves by name: one picks the far goal that
 * Update steers to, the other picks a near deposit to face and, half a second later, to mark. Both
 * draw on the same filtered list, which leaves out ore that is uncovered or already has a mark. A
 * mark removes itself once its deposit is no longer hidden.
 */
#include "game/items/perks/Dron.h"

#include <algorithm>
#include <limits>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/PointerManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(Dron, Look, EfektNaDkrycie, EfektSzukanie, Speed, WybierzCel, SzukajWPoblizu, Zaznacz)
DESCRIBE(OreMark)

static bool IsHidden(const Ref<Object>& deposit) {
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    // Hidden means absent from the list of uncovered deposits. No deposit or no planet gives
    // false, so a mark whose planet is gone goes away, too.
    return deposit && planet && std::ranges::count(planet->TmapContrZiemia->OdslonieteSprajtyZResourcami, deposit) == 0;
}

static bool IsMarked(const Ref<Object>& deposit) { return std::ranges::count(OreMark::Present, deposit, &OreMark::deposit) > 0; }

void OreMark::Start() {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) pointers->AddPointer(object, pointers->Celowniczek, false, true, true, 0.04f, false, false);
}

void OreMark::Update() {
    if (!IsHidden(deposit)) Destroy(object);
}

void Dron::OnEnable() {
    WybierzCel();
    SzukajWPoblizu();
}

std::vector<Ref<Object>> Dron::Deposits(float range) const {
    std::vector<Ref<Object>> found;
    if (!GeneratorPlanety::instance) return found;
    for (const Ref<Object>& deposit : GeneratorPlanety::instance->TmapContrZiemia->ZespRuda) {
        if (IsHidden(deposit) && !IsMarked(deposit) && (deposit->Position() - object->Position()).XY().Length() <= range) found.push_back(deposit);
    }
    return found;
}

void Dron::WybierzCel() {
    // Set again before the early return, or one empty search would end all later ones.
    CallLater("WybierzCel", 10);
    std::vector<Ref<Object>> all = Deposits(std::numeric_limits<float>::max());
    if (all.empty()) return;
    TargetDoKToregoIde = TargetToRot = Random::Of(all);
    if (EfektSzukanie) EfektSzukanie->RozwalTo(TargetDoKToregoIde->Position());
}

void Dron::SzukajWPoblizu() {
    CallLater("SzukajWPoblizu", 1);
    std::vector<Ref<Object>> near = Deposits(DystRange);
    if (near.empty()) {
        TargetToRot = TargetDoKToregoIde;
        return;
    }
    std::ranges::sort(near, {}, [this](const Ref<Object>& deposit) { return (deposit->Position() - object->Position()).XY().Length(); });
    // One of the nearest four at most, so that it doesn't follow a fixed order: with seven in
    // range the bound is 4, with two it is 2.
    TargetToRot = near[static_cast<size_t>(Random::Range(0, std::min(4, static_cast<int>(near.size()))))];
    CallLater("Zaznacz", 0.5f);
}

void Dron::Zaznacz() {
    // In the half second since it was chosen, the ore may have been uncovered or marked by
    // another. The test also turns away an empty target and a missing planet, both of which are
    // used below.
    if (!IsHidden(TargetToRot) || IsMarked(TargetToRot)) return;
    // Ground out of sight is switched off; its marks aren't.
    Ref<Object> mark = Object::Create("Ore mark", GeneratorPlanety::instance->object);
    mark->SetPosition(TargetToRot->Position());
    mark->Add<OreMark>()->deposit = TargetToRot;
    if (EfektNaDkrycie) EfektNaDkrycie->RozwalTo(mark->Position());
}

void Dron::Update() {
    constexpr float Near = 2.5f;
    Vector3 way = TargetDoKToregoIde ? TargetDoKToregoIde->Position() - object->Position() : Vector3();
    way.z = 0;
    // Within 2.5 units the wanted speed is zero, so it glides to a halt there; without a goal it
    // does the same.
    Vector3 wanted = way.Length() > Near ? way.Normalized() * Speed : Vector3();
    // Closes part of the gap each frame: at 0.02 s that is 0.04 of it. The limit of 1 keeps a long
    // frame from overshooting.
    velocity = velocity + (wanted - velocity) * std::min(1.0f, 2 * Time::Delta());
    object->SetPosition(object->Position() + velocity * Time::Delta());
    if (!Look || !TargetToRot) return;
    float side = TargetToRot->Position().x < object->Position().x ? -1.0f : 1.0f;
    Look->SetLocalScale({side, 1, 1});
    // Leans with its sideways speed: at 4 units/s to the right it tends to -16 degrees.
    Look->SetAngle(LerpAngle(Look->Angle(), -velocity.x * 4, std::min(1.0f, 5 * Time::Delta())));
}

#include "game/items/perks/Dron.h"

#include <algorithm>
#include <limits>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"
#include "game/hud/ArrowsKeepOff.h"
#include "game/hud/PointerManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/MyFunction.h"

DESCRIBE(Dron, Look, EfektNaDkrycie, EfektSzukanie, Speed, WybierzCel, SzukajWPoblizu, Zaznacz)
DESCRIBE(OreMark)

static bool IsHidden(const Ref<Object>& deposit) {
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    return deposit && planet && std::ranges::count(planet->TmapContrZiemia->OdslonieteSprajtyZResourcami, deposit) == 0;
}

void OreMark::Update() {
    if (!IsHidden(deposit)) return Destroy(object);
    if (Present.front() == this) ShowAll();   // for the others as well
}

bool OreMark::InSight() const {
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    return camera && PointerManager::GetViewportRect(false, 0).Contains(camera->WorldToViewport(object->Position()).XY());
}

void OreMark::Show(bool on) const {
    PointerManager& pointers = *PointerManager::instance;
    if (on == pointers.IsThisTargetOnTheList(object)) return;
    if (on) pointers.AddPointer(object, pointers.Celowniczek, false, true, true, 0.04f, false, false);
    else pointers.RemovePointer(object);
}

void OreMark::ShowAll() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!PointerManager::instance || !captain) return;
    auto away = [&](const Ref<OreMark>& one) { return Distance(one->object->Position().XY(), captain->Position().XY()); };
    const Ref<OreMark> nearest = *std::ranges::min_element(Present, {}, away);
    const bool lost = std::ranges::none_of(Present, &OreMark::InSight);
    constexpr float Vein = 4.5f;   // world units: its marks would be a heap
    std::vector<Vector2> shown;
    for (const Ref<OreMark>& one : Present) {
        const Vector2 place = one->object->Position().XY();
        const bool shines = one->InSight() && !ArrowsKeepOff::Cover(one->object->Position()) && std::ranges::none_of(shown, [&](Vector2 other) { return Distance(other, place) < Vein; });
        if (shines) shown.push_back(place);
        one->Show(lost ? one == nearest : shines);
    }
}

void Dron::OnEnable() {
    WybierzCel();
    SzukajWPoblizu();
}

std::vector<Ref<Object>> Dron::Deposits(float range) const {
    std::vector<Ref<Object>> found;
    if (!GeneratorPlanety::instance) return found;
    std::erase(marked, nullptr);
    for (const Ref<Object>& deposit : GeneratorPlanety::instance->TmapContrZiemia->ZespRuda) {
        if (IsHidden(deposit) && std::ranges::count(marked, deposit) == 0 && (deposit->Position() - object->Position()).XY().Length() <= range) found.push_back(deposit);
    }
    return found;
}

void Dron::WybierzCel() {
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
    TargetToRot = near[static_cast<size_t>(Random::Range(0, std::min(4, static_cast<int>(near.size()))))];
    CallLater("Zaznacz", 0.5f);
}

void Dron::Zaznacz() {
    if (!IsHidden(TargetToRot) || std::ranges::count(marked, TargetToRot) > 0) return;
    marked.push_back(TargetToRot);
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
    Vector3 wanted = way.Length() > Near ? way.Normalized() * Speed : Vector3();
    velocity = velocity + (wanted - velocity) * std::min(1.0f, 2 * Time::Delta());
    object->SetPosition(object->Position() + velocity * Time::Delta());
    if (!Look || !TargetToRot) return;
    float side = TargetToRot->Position().x < object->Position().x ? -1.0f : 1.0f;
    Look->SetLocalScale({side, 1, 1});
    Look->SetAngle(LerpAngle(Look->Angle(), -velocity.x * 4, std::min(1.0f, 5 * Time::Delta())));
}

/*
 * Lays pictures of a closed hull over the rooms and decorations and fades them by the camera's
 * zoom, a chosen mode or the state of building. A request only marks the covers as dirty; they are
 * made anew in the next LateUpdate or when someone asks for the bounds. Each frame then works out
 * the wanted opacity, moves towards it and lets the navigation lights pulse. At full opacity the
 * renderers inside are forced off, and their earlier state is kept to be put back as soon as the
 * hull opens.
 */
#include "game/ship/look/ShipExteriorView.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/DecorationSpawner.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/ShipExteriorLibrary.h"

DESCRIBE_ENUM(ShipExteriorView::ViewMode, Automatic, Interior, Exterior)
DESCRIBE(ShipExteriorView, library, viewCamera, mode, fadeStartSize, fadeEndSize, fadeSeconds, debugOverviewActive, ShowExterior, ShowInterior, UseCameraZoom,
         RequestRebuild)

// --- Life

void ShipExteriorView::OnEnable() {
    spawner = object->Get<MyShip_Spamer>();
    if (!library) library = Assets::Find<ShipExteriorLibrary>("ShipExterior/Library");
    Actions::NaZbudowanieStatku.Add(this, &ShipExteriorView::RequestRebuild);
    dirty = true;
}

void ShipExteriorView::OnDisable() {
    Actions::NaZbudowanieStatku.Remove(this, &ShipExteriorView::RequestRebuild);
    // The renderers inside would stay forced off if the component went away while the hull is
    // shut.
    RestoreInterior();
    DestroyCovers();
    alpha = 0;
}

void ShipExteriorView::LateUpdate() {
    if (dirty) Rebuild();
    if (!library || covers.empty()) return;
    bool building = MyShip_Manager::instance && MyShip_Manager::instance->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania;
    // The debug switch wins over building, and building over mode and zoom. While building the
    // opacity jumps to its target, otherwise it fades.
    float target = building || debugOverviewActive ? (debugOverviewActive ? 1.0f : 0.0f) : Wanted();
    if (!building && fadeSeconds > 0) {
        // A frame of 0.07 s with fadeSeconds at 0.35 moves the opacity by at most 0.2.
        float step = Time::RealDelta() / fadeSeconds;
        target = Clamp(target, alpha - step, alpha + step);
    }
    if (target != alpha) SetOpacity(target);
    if (alpha == 0) return;
    // Has to come after SetOpacity, which gives the lamps the plain opacity of the other covers.
    for (size_t i = 0; i < indicators.size(); ++i) {
        // The negative half of the sine is cut off, so a lamp rests at 0.4 of its strength for
        // half of each round of about 3.1 s. The index shifts the lamps against each other.
        float pulse = Clamp01(std::sin(2.4f * static_cast<float>(i) + 2 * static_cast<float>(Time::RealNow())));
        if (indicators[i]) indicators[i]->color = Color(1, 1, 1, alpha * (0.4f + 0.6f * SmoothStep(0, 1, pulse)));
    }
}

// An upright screen shows less of the ship at the same height.
static float ForScreen() { return Screen::Upright() ? 2.4f : 1; }

// With fadeStartSize at 32 an upright screen begins to close at 76.8.
float ShipExteriorView::ClosesFrom() const { return fadeStartSize * ForScreen(); }

// How opaque the hull shall be.
float ShipExteriorView::Wanted() const {
    if (mode != ViewMode::Automatic) return mode == ViewMode::Exterior ? 1 : 0;
    Ref<Camera> camera = viewCamera ? viewCamera : Camera::Main();
    if (!camera || fadeStartSize == fadeEndSize) return 0;
    Vector3 ship = object->Position();
    // The first living room stands for the ship's place. It matters just for a perspective camera,
    // which needs a distance.
    for (const Ref<Room>& room : spawner->ListaZespRooms) {
        if (!room) continue;
        ship = room->object->Position();
        break;
    }
    float halfHeight = camera->halfHeight;
    if (camera->kind == Camera::Kind::Perspective) {
        float distance = Dot(ship - camera->object->Position(), camera->object->Forward());
        // Half the height seen at the ship's depth: 60 degrees at a distance of 50 give about
        // 28.9. A ship behind the camera gives 0, so the hull stays open.
        halfHeight = std::tan(camera->fieldOfView / 2 * DegToRad) * std::max(distance, 0.0f);
    }
    halfHeight /= ForScreen();
    // Keeps the divisor above zero even if the end lies below the start. With 32 and 48, a half
    // height of 40 gives 0.5.
    float end = std::max(fadeEndSize, fadeStartSize + 0.01f);
    return SmoothStep(0, 1, (halfHeight - fadeStartSize) / (end - fadeStartSize));
}

// --- Covers

void ShipExteriorView::Rebuild() {
    // Must come before the lists are filled again: a renderer still forced off would otherwise be
    // remembered as off from the beginning and not come back.
    RestoreInterior();
    DestroyCovers();
    interiors.clear();
    plates.clear();
    // Cleared before ShadeHull, which asks for the bounds and would call Rebuild again without
    // end. If the library or the builder is missing, there is no new try until the next request.
    dirty = false;
    if (!spawner) spawner = object->Get<MyShip_Spamer>();
    if (!library || library->Panels.empty() || !spawner) return;
    for (const Ref<Room>& room : spawner->ListaZespRooms) CoverRoom(room);
    const std::vector<Ref<Room>>& rooms = spawner->ListaZespRooms;
    // The exit room may be missing from the list; covering it twice would lay two shells over it.
    if (std::find(rooms.begin(), rooms.end(), spawner->ExitRoomZesp) == rooms.end()) CoverRoom(spawner->ExitRoomZesp);
    CoverDecorations();
    ShadeHull();
    // New covers start switched off, so they get the present opacity here and a rebuild doesn't
    // interrupt the view.
    SetOpacity(alpha);
}

void ShipExteriorView::CoverRoom(const Ref<Room>& room) {
    if (!room || !room->object->Active() || room->Width < 1 || room->Height < 1) return;
    Object& top = *room->object;
    // The plates of the hull stay: they are its outline also when it is shut.
    for (const Ref<Renderer>& one : top.GetAllBelow<Renderer>(true)) (one->object->tag == "Hull" ? plates : interiors).push_back(one);
    Ref<ObiektZapisywalny> identity = top.Get<ObiektZapisywalny>();
    // The saved template name goes first, the object's own name is used when there is none.
    std::string name = identity && !identity->NazwaPrefabu.empty() ? identity->NazwaPrefabu : TemplateNameOf(top.name);
    for (const ShipExteriorLibrary::Decoration& one : library->RoomExtensions) {
        // Drawn one below the shell, so the part that reaches into the room disappears behind it.
        if (one.PrefabName == name) AddCover(top, one.Sprite, one.LocalRect.Center(), one.LocalRect.Size(), "Exterior room extension", false, 199);
    }
    auto width = static_cast<float>(room->Width), height = static_cast<float>(room->Height);
    AddCover(top, library->Panels[0], {width / 2, height / 2}, {width, height}, "Exterior shell (9-slice)", true, 200);
    if (!library->Details.empty()) {
        // Chosen by place and size, so a rebuild gives the same room the same picture. At x 24
        // with a size of 16 by 8 the sum is 3 + 2 + 1 = 6, the third of four.
        int along = std::abs(RoundToInt(top.Position().x * 0.125f)) + room->Width / 8 + room->Height / 8;
        const Ref<Sprite>& detail = library->Details[static_cast<size_t>(along) % library->Details.size()];
        Vector2 size = detail->Size();
        // Shrinks the picture until its longer side is 3.5, but doesn't enlarge it: 7 by 3.5
        // becomes 3.5 by 1.75.
        AddCover(top, detail, {width / 2, height / 2}, size * std::min(3.5f / std::max(size.x, size.y), 1.0f), "Exterior hatch / vent", false, 201);
    }
    Ref<SpriteRenderer> lamp = AddCover(top, library->Indicator, {width - 1.5f, 1}, {0.65f, 0.28f}, "Exterior navigation light", false, 202);
    if (lamp) indicators.push_back(lamp);
}

void ShipExteriorView::CoverDecorations() {
    for (const Ref<Object>& root : object->GetScene()->Roots()) {
        for (const Ref<DecorationSpawner>& dresser : root->GetAllBelow<DecorationSpawner>(true)) {
            for (const Ref<Object>& one : dresser->Zespamowane) {
                if (!one || !one->Active()) continue;
                for (const Ref<SpriteRenderer>& part : one->GetAllBelow<SpriteRenderer>(true)) {
                    // Plates are gathered before the search for a cover, so those of uncovered
                    // decorations get the hull's shade too.
                    if (part->object->tag == "Hull") plates.push_back(part);
                }
                ShipExteriorLibrary::Decoration cover;
                if (!library->TryGetDecoration(one->name, cover)) continue;
                // This takes in parts tagged "Hull" as well, so unlike the plates of a room they
                // vanish when the hull is shut.
                for (const Ref<SpriteRenderer>& part : one->GetAllBelow<SpriteRenderer>(true)) interiors.push_back(part);
                AddCover(*one, cover.Sprite, cover.LocalRect.Center(), cover.LocalRect.Size(), "Exterior decoration", false, 200);
            }
        }
    }
}

Ref<SpriteRenderer> ShipExteriorView::AddCover(Object& parent, const Ref<Sprite>& sprite, Vector2 center, Vector2 size, const char* name, bool sliced, int order) {
    if (!sprite) return nullptr;
    Ref<Object> cover = Object::Create(name, &parent);
    cover->layer = parent.layer;
    // Pictures hang on their pivots.
    Vector2 scale = sliced ? Vector2(1, 1) : Vector2(size.x / sprite->Size().x, size.y / sprite->Size().y);
    // The way from the pivot to the middle, as a share of the size. A pivot in the lower left
    // corner gives 0.5 and 0.5, so a cover of 4 by 2 centred on (8, 4) is put at (6, 3).
    Vector2 middle(0.5f - sprite->pivot.x / sprite->rect.width, 0.5f - sprite->pivot.y / sprite->rect.height);
    cover->SetLocalPosition({center.x - middle.x * size.x, center.y - middle.y * size.y, -0.1f});
    cover->SetLocalScale({scale.x, scale.y, 1});
    Ref<SpriteRenderer> look = cover->Add<SpriteRenderer>();
    look->sprite = sprite;
    if (sliced) {
        look->mode = SpriteRenderer::Mode::Sliced;
        // A sliced picture gets its extent from size and keeps a scale of 1, so its borders aren't
        // stretched.
        look->size = size;
    }
    look->material = library->Material;
    look->sortingLayer = "PrzedPostNaBudynkach";
    look->order = order;
    look->lit = order <= 200;   // windows and lamps shine by themselves
    look->SetEnabled(false);
    covers.push_back(look);
    roots.push_back(cover);
    return look;
}

void ShipExteriorView::ShadeHull() {
    Bounds hull;
    if (!TryGetExteriorBounds(hull)) return;
    auto shade = [&hull](Renderer& part, float strength) {
        static const ShaderName Range("_HullYRange"), Strength("_HullShadeStrength");
        // Starts from the renderer's present values, so that the others set on it survive.
        ShaderValues own = part.Values();
        own.Set(Range, Vector4(hull.Min().y, hull.Max().y, 0, 0));
        own.Set(Strength, strength);
        part.SetValues(own);
    };
    // All parts share the height range of the whole hull, so the shade runs on from room to room.
    // The lamps get a strength of 0.
    for (const Ref<SpriteRenderer>& cover : covers) shade(*cover, std::find(indicators.begin(), indicators.end(), cover) == indicators.end() ? 1.0f : 0.0f);
    for (const Ref<Renderer>& plate : plates) shade(*plate, 1);
}

bool ShipExteriorView::TryGetExteriorBounds(Bounds& bounds) {
    if (dirty) Rebuild();
    bounds = {};
    bool found = false;
    for (const Ref<SpriteRenderer>& cover : covers) {
        if (!cover || !cover->object->Active()) continue;
        // The first cover replaces the default bounds instead of growing them, so the default has
        // no part in the result.
        if (found) bounds.Include(cover->WorldBounds());
        else bounds = cover->WorldBounds();
        found = true;
    }
    return found;
}

// --- Opacity

void ShipExteriorView::SetOpacity(float value) {
    alpha = Clamp01(value);
    for (const Ref<SpriteRenderer>& cover : covers) {
        if (!cover) continue;
        cover->SetEnabled(alpha > 0);
        cover->color = Color(1, 1, 1, alpha);
    }
    // While the hull is even slightly transparent, the rooms have to be drawn behind it.
    if (alpha < 1 || covers.empty()) return RestoreInterior();
    // Already hidden: recording again would store the forced state as the earlier one.
    if (!hidden.empty()) return;
    for (const Ref<Renderer>& one : interiors) {
        if (!one) continue;
        hidden.push_back({one, one->forceOff});
        one->forceOff = true;
    }
}

void ShipExteriorView::RestoreInterior() {
    for (const Hidden& one : hidden) {
        if (one.renderer) one.renderer->forceOff = one.before;
    }
    hidden.clear();
}

void ShipExteriorView::DestroyCovers() {
    for (const Ref<Object>& cover : roots) {
        if (!cover) continue;
        // Switched off first, so an old cover is out of sight whenever its destruction takes
        // effect.
        cover->SetActive(false);
        Destroy(cover);
    }
    roots.clear();
    covers.clear();
    indicators.clear();
}

/*
 * Turns the ship as it stands into a miniature and shows it on a stage of its own, with the game's
 * cameras and overlay canvases switched off meanwhile. CreateSnapshot reads the rooms and the
 * placed decorations as rectangles in the world and passes them to ShipIntroModel. ShowPreview
 * notes what it switches off and whether it stopped the time, and HidePreview undoes just that,
 * whether called by a button, a tap, the cancel key or a failed start. A separate button component
 * opens the preview and is visible only while the ship is being steered.
 */
#include "game/ship/look/ShipIntroPreview.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/DecorationSpawner.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/ShipIntroModel.h"
#include "game/ship/look/ShipIntroStage.h"

DESCRIBE(ShipIntroPreview, controls, HidePreview, ToggleDistance)
DESCRIBE(ShipIntroButton, button, Show)

// --- The ship as it stands now

namespace {

// Needs at least one point. They may come in any order, so mirrored objects and negative sizes
// still give a proper rectangle.
Rect AroundPoints(std::initializer_list<Vector3> points) {
    Vector2 low = points.begin()->XY(), high = low;
    for (Vector3 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return Rect::FromCorners(low, high);
}

// A rectangle of the object's own space, in the world.
Rect InWorld(const Object& object, const Rect& r) {
    // All four corners are needed, since on a turned object any of them can be the outermost.
    return AroundPoints({object.PointToWorld({r.x, r.y, 0}), object.PointToWorld({r.Max().x, r.Max().y, 0}), object.PointToWorld({r.Max().x, r.y, 0}),
                         object.PointToWorld({r.x, r.Max().y, 0})});
}

// Strips and corners are as large as the cells that the decoration takes.
Rect Footprint(const DecorationSpawner& dresser, const Object& placed, const std::string& name, const Rect& otherwise) {
    if (!dresser.TilemapStatku) return otherwise;
    for (const DecorationPrefab& kind : dresser.PrefabOzdobny) {
        if (!kind.prefab || kind.prefab->name != name) continue;
        // The decoration stands at its cell's corner plus the offset of its kind, so taking the
        // offset away leads back to the corner.
        Vector3 corner = const_cast<Object&>(placed).Position() - Vector3(kind.spawnOffset.x, kind.spawnOffset.y, 0);
        // The difference of two places cancels the map's own position and leaves the size alone.
        Vector3 size = dresser.TilemapStatku->CellToWorld(kind.size) - dresser.TilemapStatku->CellToWorld({});
        return AroundPoints({corner, corner + size});
    }
    return otherwise;
}

// Rooms that stand in a row become one piece of hull, whose plates are all as wide as plates should be.
void JoinRows(std::vector<Rect>& rooms) {
    // Sorted by height and then from left to right, rooms that touch in a row follow each other,
    // and comparing with the last piece is enough.
    std::sort(rooms.begin(), rooms.end(), [](const Rect& a, const Rect& b) { return a.y != b.y ? a.y < b.y : a.x < b.x; });
    std::vector<Rect> rows;
    for (const Rect& room : rooms) {
        // Rooms from 0 to 6 and from 6 to 16 become one piece of 16, cut into two plates of 8
        // instead of plates of 6, 8 and 2.
        bool joins = !rows.empty() && rows.back().y == room.y && rows.back().height == room.height && std::fabs(rows.back().Max().x - room.x) < 0.01f;
        if (joins) rows.back().width += room.width;
        else rows.push_back(room);
    }
    rooms = rows;
}

void AddOutline(const DecorationSpawner& dresser, const ShipExteriorLibrary& kit, std::vector<ShipIntroModel::OutlinePart>& outline) {
    for (const Ref<Object>& placed : dresser.Zespamowane) {
        if (!placed || !placed->Active()) continue;
        std::string name = TemplateNameOf(placed->name);
        auto known = std::find_if(kit.IntroDecorations.begin(), kit.IntroDecorations.end(), [&](const auto& one) { return one.PrefabName == name; });
        if (known == kit.IntroDecorations.end()) continue;
        Rect bounds = InWorld(*placed, known->LocalRect);
        // Engines keep the rectangle that the kit gives.
        if (known->Kind != ShipExteriorLibrary::IntroDecorationKind::Engine) bounds = Footprint(dresser, *placed, name, bounds);
        Vector3 scale = placed->WorldScale();
        // A negative scale turns the kit's flip round, so a flipped picture on a mirrored object
        // comes out unflipped.
        outline.push_back({name, bounds, known->Kind, known->FlipX != (scale.x < 0), known->FlipY != (scale.y < 0)});
    }
}

}

Ref<Object> ShipIntroPreview::CreateSnapshot(const Ref<Object>& parent) const {
    Ref<MyShip_Spamer> builder = object->Get<MyShip_Spamer>();
    if (!builder) return nullptr;
    std::vector<Ref<Room>> rooms = builder->ListaZespRooms, known;
    rooms.push_back(builder->ExitRoomZesp);
    std::vector<Rect> rectangles;
    for (const Ref<Room>& room : rooms) {
        // The exit room may be in the list already, and a second rectangle for it would spoil the
        // joining of rows.
        if (!room || room->Width < 1 || room->Height < 1 || std::find(known.begin(), known.end(), room) != known.end()) continue;
        known.push_back(room);
        rectangles.push_back(InWorld(*room->object, {0, 0, static_cast<float>(room->Width), static_cast<float>(room->Height)}));
    }
    JoinRows(rectangles);
    Ref<ShipExteriorLibrary> kit = Assets::Find<ShipExteriorLibrary>("ShipIntro/Kit");
    std::vector<ShipIntroModel::OutlinePart> outline;
    // Tells a ship whose enabled spawners have placed nothing, which passes an empty outline, from
    // one without such a spawner or without a list in the kit, which passes none and leaves edges
    // and engines to the model.
    bool dressed = false;
    if (kit && !kit->IntroDecorations.empty()) {
        for (const Ref<Object>& root : object->GetScene()->Roots()) {
            for (const Ref<DecorationSpawner>& dresser : root->GetAllBelow<DecorationSpawner>()) {
                if (!dresser->Enabled()) continue;
                dressed = true;
                AddOutline(*dresser, *kit, outline);
            }
        }
    }
    return ShipIntroModel::Create(rectangles, kit, parent, dressed ? &outline : nullptr);
}

// --- On the stage

void ShipIntroPreview::ShowPreview(bool pauseGameplay) {
    if (IsVisible()) return;
    Ref<ShipIntroAtmosphere> atmosphere = Assets::Find<ShipIntroAtmosphere>("ShipIntro/Atmosphere");
    if (!atmosphere) return;
    // Atmosphere and model are obtained before anything is switched off, so that giving up here
    // leaves the game as it was.
    model = CreateSnapshot(nullptr);
    if (!model) return;
    suspendedCameras = Camera::All();
    for (const Ref<Camera>& camera : suspendedCameras) camera->SetEnabled(false);
    for (Canvas* canvas : Canvas::All()) {
        // Canvases that are already off aren't noted, or HidePreview would switch them on.
        if (canvas->kind != Canvas::Kind::Overlay || canvas->Outer() || !canvas->ActiveAndEnabled()) continue;
        suspendedCanvases.emplace_back(canvas);
        canvas->SetEnabled(false);
    }
    stage = Object::Create("Independent intro preview stage");
    stage->SetPosition({50000, 50000, 0});
    Scene* scene = Scenes::Make("ShipIntro Preview");
    Scenes::Move(stage, *scene);
    Scenes::Move(model, *scene);
    flight = stage->Add<ShipIntroStage>();
    try {
        flight->Initialize(model, atmosphere, true);
    } catch (...) {
        // Cameras and canvases are off by now and have to come back before the error goes on. The
        // time hasn't been touched yet, so HidePreview leaves it alone.
        HidePreview();
        throw;
    }
    shown = this;
    if (controls) Copy(controls, stage)->GetBelow<Button>()->clicked.Add(this, &ShipIntroPreview::HidePreview);
    Gestures::simpleTapped.Add(this, &ShipIntroPreview::OnTapped);
    if (!pauseGameplay) return;
    // Has to be read before the scale becomes 0, as HidePreview returns to this value.
    previousTimeScale = Time::Scale();
    pausedByUs = true;
    Time::SetScale(0);
}

// Also runs on a half-finished start, so it checks what exists. The lighting is restored while the
// stage still stands, and the emptied lists and the cleared pause flag keep a second call from
// switching anything back again.
void ShipIntroPreview::HidePreview() {
    if (shown == this) shown = nullptr;
    if (flight) flight->RestoreLighting();
    if (stage) {
        stage->SetActive(false);
        Destroy(stage);
        Scenes::Unload("ShipIntro Preview");
    }
    stage = model = nullptr;
    flight = nullptr;
    Gestures::simpleTapped.Remove(this, &ShipIntroPreview::OnTapped);
    for (const Ref<Camera>& camera : suspendedCameras) {
        if (camera) camera->SetEnabled(true);
    }
    for (const Ref<Canvas>& canvas : suspendedCanvases) {
        if (canvas) canvas->SetEnabled(true);
    }
    suspendedCameras.clear();
    suspendedCanvases.clear();
    if (pausedByUs) Time::SetScale(previousTimeScale);
    pausedByUs = false;
}

void ShipIntroPreview::ToggleDistance() {
    if (flight) flight->ToggleDistance();
}

void ShipIntroPreview::Update() {
    if (IsVisible() && DialogNavigationUtility::IsCancelPressedThisFrame()) HidePreview();
}

// --- Its button

void ShipIntroButton::Show() {
    if (Ref<ShipIntroPreview> preview = FindAny<ShipIntroPreview>()) preview->ShowPreview(true);
}

void ShipIntroButton::Update() {
    const Ref<MyShip_Manager>& hub = MyShip_Manager::instance;
    bool shown = hub && hub->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem;
    // Runs each frame, so the button is touched only when its state has to change.
    if (button->ActiveSelf() != shown) button->SetActive(shown);
}

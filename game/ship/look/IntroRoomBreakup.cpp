/*
 * Lets rooms drift off as pictures while the real ones stay put. Begin selects the rooms, and Show
 * copies their visible renderers below one Visual for each room and forces the originals off.
 * Update then moves and turns the Visuals. Each Fragment remembers what was hidden and which
 * meshes were made, and Restore undoes exactly that, whether it is reached through Remove, Clear,
 * a disabled component or a room that is gone.
 */
#include "game/ship/look/IntroRoomBreakup.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Skeleton.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Lighting.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TilemapRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(IntroRoomBreakup, Clear)

// --- What a room looks like, once more

namespace {

// An object that lies exactly where the source does, below the visual.
Ref<Object> Twin(Object& source, const Ref<Object>& parent) {
    Ref<Object> twin = Object::Create(source.name, parent);
    twin->layer = source.layer;
    twin->SetPose(source.Position(), source.Rotation());
    Vector3 own = source.WorldScale(), around = parent->WorldScale();
    // World scale divided by the parent's gives the local scale that shows the same size: 2 below
    // a parent of 4 becomes 0.5.
    twin->SetLocalScale({own.x / around.x, own.y / around.y, around.z == 0 ? 1 : own.z / around.z});
    return twin;
}

void CopyRenderer(const Renderer& source, Renderer& target) {
    target.material = source.material;
    target.SetValues(source.Values());
    target.sortingLayer = source.sortingLayer;
    target.order = source.order;
    target.lit = source.lit;
    target.masking = source.masking;
}

void CopySprite(const SpriteRenderer& source, const Ref<Object>& parent) {
    Ref<SpriteRenderer> copy = Twin(*source.object, parent)->Add<SpriteRenderer>();
    copy->sprite = source.sprite;
    copy->color = source.color;
    copy->flipX = source.flipX;
    copy->flipY = source.flipY;
    copy->mode = source.mode;
    copy->size = source.size;
    CopyRenderer(source, *copy);
}

void CopyTiles(const TilemapRenderer& source, const Ref<Object>& parent) {
    Ref<Tilemap> map = source.object->Get<Tilemap>();
    Ref<Grid> cells = map->GetGrid();
    Ref<Object> below = parent;
    // The grid gets a twin of its own between parent and tilemap, so that the copied tiles are
    // laid out with the same cell size and gap. Without a grid the tilemap goes right below the
    // parent.
    if (cells) {
        below = Twin(*cells->object, parent);
        below->name = "Visual grid";
        Ref<Grid> grid = below->Add<Grid>();
        grid->cellSize = cells->cellSize;
        grid->cellGap = cells->cellGap;
    }
    Ref<Object> twin = Twin(*source.object, below);
    Ref<Tilemap> copy = twin->Add<Tilemap>();
    copy->color = map->color;
    copy->anchor = map->anchor;
    copy->TakeTilesOf(*map);
    CopyRenderer(source, *twin->Add<TilemapRenderer>());
}

// Builds a separate mesh and returns it, because the caller must note it in Fragment::Meshes for
// Restore to discard.
Ref<Mesh> CopyMesh(const MeshRenderer& source, const Ref<Object>& parent) {
    Ref<MeshRenderer> copy = Twin(*source.object, parent)->Add<MeshRenderer>();
    copy->mesh = Mesh::Make(source.mesh->name);
    copy->mesh->vertices = source.mesh->vertices;
    copy->mesh->triangles = source.mesh->triangles;
    copy->mesh->parts = source.mesh->parts;
    copy->mesh->Changed();
    copy->more = source.more;
    CopyRenderer(source, *copy);
    return copy->mesh;
}

void CopyFigure(const SkeletonRenderer& source, const Ref<Object>& parent) {
    Ref<Skeleton> figure = source.object->Get<Skeleton>();
    if (!figure) return;
    Ref<Object> twin = Twin(*source.object, parent);
    Ref<Skeleton> copy = twin->Add<Skeleton>();
    copy->data = figure->data;
    copy->WearLike(*figure);
    copy->flipX = figure->flipX;
    // Continues at the clip time of the original, so the figure doesn't jump when the copy takes
    // its place.
    if (!figure->animation.empty()) copy->Play(figure->animation, figure->ClipTime());
    CopyRenderer(source, *twin->Add<SkeletonRenderer>());
}

// Boxes that merely touch don't overlap: if one ends at x = 5 and the other begins there, 5 <
// 4.999 fails. Neighbouring rooms would otherwise block each other from the start.
bool Overlap(const Bounds& a, const Bounds& b) {
    constexpr float Touch = 0.001f;
    return a.Min().x < b.Max().x - Touch && b.Min().x < a.Max().x - Touch && a.Min().y < b.Max().y - Touch && b.Min().y < a.Max().y - Touch;
}

Bounds BoundsOf(const RoomInfo& info) {
    Ref<Room> room = info.object->Get<Room>();
    return room && room->RoomBoundry ? room->GetBounds() : Bounds();
}

}

void IntroRoomBreakup::Show(Fragment& fragment, Object& room) {
    for (const Ref<Renderer>& one : room.GetAllBelow<Renderer>()) {
        // What is already off stays out of Hidden; otherwise Restore would switch on renderers
        // that were hidden for another reason.
        if (!one->Enabled() || one->forceOff) continue;
        Renderer* source = one.get();
        if (auto* sprite = dynamic_cast<SpriteRenderer*>(source)) {
            if (!sprite->sprite) continue;
            CopySprite(*sprite, fragment.Visual);
        } else if (auto* tiles = dynamic_cast<TilemapRenderer*>(source)) {
            CopyTiles(*tiles, fragment.Visual);
        } else if (auto* mesh = dynamic_cast<MeshRenderer*>(source)) {
            if (!mesh->mesh) continue;
            fragment.Meshes.push_back(CopyMesh(*mesh, fragment.Visual));
        } else if (auto* figure = dynamic_cast<SkeletonRenderer*>(source)) {
            // Other kinds of renderer are passed over and stay visible. Lights and particle
            // systems fail this condition and reach the lines below: they are hidden without
            // getting a copy.
            CopyFigure(*figure, fragment.Visual);
        } else if (!source->isLight && !dynamic_cast<ParticleSystem*>(source)) {
            continue;   // lights and smoke just go out
        }
        one->forceOff = true;
        fragment.Hidden.push_back(one);
    }
}

// Ragged pieces along both sides.
void IntroRoomBreakup::AddTornEdges(const Fragment& fragment, const Ref<Object>& piece, int variation) const {
    // The seed depends on the variation alone, so the same number gives the same sequence of draws
    // each time.
    SeededRandom chance(7919 * variation + 173);
    float width = fragment.Size.x, height = fragment.Size.y;
    // One piece for about 0.65 units of height, but at least three: a height of 4 gives 7 pieces,
    // each for a segment of 0.57.
    int count = std::max(3, CeilToInt(height / 0.65f));
    float segment = height / static_cast<float>(count);
    for (float side : {-1.0f, 1.0f}) {
        for (int j = 0; j < count; ++j) {
            auto r1 = static_cast<float>(chance.Sample()), r2 = static_cast<float>(chance.Sample()), r3 = static_cast<float>(chance.Sample());
            Ref<Object> edge = Copy(piece, fragment.Visual);
            edge->name = side < 0 ? "Skrawek_New edge left" : "Skrawek_New edge right";
            // Sits 0.08 to 0.2 inside the side, and up to 0.3 of a segment above or below the
            // segment's middle.
            edge->SetLocalPosition({(width / 2 - (0.08f + 0.12f * r2)) * side, segment * (static_cast<float>(j) + 0.5f) - height / 2 + 0.6f * segment * (r1 - 0.5f), 0});
            edge->SetLocalEulerAngles({0, 0, 360 * static_cast<float>(chance.Sample())});
            // Squaring favours small pieces: r3 = 0.5 gives 0.345 in a range from 0.16 to 0.9.
            edge->SetLocalScale(0.16f + 0.74f * std::min(r3 * r3, 1.0f));
        }
    }
}

// --- The drift

void IntroRoomBreakup::Begin(const std::vector<Ref<RoomInfo>>& rooms, const Ref<RoomInfo>& playerRoom) {
    // Must come first: renderers still hidden from an earlier run would be skipped by Show, and
    // their rooms would have no picture.
    Clear();
    if (!playerRoom) return;
    protectedBounds = BoundsOf(*playerRoom);
    if (protectedBounds.extents.x <= 0) return;
    elapsed = 0;
    std::vector<Ref<RoomInfo>> torn;
    for (size_t i = 2; i < rooms.size(); ++i) {
        // The room's right side may reach 0.01 past the player's left side. With that at x = 10, a
        // room ending at 10.005 is taken and one ending at 10.5 is not.
        if (rooms[i] && BoundsOf(*rooms[i]).Max().x <= protectedBounds.Min().x + 0.01f) torn.push_back(rooms[i]);
    }
    // Nearest to the player's room first. The number in this order sets the speed below, so rooms
    // farther out are faster and those behind don't run into them. Equal centres keep the order of
    // the list.
    std::stable_sort(torn.begin(), torn.end(), [](const Ref<RoomInfo>& a, const Ref<RoomInfo>& b) { return BoundsOf(*a).center.x > BoundsOf(*b).center.x; });
    Ref<Object> piece = MyFunction::Shared()->PrefabSkrawekSVG;
    for (size_t number = 0; number < torn.size(); ++number) {
        auto i = static_cast<float>(number);
        Bounds bounds = BoundsOf(*torn[number]);
        Fragment fragment;
        fragment.Room = torn[number];
        fragment.Visual = Object::Create("Intro drifting room visuals", object);
        // Has to be at the room's centre before Show and AddTornEdges: the twins keep their world
        // pose below it, the edges are placed relative to it, and the whole turns around this
        // point.
        fragment.Visual->SetPosition(bounds.center);
        fragment.Origin = bounds.center;
        fragment.Size = bounds.Size().XY();
        // To the left at 0.65, 1.13, 1.61 and so on; the sine spreads them up and down by at most
        // 0.65.
        fragment.Velocity = {-0.65f - 0.48f * i, 0.65f * std::sin(2.4f * i + 0.7f), 0};
        // Gives 3, -4, 5, -3, 4, -5 degrees/s, then the same again, so neighbours turn in opposite
        // directions.
        fragment.Spin = static_cast<float>(number % 3 + 3) * (number % 2 ? -1.0f : 1.0f);
        Show(fragment, *torn[number]->object);
        if (piece) AddTornEdges(fragment, piece, static_cast<int>(number));
        fragments.push_back(std::move(fragment));
    }
}

void IntroRoomBreakup::Update() {
    elapsed += Time::Delta();
    // Seconds' worth of full speed covered so far: about 0.57 after one second, which puts the
    // first fragment 0.37 to the left. Positions are computed from Origin each time, so no error
    // adds up over the frames.
    float way = elapsed - 0.5f * (1 - std::exp(-2 * elapsed));   // from rest to full speed within half a second
    for (Fragment& one : fragments) {
        if (one.Room) one.Visual->SetPosition(one.Origin + one.Velocity * way);
        else Restore(one);
    }
    // No turning until the rooms have drifted apart a little.
    if (elapsed < 0.65f) return;
    for (Fragment& one : fragments) {
        if (!one.Room) continue;
        float turned = Clamp(one.Angle + one.Spin * Time::Delta(), -22, 22);
        Bounds room = Envelope(one, turned);
        // Tests the angle it would have against the player's room and the other fragments as they
        // are turned now. If something is in the way it keeps its angle for this frame and tries
        // again in the next.
        bool blocked = Overlap(room, protectedBounds) || std::any_of(fragments.begin(), fragments.end(), [&](const Fragment& other) {
            return &other != &one && other.Room && Overlap(room, Envelope(other, other.Angle));
        });
        if (blocked) continue;
        one.Angle = turned;
        one.Visual->SetAngle(turned);
    }
}

// The box around a fragment turned by so many degrees.
Bounds IntroRoomBreakup::Envelope(const Fragment& fragment, float angle) {
    // The absolute values make left and right turns alike. A room of 4 by 2 turned by 22 degrees
    // needs a box of about 4.46 by 3.35.
    float c = std::fabs(std::cos(angle * DegToRad)), s = std::fabs(std::sin(angle * DegToRad));
    return {fragment.Visual->Position(), {c * fragment.Size.x + s * fragment.Size.y, s * fragment.Size.x + c * fragment.Size.y, 1}};
}

std::vector<IntroRoomBreakup::Fragment>::const_iterator IntroRoomBreakup::Find(const Ref<RoomInfo>& room) const {
    // The check for a Room keeps an empty Ref from matching a fragment whose room is gone.
    return std::find_if(fragments.begin(), fragments.end(), [&](const Fragment& one) { return one.Room && one.Room == room; });
}

Vector3 IntroRoomBreakup::VisualPosition(const Ref<RoomInfo>& room, Vector3 originalPosition) const {
    auto found = Find(room);
    if (found == fragments.end()) return originalPosition;
    // The point's offset from the room's former centre is turned with the picture and added to
    // where the picture is now. A room that doesn't drift gets its point back unchanged.
    return found->Visual->Position() + found->Visual->Rotation() * (originalPosition - found->Origin);
}

Vector3 IntroRoomBreakup::Remove(const Ref<RoomInfo>& room) {
    auto found = Find(room);
    if (found == fragments.end()) return BoundsOf(*room).center;
    // Copied because the erase destroys the element. The place is read before Restore, which does
    // away with the Visual.
    Fragment gone = *found;
    fragments.erase(found);
    Vector3 place = gone.Visual->Position();
    Restore(gone);
    return place;
}

void IntroRoomBreakup::Restore(Fragment& fragment) {
    for (const Ref<Renderer>& one : fragment.Hidden) {
        // The renderer may have gone together with its room.
        if (one) one->forceOff = false;
    }
    fragment.Hidden.clear();
    if (fragment.Visual) {
        // Switched off first, so the picture doesn't show beside the restored room, however soon
        // Destroy takes effect.
        fragment.Visual->SetActive(false);
        Destroy(fragment.Visual);
    }
    // These meshes were made for the copies alone, so they are discarded along with them. Clearing
    // both lists is what lets Restore run repeatedly on one fragment.
    for (const Ref<Mesh>& mesh : fragment.Meshes) Discard(mesh);
    fragment.Meshes.clear();
}

void IntroRoomBreakup::Clear() {
    for (Fragment& one : fragments) Restore(one);
    fragments.clear();
}

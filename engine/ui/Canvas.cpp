/*
 * Turns the tree of elements below each outermost canvas into batches of triangles and icons, and
 * draws them. UpdateAll settles the layout and then refreshes canvases marked as changed;
 * gathering fills batches, clips, held renderers and pointer targets in one walk. Draw reads only
 * what was gathered, so whatever alters the picture has to reach MarkChanged first. A nested
 * canvas passes its changes to the outer one, which gathers it too. Pointers are looked up in the
 * same targets and clips, from front to back. Masks and opacity groups act while gathering.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/As.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/window/Screen.h"

DESCRIBE_ENUM(Canvas::Kind, Overlay, Camera, World)
DESCRIBE_FROM(Canvas, Renderer, kind, camera, planeDistance, referenceSize, match, takesPointers, firstSelected)
DESCRIBE(RectMask)
DESCRIBE(OpacityGroup, alpha, interactable, blocksPointers)

namespace {

std::vector<Canvas*> live;               // in order of switching on
// Refs, since a canvas may be destroyed before UpdateAll comes to it.
std::vector<Ref<Canvas>> changedWhileOff;   // what came below them is hidden as well

// Areas that don't meet give an empty one, never a negative size: 0 to 10 and 20 to 30 make low
// 20, high 10 and width 0.
Rect Common(Rect a, Rect b) {
    Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    Vector2 high(std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height));
    return {low.x, low.y, std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
}

// The upright box around the moved area. All four corners count, because under a rotation any of
// them may be the outermost: a square of side 2 turned by 45 degrees needs a box of about 2.83.
Rect Transformed(Rect area, const Matrix& matrix) {
    Vector2 low(Infinity, Infinity), high(-Infinity, -Infinity);
    for (Vector2 corner :
         {area.Min(), area.Max(), Vector2(area.x, area.y + area.height), Vector2(area.x + area.width, area.y)}) {
        Vector3 at = matrix.Point(corner);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return Rect::FromCorners(low, high);
}

}

// --- Coming and going

void Canvas::Attached() {
    // By this Gather recognises a nested canvas from its rectangle alone.
    RectTransform::Of(*object)->ownCanvas = this;
    // A canvas that starts switched off never passes through OnEnable; queued here, it still hides
    // what is below it at the next UpdateAll. One that is on by then is skipped there.
    changedWhileOff.emplace_back(this);
}

void Canvas::OnEnable() {
    live.push_back(this);
    changed = true;
    // Finds `outer`, so it has to come before the line that tells the outer canvas.
    Follow();
    if (outer) outer->MarkChanged();
}

// Over all cameras or among what they see; a canvas below another one is drawn by that.
void Canvas::JoinPicture(bool joins) {
    // `kind` is open to change at any time, so leaving goes by the kind it joined with. Follow
    // calls this again and again; a new kind thus moves the canvas from one list to the other, and
    // an unchanged one does nothing.
    if (joined && (!joins || joinedAs != kind)) {
        if (joinedAs == Kind::Overlay)
            Rendering::Leave(static_cast<Overlay&>(*this));
        else
            Renderer::OnDisable();
        joined = false;
    }
    if (!joins || joined) return;
    if (kind == Kind::Overlay)
        Rendering::Join(static_cast<Overlay&>(*this));
    else
        Renderer::OnEnable();
    joined = true;
    joinedAs = kind;
}

void Canvas::OnDisable() {
    std::erase(live, this);
    JoinPicture(false);
    batchCount = 0;
    // Targets hold plain pointers to graphics, which must not outlive the time in which they are
    // kept up to date.
    targets.clear();
    MarkChanged();
}

// Gives the held renderers back, or they would stay marked as belonging to a canvas that is gone.
void Canvas::OnDestroy() {
    for (const Ref<Renderer>& renderer : held) {
        if (renderer) renderer->onCanvas = false;
    }
}

void Canvas::MarkChanged() {
    changed = true;
    if (outer) outer->MarkChanged();
    // A canvas that is off isn't in `live`, so UpdateAll finds it only through this list. Being
    // queued twice is harmless: the second Refresh sees `changed` already cleared.
    if (!Enabled()) changedWhileOff.emplace_back(this);
}

Ref<Camera> Canvas::ViewCamera() const {
    if (outer) return outer->ViewCamera();
    if (kind == Kind::Overlay) return nullptr;
    return camera ? camera : Camera::Main();
}

std::vector<Canvas*> Canvas::All() {
    std::vector<Canvas*> all;
    std::copy_if(live.begin(), live.end(), std::back_inserter(all),
                 [](const Canvas* canvas) { return !canvas->outer; });
    // Overlays come last whatever their order: one with order 0 still lies over a camera canvas
    // with order 9. Layers count only among the others. Being stable, the sort leaves equals in
    // the order of switching on.
    std::stable_sort(all.begin(), all.end(), [](const Canvas* a, const Canvas* b) {
        bool aOver = a->kind == Kind::Overlay, bOver = b->kind == Kind::Overlay;
        if (aOver != bOver) return bOver;
        if (!aOver && a->sortingLayer != b->sortingLayer) return a->sortingLayer < b->sortingLayer;
        return a->order < b->order;
    });
    return all;
}

// --- Its place

void Canvas::Follow() {
    Ref<Canvas> above = object->Parent() ? object->Parent()->GetAbove<Canvas>(true) : nullptr;
    outer = above.get();
    RectTransform& rect = *RectTransform::Of(*object);
    // Only an outermost canvas joins the picture itself; it leaves again when it is moved below
    // another one.
    JoinPicture(!outer);
    paintOrder = order;
    if (outer || kind == Kind::World) {
        factor = outer ? outer->factor : 1;
        rect.driven = false;
        return;
    }

    Vector2 screen = Screen::Size();
    // Blends the two ratios by powers. A 3840 x 1080 screen with a reference of 1920 x 1080 has
    // ratios 2 and 1: match 0 gives 2, match 1 gives 1, and 0.5 gives about 1.41.
    float wanted = referenceSize.x > 0 && referenceSize.y > 0
                       ? std::pow(screen.x / referenceSize.x, 1 - match) * std::pow(screen.y / referenceSize.y, match)
                       : 1;
    // Meshes are asked for at this factor, so they have to be gathered anew.
    if (factor != wanted) changed = true;
    factor = wanted;

    Vector3 middle(screen / 2);
    float scale = factor;
    if (kind == Kind::Camera) {
        Ref<Camera> view = ViewCamera();
        if (!view) return;
        // From the middle to the upper edge is half the view's height at this depth. Twice that
        // over the pixels is the world size of a pixel: a view 10 units high on 1000 pixels gives
        // 0.01, with factor 2 a scale of 0.02, and the 500 canvas units of height fill the 10
        // again.
        middle = view->ViewportToWorld({0.5f, 0.5f, planeDistance});
        scale *= Distance(middle, view->ViewportToWorld({0.5f, 1, planeDistance})) * 2 / screen.y;
        Quaternion rotation = view->object->Rotation();
        if (!(object->Rotation() == rotation)) object->SetRotation(rotation);
    }
    Ref<Object> parent = object->Parent();
    // Divided out, so that the parent's scale doesn't change the size on screen.
    Vector3 around = parent ? parent->WorldScale() : Vector3(1, 1, 1);
    Vector3 local(scale / around.x, scale / around.y, scale / around.z);
    if (object->LocalScale().x != local.x || object->LocalScale().y != local.y) object->SetLocalScale(local);
    rect.Drive(screen / factor, parent ? parent->PointToLocal(middle) : middle);
}

void Canvas::FollowScreens() {
    for (size_t i = 0; i < live.size(); ++i) live[i]->Follow();
}

// --- What it shows

void Canvas::UpdateAll() {
    // Must come first: the areas and vertices gathered below are taken from the rectangles that
    // layout sets.
    Layout::UpdateAll();
    // The list is taken out before the loop, so a canvas queued during a Refresh waits for the
    // next call instead of disturbing this one.
    for (const Ref<Canvas>& canvas : std::exchange(changedWhileOff, {})) {
        if (canvas && !canvas->Enabled() && canvas->object->Active()) canvas->Refresh();
    }
    // Nested canvases are left out, as their outermost one gathers them. The index stays valid
    // even if `live` grows meanwhile.
    for (size_t i = 0; i < live.size(); ++i) {
        if (!live[i]->outer) live[i]->Refresh();
    }
}

void Canvas::Refresh() {
    if (!changed) return;
    // Cleared before gathering, so that a mark set during it counts for the next time.
    changed = false;
    // Only the count goes back to 0; the batches stay and their vectors keep their memory for this
    // round.
    batchCount = 0;
    clips.clear();
    targets.clear();
    // Kept to find the renderers that drop out in this round and release them below.
    std::vector<Ref<Renderer>> before = std::exchange(held, {});
    // What is gathered lies in the canvas's own space; Draw takes the clips from there to the
    // world.
    toRoot = object->ToLocal();
    if (Enabled())
        Gather(*object, {});
    else
        HoldAllBelow(*object);
    for (const Ref<Renderer>& renderer : before) {
        if (renderer && std::find(held.begin(), held.end(), renderer) == held.end())
            renderer->onCanvas = renderer->object->GetAbove<Canvas>(true) != nullptr;   // another one has it now
    }
}

Rect Canvas::AreaInRoot(const RectTransform& rect) const {
    return Transformed(rect.GetRect(), toRoot * rect.object->ToWorld());
}

// Returns an index into `clips`; an outerClip of -1 means no mask above. Masks within masks are
// cut to their common part here, so later only one clip has to be tested. Equal areas share an
// index, which lets graphics below different masks join one batch.
int Canvas::AddClip(int outerClip, const RectTransform& rect) {
    Rect area = AreaInRoot(rect);
    if (outerClip >= 0) area = Common(area, clips[static_cast<size_t>(outerClip)]);
    auto known = std::find(clips.begin(), clips.end(), area);
    if (known == clips.end()) known = clips.insert(known, area);
    return static_cast<int>(known - clips.begin());
}

// `from` is a copy: what this element adds to it reaches its own children, not its siblings.
// Parents are added before children, and that order makes children lie on top.
void Canvas::Gather(Object& at, Inherited from) {
    if (!at.Active()) return;
    RectTransform* rect = RectTransform::Of(at);
    if (!rect) return GatherIcons(at, from);
    if (Canvas* nested = rect->ownCanvas; nested && nested != this) {
        if (!nested->Enabled()) return HoldAllBelow(at);
        from.takes = from.takes && nested->takesPointers;
    }
    // Groups and masks hold for the element itself, whatever the order of its components.
    for (Component* component : at.Components()) {
        if (!component->Enabled()) continue;
        if (OpacityGroup* group = As<OpacityGroup>(component)) {
            from.alpha *= group->Alpha();
            from.blocks = from.blocks && group->BlocksPointers();
        }
    }
    // A mask cuts the children, not the graphics of its own element, so its clip waits here until
    // the components are done.
    int inner = from.clip;
    const RectMask* innerFades = from.fades;
    // The canvas is a Renderer as well; without the last test it would take itself for an icon.
    for (Component* component : at.Components()) {
        if (!component->Enabled()) continue;
        if (Graphic* graphic = As<Graphic>(component))
            Add(*graphic, from);
        else if (const RectMask* mask = As<RectMask>(component)) {
            inner = AddClip(from.clip, *rect);
            innerFades = mask;
        } else if (Renderer* renderer = As<Renderer>(component); renderer && !As<Canvas>(component))
            AddIcon(*renderer, from);
    }
    from.clip = inner;
    from.fades = innerFades;
    for (Object* child : at.Children()) Gather(*child, from);
}

// For objects without a RectTransform. Children go back to Gather, so elements further down are
// found again.
void Canvas::GatherIcons(Object& at, const Inherited& from) {
    for (Component* component : at.Components()) {
        if (Renderer* renderer = As<Renderer>(component); renderer && component->Enabled()) AddIcon(*renderer, from);
    }
    for (Object* child : at.Children()) Gather(*child, from);
}

// The list is what Refresh and OnDestroy go by to clear the mark again.
void Canvas::Hold(Renderer& renderer) {
    renderer.onCanvas = true;
    held.emplace_back(&renderer);
}

// Hidden with their canvas, they don't turn up in the world.
void Canvas::HoldAllBelow(Object& at) {
    // Takes in disabled components and inactive objects too, so that one switched on later doesn't
    // show up while the canvas is off.
    for (Component* component : at.Components()) {
        if (Renderer* renderer = As<Renderer>(component); renderer && !As<Canvas>(component)) Hold(*renderer);
    }
    for (Object* child : at.Children()) HoldAllBelow(*child);
}

void Canvas::AddIcon(Renderer& renderer, const Inherited& from) {
    Hold(renderer);
    // Neighbours form one icon, in which their own layers and orders hold.
    Batch* last = batchCount > 0 ? &batches[batchCount - 1] : nullptr;
    // DrawIcons uses one clip and one alpha for the whole batch, so a neighbour with another of
    // either starts a new one.
    bool joins = last && !last->icons.empty() && last->clip == from.clip && last->alpha == from.alpha;
    Batch& batch = joins ? *last : NewBatch(from.clip);
    batch.alpha = from.alpha;
    batch.icons.emplace_back(&renderer);
}

// A reused batch still holds its last contents, so each field is reset here; a new field needs the
// same. Growing `batches` may move them, which makes earlier references to a batch invalid.
Canvas::Batch& Canvas::NewBatch(int clip) {
    if (batchCount == batches.size()) batches.emplace_back();
    Batch& batch = batches[batchCount++];
    batch.texture = nullptr;
    batch.material = nullptr;
    batch.clip = clip;
    batch.alpha = batch.gain = 1;
    batch.vertices.clear();
    batch.triangles.clear();
    batch.areas.clear();
    batch.icons.clear();
    return batch;
}

Canvas::Batch& Canvas::BatchFor(const Texture* texture, const Material* material, int clip, float gain, Rect area) {
    // It may join an earlier batch when nothing that was drawn since lies below it.
    constexpr size_t LookBack = 12;
    // Goes back from the newest batch. With an image and then a text batch, another image joins
    // the first unless it overlaps the text, which it would then slip under. The match is tested
    // before the overlap, since within one batch later triangles lie on top anyway. Icons end the
    // search because no areas are kept for them.
    for (size_t i = batchCount; i-- > 0 && batchCount - i <= LookBack;) {
        Batch& batch = batches[i];
        if (!batch.icons.empty()) break;
        if (batch.texture == texture && batch.material == material && batch.clip == clip && batch.gain == gain) {
            batch.areas.push_back(area);
            return batch;
        }
        if (std::any_of(batch.areas.begin(), batch.areas.end(), [&](const Rect& one) { return one.Overlaps(area); }))
            break;
    }
    Batch& batch = NewBatch(clip);
    batch.texture = texture;
    batch.material = material;
    batch.gain = gain;
    batch.areas.push_back(area);
    return batch;
}

void Canvas::Add(Graphic& graphic, const Inherited& from) {
    RectTransform& rect = graphic.Rectangle();
    Rect area = AreaInRoot(rect);
    // Comes before the test for transparency: an invisible element still takes pointers.
    if (from.blocks && from.takes) targets.push_back({&graphic, area, from.clip});

    Color tint = graphic.Tint() * (graphic.ColorInMesh() ? Color::White : graphic.GetColor());
    tint.a *= from.alpha;
    if (tint.a < 0.002f) return;
    // Vertex colours can't go above 1, so the excess moves into the batch. A tint of (2, 1, 0.5)
    // becomes (1, 0.5, 0.25) with gain 2, and Draw multiplies it back.
    float gain = std::max({tint.r, tint.g, tint.b, 1.0f});
    tint = (tint * (1 / gain)).WithAlpha(tint.a);
    const GraphicMesh& mesh = graphic.Mesh(factor);
    Matrix matrix = toRoot * rect.object->ToWorld();
    bool plain = tint == Color::White;
    bool fades = graphic.ColorInMesh() && from.fades && (from.fades->FadeBelow() > 0 || from.fades->FadeAbove() > 0);
    // Called only with a mask above; Gather sets fades and clip together, so the index is valid
    // then. For a window from 0 to 100 that fades over 20 below, a vertex at 5 keeps a quarter of
    // its alpha.
    auto shownPart = [&](float y) {
        const Rect& window = clips[static_cast<size_t>(from.clip)];
        float below = from.fades->FadeBelow(), above = from.fades->FadeAbove();
        return (below > 0 ? Clamp01((y - window.y) / below) : 1) *
               (above > 0 ? Clamp01((window.y + window.height - y) / above) : 1);
    };
    // A part reaches to where the next one begins, the last to the end of the triangles.
    for (size_t p = 0; p < mesh.parts.size(); ++p) {
        const GraphicMesh::Part& part = mesh.parts[p];
        uint32_t end =
            p + 1 < mesh.parts.size() ? mesh.parts[p + 1].first : static_cast<uint32_t>(mesh.triangles.size());
        if (part.first == end) continue;
        // Only the span of vertices that this part uses is copied.
        auto [low, high] = std::minmax_element(mesh.triangles.begin() + part.first, mesh.triangles.begin() + end);
        // Letters and shapes may reach beyond the rectangle.
        Vector2 least(Infinity, Infinity), most(-Infinity, -Infinity);
        thread_local std::vector<Vertex> moved;
        moved.assign(mesh.vertices.begin() + *low, mesh.vertices.begin() + *high + 1);
        for (Vertex& vertex : moved) {
            vertex.position = matrix.Point(vertex.position);
            least = {std::min(least.x, vertex.position.x), std::min(least.y, vertex.position.y)};
            most = {std::max(most.x, vertex.position.x), std::max(most.y, vertex.position.y)};
            if (!plain) vertex.color = Color32(Color(vertex.color) * tint);
            if (fades)
                vertex.color.a =
                    static_cast<uint8_t>(static_cast<float>(vertex.color.a) * shownPart(vertex.position.y));
        }
        Rect covered = Rect::FromCorners(least, most);
        // Wholly cut away, it needs no batch.
        if (from.clip >= 0 && !covered.Overlaps(clips[static_cast<size_t>(from.clip)])) continue;
        Batch& batch = BatchFor(part.texture, part.material, from.clip, gain, covered);
        // Moves the indices from the mesh to the batch: if the part's lowest vertex is 8 and the
        // batch holds 20, 12 is added and 8 becomes 20. In an empty batch the unsigned difference
        // wraps, and the addition wraps it back to 0.
        uint32_t shift = static_cast<uint32_t>(batch.vertices.size()) - *low;
        batch.vertices.insert(batch.vertices.end(), moved.begin(), moved.end());
        for (uint32_t i = part.first; i < end; ++i) batch.triangles.push_back(mesh.triangles[i] + shift);
    }
}

// --- Drawing

Bounds Canvas::LocalBounds() {
    Rect area = RectTransform::Of(*object)->GetRect();
    return {area.Center(), Vector3(area.width, area.height, 0)};
}

void Canvas::Draw(DrawList& list) {
    // The list's number for each own clip, -1 until a batch first needs it; neighbours with the
    // same clip thus share one entry.
    std::vector<int> clipNumbers(clips.size(), -1);
    const Matrix& toWorld = object->ToWorld();
    for (size_t i = 0; i < batchCount; ++i) {
        const Batch& batch = batches[i];
        int clip = -1;
        if (batch.clip >= 0) {
            int& number = clipNumbers[static_cast<size_t>(batch.clip)];
            if (number < 0)
                number = list.AddClip(Transformed(clips[static_cast<size_t>(batch.clip)], toWorld), toWorld.origin.z);
            clip = number;
        }
        DrawItem& item = AddItem(list);
        if (!batch.icons.empty()) {
            // The item only tells the canvas's place in the picture. It is copied before pop_back,
            // which ends the reference.
            DrawItem place = item;
            list.items.pop_back();
            DrawIcons(list, batch, clip, place);
            continue;
        }
        // Points into the batch without a copy, so the batch must stay as it is until the list has
        // been drawn.
        item.vertices = batch.vertices.data();
        item.vertexCount = static_cast<uint32_t>(batch.vertices.size());
        item.triangles = batch.triangles.data();
        item.triangleCount = static_cast<uint32_t>(batch.triangles.size());
        item.texture = batch.texture;
        if (batch.material) item.material = batch.material;
        // The gain is for the colour alone; alpha is put back as it was.
        item.color = (item.color * batch.gain).WithAlpha(item.color.a);
        item.look.lit = 0;
        item.clip = clip;
    }
}

void Canvas::DrawIcons(DrawList& list, const Batch& batch, int clip, const DrawItem& place) {
    static DrawList icons, masks;
    for (DrawList* each : {&icons, &masks}) {
        each->Clear();
        each->eye = list.eye;
        each->forward = list.forward;
    }
    for (const Ref<Renderer>& renderer : batch.icons) {
        if (renderer && !renderer->forceOff) renderer->Draw(renderer->isMask ? masks : icons);
    }
    // Settles the icons' order among themselves, because `add` then overwrites their layer, order
    // and distance with those of the canvas.
    icons.Sort();
    auto add = [&](const DrawItem& from, int8_t maskStep, uint8_t maskLevel) {
        DrawItem& item = list.Add();
        item = from;
        item.look.lit = 0;   // darkness is out there
        item.clip = clip;
        item.color.a *= batch.alpha;
        item.masking = Masking::Ignored;   // the world's masks are out there too
        item.maskStep = maskStep;
        item.maskLevel = maskLevel;
        item.layer = place.layer;
        item.order = place.order;
        item.distance = place.distance;
        item.id = place.id;
        item.group = place.group;
    };
    // Masks go in with step 1 at level 0, what shows inside them follows at level 1, and the same
    // masks with step -1 at level 1 undo the first step, so that they don't reach into later
    // batches.
    for (const DrawItem& mask : masks.items) add(mask, 1, 0);
    for (uint32_t i : icons.sorted) {
        const DrawItem& item = icons.items[i];
        bool inside = item.masking == Masking::ShownInside;
        // Without a mask in this batch, nothing that shows only inside one is drawn.
        if (!inside || !masks.items.empty()) add(item, 0, inside ? 1 : 0);
    }
    for (const DrawItem& mask : masks.items) add(mask, -1, 1);
}

// --- Pointers

Graphic* Canvas::Find(Vector2 screen) {
    Ref<Camera> view = ViewCamera();
    Vector2 here;
    if (!RectTransform::Of(*object)->ScreenToLocal(screen, view.get(), here)) return nullptr;
    // Targets lie back to front, so the first hit from the end is the topmost.
    for (size_t i = targets.size(); i-- > 0;) {
        const Target& target = targets[i];
        // A cheap test first: the area is an upright box and too large for a turned element. The
        // exact rectangle and the graphic's own Hit decide below.
        if (!target.graphic->pointerTarget || !target.area.Contains(here)) continue;
        if (target.clip >= 0 && !clips[static_cast<size_t>(target.clip)].Contains(here)) continue;
        Vector2 local;
        RectTransform& rect = target.graphic->Rectangle();
        if (rect.ScreenToLocal(screen, view.get(), local) && rect.GetRect().Contains(local) &&
            target.graphic->Hit(local))
            return target.graphic;
    }
    return nullptr;
}

Graphic* Canvas::GraphicAt(Vector2 screen) {
    // Brings the targets up to date before they are searched, with elements moved or removed since
    // the last frame.
    UpdateAll();
    std::vector<Canvas*> all = All();
    for (size_t i = all.size(); i-- > 0;) {
        // Such a canvas is passed over, and those beneath it get the pointer.
        if (!all[i]->takesPointers) continue;
        if (Graphic* found = all[i]->Find(screen)) return found;
    }
    return nullptr;
}

// --- Masks and groups

void RectMask::SetFades(float below, float above) {
    if (fadeBelow == below && fadeAbove == above) return;
    fadeBelow = below;
    fadeAbove = above;
    OnEnable();
}

// Clips and fades are worked into what was gathered, so switching on, switching off and new fades
// all need the same redraw.
void RectMask::OnEnable() {
    if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
}
void RectMask::OnDisable() { OnEnable(); }

void OpacityGroup::Redraw() {
    if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
}

void OpacityGroup::SetAlpha(float value) {
    // Clamped before the comparison, so 1.5 on a group that is at 1 changes nothing.
    value = Clamp01(value);
    if (alpha == value) return;
    alpha = value;
    Redraw();
}

void OpacityGroup::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    // No redraw here: gathering doesn't read this flag, only the controls have to show their state
    // anew.
    ControlsChanged();
}

void OpacityGroup::SetBlocksPointers(bool on) {
    if (blocksPointers == on) return;
    blocksPointers = on;
    // Needed although nothing looks different, because the pointer targets are built while
    // gathering.
    Redraw();
}

void OpacityGroup::ControlsChanged() {
    for (const Ref<Control>& control : object->GetAllBelow<Control>()) control->ShowState();
}

void OpacityGroup::OnEnable() {
    Redraw();
    // A group that leaves controls usable makes no difference to them, whether it comes or goes.
    if (!interactable) ControlsChanged();
}
void OpacityGroup::OnDisable() { OnEnable(); }

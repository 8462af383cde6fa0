/*
 * Builds the picture of each frame. For each camera the live renderers are culled against its
 * sight and add their items to one of three lists, for lights, masks or the rest, which are drawn
 * in that order. Overlays follow in pixels, then what is left of a fade. Without drawing only the
 * culling runs, so that seen flags and their callbacks go on. Sorting groups are looked up late,
 * and again only after groups or the object tree have changed.
 */
#include "engine/render/Rendering.h"

#include <algorithm>
#include <deque>

#include "engine/Engine.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Lighting.h"
#include "engine/render/Painter.h"
#include "engine/render/PostVolume.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sight.h"
#include "engine/time/ProcessorClock.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"

namespace {

std::vector<Renderer*> live;
// Runs parallel to `live`: both must grow, shrink and swap together.
std::vector<int> grouped;   // for each of them the version of groups and tree for which its group was found
std::vector<Overlay*> overlays;
std::vector<Ref<Renderer>> turned;   // seen or unseen in this frame
std::deque<DrawList> lists;   // one for each camera: it keeps its order from frame to frame
DrawList masks, lights, painted;
int groups = 0, groupsKnown = 0, treeKnown = 0, version = 0;
int drawnIn = -1;                    // frame
float fadesFor = 0, fadesYet = 0;    // s
const EngineHook clear(Engine::Moment::ClearState, [] { drawnIn = -1, fadesYet = 0; });

// Starts with the given object itself; groups that are switched off are passed over.
SortingGroup* GroupAbove(const Object* from) {
    for (; from; from = from->Parent().get()) {
        for (Component* component : from->Components()) {
            auto* group = dynamic_cast<SortingGroup*>(component);
            if (group && group->ActiveAndEnabled()) return group;
        }
    }
    return nullptr;
}

}

void Rendering::Join(Overlay& overlay) { overlays.push_back(&overlay); }
void Rendering::Leave(Overlay& overlay) { std::erase(overlays, &overlay); }

void Rendering::Join(Renderer& renderer) {
    renderer.place = static_cast<int>(live.size());
    live.push_back(&renderer);
    // Versions start at 0 and rise, so -1 makes the first FindGroup search.
    grouped.push_back(-1);
}

void Rendering::Leave(Renderer& renderer) {
    if (renderer.place < 0) return;
    // The last one moves into the gap, so leaving costs the same however many there are. If the
    // leaving one is itself the last, this changes nothing, and its place is set to -1 only
    // afterwards.
    live[static_cast<size_t>(renderer.place)] = live.back();
    live.back()->place = renderer.place;
    live.pop_back();
    grouped[static_cast<size_t>(renderer.place)] = grouped.back();
    grouped.pop_back();
    renderer.place = -1;
    renderer.seen = false;
}

void Rendering::GroupsChanged() { ++groups; }

// Things come and go in every frame of a fight: only those that are drawn are asked.
void Rendering::FindGroup(Renderer& renderer) {
    int& known = grouped[static_cast<size_t>(renderer.place)];
    if (known == version) return;
    known = version;
    // `groups` counts changes, not groups. While it is 0 no group was ever switched on, and the
    // climb is spared.
    renderer.group = groups > 0 ? GroupAbove(renderer.object) : nullptr;
    // Refreshes the whole chain of outer groups too. One that is `apart` ends it and so sorts
    // among everything.
    for (SortingGroup* group = renderer.group; group;) {
        SortingGroup* outer = group->apart ? nullptr : GroupAbove(group->object->Parent().get());
        group->outer = outer;
        group = outer;
    }
}

void Rendering::Look(bool drawing) {
    static std::vector<Camera*> cameras;
    static std::vector<uint8_t> seen;
    cameras.clear();
    Camera::Collect(cameras);
    seen.assign(live.size(), 0);
    const Camera* main = Camera::Main().get();
    // By reference, because the address of the element gives the camera's number further down.
    for (Camera* const& camera : cameras) {
        LayerMask layers = camera->layers;
        for (const Camera* other : cameras) {
            // Gives up those of its `layersLeftByOthers` that another camera shows: layers 0111,
            // left 0110 and another camera with 0010 leave 0101.
            if (other != camera) layers.bits &= ~(camera->layersLeftByOthers.bits & other->layers.bits);
        }
        Sight sight(*camera);
        View view = View::Of(*camera);
        size_t number = static_cast<size_t>(&camera - cameras.data());
        if (number >= lists.size()) lists.resize(number + 1);
        DrawList& list = lists[number];
        for (DrawList* each : {&list, &masks, &lights}) {
            each->Clear();
            each->eye = view.eye;
            each->forward = view.forward;
            each->sight = &sight;
        }
        for (size_t i = 0; i < live.size(); ++i) {
            Renderer& renderer = *live[i];
            // Canvas renderers are skipped by the next line, but their items carry a group as
            // well, so it is found here.
            if (drawing && renderer.onCanvas) FindGroup(renderer);
            if (!layers.Has(renderer.object->layer) || renderer.forceOff || renderer.onCanvas || !sight.Sees(renderer.WorldBounds())) continue;
            seen[i] = 1;
            if (!drawing) continue;
            FindGroup(renderer);
            renderer.Draw(renderer.isMask ? masks : renderer.isLight ? lights : list);
        }
        if (!drawing) continue;
        if (camera->clear == Camera::Clear::Color) Painter::Clear(camera->background);
        Color darkness = camera->darkened ? LightingManager::Darkness() : Color::White;
        // With full light and no lamps in sight the light pass is spared.
        if (camera->darkened && !(darkness == Color::White && lights.items.empty())) {
            lights.KeepOrder();
            Painter::DrawLights(lights, view, darkness);
        } else {
            Painter::NoDarkness();
        }
        if (!masks.items.empty()) {
            for (DrawItem& item : masks.items) item.maskStep = DrawItem::WorldMask;
            masks.Sort();
            Painter::Draw(masks, view);
        }
        list.Sort();
        Painter::Draw(list, view);
        // Masks hold for one camera only; the next one starts without them.
        if (!masks.items.empty()) Painter::ClearMasks();
        // Applied before later cameras and overlays are drawn, so those keep their own look.
        if (camera == main) {
            PictureLook look = PostVolume::Together();
            if (look.Changes()) Painter::Apply(look);
        }
    }
    // Collected first and told afterwards: a callback may switch renderers on or off, which
    // reorders `live` and would no longer match `seen`. The references are tested again because an
    // earlier callback may have destroyed a renderer.
    turned.clear();
    for (size_t i = 0; i < live.size(); ++i) {
        if (live[i]->seen == (seen[i] != 0)) continue;
        live[i]->seen = seen[i] != 0;
        turned.emplace_back(live[i]);
    }
    // Its whole object is told: what rests while unseen need not be the renderer itself.
    for (const Ref<Renderer>& renderer : turned) {
        if (renderer) renderer->object->Notify(renderer->seen ? Callback::OnSeen : Callback::OnUnseen);
    }
}

void Rendering::Frame(bool drawing) {
    const auto begin = ProcessorClock::now();
    drawing = drawing && Painter::Ready();
    // Many changes between two frames raise the version once. Those made by callbacks during Look
    // count from the next frame.
    if (groups != groupsKnown || treeKnown != Object::TreeVersion()) ++version;
    groupsKnown = groups;
    treeKnown = Object::TreeVersion();
    if (drawing) Painter::BeginPicture(Screen::width, Screen::height);
    Look(drawing);
    if (drawing) {
        auto lower = [](const Overlay* a, const Overlay* b) { return a->paintOrder < b->paintOrder; };
        // Usually still in order, so the check comes first. The stable sort leaves overlays with
        // equal `paintOrder` in their present order.
        if (!std::is_sorted(overlays.begin(), overlays.end(), lower)) std::stable_sort(overlays.begin(), overlays.end(), lower);
        View view = View::Pixels(Screen::width, Screen::height);
        for (Overlay* overlay : overlays) {
            painted.Clear();
            overlay->Paint(painted);
            painted.KeepOrder();
            Painter::Draw(painted, view);
        }
        // The kept picture's share falls from 1 to 0: with 0.2 s left of 0.3 it is about 0.67.
        if (fadesYet > 0) Painter::LayKept(fadesYet / fadesFor);
        Painter::EndPicture();
        drawnIn = Time::Frame();
    }
    seconds = ProcessorClock::SecondsSince(begin) - (drawing ? Painter::count.driverSeconds : 0);
}

void Rendering::Frame() {
    constexpr float Most = 1 / 30.0f;   // s: a place that takes long to open doesn't end it at once
    // A frame of 2 s counts as 1/30 s, so a fade of 0.3 s lasts about nine frames at least. Below
    // zero it means no fade.
    fadesYet -= std::min(Time::RealDelta(), Most);
    Frame(Window::Seen());
}

void Rendering::FadeFromLast(float seconds) {
    // The last picture must be from this frame or the one before; -1 means none has been drawn
    // yet.
    if (drawnIn < 0 || drawnIn < Time::Frame() - 1) return;   // off screen nobody saw it
    Painter::Keep();
    // A fade that is still running is never shortened, and both values are set alike so that the
    // share starts at 1.
    fadesFor = fadesYet = std::max(seconds, fadesYet);
}

bool Rendering::Paint() {
    if (!Window::Open()) return false;
    // Calls the inner Frame directly, so a picture drawn on demand doesn't use up fade time. A
    // window that isn't hidden gets no extra drawing.
    if (Window::Hidden()) Frame(true);
    return true;
}

bool Rendering::SavePicture(const std::string& file) { return Paint() && Painter::Save(file); }

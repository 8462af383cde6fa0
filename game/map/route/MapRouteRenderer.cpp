/*
 * Draws each area's route as a named group of lines between icons and round markers on them.
 * RenderRoute replaces a group as a whole; AddSign adds to one that RenderRoute has made, and its
 * signs vanish with the next RenderRoute of that name. Lines hang under the group's Root, markers
 * under their icons, so Show hides only the lines and ClearRoute has to remove both. LateUpdate
 * keeps lines and markers in step with the icons. The two band materials are shared by all lines
 * until OnDestroy discards them.
 */
#include "game/map/route/MapRouteRenderer.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/route/MapRouteChoiceSession.h"
#include "game/places/Dane_O_Miejscu.h"

DESCRIBE(MapRouteRenderer, mainRouteLineWidth, alternativeRouteLineWidth, alternativeRouteDashLength, mainRouteLineColor, alternativeRouteLineColor,
         lineOrderOffset, markerSprite, wordsPlate, markerSize, uprightMarkerSize, markerColor, markerTextColor, markerOrderOffset)

void MapRouteRenderer::RenderRoute(const std::string& routeId, const MapRouteGraph& graph, const Anchors& nodeAnchors, const MapRouteChoiceSession* session) {
    using enum MapRouteConnectionType;
    if (IsBlank(routeId)) throw std::invalid_argument("A rendered route requires a non-empty id. (routeId)");
    ClearRoute(routeId);
    MakeBands();
    RouteVisualGroup& group = groups[routeId];
    group.Root = Object::Create("Map Route " + routeId, object);
    for (const auto& [id, anchor] : nodeAnchors) {
        // Icons count here even if the graph has no node for them: LowestPicture keeps the lines
        // below these as well.
        if (Ref<SpriteRenderer> picture = ReferencePicture(anchor)) group.NodeRenderers.push_back(picture);
    }

    auto anchorOf = [&](const std::string& id) { return nodeAnchors.contains(id) ? nodeAnchors.at(id) : Ref<Object>(); };
    auto rejected = [session](const MapRouteNode& node) { return session && session->IsRejected(&node); };
    for (const MapRouteNode& node : graph.Nodes()) {
        const Ref<Object> from = anchorOf(node.Id);
        if (!from) continue;
        const std::string number = std::to_string(node.Order + 1);
        Write(AddMarker(group, from, number), number, 6.4f, {1, 1});
        for (const MapRouteConnection& way : node.Connections()) {
            const MapRouteNode* target = graph.FindNode(way.TargetNodeId);
            const Ref<Object> to = anchorOf(way.TargetNodeId);
            if (!target || !to) continue;
            const bool given = rejected(node) || rejected(*target);
            const bool decided = std::ranges::any_of(graph.Nodes(), [&](const MapRouteNode& one) { return one.Order == target->Order && rejected(one); });
            // Where B was chosen over C, the choice route to B turns solid, while the one to C
            // stays dashed and is faded. Before the choice both are dashed at full strength.
            AddLine(group, from, to, way.Type == ChoiceRoute && decided && !given ? MainRoute : way.Type, given);
        }
    }
    PlaceLines(group);
}

Ref<SpriteRenderer> MapRouteRenderer::ReferencePicture(const Ref<Object>& icon) {
    if (!icon) return nullptr;
    Ref<Iko_NaMapie> component = icon->Get<Iko_NaMapie>();
    return component && component->Sprite ? component->Sprite : icon->GetBelow<SpriteRenderer>(true);
}

// --- Numbers and signs

static constexpr const char* Words = "Words";   // those of a sign

// Of one size in the world, whatever its icon does.
static void KeepSize(Object& marker, float size) {
    const Vector3 around = marker.Parent() ? marker.Parent()->WorldScale() : Vector3(1, 1, 1);
    // Undoes the parent's scale: a size of 1.35 under an icon scaled to 1.5 becomes 0.9. The lower
    // limit avoids a division by zero when an icon is shrunk to nothing.
    marker.SetLocalScale({size / std::max(std::fabs(around.x), 0.0001f), size / std::max(std::fabs(around.y), 0.0001f), 1});
}

Ref<SpriteRenderer> MapRouteRenderer::AddMarker(RouteVisualGroup& group, const Ref<Object>& anchor, const std::string& name) {
    // Walks a copy, so that destroying a child can't disturb the loop. Numbers and signs share the
    // start of their names, so a sign replaces the number. Markers that ClearRoute has just
    // switched off are passed over.
    for (Object* child : std::vector(anchor->Children())) {
        if (child->ActiveSelf() && child->name.starts_with(Iko_NaMapie::Number)) Destroy(child);
    }
    const Ref<SpriteRenderer> icon = ReferencePicture(anchor);
    Ref<Object> marker = Object::Create(std::string(Iko_NaMapie::Number) + " " + name, anchor);
    marker->layer = anchor->layer;
    if (icon) marker->SetLocalPosition({0, icon->LocalBounds().Min().y * icon->object->LocalScale().y * 0.8f});   // at its lower edge, so that the place is seen
    Ref<SpriteRenderer> disc = marker->Add<SpriteRenderer>();
    disc->sprite = markerSprite;
    disc->color = markerColor;
    disc->lit = false;
    if (icon) disc->sortingLayer = icon->sortingLayer;
    // With an icon at 5 and the default offset, the disc is at 15 and its number or sign at 16;
    // the words of a sign go to 14 and their plate to 13, behind the disc but still before the
    // icon.
    disc->order = markerOrderOffset + (icon ? icon->order : 0);
    group.Markers.push_back(marker);
    ShowMarker(marker);
    return disc;
}

Ref<Object> MapRouteRenderer::Write(const Ref<SpriteRenderer>& disc, const std::string& words, float size, Vector2 box) const {
    Ref<Object> label = Object::Create("Text", disc->object);
    label->layer = disc->object->layer;
    Ref<WorldText> text = label->Add<WorldText>();
    text->SetBox(box);
    text->SetAutoSize(2, size);
    text->SetFont(Font::Load("Velmor"));
    text->SetWrap(false);
    text->SetColor(markerTextColor);
    text->SetText(words);
    text->sortingLayer = disc->sortingLayer;
    text->order = disc->order + 1;
    return label;
}

void MapRouteRenderer::AddSign(const std::string& routeId, const Ref<Object>& icon, const Ref<Sprite>& picture, const std::string& words) {
    // Needs a group that RenderRoute made: one created here would have no Root, which Show uses.
    const Ref<SpriteRenderer> disc = AddMarker(groups[routeId], icon, "none");
    Ref<SpriteRenderer> sign = Object::Create("Sign", disc->object)->Add<SpriteRenderer>();
    sign->object->layer = disc->object->layer;
    // Fits the picture's width to 0.95 of the disc, which is one unit wide: a picture of 2 units
    // is scaled to 0.475.
    sign->object->SetLocalScale(0.95f / picture->Size().x);
    sign->sprite = picture;
    sign->lit = false;
    sign->sortingLayer = disc->sortingLayer;
    sign->order = disc->order + 1;
    if (words.empty()) return;
    // On a plate that begins behind the disc: it speaks of this place alone.
    constexpr float High = 0.66f, Rim = 0.3f, Disc = 0.5f;
    const Ref<Object> label = Write(disc, words, 4.5f, {8, High});
    const Ref<WorldText> text = label->Get<WorldText>();
    const float wide = text->PreferredWidth();
    // ShowMarker finds the label by this name. That of a number stays "Text", so a number is not
    // moved sideways.
    label->name = Words;
    label->SetLocalPosition({Disc + 0.1f + wide / 2, 0});
    text->SetBox({wide + 0.1f, High});
    text->order = disc->order - 1;
    Ref<SpriteRenderer> plate = Object::Create("Plate", label)->Add<SpriteRenderer>();
    plate->object->layer = disc->object->layer;
    plate->object->SetLocalPosition({(Rim - Disc - 0.1f) / 2, 0});
    plate->sprite = wordsPlate;
    plate->mode = SpriteRenderer::Mode::Sliced;
    // For words 3 wide the label's middle is at 2.1 and the words reach from 0.6 to 3.6. The plate
    // is 3.9 wide with its middle at 1.95, so it runs from the disc's middle to 0.3 beyond the
    // words.
    plate->size = {wide + Disc + 0.1f + Rim, High};
    plate->lit = false;
    plate->sortingLayer = disc->sortingLayer;
    plate->order = disc->order - 2;
}

// A place that is taken needs none.
void MapRouteRenderer::ShowMarker(const Ref<Object>& marker) const {
    const Ref<Iko_NaMapie> icon = marker->Parent()->Get<Iko_NaMapie>();
    const bool shown = !icon || !icon->DaneOMiejscu || !icon->DaneOMiejscu->Zdobyta;
    if (marker->ActiveSelf() != shown) marker->SetActive(shown);
    const Ref<Camera> camera = Camera::Main();
    // On an upright screen the size follows the view: half a height of 30 gives 1.5. This has to
    // come before the shift below, which reads the new scale.
    KeepSize(*marker, Screen::Upright() && camera ? uprightMarkerSize * camera->ShownHalfHeight() : markerSize);
    const Ref<Object> words = marker->FindChild(Words);
    if (!words) return;
    const bool told = !icon || !icon->SelectionEnlarged();   // a window tells more then
    words->SetActive(told);
    constexpr float HalfOfBoth = 0.8f;   // of the way from the disc to the middle of the words: together they hang below the middle of their place
    // The words' position is in the marker's units and the marker's in those of the icon, hence
    // the factor of the scale: words at 2.1 under a scale of 0.9 move the marker to -1.512. Once
    // the words are hidden the disc returns to the middle.
    marker->SetLocalPosition({told ? -HalfOfBoth * words->LocalPosition().x * marker->LocalScale().x : 0, marker->LocalPosition().y});
}

// --- Lines

// A white band between two inked lines, as long as a part of its texture.
static Ref<Material> InkedBand(int length) {
    constexpr int Long = 16, High = 8, Line = 2;   // pixels
    Ref<Texture> texture = Texture::Make(Long, High, Texture::Filter::Bilinear, Texture::Wrap::Repeat);
    for (int x = 0; x < length; ++x) {
        // Only a band shorter than the texture gets closed ends. At length 10, columns 0, 1, 8 and
        // 9 are inked and 10 to 15 are left untouched as the gap; at length 16 the band repeats
        // without a seam.
        const bool end = length < Long && (x < Line || x >= length - Line);
        for (int y = 1; y < High - 1; ++y) texture->SetPixel(x, y, end || y <= Line || y >= High - 1 - Line ? Color32(36, 26, 61) : Color32());
    }
    Ref<Material> band = Material::Make();
    band->texture = texture;
    return band;
}

void MapRouteRenderer::MakeBands() {
    if (band) return;
    band = InkedBand(16);
    dashes = InkedBand(10);
}

void MapRouteRenderer::AddLine(RouteVisualGroup& group, const Ref<Object>& start, const Ref<Object>& end, MapRouteConnectionType type, bool rejected) {
    const bool choice = type == MapRouteConnectionType::ChoiceRoute;
    Ref<Object> holder = Object::Create((choice ? "ChoiceRoute " : "MainRoute ") + start->name + " -> " + end->name, group.Root);
    holder->layer = object->layer;
    Ref<LineRenderer> line = holder->Add<LineRenderer>();
    line->points.resize(2);
    line->lit = false;
    line->look.startWidth = line->look.endWidth = choice ? alternativeRouteLineWidth : mainRouteLineWidth;
    line->material = choice ? dashes : band;
    Color color = choice ? alternativeRouteLineColor : mainRouteLineColor;
    constexpr float Faded = 0.16f;
    if (rejected) color.a *= Faded;
    line->SetColors(color, color);
    group.Connections.push_back({start, end, line, type});
}

// Lines lie below all icons, of other areas too.
Ref<SpriteRenderer> MapRouteRenderer::LowestPicture() const {
    Ref<SpriteRenderer> lowest;
    for (const auto& [id, group] : groups) {
        for (const Ref<SpriteRenderer>& one : group.NodeRenderers) {
            if (one && (!lowest || std::pair(one->sortingLayer, one->order) < std::pair(lowest->sortingLayer, lowest->order))) lowest = one;
        }
    }
    return lowest;
}

void MapRouteRenderer::PlaceLines(const RouteVisualGroup& group) const {
    const Ref<SpriteRenderer> lowest = LowestPicture();
    for (const ConnectionVisual& one : group.Connections) {
        if (!one.Start || !one.End || !one.Line) continue;
        if (lowest) {
            one.Line->sortingLayer = lowest->sortingLayer;
            // Stays at least one step below the lowest icon, whatever the offset says: with that
            // icon at 5, an offset of -10 gives -5 and one of 3 gives 4.
            one.Line->order = lowest->order + std::min(lineOrderOffset, -1);
        }
        const Vector3 from = one.Start->Position(), to = one.End->Position();
        one.Line->SetPoint(0, from);
        one.Line->SetPoint(1, to);
        const float dashLength = std::max(0.05f, alternativeRouteDashLength);
        // Repeats of the dash along the line: a way of 5.5 with a dash length of 0.55 gets 10, so
        // dashes keep their length when icons move apart. A very short way still shows one.
        one.Line->look.textureScale = one.Type == MapRouteConnectionType::ChoiceRoute ? std::max(1.0f, Distance(from.XY(), to.XY()) / dashLength) : 1;
    }
}

// --- Life

void MapRouteRenderer::LateUpdate() {
    for (const auto& [id, group] : groups) {
        PlaceLines(group);
        for (const Ref<Object>& marker : group.Markers) {
            if (marker) ShowMarker(marker);
        }
    }
}

void MapRouteRenderer::ClearRoute(const std::string& routeId) {
    auto found = groups.find(routeId);
    if (found == groups.end()) return;
    RouteVisualGroup group = std::move(found->second);
    // OnDestroy passes the key held in the map itself, so `routeId` must not be read after this.
    groups.erase(found);
    group.Markers.push_back(group.Root);
    for (const Ref<Object>& one : group.Markers) {
        if (!one) continue;
        one->SetActive(false);
        Destroy(one);
    }
}

void MapRouteRenderer::Show(bool shown) {
    for (const auto& [id, group] : groups) group.Root->SetActive(shown);
}

int MapRouteRenderer::ActiveConnectionCount() const {
    size_t count = 0;
    for (const auto& [id, group] : groups) count += group.Connections.size();
    return static_cast<int>(count);
}

int MapRouteRenderer::ActiveMarkerCount() const {
    int count = 0;
    for (const auto& [id, group] : groups) {
        // Markers of taken places are switched off and don't count; signs do.
        count += static_cast<int>(std::ranges::count_if(group.Markers, [](const Ref<Object>& one) { return one && one->ActiveSelf(); }));
    }
    return count;
}

void MapRouteRenderer::OnDestroy() {
    while (!groups.empty()) ClearRoute(groups.begin()->first);
    // Comes after the routes, whose lines use these materials. The texture goes first, while its
    // material still leads to it.
    for (Ref<Material>* made : {&band, &dashes}) {
        if (*made) Discard((*made)->texture);
        Discard(*made);
    }
}

// The picture behind the menu: how its layers are made, sized and moved.
#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "engine/ui/Picture.h"
#include "game/ui/title/MainMenuParallaxView.h"

// Acts only on an empty list, so layers that were already configured stay as they are. Strengths
// grow from the stars to the foreground, which makes near things move further than distant ones.
void MainMenuParallaxView::EnsureDefaultLayerSettings() {
    if (!parallaxLayers.empty()) return;
    auto add = [this](const char* name, const char* path, float anchorX, Vector2 strength, PsdArtworkPlane plane) {
        ParallaxLayerSettings layer;
        layer.layerName = name;
        layer.resourcePath = std::string("MainMenuParallax/") + path;
        // The anchor also becomes the pivot. At 1 the picture holds on to the right edge of the
        // view, and what is too wide for a narrow screen is lost on the left.
        layer.anchor = {anchorX, 0.5f};
        layer.parallaxStrength = strength;
        layer.psdArtworkPlane = plane;
        parallaxLayers.push_back(layer);
    };
    add("Stars", "MainMenu_Layer_01_Stars", 0.5f, {3, 3}, PsdArtworkPlane::None);
    add("Cave", "MainMenu_Layer_02_Cave", 1, {4.95f, 9}, PsdArtworkPlane::Background);
    add("Crew", "MainMenu_Layer_03_Crew", 1, {9.35f, 17}, PsdArtworkPlane::Characters);
    add("Foreground", "MainMenu_Layer_04_Foreground", 1, {25, 25}, PsdArtworkPlane::Foreground);
}

// The finished layers keep pointers into parallaxLayers, so that list must not grow or shrink
// while they are in use. A layer is built from the layered document if possible, otherwise from
// its single sprite.
void MainMenuParallaxView::CreateParallaxLayers(const Ref<RectTransform>& parent) {
    _layers.clear();
    for (size_t i = 0; i < parallaxLayers.size(); ++i) {
        ParallaxLayerSettings& settings = parallaxLayers[i];
        if (!settings.enabled) continue;
        // Counts the disabled layers too: with the second one off, the third is still Layer_03.
        std::string name = Format("Layer_{0:00}_{1}", {static_cast<int>(i) + 1, settings.LayerName()});
        std::replace(name.begin(), name.end(), '/', '_');
        Ref<RectTransform> layer = CreateRect(name, parent->object), artwork = CreateRect("Artwork", layer->object);
        artwork->Stretch();
        if (!TryCreatePsdArtwork(artwork->object, settings)) {
            if (!settings.ResolveSprite()) {
                Log::Warning("Parallax layer '" + settings.LayerName() + "' has no Sprite assigned.", this);
                // A layer without a picture must not stay: sizing looks up "Artwork/BaseSprite" in
                // each layer that was kept and uses its Picture unasked.
                DestroyNow(layer->object);
                continue;
            }
            Ref<RectTransform> base = CreateRect("BaseSprite", artwork->object);
            base->Stretch();
            Ref<Picture> picture = base->object->Add<Picture>();
            picture->SetSprite(settings.ResolveSprite());
            picture->SetColor(settings.tint);
            picture->pointerTarget = false;
        }
        _layers.push_back({layer, &settings, {}});
    }
}

// --- The layered document: a template with a sprite renderer for each of its layers

const MainMenuParallaxView::PsdDocument& MainMenuParallaxView::LoadLayeredPsdSource() {
    if (_layeredPsdSource.source || !useLayeredPsdArtwork || IsBlank(layeredPsdResourcePath)) return _layeredPsdSource;
    _layeredPsdSource.source = Templates::Find(layeredPsdResourcePath);
    if (!_layeredPsdSource.source) return _layeredPsdSource;
    // Stands only if no background renderer is found. Otherwise the background gives the scale: a
    // document of 4000 by 2000 whose background sprite is 40 wide has the ratio 0.01 and measures
    // 40 by 20.
    _layeredPsdSource.size = layeredPsdDocumentSize / 100;
    for (const Ref<SpriteRenderer>& renderer : _layeredPsdSource.source->GetAllBelow<SpriteRenderer>(true)) {
        if (!renderer->sprite || !RendererBelongsToPlane(renderer->object->name, PsdArtworkPlane::Background)) continue;
        // The background is as wide as the document, and starts in its corner.
        _layeredPsdSource.size = layeredPsdDocumentSize * (renderer->sprite->Size().x / layeredPsdDocumentSize.x);
        _layeredPsdSource.origin =
            _layeredPsdSource.source->PointToLocal(renderer->object->Position()).XY() + renderer->sprite->Area().Min();
        break;
    }
    return _layeredPsdSource;
}

bool MainMenuParallaxView::RendererBelongsToPlane(const std::string& name, PsdArtworkPlane plane) const {
    // Upper and lower case don't matter here, unlike in the psdLayerNames of a single layer, which
    // FindPsdRenderers compares exactly.
    auto is = [&name](const std::string& other) { return UpperCase(name) == UpperCase(other); };
    switch (plane) {
        case PsdArtworkPlane::Background:
            return is(psdBackgroundLayerName);
        case PsdArtworkPlane::Characters:
            return std::any_of(psdCharacterLayerNames.begin(), psdCharacterLayerNames.end(), is);
        case PsdArtworkPlane::Foreground:
            return is(psdForegroundLayerName);
        default:
            return false;
    }
}

// Needs a loaded template, which TryCreatePsdArtwork checks before it calls. An empty
// psdLayerNames lets through everything that belongs to the plane.
std::vector<Ref<SpriteRenderer>> MainMenuParallaxView::FindPsdRenderers(const ParallaxLayerSettings& settings) {
    std::vector<Ref<SpriteRenderer>> found;
    for (const Ref<SpriteRenderer>& renderer : LoadLayeredPsdSource().source->GetAllBelow<SpriteRenderer>(true)) {
        const std::string& name = renderer->object->name;
        const std::vector<std::string>& wanted = settings.psdLayerNames;
        if (!renderer->sprite || !RendererBelongsToPlane(name, settings.psdArtworkPlane)) continue;
        if (wanted.empty() || std::find(wanted.begin(), wanted.end(), name) != wanted.end()) found.push_back(renderer);
    }
    // Renderers of equal order keep the sequence in which they were found, so the choice of the
    // first one, which becomes the base, doesn't waver.
    std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a->order < b->order; });
    return found;
}

// False sends CreateParallaxLayers to the single sprite. The document must have a size, because
// CreatePsdImage divides by measures derived from it.
bool MainMenuParallaxView::TryCreatePsdArtwork(const Ref<Object>& artwork, const ParallaxLayerSettings& settings) {
    if (!settings.UsesPsdArtwork() || !LoadLayeredPsdSource().source || layeredPsdDocumentSize.x <= 0 || layeredPsdDocumentSize.y <= 0)
        return false;
    std::vector<Ref<SpriteRenderer>> renderers = FindPsdRenderers(settings);
    if (renderers.empty()) {
        Log::Warning(Format("PSD nie zawiera warstwy dla grupy {0}.", {NameOf(settings.psdArtworkPlane)}), this);
    }
    for (const Ref<SpriteRenderer>& renderer : renderers) {
        // The rearmost gets the name that GetLayerCoverageRect and ApplyLayerSizing search for.
        CreatePsdImage(artwork, *renderer, renderer == renderers.front() ? "BaseSprite" : "PSD_" + renderer->object->name);
    }
    return !renderers.empty();
}

// Keeps its place in the document, whatever size the layer gets.
void MainMenuParallaxView::CreatePsdImage(const Ref<Object>& artwork, const SpriteRenderer& renderer, const std::string& name) {
    const PsdDocument& document = _layeredPsdSource;
    Rect area = renderer.sprite->Area();
    // Measured from the document's corner, then turned into shares of its size. In a document of
    // 40 by 20, a pivot at (10, 5) and an area from (-2, 0) to (2, 6) give anchors from (0.2,
    // 0.25) to (0.3, 0.55), and the pivot (0.5, 0).
    Vector2 pivot = document.source->PointToLocal(renderer.object->Position()).XY() - document.origin;
    auto part = [&document](Vector2 at) { return Vector2(at.x / document.size.x, at.y / document.size.y); };
    Ref<RectTransform> rect = CreateRect(name, artwork);
    rect->SetAnchors(part(pivot + area.Min()), part(pivot + area.Max()));
    rect->SetPivot({-area.x / area.width, -area.y / area.height});   // a figure breathes from its feet
    // Without offsets the edges lie exactly on the anchors, so the part grows with its layer.
    rect->SetOffsets({}, {});
    Ref<Picture> picture = rect->object->Add<Picture>();
    picture->SetSprite(renderer.sprite);
    picture->pointerTarget = false;
    if (Ref<TitleActor> actor = renderer.object->Get<TitleActor>()) rect->object->Add<TitleActor>()->motion = actor->motion;
}

// --- Size and place

void MainMenuParallaxView::ApplyParallaxScreenVariant(bool showingSaveSlots) {
    for (const Layer& layer : _layers) {
        ParallaxLayerSettings& settings = *layer.settings;
        layer.rect->object->SetActive(!showingSaveSlots || !settings.hideInSaveSlots);
        // Layers set to use the document keep the sprites they were built with on both screens.
        if (settings.UsesPsdArtwork()) continue;
        layer.rect->object->FindChild("Artwork/BaseSprite")->Get<Picture>()->SetSprite(settings.ResolveSpriteForScreen(showingSaveSlots));
    }
    // Another sprite can have other proportions, and a layer needs its size and resting place
    // worked out again.
    ApplyLayerSizing();
}

Vector2 MainMenuParallaxView::GetParallaxViewportSize() const {
    return _layers.empty() ? Vector2() : _layers.front().rect->ParentRect()->Size();
}

// How far a layer travels for an input of 1, and two units more: a strength of 25 at a multiplier
// of 1 gives 27.
Vector2 MainMenuParallaxView::GetLayerMovementMargin(const ParallaxLayerSettings& settings) const {
    Vector2 way = settings.parallaxStrength * movementMultiplier;
    return {std::fabs(way.x) + 2, std::fabs(way.y) + 2};
}

// The part of the layer that must lie over the whole view.
Rect MainMenuParallaxView::GetLayerCoverageRect(const Layer& layer) const {
    PsdArtworkPlane plane = layer.settings->psdArtworkPlane;
    Ref<Object> base = layer.rect->object->FindChild("Artwork/BaseSprite");
    if (!base || (plane != PsdArtworkPlane::Background && plane != PsdArtworkPlane::Foreground)) return {0, 0, 1, 1};
    const RectTransform& rect = *RectTransform::Of(*base);
    return Rect::FromCorners(rect.AnchorMin(), rect.AnchorMax());
}

// Its wished place, as far as the covering part still reaches beyond both edges when it moves.
Vector2 MainMenuParallaxView::GetLayerRestPosition(const Layer& layer) const {
    const ParallaxLayerSettings& settings = *layer.settings;
    Vector2 size = layer.rect->Size(), view = layer.rect->ParentRect()->Size(), margin = GetLayerMovementMargin(settings);
    Rect covers = GetLayerCoverageRect(layer);
    auto along = [](float wished, float anchor, float length, float room, float way, float from, float to) {
        // The two limits keep the covering part's far and near edge outside the view by `way`. A
        // length of 1200 in a room of 1000, anchored at 0.5, with 27 to travel and full cover, may
        // rest from -73 to 73, so a wish of 100 becomes 73.
        float extra = length - room;
        float lower = way - extra * (1 - anchor) + (1 - to) * length;
        // If the layer is too short for both edges, the upper limit would fall below the lower
        // one; then the lower one wins.
        return Clamp(wished, lower, std::max(lower, extra * anchor - way - from * length));
    };
    return {along(settings.offset.x, settings.Anchor().x, size.x, view.x, margin.x, covers.Min().x, covers.Max().x),
            along(settings.offset.y, settings.Anchor().y, size.y, view.y, margin.y, covers.Min().y, covers.Max().y)};
}

void MainMenuParallaxView::ApplyLayerSizing() {
    if (_layers.empty()) return;
    Vector2 view = GetParallaxViewportSize();
    // Before the view has been measured, a height of 1080 stands in. The stored size then differs
    // from the real one, so Update lays everything out again.
    if (view.x <= 1 || view.y <= 1) view = {1080 * Screen::Aspect(), 1080};
    for (Layer& layer : _layers) {
        const ParallaxLayerSettings& settings = *layer.settings;
        Vector2 picture = settings.UsesPsdArtwork() && _layeredPsdSource.source
                              ? layeredPsdDocumentSize
                              : layer.rect->object->FindChild("Artwork/BaseSprite")->Get<Picture>()->NativeSize();
        float aspect = picture.x / picture.y;
        // The smallest size with the picture's proportions that fills the view: for 1920 by 1080
        // and a picture twice as wide as high, 2160 by 1080.
        Vector2 cover = view.x / view.y > aspect ? Vector2(view.x, view.x / aspect) : Vector2(view.y * aspect, view.y);
        Vector2 needed = view + GetLayerMovementMargin(settings) * 2;
        Rect covers = GetLayerCoverageRect(layer);
        // Grows further until the covering part alone spans view and movement. With a margin of 27
        // that example needs 1974 by 1134, so the height decides with 1.05. A part that covers
        // half the width would double the demand on it.
        float factor = std::max(
            {settings.Scale(), needed.x / std::max(covers.width, 0.001f) / cover.x, needed.y / std::max(covers.height, 0.001f) / cover.y});
        layer.rect->SetAnchors(settings.Anchor());
        layer.rect->SetPivot(settings.Anchor());
        layer.rect->SetSizeDelta(cover * factor);
        // Must come after the new size, which the resting place is computed from.
        layer.rest = GetLayerRestPosition(layer);
        layer.rect->SetAnchoredPosition(layer.rest);
    }
    _lastParallaxViewportSize = view;
}

void MainMenuParallaxView::MoveLayers() {
    // Follows the pointer at the same pace for any frame rate: with a smoothing of 8, a frame of
    // 1/60 second covers about 12.5% of the remaining way, and two of them as much as one of 1/30.
    float part = 1 - std::exp(-smoothing * std::max(Time::RealDelta(), 0.001f));
    _smoothedPointer += (ReadParallaxInput() - _smoothedPointer) * Clamp01(part);
    for (const Layer& layer : _layers) {
        // Against the pointer: at 1, with a strength of 25 and a multiplier of 1, the layer stands
        // 25 to the left of its rest.
        layer.rect->SetAnchoredPosition(layer.rest - layer.settings->parallaxStrength * movementMultiplier * _smoothedPointer);
    }
}

/*
 * Draws an endless field of stars without storing it: the plane is divided into cells, and a hash
 * of cell and pattern gives each star its place, size and brightness anew in every frame.
 * LateUpdate collects those in view, KeepStar limits their number, and a particle system that does
 * not simulate shows them. Configure, ConfigureScreenAppearance and enabling only clear
 * initialized; the next LateUpdate then runs Initialize, which waits until there is a camera and a
 * source. Meanwhile the stars that segments carry themselves are silenced, and they are restored
 * on disabling.
 */
#include "game/sky/space/CameraStarfield.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/scenery/Parallaxa.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(CameraStarfield, appearanceSource, starCount, viewportMargin, sizeRange, dimColor, brightColor, haze)

constexpr int MaxCandidateCells = 4096;
using namespace SkyHash;

void CameraStarfield::Configure(const Ref<ParticleSystem>& source, const Ref<Camera>& camera, const Ref<Object>& layer) {
    appearanceSource = source;
    configuredCamera = camera;
    movementLayer = layer;
    initialized = false;
}

void CameraStarfield::ConfigureScreenAppearance(Vector2 pixelRange, int count, Color dim, Color bright) {
    dimColor = dim;
    brightColor = bright;
    // From now on LateUpdate works out the sizes from pixels and ignores sizeRange.
    screenSized = true;
    screenPixelRange = {std::max(pixelRange.x, 1.0f), std::max(pixelRange.x, pixelRange.y)};
    starCount = std::clamp(count, 32, MaxVisibleStars);
    initialized = false;
}

// --- Segments that carry stars of their own

void CameraStarfield::SuppressSegment(const Ref<Objekt_Bg>& segment) {
    if (!segment || !appearanceSource) return;
    for (const Ref<ParticleSystem>& own : segment->object->GetAllBelow<ParticleSystem>(true)) {
        // The same segment can be reported more than once. A second record would hold the silenced
        // state, and restoring it would leave the stars hidden.
        bool known = std::any_of(suppressed.begin(), suppressed.end(), [&](const SegmentState& one) { return one.System == own; });
        if (own->object->name != appearanceSource->object->name || known) continue;
        // The state has to be read before the two lines below change it.
        suppressed.push_back({own, own->shown, own->IsPlaying()});
        own->Stop(false, true);
        own->shown = false;
    }
}

void CameraStarfield::OnEnable() {
    initialized = false;
    if (stars) stars->object->SetActive(true);
    Ref<BacgroundScroller> scroller = object->Get<BacgroundScroller>();
    if (!scroller) return;
    for (const Ref<Objekt_Bg>& segment : scroller->activeObjects) SuppressSegment(segment);
}

void CameraStarfield::OnDisable() {
    if (stars) stars->object->SetActive(false);
    for (const SegmentState& one : suppressed) {
        // A segment may have been destroyed since it was silenced.
        if (!one.System) continue;
        one.System->shown = one.RendererEnabled;
        if (one.WasPlaying && one.System->object->Active()) one.System->Play(false);
    }
    // The next enabling then records the states afresh.
    suppressed.clear();
    initialized = false;
}

// --- The field

void CameraStarfield::MakeSystem() {
    Ref<Object> child = Object::Create("Camera Stars", object);
    child->layer = appearanceSource->object->layer;
    stars = child->Add<ParticleSystem>();
    stars->Stop(false, true);
    // Emission, shape and time are off because LateUpdate hands over finished particles. Their
    // positions are in world space, so moving the child does not move them.
    stars->playWhenActivated = stars->loop = stars->emission.on = stars->shape.on = false;
    stars->space = ParticleSystem::Space::World;
    stars->simulationSpeed = 0;
    stars->most = MaxVisibleStars;
    stars->TakeLookOf(*appearanceSource);
    stars->lit = false;
    // Full size from the start, so that KeepStar can write to any slot without growing them.
    particles.resize(MaxVisibleStars);
    priorities.resize(MaxVisibleStars);
}

bool CameraStarfield::Initialize() {
    parallax = object->Get<Parallaxa_new>();
    // The configured camera goes first, then the one of the parallax, then the main one.
    viewCamera = configuredCamera;
    if (!viewCamera && parallax && parallax->Cam) viewCamera = parallax->Cam->Get<Camera>();
    if (!viewCamera) viewCamera = Camera::Main();
    if (!movementLayer) movementLayer = object;
    if (!viewCamera || !appearanceSource) return false;
    if (!stars) MakeSystem();
    depth = appearanceSource->object->LocalPosition().z;
    stars->Play(false);
    stars->Pause(false);
    // The grid starts at the eye, so with the same view the same pattern begins with the same
    // stars wherever the camera stands.
    fieldOffset = viewCamera->object->Position().XY();
    previousLayerPosition = movementLayer->Position();
    initialized = true;
    Vector2 half = GetHalfSize();
    // Sized so that the view holds about starCount cells: a view of 40 by 20 units with 512 stars
    // gives sqrt(800 / 512) = 1.25. It stays fixed until the next Initialize, so a wider view
    // shows more cells, not larger ones.
    cellSize = std::max(std::sqrt(4 * half.x * half.y / static_cast<float>(std::clamp(starCount, 32, MaxVisibleStars))), 0.01f);
    return true;
}

// Half of the view with its margin, at the depth of the stars.
Vector2 CameraStarfield::GetHalfSize() const {
    Vector3 eye = viewCamera->object->Position();
    float distance = Dot(Vector3(eye.x, eye.y, movementLayer->Position().z + depth) - eye, viewCamera->object->Forward());
    // A plane nearer than the near distance, or behind the camera, would give no usable view.
    distance = std::max(distance, viewCamera->nearDistance);
    Vector3 view = viewCamera->ViewportToWorld({1, 1, distance}) - viewCamera->ViewportToWorld({0, 0, distance});
    return Vector2(std::max(std::fabs(view.x) / 2, 0.01f), std::max(std::fabs(view.y) / 2, 0.01f)) * (1 + viewportMargin);
}

void CameraStarfield::LateUpdate() {
    if ((!initialized || !viewCamera) && !Initialize()) return;
    Vector3 eye = viewCamera->object->Position(), layer = movementLayer->Position();
    // Only the layer's movement carries the stars along. When the camera moves alone, they keep
    // their place in the world and pass through the view.
    fieldOffset += (layer - previousLayerPosition).XY();
    previousLayerPosition = layer;
    Vector2 half = GetHalfSize(), sizes = sizeRange;
    // World units per pixel: the margin is taken out of half.y first, as it lies outside the
    // screen. With no margin, a half of 5 and 1000 pixels, one pixel is 0.01 units.
    if (screenSized) sizes = screenPixelRange * (2 * half.y / ((1 + viewportMargin) * static_cast<float>(std::max(Screen::height, 1))));

    auto cell = [this](float at, float offset) { return FloorToInt((at - offset) / cellSize); };
    int x0 = cell(eye.x - half.x, fieldOffset.x), x1 = cell(eye.x + half.x, fieldOffset.x);
    int y0 = cell(eye.y - half.y, fieldOffset.y), y1 = cell(eye.y + half.y, fieldOffset.y);
    // Limits the work when the view covers many cells: 128 by 128 are four times the limit, so
    // only every second one is visited in each direction.
    int stride = std::max(CeilToInt(std::sqrt(static_cast<float>(x1 - x0 + 1) * static_cast<float>(y1 - y0 + 1) / MaxCandidateCells)), 1);
    visibleCount = 0;
    // Starting from a multiple of the stride keeps the choice of cells tied to the grid. Counted
    // from the edge of the view, it would change with each step of the camera and the stars would
    // flicker.
    for (int y = FirstMultiple(y0, stride); y <= y1; y += stride) {
        for (int x = FirstMultiple(x0, stride); x <= x1; x += stride) {
            uint32_t hash = OfCell(x, y, pattern);
            Vector2 at = fieldOffset + Vector2(static_cast<float>(x) + Random01(hash), static_cast<float>(y) + Random01(Mix(hash ^ 0x68BC21EBu))) * cellSize;
            // Cells at the edge reach beyond the view, and so may their stars.
            if (std::fabs(at.x - eye.x) > half.x || std::fabs(at.y - eye.y) > half.y) continue;
            uint32_t priority = Mix(hash ^ 0x02E5BE93u);
            // The first entry is the highest priority kept so far. KeepStar relies on this check,
            // because when full it replaces that entry without comparing.
            if (visibleCount == MaxVisibleStars && priority >= priorities[0]) continue;
            // The cube makes bright stars rare: 0.5 becomes 0.125. Size and colour follow the same
            // value, so the large ones are also the bright ones.
            float bright = std::pow(Random01(Mix(hash ^ 0x967A889Bu)), 3.0f), size = LerpUnclamped(sizes.x, sizes.y, bright);
            Particle star;
            star.position = {at.x, at.y, layer.z + depth};
            star.size = {size, size};
            star.color = Lerp(dimColor, brightColor, bright);
            // A haze.y of -1 or less, the lower edge of the view, turns the fading off.
            if (haze.y > -1) star.color.a *= Clamp01(((at.y - eye.y) / half.y - haze.x) / (haze.y - haze.x));
            star.lifetime = star.remaining = 3600;
            star.seed = hash;   // chooses its picture
            KeepStar(star, priority);
        }
    }
    stars->object->SetPose({eye.x, eye.y, layer.z + depth}, {});
    stars->SetParticles({particles.data(), static_cast<size_t>(visibleCount)});
}

// Of too many, those of the lowest priority stay, whatever the order in which they come.
void CameraStarfield::KeepStar(const Particle& particle, uint32_t priority) {
    // Both arrays form one heap with the highest priority on top, the parent of place p being (p -
    // 1) / 2. That puts the next star to give up at index 0.
    auto at = [](int index) { return static_cast<size_t>(index); };
    int place;
    if (visibleCount < MaxVisibleStars) {
        place = visibleCount++;
        // A new entry starts at the end and moves up while its parent has a lower priority; from
        // place 4 it goes by way of 1 to 0.
        while (place > 0 && priorities[at((place - 1) / 2)] < priority) {
            particles[at(place)] = particles[at((place - 1) / 2)];
            priorities[at(place)] = priorities[at((place - 1) / 2)];
            place = (place - 1) / 2;
        }
    } else {
        place = 0;
        // The top is given up and the larger child moves up into the gap, until the new priority
        // is no smaller than both children.
        for (int child = 1; child < visibleCount; child = 2 * place + 1) {
            if (child + 1 < visibleCount && priorities[at(child + 1)] > priorities[at(child)]) ++child;
            if (priorities[at(child)] <= priority) break;
            particles[at(place)] = particles[at(child)];
            priorities[at(place)] = priorities[at(child)];
            place = child;
        }
    }
    // Written once, after the others have made room, and at the same place in both arrays so that
    // they stay in step.
    particles[at(place)] = particle;
    priorities[at(place)] = priority;
}

/*
 * Paints one crowded scene over and over, and reports the time of a frame, the share that
 * Rendering counts for itself, and the amount drawn. Everything is made once before the loop;
 * inside it some sprites move, the engine steps a frame and the picture is painted. The counters
 * are read before the engine stops.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/Engine.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Rendering.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"

// The heaviest picture planned for: 3,000 sprites of several pages in mixed order, a backdrop of 51,000 corners, 2,000
// particles, 20 lights. "own" is the processor's part outside the graphics driver, in ms a frame: at most 2.
static void HeaviestPicture(benchmark::State& state) {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.width = 320;   // the software rasteriser is not what is measured
    options.height = 180;
    Engine::Start(options);
    Ref<Object> eye = Object::Create("Camera");
    eye->tag = "MainCamera";
    eye->SetPosition({0, 0, -30});
    Ref<Camera> camera = eye->Add<Camera>();

    const char* pictures[] = {"ship/crate", "effects/stone-1", "icons/energy", "ground/grass", "sky/star", "props/coin", "ship/lamp"};
    std::vector<Ref<Object>> sprites;
    for (int i = 0; i < 3000; ++i) {
        Ref<Object> object = Object::Create("Sprite");
        object->SetPosition({static_cast<float>(i % 60) * 0.6f - 18, static_cast<float>(i / 60) * 0.4f - 10, static_cast<float>(i % 7) * 0.1f});
        Ref<SpriteRenderer> sprite = object->Add<SpriteRenderer>();
        sprite->sprite = Sprite::Load(pictures[i % 7]);
        sprite->sortingLayer = i % 5 - 2;
        // 37 and 40 have no common factor, so the order runs 0, 37, 34, 31 and takes all 40
        // values. Sprites with equal layer and order are 40 apart, and as 40 % 7 = 5 the picture
        // still changes from one to the next.
        sprite->order = i * 37 % 40;
        sprites.push_back(object);
    }
    Ref<Mesh> backdrop = Mesh::Make();
    for (int i = 0; i < 12750; ++i) backdrop->Quad({static_cast<float>(i % 150) * 0.3f - 22, static_cast<float>(i / 150) * 0.3f - 12, 0.2f, 0.2f});
    backdrop->Changed();
    Object::Create("Backdrop")->Add<MeshRenderer>()->mesh = backdrop;
    Ref<ParticleSystem> particles = Object::Create("Particles")->Add<ParticleSystem>();
    particles->most = 2000;
    // Far longer than a run, so that the 2,000 stay alive and each iteration has the same number
    // to draw.
    particles->startLifetime = 1e6f;
    particles->startSpeed = 0.01f;
    particles->sprites = {Sprite::Load("effects/spark")};
    particles->Emit(2000);
    LightingProfile profile;
    profile.darkness = {0.4f, 0.4f, 0.5f, 1};
    Ref<LightingManager> lighting = Object::Create("Lighting")->Add<LightingManager>();
    lighting->cameras = {{camera}};
    // Holds the address of a local, which must live until Engine::Stop.
    lighting->profile = &profile;
    for (int i = 0; i < 20; ++i) {
        Ref<Object> object = Object::Create("Light");
        object->SetPosition({static_cast<float>(i) * 1.8f - 18, 0, 0});
        object->Add<LightSprite>()->sprite = Sprite::Load("light/lamp");
    }

    double own = 0;
    float time = 0;
    for (int i = 0; i < 3; ++i) Rendering::Paint();
    for (auto _ : state) {
        time += 0.1f;
        for (size_t i = 0; i < sprites.size(); i += 3) {   // a third of them moves
            Vector3 place = sprites[i]->LocalPosition();
            // The sine changes sign, so the shifts cancel out and a sprite stays within about 0.02
            // of its place.
            place.y += std::sin(time) * 0.001f;
            sprites[i]->SetLocalPosition(place);
        }
        Engine::Frame(1 / 60.0f);
        Rendering::Paint();
        own += Rendering::seconds;
    }
    state.counters["own"] = benchmark::Counter(own * 1000, benchmark::Counter::kAvgIterations);
    // Not averaged: these are the counts as they stand after the last paint.
    state.counters["calls"] = Painter::count.calls;
    state.counters["corners"] = Painter::count.vertices;
    Engine::Stop();
}
BENCHMARK(HeaviestPicture)->Unit(benchmark::kMillisecond);

/*
 * Animates a scene from the running time, while a routine digs cells away and restores them in an
 * endless loop. Nearly all poses are functions of the clock, so they do not drift, whatever the
 * frame rate. The water and nebula meshes are made in Start and belong to this component, which
 * discards them when it is destroyed; the water is reshaped in every frame.
 */
#include "game/devtools/PictureShow.h"

#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostVolume.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"

DESCRIBE(PictureShow, camera, nebula, rock, comet, lamp, water, rope, ropeStart, ropeEnd, walker, walkFrom, walkTo, ground, covers, dug, effects, look)

void PictureShow::Start() {
    waterMesh = Mesh::Make("Water");
    water->mesh = waterMesh;
    nebulaMesh = Mesh::Make("Nebula");
    nebulaMesh->Quad({-0.5f, -0.5f, 1, 1});
    nebulaMesh->Changed();
    nebula->mesh = nebulaMesh;
    StartRoutine(Dig());
}

void PictureShow::OnDestroy() {
    Discard(waterMesh);
    Discard(nebulaMesh);
}

void PictureShow::Update() {
    auto time = static_cast<float>(Time::Now());
    Vector3 eye = camera->Position();
    eye.x = std::sin(time * 0.25f) * 0.8f;
    camera->SetPosition(eye);
    comet->SetLocalPosition({std::cos(time * 0.7f) * 13, 8.4f + std::sin(time * 1.4f) * 1.3f, 0});
    lamp->SetAngle(std::sin(time * 1.7f) * 7);
    ShapeWater(time);
    if (walker) Walk(time);
    if (rock) ShapeRock(time);

    // The rope hangs in a curve whose lowest point swings.
    Vector3 from = ropeStart->Position(), to = ropeEnd->Position();
    // The middle knot hangs 1.1 below the midpoint of the ends and swings 0.25 to either side.
    Vector3 middle = (from + to) * 0.5f + Vector3(std::sin(time * 1.3f) * 0.25f, -1.1f, 0);
    ropeWay.knots.resize(3);
    ropeWay.knots[0].position = from;
    ropeWay.knots[1].position = middle;
    ropeWay.knots[2].position = to;
    ropeWay.Sample(24, rope->points);
    // The weight is 0 while the sine is below 0.5 and 1 from about 0.83 on, so the look fades in,
    // holds and fades out.
    if (look) look->weight = Clamp01(std::sin(time * 0.4f - 1.6f) * 3 - 1.5f);
}

void PictureShow::Walk(float time) {
    constexpr float Speed = 1.7f;   // units/s
    float length = walkTo - walkFrom;
    walker->SetLocalPosition({walkFrom + PingPong(time * Speed, length), 0, 0});
    // The way there and back is 2 * length long, and he is mirrored in its second half. With a
    // length of 1, a distance of 1.7 puts him at 0.3, facing back. This needs walkTo to be greater
    // than walkFrom.
    walker->SetLocalScale({Repeat(time * Speed, 2 * length) > length ? -1.0f : 1.0f, 1, 1});
}

void PictureShow::ShapeRock(float time) {
    // The outline is kept once, before the first change. Each frame scales from it, so the 7
    // percent wobble never builds up.
    if (rockAtRest.empty()) rockAtRest = rock->points;
    for (size_t i = 0; i < rockAtRest.size(); ++i) {
        rock->SetPoint(i, rockAtRest[i] * (1 + 0.07f * std::sin(time * 1.8f + static_cast<float>(i) * 2.4f)));
    }
    rock->object->SetAngle(time * 9);
}

void PictureShow::ShapeWater(float time) {
    constexpr int Points = 60;
    constexpr float Width = 9, Depth = 2.25f;
    waterMesh->Clear();
    // Each step adds a pair of vertices, surface and bottom, at x from -4.5 to 4.5. The second
    // value of each pair's coordinates is the depth below the surface, so it follows the waves.
    for (int i = 0; i < Points; ++i) {
        float x = (static_cast<float>(i) / (Points - 1) - 0.5f) * Width;
        float top = 0.07f * (std::sin(1.4f * x + 2.3f * time) + 0.5f * std::sin(2.7f * x - 1.7f * time));
        waterMesh->vertices.push_back({{x, top, 0}, {x, 0}, {}, {}});
        waterMesh->vertices.push_back({{x, -Depth, 0}, {x, top + Depth}, {}, {}});
        auto v = static_cast<uint32_t>(i * 2);
        // Two triangles join this pair to the next: 0, 2, 1 and 1, 2, 3 for the first. The last
        // pair has no next one, so 60 pairs make 59 quads.
        if (i + 1 < Points) waterMesh->triangles.insert(waterMesh->triangles.end(), {v, v + 2, v + 1, v + 1, v + 2, v + 3});
    }
    waterMesh->Changed();
}

Routine PictureShow::Dig() {
    // With no cells to dig the routine ends at once; otherwise an endless loop without a wait
    // would freeze the game.
    while (!dug.empty()) {
        struct Taken {
            Ref<Tilemap> map;
            Cell cell;
            Ref<Tile> tile;
        };
        std::vector<Taken> taken;
        // Reads the tile before clearing it, as the end of the round needs it. Empty cells of a
        // cover are noted as well and come back empty.
        auto take = [&taken](const Ref<Tilemap>& map, Cell cell) {
            taken.push_back({map, cell, map->GetTile(cell)});
            map->SetTile(cell, nullptr);
        };
        for (size_t i = 0; i < dug.size(); ++i) {
            co_await Seconds(1.1f);
            take(ground, dug[i]);
            for (const Ref<Tilemap>& cover : covers) take(cover, dug[i]);
            // Effects repeat when there are fewer than cells: with two effects, the third cell
            // gets the first again.
            Ref<Object> blast = effects.empty() ? nullptr : Templates::Find(effects[i % effects.size()]);
            if (!blast) continue;
            Ref<Object> shown = Copy(blast, ground->CellCenter(dug[i]));
            if (Ref<ParticleSystem> particles = shown->Get<ParticleSystem>()) particles->Play();
            Destroy(shown, 3);
        }
        co_await Seconds(2);
        for (const Taken& one : taken) one.map->SetTile(one.cell, one.tile);
    }
}

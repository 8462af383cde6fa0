/*
 * Turns the slots of a skeleton into one list of vertices and triangles, cut into runs that share
 * a texture. Drawing and measuring both go through Build first, which does its work again only
 * when the skeleton's version has changed or there are no vertices. Each run then becomes one draw
 * item that points into the shared lists.
 */
#include "engine/render/SkeletonRenderer.h"

#include "engine/animation/Figure.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE_FROM(SkeletonRenderer, Renderer)

void SkeletonRenderer::Build() {
    if (!skeleton) skeleton = object->Get<Skeleton>();
    if (!skeleton || !skeleton->Valid()) {
        // Empty vertices also defeat the version check below, so a skeleton that becomes valid
        // again is built even if its version is the same.
        vertices.clear();
        runs.clear();
        return;
    }
    if (version == skeleton->Version() && !vertices.empty()) return;
    version = skeleton->Version();
    vertices.clear();
    triangles.clear();
    runs.clear();
    const std::string& figure = skeleton->Drawing();
    parts.resize(skeleton->Slots().size());
    size_t number = 0;
    for (const Slot& slot : skeleton->Slots()) {
        // Counted before any slot is skipped, so that a part keeps the index of its slot.
        Part& part = parts[number++];
        if (slot.Part().empty() || !slot.bone) continue;
        if (part.name != slot.Part()) {
            part.name = slot.Part();
            Vector2 bonePlace;
            // Adds up the rest offsets to the root: a bone at (0, 1) under a parent at (2, 3)
            // rests at (2, 4). A pivot at (2, 5) then leaves (0, 1) from the bone.
            for (const Bone* bone = slot.bone; bone; bone = bone->parent) bonePlace += Vector2(skeleton->Setup(*bone).x, skeleton->Setup(*bone).y);
            const Figure* drawing = Figure::Load(figure);
            const FigurePart* drawn = drawing ? drawing->Find(part.name) : nullptr;
            part.sprite = drawn ? Sprite::Load(figure + "/" + part.name) : nullptr;
            part.fromBone = drawn ? drawn->pivot - bonePlace : Vector2();
        }
        const Sprite* sprite = part.sprite.get();
        if (!sprite) continue;
        auto first = static_cast<uint32_t>(vertices.size());
        vertices.resize(first + 4);
        Rect area = sprite->Area();
        area.x += part.fromBone.x;
        area.y += part.fromBone.y;
        SpriteShape::Simple(*sprite, area, &vertices[first]);
        const Bone& bone = *slot.bone;
        for (uint32_t i = first; i < first + 4; ++i) {
            Vector3& p = vertices[i].position;
            // Both old coordinates are needed for each new one, so p is overwritten only
            // afterwards.
            Vector2 placed = bone.position + bone.right * p.x + bone.up * p.y;
            p = {placed.x, placed.y, 0};
            vertices[i].color = slot.color;
        }
        const Texture* texture = sprite->texture.get();
        // Slot order decides what covers what, so only neighbours share a run: textures A, A, B, A
        // make three runs.
        if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, first, static_cast<uint32_t>(triangles.size())});
        // Indices count from the start of the run, because Draw moves the vertex pointer there. A
        // part at vertex 12 in a run from 8 starts with index 4.
        for (uint32_t corner : SpriteShape::QuadTriangles) triangles.push_back(first - runs.back().firstVertex + corner);
    }
    if (vertices.empty()) return;
    Vector3 low = vertices[0].position, high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y), 0};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y), 0};
    }
    bounds = Bounds::FromCorners(low, high);
}

Bounds SkeletonRenderer::LocalBounds() {
    Build();
    return vertices.empty() ? Bounds() : bounds;
}

void SkeletonRenderer::Draw(DrawList& list) {
    Build();
    for (size_t i = 0; i < runs.size(); ++i) {
        const Run& run = runs[i];
        bool last = i + 1 == runs.size();
        DrawItem& item = AddItem(list);
        item.Show(vertices, triangles);
        item.vertices += run.firstVertex;
        // A run ends where the next begins, the last one at the end of the list: starts 0 and 8
        // with 12 vertices give counts 8 and 4.
        item.vertexCount = (last ? item.vertexCount : runs[i + 1].firstVertex) - run.firstVertex;
        item.triangles += run.firstTriangle;
        item.triangleCount = (last ? item.triangleCount : runs[i + 1].firstTriangle) - run.firstTriangle;
        item.texture = run.texture;
        item.color = item.color * skeleton->color;
    }
}

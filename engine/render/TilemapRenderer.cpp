/*
 * Draws a tilemap from meshes kept per chunk. Draw walks the map's chunks, has Build renew a Piece
 * when the chunk's lookVersion has moved on, and adds a draw item for each visible layer. A layer
 * gathers the tiles of one texture, since an item carries one texture. Positions stay in the
 * tilemap's own space, so moving the object rebuilds nothing.
 */
#include "engine/render/TilemapRenderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Sight.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"

DESCRIBE_FROM(TilemapRenderer, Renderer)

TilemapRenderer::Piece::~Piece() {
    // Build makes these meshes at run time, so the piece discards them itself when it leaves
    // `pieces` or the renderer goes.
    for (const Layer& layer : layers) Discard(layer.mesh);
}

Tilemap* TilemapRenderer::Map() {
    // Looked up again on each call until one is found.
    if (!tilemap) tilemap = object->Get<Tilemap>();
    return tilemap.get();
}

Bounds TilemapRenderer::LocalBounds() {
    const Tilemap* map = Map();
    if (!map || map->Count() == 0) return {};
    CellBounds cells = map->Bounds();
    Vector3 pitch = map->Pitch();
    // Cells from (-2, 0) with a size of 4 x 3 and a pitch of 1 span (-2, 0) to (2, 3) before
    // growing.
    Vector3 low(static_cast<float>(cells.low.x) * pitch.x, static_cast<float>(cells.low.y) * pitch.y, 0);
    Vector3 size(static_cast<float>(cells.size.x) * pitch.x, static_cast<float>(cells.size.y) * pitch.y, 0);
    Bounds bounds = Bounds::FromCorners(low, low + size);
    bounds.Grow(std::max(pitch.x, pitch.y));   // pictures may stick out of their cells
    return bounds;
}

void TilemapRenderer::Build(const Tilemap& map, Cell key, Piece& piece) {
    const Tilemap::Chunk& chunk = *map.Chunks().at(key);
    // Layers stay even if no tile uses their texture any more; Draw passes over the empty ones.
    for (Layer& layer : piece.layers) layer.mesh->Clear();
    Vector3 pitch = map.Pitch();
    for (int y = 0; y < Tilemap::ChunkSize; ++y) {
        for (int x = 0; x < Tilemap::ChunkSize; ++x) {
            uint16_t kind = chunk.kinds[static_cast<size_t>(y * Tilemap::ChunkSize + x)];
            if (kind == 0) continue;
            const Tilemap::Picture& picture = map.PictureAt(chunk, x, y);
            const Sprite* sprite = picture.sprite.get();
            if (!sprite) continue;
            const Texture* texture = sprite->texture.get();
            auto layer = std::find_if(piece.layers.begin(), piece.layers.end(), [&](const Layer& one) { return one.texture == texture; });
            // The insertion may move the vector's contents, so `layer` takes the new iterator, and
            // `mesh` is fetched after that.
            if (layer == piece.layers.end()) layer = piece.layers.insert(layer, {texture, Mesh::Make("Tiles")});
            Mesh& mesh = *layer->mesh;

            Cell cell = chunk.low + Cell(x, y);
            const Color* own = map.TintAt(cell);
            Color tint = map.KindTile(kind)->color;
            if (own) tint = tint * *own;
            Vertex corners[4];
            SpriteShape::Simple(*sprite, sprite->Area(), corners);
            Vector3 place((static_cast<float>(cell.x) + map.anchor.x) * pitch.x, (static_cast<float>(cell.y) + map.anchor.y) * pitch.y, 0);
            // Taken before the corners are added: the first tile's triangles count from 0, the
            // second's from 4.
            auto first = static_cast<uint32_t>(mesh.vertices.size());
            for (Vertex& corner : corners) {
                Vector3& p = corner.position;
                // Mirroring comes before turning, and both before `place`, so they happen about
                // the sprite's own origin. With one quarter, (1, 0) goes to (0, 1); mirrored
                // first, it goes to (0, -1). The other order would give (0, 1) for the mirrored
                // tile.
                if (picture.turn.mirrored) p.x = -p.x;
                for (int quarter = picture.turn.quarters; quarter > 0; --quarter) p = {-p.y, p.x, 0};
                p += place;
                corner.color = tint;
                mesh.vertices.push_back(corner);
            }
            for (uint32_t corner : SpriteShape::QuadTriangles) mesh.triangles.push_back(first + corner);
        }
    }
    for (Layer& layer : piece.layers) layer.mesh->Changed();
}

void TilemapRenderer::Draw(DrawList& list) {
    const Tilemap* map = Map();
    if (!map) return;
    // More pieces than chunks means that some chunk is gone. Until then a leftover piece does no
    // harm, because drawing follows the map's chunks.
    if (pieces.size() > map->Chunks().size()) std::erase_if(pieces, [&](const auto& piece) { return !map->Chunks().contains(piece.first); });
    const Matrix& toWorld = object->ToWorld();
    for (const auto& [key, chunk] : map->Chunks()) {
        if (chunk->filled == 0) continue;
        std::unique_ptr<Piece>& piece = pieces[key];
        if (!piece) piece = std::make_unique<Piece>();
        // A new Piece has version 0, so a chunk's first look must have another number to be built.
        if (piece->version != chunk->lookVersion) {
            Build(*map, key, *piece);
            piece->version = chunk->lookVersion;
        }
        for (const Layer& layer : piece->layers) {
            // Without a `sight` in the list, nothing is left out for being unseen.
            if (layer.mesh->triangles.empty() || (list.sight && !list.sight->Sees(toWorld, layer.mesh->bounds))) continue;
            DrawItem& item = AddItem(list);
            item.Show(*layer.mesh);
            item.texture = layer.texture;
            // The map's own colour is applied here and not in the vertices, so changing it needs
            // no rebuild.
            item.color = item.color * map->color;
        }
    }
}

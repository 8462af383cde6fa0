#pragma once

#include <memory>
#include <unordered_map>

#include "engine/render/Renderer.h"

class Tilemap;

// Draws the tilemap on its object. One cell changed costs the few hundred tiles around it, not the map.
class TilemapRenderer : public Renderer {
public:
    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;

private:
    // The tiles of a square of cells that lie on one texture.
    struct Layer {
        const Texture* texture;
        Ref<Mesh> mesh;
    };
    struct Piece {
        uint32_t version = 0;
        std::vector<Layer> layers;
        ~Piece();
    };
    void Build(const Tilemap& map, Cell key, Piece& piece);
    Tilemap* Map();

    Ref<Tilemap> tilemap;
    std::unordered_map<Cell, std::unique_ptr<Piece>> pieces;   // by the map's chunks
};

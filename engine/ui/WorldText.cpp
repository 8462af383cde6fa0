/*
 * Lays the text out in points, builds a mesh from it and hands that to the renderer, one item for
 * each part of the mesh. The setters only mark a change; the next Draw does the work, and later
 * ones reuse the mesh until something changes again.
 */
#include "engine/ui/WorldText.h"

#include "engine/object/Describe.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextPictures.h"
#include "engine/time/Time.h"

DESCRIBE_FROM(WorldText, Renderer, text, font, pictures, fontSize, smallestSize, alignment, bold, upperCase, richText,
              wrap, ellipsis, characterSpacing, lineSpacing, margins, color, box)

void WorldText::SetColor(Color value) {
    if (color == value) return;
    color = value;
    changed = true;
}

void WorldText::SetBox(Vector2 size) {
    if (box == size) return;
    box = size;
    changed = true;
}

void WorldText::Draw(DrawList& list) {
    if (changed) {
        // A box 4 wide is 40 points, laid out from -20 to 20 around the object.
        Vector2 room = box / UnitsPerPoint;
        TextLayout& layout = Arranged({-room.x / 2, -room.y / 2, room.x, room.y});
        // While the layout says that it moves, the mesh is rebuilt at every Draw.
        changed = layout.Moves();
        mesh.Clear();
        mesh.Text(layout, color, VisibleCharacters(), material.get());
        for (Vertex& vertex : mesh.vertices) vertex.position *= UnitsPerPoint;
    }
    for (size_t i = 0; i < mesh.parts.size(); ++i) {
        // A part ends where the next begins, the last one at the end of the triangles.
        uint32_t first = mesh.parts[i].first;
        uint32_t end =
            i + 1 < mesh.parts.size() ? mesh.parts[i + 1].first : static_cast<uint32_t>(mesh.triangles.size());
        DrawItem& item = AddItem(list);
        item.vertices = mesh.vertices.data();
        item.vertexCount = static_cast<uint32_t>(mesh.vertices.size());
        item.triangles = mesh.triangles.data() + first;
        item.triangleCount = end - first;
        item.texture = mesh.parts[i].texture;
        if (mesh.parts[i].material) item.material = mesh.parts[i].material;
    }
}

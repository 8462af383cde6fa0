/*
 * Checks the mesh that shows a colour gradient, as a strip or as a disc. The tests set a gradient,
 * build the mesh by switching its object on, and then count corners and triangles, recolour it
 * without a rebuild, or let it fill a rectangle on a canvas. The settings have to be in place
 * before the object becomes active.
 */
#include <gtest/gtest.h>

#include "engine/render/Mesh.h"
#include "engine/ui/Canvas.h"
#include "game/scenery/GradientMesh.h"
#include "tests/support/Play.h"

namespace {

Ref<GradientMesh> Make(const Gradient& gradient, GradientMesh::GradientType type, int sectors = 36) {
    Ref<Object> object = Object::Create("Halo");
    // Inactive until everything is set, so that the mesh is built from these values and not from
    // the defaults.
    object->SetActive(false);
    Ref<GradientMesh> halo = object->Add<GradientMesh>();
    halo->gradient = gradient;
    halo->gradientType = type;
    halo->sectorCount = sectors;
    object->SetActive(true);
    return halo;
}

Gradient Late(bool stepped = false) {
    Gradient gradient(Color(1, 0, 0), Color(0, 0, 1));
    // With no key at 0 or 1, a stretch of plain colour is added at both ends.
    gradient.colors[0].time = gradient.alphas[0].time = 0.2f;
    gradient.colors[1].time = gradient.alphas[1].time = 0.7f;
    gradient.stepped = stepped;
    return gradient;
}

}

TEST(GradientMesh, HasARingForEachColour) {
    Play play;
    using enum GradientMesh::GradientType;
    const Gradient two({1, 0, 0}, {0, 0, 1});
    // A strip has two corners per colour stop, a disc one centre and a ring for each further stop.
    // Late() has stops at 0, 0.2, 0.7 and 1: 4 * 2 = 8 corners, or 1 + 3 * 10 = 31 with 10 + 2 *
    // 20 = 50 triangles. Two sectors are raised to three, the fewest that enclose an area.
    struct {
        Gradient gradient;
        GradientMesh::GradientType type;
        int sectors;
        size_t vertices;
        int triangles;
    } const cases[] = {{two, Linear, 36, 4, 2}, {two, Radial, 36, 37, 36}, {two, Radial, 2, 4, 3}, {Late(), Linear, 36, 8, 6}, {Late(), Radial, 10, 31, 50}};
    for (const auto& one : cases) {
        Ref<GradientMesh> halo = Make(one.gradient, one.type, one.sectors);
        EXPECT_EQ(halo->GetMesh()->vertices.size(), one.vertices);
        EXPECT_EQ(halo->getTriangleCount(), one.triangles);
        for (uint32_t corner : halo->GetMesh()->triangles) EXPECT_LT(corner, one.vertices);
    }
}

TEST(GradientMesh, NewColoursKeepItsShape) {
    Play play;
    Ref<GradientMesh> halo = Make(Gradient({1, 0, 0}, {0, 0, 1}), GradientMesh::GradientType::Radial);
    std::vector<Vertex> before = halo->GetMesh()->vertices;
    halo->gradient = Gradient({0, 1, 0}, {1, 1, 1, 0});
    halo->UpdateMeshColors();
    const std::vector<Vertex>& after = halo->GetMesh()->vertices;
    ASSERT_EQ(after.size(), before.size());
    // Corner 0 is the centre and takes the first colour; corner 5 lies on the rim and takes the
    // last, with alpha 0.
    EXPECT_EQ(after[0].color.g, 255);
    EXPECT_EQ(after[5].color.a, 0);
    EXPECT_EQ(after[5].position, before[5].position);
}

TEST(GradientMesh, FillsItsRectangleOnACanvas) {
    Play play;
    Ref<Canvas> canvas = Object::Create("Canvas")->Add<Canvas>();
    Ref<RectTransform> place = RectTransform::Create("Glow", canvas->object);
    place->SetSize({300, 200});
    place->object->SetActive(false);
    Ref<GradientMesh> glow = place->object->Add<GradientMesh>();
    glow->isCanvas = true;
    place->object->SetActive(true);
    play.Frame();
    const GraphicMesh& drawn = place->object->Get<MeshGraphic>()->Mesh(1);
    ASSERT_EQ(drawn.vertices.size(), 4u);
    // The rectangle lies around its middle, with half of 300 by 200 to each side.
    EXPECT_EQ(drawn.vertices[0].position.XY(), Vector2(-150, -100));
    EXPECT_EQ(drawn.vertices[3].position.XY(), Vector2(150, 100));
    EXPECT_EQ(drawn.vertices[3].color, Color32(255, 0, 0));
}
